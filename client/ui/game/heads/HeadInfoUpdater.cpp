/*
 * Places a bar at an entity's head and hides it when the head is lost or too far away. Init or
 * InitClient chooses whom to follow; LateInFrame then finds the head, compares it with the last
 * view and calls Place and ShowHead as needed. Visible bars are checked each frame, hidden ones at
 * intervals to save work.
 */
#include "client/ui/game/heads/HeadInfoUpdater.h"

#include "client/config/SettingMgr.h"
#include "client/entities/manager/ClientEntityManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/ui/game/heads/HeadInfoManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;
using engine::Ref;
using engine::Vector3;

namespace {

constexpr float ClientHeadHeight = 2.5f;

// Not who is hidden, for a while or because there are too many.
bool HasName(const BaseEntity& entity) {
    const EEntityShowState state = entity.entityShowState();
    return !entity.isUseFake() && state != EEntityShowState::None && state != EEntityShowState::ShowMode;
}

std::int64_t NextLook() {
    return Clock::Frame() + static_cast<std::int64_t>(Common::SettingMgr::GetInstance().head_hide_flush_interval());
}

}

void HeadInfoUpdater::Created() {
    if (const Ref<engine::Transform> effect = GetTransform().Find("layout_name/effect_obj"))
        m_effectObj = effect->GetObject();
    if (const Ref<engine::Transform> effect = GetTransform().Find("layout_name/effect_obj/effect"))
        m_effectController = effect->GetComponent<UIFxController>();
}

void HeadInfoUpdater::Init(std::int32_t entityId) {
    m_entity = FindEntity(entityId);
    // Clearing the client id keeps FindHead from falling back to an earlier client entity once the
    // server's entity is gone.
    m_clientEntity = 0;
    m_last.reset();
}

void HeadInfoUpdater::InitClient(std::int32_t SheetId) {
    const ClientEntity* const entity = ClientEntityManager::GetInstance().GetClientEntity(SheetId);
    m_entity = nullptr;
    m_clientSheet = SheetId;
    // The entity's own id is kept beside the sheet, so that the bar doesn't jump to another entity
    // that later takes the same sheet. Zero means nobody.
    m_clientEntity = entity ? entity->entityID : 0;
    m_last.reset();
}

std::optional<Vector3> HeadInfoUpdater::FindHead() const {
    if (m_entity)
        return HasName(*m_entity) ? std::optional(m_entity->GetHeadPosition()) : std::nullopt;
    if (m_clientEntity == 0)
        return {};
    const ClientEntity* const entity = ClientEntityManager::GetInstance().GetClientEntity(m_clientSheet);
    if (!entity || entity->entityID != m_clientEntity)
        return {};
    return entity->position + engine::Up * ClientHeadHeight;
}

void HeadInfoUpdater::LateInFrame() {
    if (!s_ShowHeadInfo)
        return;
    const Ref<engine::Camera> camera = engine::Camera::Main();
    const std::optional<Vector3> head = FindHead();
    if (!head) {
        // Forgotten, or a head that came back at the same point would count as unchanged and its
        // bar would stay hidden.
        m_last.reset();
        return ShowHead(false);
    }
    if (!camera)
        return;
    // If a bar is hidden at frame 100 and the interval is 10, it returns here until frame 110. The
    // loss of a head is handled above and doesn't wait.
    if (!m_bShow) {
        if (Clock::Frame() < m_nextCalcFrame)
            return;
        m_nextCalcFrame = NextLook();
    }
    const SeenPoint now(*head, *camera);
    if (m_last && m_last->IsNear(now))
        return;
    // Stored for heads out of range too, so a hidden bar isn't measured again until the view has
    // changed.
    m_last = now;
    if (now.Distance() < HeadInfoManager::GetInstance().hideDistance()) {
        Place(now);
        ShowHead(true);
    } else if (m_bShow) {
        m_nextCalcFrame = NextLook();
        ShowHead(false);
    }
}

void HeadInfoUpdater::Place(const SeenPoint& head) {
    engine::Transform& place = GetTransform();
    place.SetPosition(head.point);
    // The scale grows with distance to offset perspective: at 20 units it is twice that at 10, so
    // the bar looks equally large.
    place.SetLocalScale(Vector3(head.Distance() * HeadInfoManager::GetInstance().headIconFactor()));
    place.SetRotation(head.direction);
}

void HeadInfoUpdater::ShowHead(bool isShown) {
    // Effects are switched and played only on a change, not on each call. Hiding sets the scale to
    // 0, and Place must set it again before the bar is shown.
    if (std::exchange(m_bShow, isShown) == isShown)
        return;
    if (!isShown)
        GetTransform().SetLocalScale(Vector3(0));
    if (m_effectObj)
        m_effectObj->SetActive(isShown);
    if (isShown && m_effectController)
        m_effectController->Play(false);
}

}
