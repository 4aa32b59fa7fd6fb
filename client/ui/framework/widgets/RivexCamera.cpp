/*
 * Publishes the interface's cameras as statics when the component is created, with the object's
 * own camera where mUICamera is not set, and makes their objects persist.
 */
#include "client/ui/framework/widgets/RivexCamera.h"

namespace Ombrin {

void RivexCamera::Created() {
    if (!mUICamera)
        mUICamera = GetComponent<engine::Camera>();
    uiCamera = mUICamera;
    uiShareCamera = mUIShareCamera;
    // As the canvases do.
    for (const engine::Ref<engine::Camera>& camera : {uiCamera, uiShareCamera}) {
        if (camera)
            camera->GetObject().Persist();
    }
}

void RivexCamera::Fields(engine::FieldList& fields) {
    fields.Add("mUICamera", &RivexCamera::mUICamera);
    fields.Add("mUIShareCamera", &RivexCamera::mUIShareCamera);
}

}
