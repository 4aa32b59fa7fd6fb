#include "client/ui/framework/widgets/media/UIEntityPos.h"

#include "client/ui/framework/widgets/RivexCamera.h"

using engine::Camera;
using engine::Vector3;

namespace Ombrin {

void UIEntityPos::LateInFrame() {
    const engine::Ref<Camera> world = Camera::Main();
    if (!s_GetEntityHeadPosHandler || !world || !RivexCamera::uiCamera)
        return;
    const Vector3 onScreen = world->WorldToScreen(s_GetEntityHeadPosHandler(m_EntityId));
    const Vector3 place = RivexCamera::uiCamera->ScreenToWorld(onScreen);
    GetTransform().SetPosition({place.x, place.y, 0});
    GetTransform().SetLocalScale(Vector3(1));
}

}
