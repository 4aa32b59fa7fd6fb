/*
 * Projects the head position of m_EntityId through the world's cameras late in the frame and puts
 * the widget there, or at OutOfSight when there is no projected place.
 */
#include "client/ui/framework/widgets/media/UIEntityPos.h"

#include "client/ui/framework/widgets/SceneCameras.h"

namespace Ombrin {

using engine::Vector3;

void UIEntityPos::LateInFrame() {
    const SceneCameras cameras = SceneCameras::OfWorld();
    if (!s_GetEntityHeadPosHandler || !cameras)
        return;
    if (const std::optional<Vector3> place = cameras.Project(s_GetEntityHeadPosHandler(m_EntityId)))
        GetTransform().SetPosition({place->x, place->y, 0});
    else
        GetTransform().SetLocalPosition(OutOfSight);
    GetTransform().SetLocalScale(Vector3(1));
}

}
