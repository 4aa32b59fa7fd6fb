/*
 * Moves an interface element to where an entity's head plus an offset appears on the screen. Init
 * sets both, and the place is worked out again when the view has changed enough.
 */
#include "client/ui/game/heads/UIEntityFollow.h"

#include "client/entities/manager/EntityManager.h"

namespace Ombrin {

using engine::Vector3;

void UIEntityFollow::Init(std::int32_t entityId, float x, float y, float z) {
    m_entity = FindEntity(entityId);
    m_offset = {x, y, z};
    m_last.reset();
}

void UIEntityFollow::LateInFrame() {
    if (!m_entity)
        return;
    const SceneCameras cameras = SceneCameras::OfWorld();
    if (!cameras) {
        // Forgotten so that the place is worked out anew once the cameras are back, even if
        // nothing has moved.
        m_last.reset();
        return GetTransform().SetLocalPosition(Vector3(0));
    }
    const SeenPoint now(m_entity->GetHeadPosition() + m_offset, *cameras.scene);
    if (m_last && m_last->IsNear(now))
        return;
    m_last = now;
    if (const std::optional<Vector3> place = cameras.Project(now.point))
        GetTransform().SetPosition(*place);
    else
        GetTransform().SetLocalPosition(OutOfSight);
}

}
