/*
 * Lets the player aim a roll by holding a button and pulling, and asks for the skill when the
 * finger lets go. The press decides whether the roll can be used, and the later steps go by that
 * decision. Dragging only sums the pull and places the knob, while Update turns a bone of the body
 * by the camera's present view, so the aim stays right if the camera turns under a resting finger.
 * Every end removes the effects and hides the stick, but only the finger's own release sends a
 * request.
 */
#include "client/ui/game/hud/RollStick.h"

#include "client/characters/actors/ActorInstance.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/FightSettingConfigManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/ui/game/hud/SkillSlots.h"
#include "client/world/camera/CameraControl.h"
#include "engine/ui/RectTransform.h"

namespace Ombrin {

using Common::AttachedFxManager;
using engine::Vector2;
using engine::Vector3;

namespace {

engine::Quaternion View() {
    const CameraControl* const camera = CameraControl::Instance();
    return camera && camera->mainCamera() ? camera->mainCamera()->GetTransform().Rotation() : engine::NoRotation;
}

}

void RollStick::Init(const engine::Ref<engine::Object>& roll) {
    m_finger.taken = engine::Bind<&RollStick::OnSkillRollPressDown>(this);
    m_finger.moved = engine::Bind<&RollStick::OnSkillRollDrag>(this);
    m_finger.released = engine::Bind<&RollStick::OnSkillRollPressUp>(this);
    m_finger.Add(ObjectCommonUtils::GetChild(roll, "Button"));
    m_rollJoyConObj = ObjectCommonUtils::GetChild(roll, "joycon");
    m_rollJoyConTouch = ObjectCommonUtils::GetChildComponent<engine::Transform>(roll, "joycon/bg/touch");
    if (const auto* const rect =
            m_rollJoyConObj ? engine::RectTransform::Of(&m_rollJoyConObj->GetTransform()) : nullptr)
        m_rollJoyConMaxDistance = rect->Size().x;
    ShowJoyCon(false);
}

Vector3 RollStick::Direction(Vector2 pull, engine::Quaternion view) {
    // The pull is turned from the camera's plane into the world, and its height is then dropped.
    // For a camera that looks along z and 45 degrees down, a pull straight up becomes about (0,
    // 0.71, 0.71) and leaves (0, 0, 0.71), so the result need not have length 1.
    const Vector3 direction = view * Vector3(engine::Normalized(pull), 0);
    return {direction.x, 0, direction.z};
}

void RollStick::OnSkillRollPressDown(Vector2) {
    const UserEntity* const user = FindUser();
    m_canUseRollSkill = user && user->useSkillModule()->CanUseSkillBySlot(HudSkills::Roll);
    if (!m_canUseRollSkill)
        return;
    ShowJoyCon(true);
    m_rollEffectIDList = AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(
        FightSettingConfigManager::GetInstance().GetRollAfxID(), user->entityID());
}

void RollStick::OnSkillRollDrag(Vector2 movement) {
    if (!m_canUseRollSkill)
        return;
    m_rollJoyConDragDelta += movement;
    const Vector2 pull = m_rollJoyConDragDelta;
    const bool isFar = Utils::fastApproxDeltaDistance(pull.x, pull.y) > m_rollJoyConMaxDistance;
    // The sum itself is not cut, so a finger coming back from beyond the edge moves the knob only
    // once it is within reach again.
    PlaceTouch(isFar ? engine::Normalized(pull) * m_rollJoyConMaxDistance : pull);
}

void RollStick::Update() const {
    const UserEntity* const user = m_canUseRollSkill ? FindUser() : nullptr;
    const auto body = user ? user->curInstance() : nullptr;
    const Vector3 direction = Direction(m_rollJoyConDragDelta, View());
    // Without a pull there is no direction to show, and the bone is left as it is.
    if (!body || !body->actorObj() || direction == Vector3(0))
        return;
    if (const auto bone = body->GetBoneByIndex(EBoneType::Custom3))
        bone->SetForward(direction);
}

void RollStick::OnSkillRollPressUp(bool isByFinger) {
    for (const std::int32_t effect : std::exchange(m_rollEffectIDList, {}))
        AttachedFxManager::GetInstance().RemoveActorFxByRuntimeID(effect);
    // Reading and clearing the pull in one step lets the next press start from 0. The view is that
    // of the release, not of the press.
    const Vector3 direction = Direction(std::exchange(m_rollJoyConDragDelta, Vector2(0)), View());
    ShowJoyCon(false);
    const UserEntity* const user = FindUser();
    // The exchange stands first so that the flag is cleared even if the finger was taken away or
    // the user is gone. A press without a pull still sends the request.
    if (std::exchange(m_canUseRollSkill, false) && isByFinger && user)
        user->useSkillModule()->SendUseSkillRequestBySlot(HudSkills::Roll, 0, 0, Utils::Vector3ToAngle(direction));
}

void RollStick::ShowJoyCon(bool isShown) const {
    PlaceTouch(Vector2(0));
    if (m_rollJoyConObj)
        m_rollJoyConObj->SetActive(isShown);
}

void RollStick::PlaceTouch(Vector2 place) const {
    if (m_rollJoyConTouch)
        m_rollJoyConTouch->SetLocalPosition({place, 0});
}

}
