// Where a character is: on its own feet, on a mount, on somebody else's body.

#include "client/characters/actors/ActorManager.h"
#include "client/config/SettingMgr.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/EntityZoneEffectModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/world/scene/GameSceneManager.h"
#include "client/world/ways/FlyManager.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

using Common::ActorInstance;
using Common::ActorManager;
using engine::Ref;
using engine::Vector3;

namespace {

CharacterEntity* FindCharacter(std::int32_t entityId) {
    return EntityManager::GetInstance().GetEntity<CharacterEntity>(entityId);
}

// The camera follows this body from now on, when it is the player's.
void FollowWithCamera(CharacterEntity& rider, const Ref<ActorInstance>& body) {
    auto* const user = dynamic_cast<UserEntity*>(&rider);
    if (user && body)
        user->SetPivotTran(body->GetTransform(), 0);
}

}

// Riding.

bool CharacterEntity::isRiding() const {
    return m_ride.isMulti || m_MountModule->riding();
}

bool CharacterEntity::isRealRiding() const {
    return m_ride.isMulti || m_MountModule->realRiding();
}

int CharacterEntity::rideType() const {
    return m_ride.isMulti ? m_ride.type : m_MountModule->rideType();
}

Common::ERideState CharacterEntity::RideState() const {
    if (isRealRiding())
        return Common::ERideState::Riding;
    return isFlyingNormal() ? Common::ERideState::Flying : Common::ERideState::OnFoot;
}

void CharacterEntity::SetRiding(std::int32_t mountId, bool silence, int seatId, int rideRoleCount) {
    m_MountModule->SetRiding(mountId, silence, seatId, rideRoleCount);
}

void CharacterEntity::OnUpdateMountRideNum(int rideRoleCount) {
    m_MountModule->OnUpdateMountRideNum(rideRoleCount);
}

void CharacterEntity::OnRideMount() {
    if (IsUser())
        CallLuaMethodManager::OnUserRideMount();
}

void CharacterEntity::OnRestMount() {
    if (IsUser() && isRiding())
        CallLuaMethodManager::OnUserRestMount();
}

float CharacterEntity::GetMagicWeaponHeight() const {
    return m_MountModule->GetMagicWeaponHeight();
}

void CharacterEntity::SetMultiMountRide(std::int32_t driverEntityId, const std::string& stickBone, bool changeData) {
    if (changeData && m_ride.driver != driverEntityId)
        SetMultiMountRest(m_ride.driver);
    m_ride.driver = driverEntityId;
    CharacterEntity* const driver = FindCharacter(driverEntityId);
    if (!driver || !driver->isRiding())
        return;
    MountModule& mount = driver->mountModule();
    if (driver != this) {
        const Ref<ActorInstance> body = entityDisplay().ActorInstance();
        const Ref<Common::CharacterInstance> seat = mount.mountInstance();
        if (!body || !seat)
            return;
        if (seat->IsInstanceAttach(body))
            seat->UnattachInstance(body);
        constexpr bool Immediately = true;
        seat->AttachActorInstance(body, stickBone, Vector3(0), {}, Immediately);
        if (mount.GetMountScale() != 1)
            body->SetScale(mount.GetMountScale());
        if (changeData)
            mount.MultiAttach(entityID(), stickBone);
        FollowWithCamera(*this, seat);
    }
    m_ride.isMulti = true;
    m_ride.type = mount.rideType();
    m_MountModule->RelayAnim();
}

void CharacterEntity::SetMultiMountRest(std::int32_t driverEntityId, bool changeData) {
    GetOff(driverEntityId == entityID() ? this : FindCharacter(driverEntityId), changeData);
}

void CharacterEntity::GetOff(CharacterEntity* driver, bool changeData) {
    // Also while the driver is on foot: he would take him along the next time.
    if (changeData) {
        m_ride.driver = 0;
        if (driver && driver != this)
            driver->mountModule().MultiUnAttach(entityID());
    }
    if (!std::exchange(m_ride.isMulti, false))
        return;
    const Ref<ActorInstance> body = entityDisplay().ActorInstance();
    if (driver == this || !body)
        return;

    // A driver who is gone, or has got off, has left the body somewhere; it comes back all the same.
    Vector3 place = position();
    if (driver) {
        place = driver->position();
        if (const Ref<Common::CharacterInstance> seat = driver->mountModule().mountInstance()) {
            seat->UnattachInstance(body);
            body->SetRotation(seat->GetTransform().Rotation());
        }
    }
    SetPosition(place);
    body->SetScale(1);
    m_BuffModule->ActionBuffScale();
    m_MoveModule->OnStand();
    m_MountModule->RelayAnim();
    FollowWithCamera(*this, curInstance());
}

// The head.

Vector3 CharacterEntity::GetHeadPosition() {
    if (m_ride.isMulti)
        return GetMultiHeadPosition();
    if (m_MountModule->riding())
        return m_MountModule->GetHeadPosition();
    Vector3 head = BaseEntity::GetHeadPosition();
    if (isFlying())
        head.y += FlyManager::GetInstance().HeadHeight();
    return head;
}

Vector3 CharacterEntity::GetMultiHeadPosition() {
    const Ref<ActorInstance> body = entityDisplay().ActorInstance();
    if (!body)
        return Vector3(0);
    const CharacterEntity* const driver = FindCharacter(m_ride.driver);
    if (!driver)
        return BaseEntity::GetHeadPosition();
    Vector3 head = body->GetTransform().Position();
    head.y = driver->mountModule().GetHeadPosition().y;
    return head;
}

// Another body on this one.

void CharacterEntity::OnEntityAttach(std::int32_t entityId, const std::string& attachedBone,
                                     const std::string& attachBone) {
    if (!entityDisplay().isReady() || !FindCharacter(entityId))
        return;
    m_attachment = {entityId, attachedBone, attachBone};
    AttachTemp();
}

void CharacterEntity::AttachTemp() {
    const CharacterEntity* const other = FindCharacter(m_attachment.entity);
    if (other && other->entityDisplay().isReady() && entityDisplay().isReady()) {
        entityDisplay().ActorInstance()->AttachActorInstance(
            other->entityDisplay().ActorInstance(), m_attachment.attachedBone, Vector3(0), m_attachment.attachBone);
    }
}

void CharacterEntity::UnAttachTemp() {
    const CharacterEntity* const other = FindCharacter(m_attachment.entity);
    if (other && other->entityDisplay().isReady() && entityDisplay().isReady())
        entityDisplay().ActorInstance()->UnattachInstance(other->entityDisplay().ActorInstance());
}

void CharacterEntity::OnEntityUnAttach() {
    UnAttachTemp();
    const CharacterEntity* const other = FindCharacter(m_attachment.entity);
    m_attachment = {};
    if (!other || !other->entityDisplay().isReady())
        return;
    const Ref<ActorInstance> body = other->entityDisplay().ActorInstance();
    ActorManager::GetInstance().AddToRoot(body);
    body->GetTransform().SetPosition(other->position());
    body->SetLogicScale(1);
    body->SetScale(1);
}

void CharacterEntity::SetAttachBoneParam(const std::string& boneName, Vector3 pos, Vector3 rot, Vector3 scale) {
    if (const auto body = entityDisplay().ActorInstance().As<Common::CharacterInstance>())
        body->SetAttachBoneParam(boneName, pos, rot, scale);
}

// Its place.

engine::AreaMask CharacterEntity::pathLayer() const {
    return BaseEntity::pathLayer() | engine::AreaMask::Of(isFlying() ? int(LayerUtils::AreaFly) : -1);
}

void CharacterEntity::SetPosition(Vector3 pos, bool markLogicPos) {
    OnPosChangBefore(pos);
    OnlySetPosition(pos, markLogicPos);
    if (IsUser())
        GameSceneManager::GetInstance().SetUserPosition(pos);
    if (!isControlled())
        ActionMoveTo();
}

void CharacterEntity::ForceSetPostion(Vector3 pos) {
    if (IsUser())
        GameSceneManager::GetInstance().SetUserPosition(pos);
    OnlySetPosition(pos);
    ForceActionMoveTo();
}

void CharacterEntity::ActionMoveTo() {
    if (const Ref<ActorInstance> body = curInstance())
        body->GetTransform().SetPosition(position());
}

bool CharacterEntity::MoveToPosition(Vector3 target, Vector3 forward) {
    return m_MoveModule->ClientSetEntityMoveData(target, forward);
}

void CharacterEntity::ForceMove2Position(Vector3 target, float forceTime, int moveType, int easeType) {
    m_MoveModule->ServerForceMove(target, forceTime, moveType, easeType);
}

void CharacterEntity::InitEntity3DInfo(Vector3 position, Vector3 forward) {
    m_MoveModule->OnStand();
    const float speed = pbEntityData()->speed();
    if (speed >= Utils::C_FLOAT_MIN_VALUE && !IsMyEntity())
        m_MoveModule->ServerSetEntityMoveData(position, forward, speed, Vector3(0));
}

void CharacterEntity::SetServerMoveData(Vector3 position, float angle, float speed, Vector3 flyDirection) {
    m_MoveModule->ServerSetEntityMoveData(position, angle, speed, flyDirection);
}

void CharacterEntity::SetServerForceMovingData(Vector3 position, float angle, float speed) {
    ForceSetPostion(position);
    SetForward(Utils::RadianToVector3(angle));
    m_MoveModule->SetCurRealSpeed(speed);
}

void CharacterEntity::RefreshPosition() {
    m_MoveModule->UpdateHeight();
}

float CharacterEntity::GetPositionHeight(std::string* tag) const {
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    std::string ground;
    std::string& seen = tag ? *tag : ground;
    seen.clear();
    const bool isParade = pbEntityData() && pbEntityData()->parade();
    if (settings.UseSpecailNpcHeight(static_cast<std::int32_t>(entityType())) || isParade)
        return Utils::ComputeSpecialNPCPosHeight(logicPosition());
    const bool isByPlace = isFlying() || LoginManager::GetInstance().isDebug == 1 ||
                           (IsPlayerOrUser() && settings.player_height_switch()) ||
                           (IsPetEntity() && settings.pet_height_switch());
    if (isByPlace)
        return Utils::ComputePosHeight(position(), seen);
    return Utils::ComputePosHeight(logicPosition(), settings.drop_height_limit(), seen);
}

// The ground's effects.

void CharacterEntity::ChangeMoveZone(const std::string& zoneTag) {
    if (m_ZoneEffectModule)
        m_ZoneEffectModule->ChangeZone(zoneTag);
}

void CharacterEntity::ResetZoneEffectModule(bool isRegister) {
    if (!m_ZoneEffectModule)
        return;
    m_ZoneEffectModule->ResetZoneEffectInfo();
    if (isRegister && entityDisplay().isReady())
        m_ZoneEffectModule->RegisterAniEvent(*entityDisplay().ActorInstance());
}

void CharacterEntity::SetMountAniEvent() {
    if (const Ref<ActorInstance> mount = m_MountModule->mountInstance(); mount && m_ZoneEffectModule)
        m_ZoneEffectModule->RegisterAniEvent(*mount);
}

}
