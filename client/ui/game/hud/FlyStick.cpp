/*
 * Turns an up or down pull on the flying button into movement, and a click on it into the flying
 * skill. Init ties the finger to the drag handlers: the start resets the sum of the pull, each
 * movement adds to it, places the button and steers, and the end puts the button back and stops
 * the flight's movement. The user is looked up at each step and may be missing at any of them.
 */
#include "client/ui/game/hud/FlyStick.h"

#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/ways/FlyManager.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector2;
using engine::Vector3;

void FlyStick::Init(const Ref<Object>& root) {
    m_flyRoot = root;
    m_finger.taken = engine::Bind<&FlyStick::OnFlySkillDragStart>(this);
    m_finger.moved = engine::Bind<&FlyStick::OnFlySkillDrag>(this);
    m_finger.released = engine::Bind<&FlyStick::OnFlySkillDragEnd>(this);
    const Ref<Object> area = ObjectCommonUtils::GetChild(root, "move/bg");
    // Half the height of the ground is the button's reach. Without the ground it stays 0: the
    // button then keeps its place, but a pull still steers.
    if (const auto* const rect = area ? engine::RectTransform::Of(&area->GetTransform()) : nullptr)
        m_flyJoystickMaxDistance = rect->Size().y / 2;
    m_finger.Add(area);

    const Ref<Object> button = ObjectCommonUtils::GetChild(root, "skill_fly");
    if (!button)
        return;
    m_finger.Add(button);
    m_flySkillSprite = button->GetComponent<RivexSprite>();
    m_flySkillBtn = button->GetOrAddComponent<UIFlySkillItem>();
    m_flySkillBtn->SetCD(FlyManager::GetInstance().FlySkillCDId(), FlyManager::GetInstance().FlySkillCDTime() / 1000);
    // PlaceButton counts from this place, so it is read before a drag can move the button.
    m_flyJoystickRestPos = button->GetTransform().LocalPosition();
    EventTriggerListener::Get(*button).onClick.Add(engine::Bind<&FlyStick::OnFlySkill>(this));
}

void FlyStick::Show(bool isFlying) const {
    if (!m_flyRoot)
        return;
    // Only a change from hidden to shown resets the button. Repeated calls would otherwise pull it
    // away from the finger.
    if (isFlying && !m_flyRoot->IsActive())
        PlaceButton(0);
    m_flyRoot->SetActive(isFlying);
}

void FlyStick::ShowIcon() const {
    if (m_flySkillSprite)
        m_flySkillSprite->SetSprite(FlyManager::GetInstance().GetFlyIconConf().joycon_icon());
}

void FlyStick::OnFlySkill() const {
    UserEntity* const user = FindUser();
    if (user && user->m_EnableManualOperation && !m_finger.IsHeld())
        user->moveModule().fly().UseSkillFly();
}

void FlyStick::OnFlySkillDragStart(Vector2) {
    m_flySkillDragDelta = 0;
    m_canShowFlyMsgCode = true;
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetJoystickDrag(true);
    UserEntity* const user = FindUser();
    // Pulling by hand takes over from automatic path finding, and the scripts are told of it.
    if (user && user->aiController()->IsFindingPath()) {
        user->StopTaskAutoTrack();
        CallLuaMethodManager::OnCallLuaMethod(ECLM_OnStopFindingPath);
    }
}

void FlyStick::OnFlySkillDrag(Vector2 movement) {
    m_flySkillDragDelta += movement.y;
    // Only the button is held to the reach, the sum is not. With a reach of 60, a pull of 100
    // shows 60, and going back by 50 shows 50 and still leads up.
    PlaceButton(std::clamp(m_flySkillDragDelta, -m_flyJoystickMaxDistance, m_flyJoystickMaxDistance));
    if (m_flySkillDragDelta != 0)
        OnFlyingMoveStart(m_flySkillDragDelta > 0 ? engine::Up : -engine::Up);
}

void FlyStick::OnFlyingMoveStart(Vector3 direction) {
    UserEntity* const user = FindUser();
    if (!user || !user->m_EnableManualOperation)
        return;
    if (user->isFlyingNormal())
        user->OnFlyingMoveStart(direction);
    else if (std::exchange(m_canShowFlyMsgCode, false))
        CallLuaMethodManager::ParseMsgCode(Fly_Cannot_UpDown);
}

void FlyStick::OnFlySkillDragEnd(bool) {
    m_flySkillDragDelta = 0;
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetJoystickDrag(false);
    PlaceButton(0);
    // Manual operation is not asked for here, because a movement begun before it was switched off
    // still has to end.
    if (UserEntity* const user = FindUser())
        user->OnFlyingMoveEnd();
}

void FlyStick::PlaceButton(float height) const {
    if (m_flySkillBtn)
        m_flySkillBtn->GetTransform().SetLocalPosition(m_flyJoystickRestPos + engine::Up * height);
}

}
