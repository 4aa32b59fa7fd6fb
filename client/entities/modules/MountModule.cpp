#include "client/entities/modules/MountModule.h"

#include "client/characters/models/LingqiManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/base/CompanionModels.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "schema/config/animation.pb.h"
#include "schema/config/mount.pb.h"

namespace Ombrin {

using Common::ActorInstance;
using Common::ActorManager;
using Common::AttachedFxManager;
using Common::EFxType;
using Common::FindSheet;
using Common::Config::CfgMountClientInfo;
using Common::Config::CfgMountSheet;
using engine::Ref;
using engine::Vector3;

const CfgMountClientInfo& MountModule::Info() const {
    return m_state.isRiding ? m_state.sheet->client_info() : CfgMountClientInfo::default_instance();
}

int MountModule::rideType() const {
    return Info().ride_type();
}

std::int32_t MountModule::zoneEffectID() const {
    return Info().zone_effect_id();
}

float MountModule::GetMagicWeaponHeight() const {
    return Info().fabao_head_height();
}

float MountModule::moveSpeed() const {
    return m_state.sheet ? m_state.sheet->move_speed() / 1000 : 0;
}

float MountModule::GetMountScale() const {
    const float scale = Info().scale();
    return scale > 0 ? 1 / scale : 1;
}

Vector3 MountModule::GetHeadPosition() const {
    return m_OwnerEntity.position() + engine::Up * Info().head_height();
}

void MountModule::SetRiding(std::int32_t mountId, bool silence, int seatId, int rideRoleCount) {
    m_state.isSilent = silence;
    m_state.seat = seatId;
    m_state.riders = rideRoleCount;
    if (mountId == m_state.id)
        return;
    const bool getsOff = mountId == 0;
    ReleaseMount(getsOff);
    m_state.id = mountId;
    if (!getsOff)
        BuildMount();
}

void MountModule::OnShowStateChange(bool disable) {
    if (disable && m_state.isRiding)
        ReleaseMount(/*mayCache=*/false);
    else if (!disable && m_state.id != 0)
        BuildMount();
}

bool MountModule::BuildMount() {
    if (m_state.isRiding)
        return true;
    const Ref<ActorInstance> rider = m_OwnerEntity.entityDisplay().ActorInstance();
    if (m_OwnerEntity.isUseFake() || !MakeBody())
        return false;
    ActorManager::GetInstance().AddToRoot(m_state.body);
    ActorInstance& mount = *m_state.body;
    mount.m_EntityID = m_OwnerEntity.entityID();
    mount.GetObject().SetName(engine::Format("mount_{0}", m_OwnerEntity.entityID()));
    mount.GetTransform().SetPosition(m_OwnerEntity.position());
    mount.SetRotation(m_OwnerEntity.rotation());
    ObjectCommonUtils::SetObjLayer(Ref(mount.GetObject()), m_OwnerEntity.layerMask(), true);
    mount.GetObject().SetActive(true);

    m_state.isRiding = true;
    if (Info().has_control_info()) {
        const auto& body = Info().control_info();
        constexpr float SkinWidth = 0;
        mount.SetControllerBound(Utils::Str2Vec3(body.center()), Utils::Str2Vec3(body.size()).x, body.height(),
                                 SkinWidth);
    }
    TakeSeat();
    if (rider && GetMountScale() != 1)
        rider->SetScale(GetMountScale());
    if (!m_state.isSilent)
        AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(Info().show_afx_id(), m_OwnerEntity.entityID());
    const EFxType type = m_OwnerEntity.IsUser()                                       ? EFxType::EFx_UserMount
                         : m_OwnerEntity.entityType() == EEntityType::Wardrobe_Player ? EFxType::EFx_UI
                                                                                      : EFxType::EFx_PlayerMount;
    AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(Info().attach_fx_id(), m_state.body, type,
                                                                  /*delay=*/0, m_OwnerEntity.layerMask());
    m_OwnerEntity.ResetZoneEffectModule(/*isRegister=*/false);
    FollowWithCamera();
    mount.AddLoadedCallback(engine::Bind<&MountModule::LoadedCallBack>(this));
    ForEachPassenger([](CharacterEntity& passenger, std::int32_t driver, const std::string& bone) {
        passenger.SetMultiMountRide(driver, bone, /*changeData=*/false);
    });
    return true;
}

bool MountModule::MakeBody() {
    const CfgMountSheet* const sheet = FindSheet<CfgMountSheet>(m_state.id);
    if (!sheet || !sheet->has_client_info())
        return false;
    if (m_state.body && std::exchange(m_state.cachedId, 0) == m_state.id)
        return true;
    ActorManager::GetInstance().RemoveActorInstance(m_state.body);
    CompanionModels::Wish wish;
    if (m_OwnerEntity.IsUser())
        wish.priority = Common::EActorPriorityType::EActorPriority_UserOwn;
    const auto model = CompanionModels::Create(sheet, wish);
    m_state.body = model.body;
    m_state.sheet = model.sheet;
    CheckNeedMiniResUpdate(model.missing);
    return static_cast<bool>(model.body);
}

void MountModule::TakeSeat() {
    constexpr Vector3 NoOffset{0};
    constexpr bool Immediately = true;
    m_state.body->AttachActorInstance(m_OwnerEntity.entityDisplay().ActorInstance(), GetStickBone(), NoOffset,
                                      Info().creature_stickbone(), Immediately);
}

void MountModule::LoadedCallBack(bool success) {
    if (!success || !m_state.isRiding)
        return;
    if (m_OwnerEntity.IsUser())
        m_OwnerEntity.SetMountAniEvent();
    m_state.isLoaded = true;
    RelayAnim();
}

void MountModule::FollowWithCamera() {
    auto* const user = dynamic_cast<UserEntity*>(&m_OwnerEntity);
    const Ref<ActorInstance> body = m_OwnerEntity.curInstance();
    if (user && body)
        user->SetPivotTran(body->GetTransform(), 0);
}

void MountModule::RelayAnim() {
    AnimatorStateManager& animator = m_OwnerEntity.stateManager().animator();
    animator.ResetCurStateLayer();
    animator.ReplayAni();
}

void MountModule::ReleaseMount(bool mayCache) {
    if (!m_state.isRiding)
        return;
    ForEachPassenger([](CharacterEntity& passenger, std::int32_t driver, const std::string&) {
        passenger.SetMultiMountRest(driver, /*changeData=*/false);
    });
    const std::int32_t hideEffects = Info().hide_afx_id();
    const bool wasScaled = GetMountScale() != 1;
    m_state.isRiding = m_state.isLoaded = false;
    CheckNeedMiniResUpdate({});
    if (const Ref<ActorInstance> rider = m_OwnerEntity.entityDisplay().ActorInstance()) {
        m_state.body->UnattachInstance(rider);
        rider->SetRotation(m_state.body->GetTransform().Rotation());
        rider->GetTransform().SetPosition(m_OwnerEntity.position());
        if (wasScaled)
            rider->SetScale(1);
        m_OwnerEntity.buffModule().ActionBuffScale();
    }
    if (!m_state.isSilent)
        AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(hideEffects, m_OwnerEntity.entityID());
    if (mayCache && EntityManager::GetInstance().mountCacheSwtich) {
        AttachedFxManager::GetInstance().RemoveActorFx(*m_state.body);
        m_state.cachedId = m_state.id;
        m_state.body->GetTransform().SetParent(&ActorManager::GetInstance().displayCacheTran());
    } else {
        ActorManager::GetInstance().RemoveActorInstance(std::exchange(m_state.body, nullptr));
        m_state.sheet = nullptr;
    }
    m_OwnerEntity.ResetZoneEffectModule(/*isRegister=*/true);
    FollowWithCamera();
    RelayAnim();
}

void MountModule::OnMiniResUpdateComplete(bool isSuccess) {
    if (!isSuccess)
        return;
    ReleaseMount(/*mayCache=*/false);
    BuildMount();
}

void MountModule::Clear() {
    ActorManager::GetInstance().RemoveActorInstance(m_state.body);
    BaseEntityModule::Clear();
    m_state = {};
}

std::string MountModule::SeatBone(const Common::Config::CfgMountSeatInfo& seats, int seatId, int riders) {
    for (const Common::Config::CfgMountSeat& seat : seats.seat()) {
        if (seat.seat_id() != seatId)
            continue;
        for (const Common::Config::CfgMountSeatShowInfo& special : seat.show_info()) {
            if (riders > 0 && special.ride_role_num() == riders)
                return special.stick_bone();
        }
        return seat.stick_bone();
    }
    return {};
}

std::string MountModule::GetStickBone() const {
    return m_state.seat == 0 ? Info().mount_stickbone()
                             : SeatBone(m_state.sheet->seat_info(), m_state.seat, m_state.riders);
}

void MountModule::OnUpdateMountRideNum(int rideRoleCount) {
    if (!m_state.isRiding || m_OwnerEntity.isUseFake() || rideRoleCount == m_state.riders)
        return;
    m_state.riders = rideRoleCount;
    if (const Ref<ActorInstance> rider = m_OwnerEntity.entityDisplay().ActorInstance()) {
        m_state.body->UnattachInstance(rider);
        TakeSeat();
    }
}

void MountModule::OnUpdateMountHeight(float deltaTime) {
    const float ground = m_OwnerEntity.moveModule().groundHeight();
    const float height = m_OwnerEntity.position().y;
    if (!m_state.isRiding || Utils::floatEqual(height, ground))
        return;
    constexpr float Unseen = 0.05f;
    const bool isAtOnce = m_OwnerEntity.pbEntityData()->parade();
    m_OwnerEntity.SetPositionY(isAtOnce ? ground : MoveRules::FollowGround(height, ground, deltaTime, Unseen));
    m_OwnerEntity.ActionMoveTo();
}

float MountModule::GetCurPlayAniSpeedRate(const std::string& aniName) const {
    using Common::Config::CfgAniSpeedSheet;
    const auto* const speeds = FindSheet<CfgAniSpeedSheet>(Info().anim_speed_id());
    if (!speeds)
        return 1;
    const auto named = std::find_if(speeds->info().rbegin(), speeds->info().rend(),
                                    [&](const auto& info) { return info.ani_name() == aniName; });
    if (named == speeds->info().rend())
        return 1;
    return named->ani_speed() == 0 ? 0 : m_OwnerEntity.moveModule().movingSpeed() / named->ani_speed();
}

void MountModule::PlayMountAction() const {
    if (m_state.body && !LingqiManager::MountBornAnim().empty())
        m_state.body->PlayAnimation(LingqiManager::MountBornAnim());
}

void MountModule::MultiAttach(std::int32_t entityId, const std::string& stickBone) {
    for (Passenger& passenger : m_state.passengers) {
        if (passenger.entity == entityId) {
            passenger.bone = stickBone;
            return;
        }
    }
    m_state.passengers.push_back({entityId, stickBone});
}

void MountModule::MultiUnAttach(std::int32_t entityId) {
    std::erase_if(m_state.passengers, [&](const Passenger& passenger) { return passenger.entity == entityId; });
}

void MountModule::ForEachPassenger(void (*act)(CharacterEntity&, std::int32_t, const std::string&)) {
    for (const Passenger& passenger : std::vector(m_state.passengers)) {
        if (auto* const entity = EntityManager::GetInstance().GetEntity<CharacterEntity>(passenger.entity))
            act(*entity, m_OwnerEntity.entityID(), passenger.bone);
    }
}

}
