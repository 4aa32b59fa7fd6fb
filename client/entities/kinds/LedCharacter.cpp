/*
 * Carries out the questions and orders of a Walker by passing them to one character and to its
 * move, fly and skill modules. It keeps no state besides the character, so each answer is that of
 * the moment.
 */
#include "client/entities/kinds/LedCharacter.h"

#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"

namespace Ombrin {

using engine::Vector3;

bool LedCharacter::IsPlayersOwn() const {
    return m_entity.IsUser();
}
Vector3 LedCharacter::Place() const {
    return m_entity.position();
}
Vector3 LedCharacter::Facing() const {
    return m_entity.forward();
}
engine::AreaMask LedCharacter::WalkableAreas() const {
    return m_entity.pathLayer();
}
float LedCharacter::WalkingSpeed() const {
    return m_entity.moveModule().movingSpeed();
}
bool LedCharacter::MayWalk() const {
    return m_entity.CanManualMove();
}
bool LedCharacter::StepTo(Vector3 place, Vector3 direction) {
    return m_entity.MoveToPosition(place, direction);
}
void LedCharacter::Stand() {
    m_entity.moveModule().OnStand();
}
PBProto::EFlyStateType LedCharacter::FlyState() const {
    return m_entity.flyStatus();
}
void LedCharacter::TakeOff() {
    m_entity.SetFlyStatus(EFlyStateType::EFlyState_Fly, {.climbs = false});
}
void LedCharacter::UseFlySkill() {
    m_entity.moveModule().fly().UseSkillFly(false, false);
}
void LedCharacter::EndFlySkill() {
    m_entity.moveModule().fly().ForceStopFlySkill();
}
void LedCharacter::Ride() {
    // Mounting is left to the scripts, and only for the user's own character. For another one,
    // such as a pet, the order has no effect.
    if (m_entity.IsUser())
        CallLuaMethodManager::OnUserRideMount();
}
void LedCharacter::Land() {
    m_entity.moveModule().fly().CheckBattle2Ground();
}
void LedCharacter::CastSkill(std::int32_t skillId) {
    // The skill module is optional: a character without one ignores the order.
    if (m_entity.useSkillModule())
        m_entity.useSkillModule()->UseSkillByID(skillId);
}

}
