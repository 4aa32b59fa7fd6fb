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

namespace {

UserEntity* User() {
    return EntityManager::GetInstance().userEntity();
}

}

void FlyStick::Init(const Ref<Object>& root) {
    m_FlyRoot = root;
    m_finger.taken = engine::Bind<&FlyStick::OnFlySkillDragStart>(this);
    m_finger.moved = engine::Bind<&FlyStick::OnFlySkillDrag>(this);
    m_finger.released = engine::Bind<&FlyStick::OnFlySkillDragEnd>(this);
    const Ref<Object> area = ObjectCommonUtils::GetChild(root, "move/bg");
    if (const auto* const rect = area ? engine::RectTransform::Of(&area->GetTransform()) : nullptr)
        m_FlyJoystickMaxDistance = rect->Size().y / 2;
    m_finger.Add(area);

    const Ref<Object> button = ObjectCommonUtils::GetChild(root, "skill_fly");
    if (!button)
        return;
    m_finger.Add(button);
    m_FlySkillSprite = button->GetComponent<RivexSprite>();
    m_FlySkillBtn = button->GetOrAddComponent<UIFlySkillItem>();
    m_FlySkillBtn->SetCD(FlyManager::GetInstance().FlySkillCDId(), FlyManager::GetInstance().FlySkillCDTime() / 1000);
    m_FlyJoystickRestPos = button->GetTransform().LocalPosition();
    EventTriggerListener::Get(*button).onClick.Add(engine::Bind<&FlyStick::OnFlySkill>(this));
}

void FlyStick::Show(bool isFlying) const {
    if (!m_FlyRoot)
        return;
    if (isFlying && !m_FlyRoot->IsActive())
        PlaceButton(0);
    m_FlyRoot->SetActive(isFlying);
}

void FlyStick::ShowIcon() const {
    if (m_FlySkillSprite)
        m_FlySkillSprite->SetSprite(FlyManager::GetInstance().GetFlyIconConf().joycon_icon());
}

void FlyStick::OnFlySkill() const {
    UserEntity* const user = User();
    if (user && user->m_EnableManualOperation && !m_finger.IsHeld())
        user->moveModule().fly().UseSkillFly();
}

void FlyStick::OnFlySkillDragStart(Vector2) {
    m_FlySkillDragDelta = 0;
    m_CanShowFlyMsgCode = true;
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetJoystickDrag(true);
    UserEntity* const user = User();
    if (user && user->aiController()->IsFindingPath()) {
        user->StopTaskAutoTrack();
        CallLuaMethodManager::OnCallLuaMethod(ECLM_OnStopFindingPath);
    }
}

void FlyStick::OnFlySkillDrag(Vector2 movement) {
    m_FlySkillDragDelta += movement.y;
    PlaceButton(std::clamp(m_FlySkillDragDelta, -m_FlyJoystickMaxDistance, m_FlyJoystickMaxDistance));
    if (m_FlySkillDragDelta != 0)
        OnFlyingMoveStart(m_FlySkillDragDelta > 0 ? engine::Up : -engine::Up);
}

void FlyStick::OnFlyingMoveStart(Vector3 direction) {
    UserEntity* const user = User();
    if (!user || !user->m_EnableManualOperation)
        return;
    if (user->isFlyingNormal())
        user->OnFlyingMoveStart(direction);
    else if (std::exchange(m_CanShowFlyMsgCode, false))
        CallLuaMethodManager::ParseMsgCode(Fly_Cannot_UpDown);
}

void FlyStick::OnFlySkillDragEnd(bool) {
    m_FlySkillDragDelta = 0;
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetJoystickDrag(false);
    PlaceButton(0);
    if (UserEntity* const user = User())
        user->OnFlyingMoveEnd();
}

void FlyStick::PlaceButton(float height) const {
    if (m_FlySkillBtn)
        m_FlySkillBtn->GetTransform().SetLocalPosition(m_FlyJoystickRestPos + engine::Up * height);
}

}
