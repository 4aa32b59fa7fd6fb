// Where a character is: on its own feet, on a mount, on somebody else's body.

#include "client/config/SettingMgr.h"
#include "client/core/base/Account.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/EntityZoneEffectModule.h"
#include "client/entities/modules/LookModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/ways/FlyManager.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

using Common::ActorInstance;
using engine::Ref;
using engine::Vector3;

// Riding.

bool CharacterEntity::isRiding() const {
    return m_mountModule->IsRiding();
}

// A passenger counts as really riding whatever realRiding() says, for either answer is enough.
bool CharacterEntity::isRealRiding() const {
    return m_mountModule->IsPassenger() || m_mountModule->realRiding();
}

// Riding is asked first, so a character that is really riding is never reported as Flying, even if
// isFlyingNormal() would also hold. OnFoot is what remains when neither applies.
Common::ERideState CharacterEntity::RideState() const {
    if (isRealRiding())
        return Common::ERideState::Riding;
    return isFlyingNormal() ? Common::ERideState::Flying : Common::ERideState::OnFoot;
}

int CharacterEntity::RideType() const {
    if (isRealRiding())
        return m_mountModule->RideType();
    // With no mount really ridden the wings give the type; -1 tells the caller that there is no
    // wing module to ask.
    return m_wingModule ? m_wingModule->ride_type() : -1;
}

void CharacterEntity::OnRestMount() {
    if (IsUser() && isRiding())
        CallLuaMethodManager::OnUserRestMount();
}

// The head.

Vector3 CharacterEntity::GetHeadPosition() {
    // Sharing is asked before riding, so a character for which both hold gets the head position of
    // the shared mount.
    if (m_mountModule->IsSharing())
        return m_mountModule->GetMultiHeadPosition();
    if (m_mountModule->riding())
        return m_mountModule->GetHeadPosition();
    Vector3 head = BaseEntity::GetHeadPosition();
    // The flying height is added only to the character's own head. The heads that come from the
    // mount module are returned as they are.
    if (isFlying())
        head.y += FlyManager::GetInstance().HeadHeight();
    return head;
}

// Its place.

engine::AreaMask CharacterEntity::pathLayer() const {
    // Put together anew at each call, because the flying area belongs to it only while the
    // character flies. A mask kept across a take-off or a landing would be out of date.
    return BaseEntity::pathLayer() | engine::AreaMask::Of(isFlying() ? int(LayerUtils::AreaFly) : -1);
}

void CharacterEntity::SetPosition(Vector3 pos) {
    // The logical place goes first, so that whatever ShowAt sets off already finds the new one.
    SetLogicPosition(pos);
    ShowAt(pos);
}

void CharacterEntity::ShowAt(Vector3 pos) {
    // Has to run before the shown position changes: an override such as that of UserPetEntity
    // compares `pos` with position() to measure the step, and would find a distance of zero
    // afterwards.
    OnPosChangBefore(pos);
    SetShownPosition(pos);
    // While something else controls the character, its new place is recorded but its body is not
    // moved there.
    if (!isControlled())
        ActionMoveTo();
}

void CharacterEntity::ForceSetPostion(Vector3 pos) {
    OnlySetPosition(pos);
    // Unlike ShowAt, this does not ask isControlled(): the body is moved in any case. OnPut
    // follows once the new place is set.
    ActionMoveTo();
    m_moveModule->OnPut();
}

void CharacterEntity::ActionMoveTo() {
    // Without a body the place is only remembered. That is why the kinds call
    // SetPosition(position()) once a body is bound: it brings the new body to the remembered
    // place.
    if (const Ref<ActorInstance> body = curInstance())
        body->GetTransform().SetPosition(position());
}

bool CharacterEntity::MoveToPosition(Vector3 target, Vector3 forward) {
    return m_moveModule->ClientSetEntityMoveData(target, forward);
}

void CharacterEntity::ForceMove2Position(Vector3 target, float forceTime, int moveType, int easeType) {
    m_moveModule->ServerForceMove(target, forceTime, moveType, easeType);
}

void CharacterEntity::InitEntity3DInfo(Vector3 position, Vector3 forward) {
    // Standing comes first, so that an entity for which no movement follows is left standing. The
    // record must be there, since its speed is read without a check; a speed below
    // C_FLOAT_MIN_VALUE starts no movement.
    m_moveModule->OnStand();
    const float speed = pbEntityData()->speed();
    if (speed >= Utils::C_FLOAT_MIN_VALUE && !IsMyEntity())
        m_moveModule->ServerSetEntityMoveData(position, forward, speed, Vector3(0));
}

void CharacterEntity::SetServerMoveData(Vector3 position, float angle, float speed, Vector3 flyDirection) {
    m_moveModule->ServerSetEntityMoveData(position, angle, speed, flyDirection);
}

void CharacterEntity::SetServerForceMovingData(Vector3 position, float angle, float speed) {
    // The angle is in radians. One direction made from it serves both the facing and the movement,
    // so the two agree before the character is put in its place.
    const Vector3 direction = Utils::RadianToVector3(angle);
    SetForward(direction);
    m_moveModule->SetCurRealMove(direction, speed);
    ForceSetPostion(position);
}

float CharacterEntity::GetPositionHeight(std::string* tag) const {
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    std::string ground;
    std::string& seen = tag ? *tag : ground;
    // Emptied at once, so that a caller never reads a tag left from an earlier question. The
    // special height below returns without filling it.
    seen.clear();
    const bool isParade = pbEntityData() && pbEntityData()->parade();
    if (settings.UseSpecailNpcHeight(static_cast<std::int32_t>(entityType())) || isParade)
        return Utils::ComputeSpecialNPCPosHeight(logicPosition());
    const bool isByPlace = isFlying() || Account::Get().isDebug == 1 ||
                           (IsPlayerOrUser() && settings.player_height_switch()) ||
                           (IsPetEntity() && settings.pet_height_switch());
    // Here the shown position is measured, without a limit to the drop; in the other case it is
    // the logical position, with the limit from the settings.
    if (isByPlace)
        return Utils::ComputePosHeight(position(), seen);
    return Utils::ComputePosHeight(logicPosition(), settings.drop_height_limit(), seen);
}

// The ground's effects.

void CharacterEntity::ChangeMoveZone(const std::string& zoneTag) {
    if (m_zoneEffectModule)
        m_zoneEffectModule->ChangeZone(zoneTag);
}

void CharacterEntity::ResetZoneEffectModule() {
    if (!m_zoneEffectModule)
        return;
    m_zoneEffectModule->ResetZoneEffectInfo();
    // The reset comes before the registration, which is made with the body of this moment; without
    // a body only the reset takes place.
    if (const Ref<ActorInstance> steps = curInstance())
        m_zoneEffectModule->RegisterAniEvent(*steps);
}

}
