#include "client/ui/game/heads/UIEntityFollow.h"

#include "client/entities/manager/EntityManager.h"

using engine::Vector3;

namespace Ombrin {

void UIEntityFollow::Init(std::int32_t entityId, float x, float y, float z) {
    m_Entity = EntityManager::GetInstance().GetEntity(entityId);
    m_Offset = {x, y, z};
    m_last.reset();
}

void UIEntityFollow::LateInFrame() {
    if (!m_Entity)
        return;
    const SceneCameras cameras = SceneCameras::OfWorld();
    if (!cameras) {
        m_last.reset();
        return GetTransform().SetLocalPosition(Vector3(0));
    }
    const SeenPoint now(m_Entity->GetHeadPosition() + m_Offset, *cameras.scene);
    if (m_last && m_last->IsNear(now))
        return;
    m_last = now;
    if (const std::optional<Vector3> place = cameras.Project(now.point))
        GetTransform().SetPosition(*place);
    else
        GetTransform().SetLocalPosition(OutOfSight);
}

}
