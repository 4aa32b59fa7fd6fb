#include "client/ui/framework/widgets/RivexCamera.h"

namespace Ombrin {

void RivexCamera::Created() {
    if (!mUICamera)
        mUICamera = GetComponent<engine::Camera>();
    uiCamera = mUICamera;
    uiShareCamera = mUIShareCamera;
}

void RivexCamera::Fields(engine::FieldList& fields) {
    fields.Add("mUICamera", &RivexCamera::mUICamera);
    fields.Add("mUIShareCamera", &RivexCamera::mUIShareCamera);
}

}
