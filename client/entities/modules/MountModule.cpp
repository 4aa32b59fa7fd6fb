/*
 * Keeps the mount a character should ride apart from the one that is there, and finds the seat a
 * rider takes. The setters note what is wanted and call LookModule's Update, which drives the rest
 * in a fixed order: Update swaps the model and hands back the old one, FindSeat places the owner,
 * UpdateRiders moves the others, and Finish then caches or removes the old model. A passenger
 * knows his driver by id, and the mount finds its passengers by searching for that id.
 */
#include "client/entities/modules/MountModule.h"

#include "client/characters/models/LingqiManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/base/CompanionModels.h"
#include "client/entities/kinds/CharacterEntity.h"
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
    return m_state.sheet ? m_state.sheet->client_info() : CfgMountClientInfo::default_instance();
}

// Another's mount goes before its own, but counts only while the driver has one; until then its
// own mount serves. Of the driver only his own mount is looked at, so two who name each other as
// driver do not send the search round in a circle.
const MountModule* MountModule::Under() const {
    const std::int32_t self = m_ownerEntity.entityID();
    const auto* const driver = m_state.driver == 0 || m_state.driver == self ? nullptr : FindCharacter(m_state.driver);
    if (driver && driver->mountModule().riding())
        return &driver->mountModule();
    return riding() ? this : nullptr;
}

int MountModule::RideType() const {
    return Under() ? Under()->Info().ride_type() : 0;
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

// A mount of scale 2 gives 0.5; a scale of 0 or less counts as 1.
float MountModule::GetMountScale() const {
    const float scale = Info().scale();
    return scale > 0 ? 1 / scale : 1;
}

Vector3 MountModule::GetHeadPosition() const {
    return m_ownerEntity.position() + engine::Up * Info().head_height();
}

Vector3 MountModule::GetMultiHeadPosition() const {
    const Ref<ActorInstance> body = m_ownerEntity.entityDisplay().ActorInstance();
    if (!body)
        return Vector3(0);
    Vector3 head = body->GetTransform().Position();
    // The place is that of its own body, the height that of the mount's owner.
    head.y = Under()->GetHeadPosition().y;
    return head;
}

void MountModule::SetRiding(std::int32_t mountId, RideManner manner) {
    m_state.manner = manner;
    m_state.id = mountId;
    m_ownerEntity.lookModule().Update();
}

void MountModule::OnUpdateMountRideNum(int rideRoleCount) {
    m_state.manner.riders = rideRoleCount;
    m_ownerEntity.lookModule().Update();
}

void MountModule::RideWith(std::int32_t driver, const std::string& stickBone) {
    m_state.driver = driver;
    m_state.driversBone = stickBone;
    m_ownerEntity.lookModule().Update();
}

void MountModule::LeaveDriver() {
    RideWith(0, {});
}

// No list of riders is kept; the characters are searched for those who name this driver. The owner
// is left out, since he may be noted as his own driver.
template <class Function>
void MountModule::ForEachRider(Function function) const {
    EntityManager::GetInstance().ForEach<CharacterEntity>([&](CharacterEntity& rider) {
        if (&rider != &m_ownerEntity && rider.mountModule().m_state.driver == m_ownerEntity.entityID())
            function(rider);
    });
}

MountModule::Change MountModule::Update() {
    // Out of sight nothing is wanted while m_state.id stays, so the mount comes back by itself
    // afterwards.
    const std::int32_t wanted = m_ownerEntity.isUseFake() ? 0 : m_state.id;
    if (wanted == m_state.shownId)
        return {};
    Change change;
    change.left = std::exchange(m_state.body, nullptr);
    change.leftSheet = std::exchange(m_state.sheet, nullptr);
    // Noted also when Build fails, so that it is not tried again every frame.
    change.leftId = std::exchange(m_state.shownId, wanted);
    m_state.isLoaded = false;
    CheckNeedMiniResUpdate({});
    change.hasCome = wanted != 0 && Build();
    return change;
}

void MountModule::UpdateRiders() {
    ForEachRider([](CharacterEntity& rider) { rider.lookModule().Update(); });
}

void MountModule::Finish(const Change& change) {
    const auto show = [this](std::int32_t effects) {
        if (!m_state.manner.isSilent)
            AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(effects, m_ownerEntity.entityID());
    };
    if (change.left) {
        show(change.leftSheet->client_info().hide_afx_id());
        // Mount 5 of an owner who goes out of sight leaves with m_state.id still 5 and is removed;
        // only after SetRiding(0) may it be kept.
        const bool hasGotOff = m_state.id == 0;
        if (hasGotOff && EntityManager::GetInstance().mountCacheSwtich) {
            AttachedFxManager::GetInstance().RemoveActorFx(*change.left);
            change.left->GetTransform().SetParent(&ActorManager::GetInstance().displayCacheTran());
            // The place is free: MakeBody emptied it before this model came.
            m_state.cached = {change.leftId, change.leftSheet, change.left};
        } else {
            ActorManager::GetInstance().RemoveActorInstance(change.left);
        }
    }
    if (change.hasCome)
        show(Info().show_afx_id());
}

LookModule::Seat MountModule::FindSeat() const {
    const MountModule* const mount = Under();
    if (!mount)
        return {};
    if (mount == this)
        return {.carrier = m_state.body,
                .bone = GetStickBone(),
                .anchor = Info().creature_stickbone(),
                .scale = GetMountScale()};
    // The driver marks a seat on another's mount. LookModule reads it when the passenger leaves,
    // to put him where the driver is unless his own movement resumes.
    return {.carrier = mount->m_state.body,
            .bone = m_state.driversBone,
            .scale = mount->GetMountScale(),
            .driver = m_state.driver};
}

bool MountModule::Build() {
    if (!MakeBody())
        return false;
    // A cached model comes through here too: Finish took it from the root and removed its effects,
    // and isLoaded, cleared in Update, returns only with the callback.
    ActorManager::GetInstance().AddToRoot(m_state.body);
    ActorInstance& mount = *m_state.body;
    mount.m_EntityID = m_ownerEntity.entityID();
    mount.GetObject().SetName(engine::Format("mount_{0}", m_ownerEntity.entityID()));
    mount.GetTransform().SetPosition(m_ownerEntity.position());
    mount.SetRotation(m_ownerEntity.rotation());
    ObjectCommonUtils::SetObjLayer(Ref(mount.GetObject()), m_ownerEntity.layerMask(), true);
    if (Info().has_control_info()) {
        const auto& body = Info().control_info();
        constexpr float SkinWidth = 0;
        mount.SetControllerBound(Utils::Str2Vec3(body.center()), Utils::Str2Vec3(body.size()).x, body.height(),
                                 SkinWidth);
    }
    const EFxType type = m_ownerEntity.IsUser()                                       ? EFxType::EFx_UserMount
                         : m_ownerEntity.entityType() == EEntityType::Wardrobe_Player ? EFxType::EFx_UI
                                                                                      : EFxType::EFx_PlayerMount;
    AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(Info().attach_fx_id(), m_state.body,
                                                                  {type, m_ownerEntity.layerMask()});
    mount.AddLoadedCallback(engine::Bind<&MountModule::LoadedCallBack>(this));
    return true;
}

bool MountModule::MakeBody() {
    // The cache is emptied in any case. With 5 in it, a wish for 5 takes that model over; a wish
    // for 8 removes it and creates another.
    Cached cached = std::exchange(m_state.cached, {});
    if (cached.body && cached.id == m_state.id) {
        m_state.body = cached.body;
        m_state.sheet = cached.sheet;
        return true;
    }
    ActorManager::GetInstance().RemoveActorInstance(cached.body);
    const CfgMountSheet* const sheet = FindSheet<CfgMountSheet>(m_state.id);
    if (!sheet || !sheet->has_client_info())
        return false;
    CompanionModels::Wish wish;
    if (m_ownerEntity.IsUser())
        wish.priority = Common::EActorPriorityType::EActorPriority_UserOwn;
    const auto model = CompanionModels::Create(sheet, wish);
    m_state.body = model.body;
    m_state.sheet = model.sheet;
    CheckNeedMiniResUpdate(model.missing);
    return riding();
}

void MountModule::LoadedCallBack(bool success) {
    if (!success)
        return;
    m_state.isLoaded = true;
    m_ownerEntity.buffModule().ActionBuffScale();
    m_ownerEntity.stateManager().animator().ReplayAni();
}

void MountModule::OnMiniResUpdateComplete(bool isSuccess) {
    if (!isSuccess)
        return;
    // Makes the mount that is there look like a change, so that Update builds it anew. As
    // m_state.id stays, Finish removes the old model and does not cache it.
    m_state.shownId = 0;
    m_ownerEntity.lookModule().Update();
}

void MountModule::Clear() {
    ForEachRider([](CharacterEntity& rider) { rider.mountModule().LeaveDriver(); });
    LeaveDriver();
    BaseEntityModule::Clear();
    // Emptied before the Update, so that the owner finds no seat and has left the body when it is
    // removed below. Update then sees no change of mount, so Finish does not run and the removal
    // is done here.
    const State left = std::exchange(m_state, {});
    m_ownerEntity.lookModule().Update();
    ActorManager::GetInstance().RemoveActorInstance(left.body);
    ActorManager::GetInstance().RemoveActorInstance(left.cached.body);
}

std::string MountModule::SeatBone(const Common::Config::CfgMountSeatInfo& seats, int seatId, int riders) {
    for (const Common::Config::CfgMountSeat& seat : seats.seat()) {
        if (seat.seat_id() != seatId)
            continue;
        // A seat on bone A with an entry for 3 riders on bone B gives B for 3 and A for 2. The
        // test for more than 0 keeps a count of 0 from matching an entry whose number is 0.
        for (const Common::Config::CfgMountSeatShowInfo& special : seat.show_info()) {
            if (riders > 0 && special.ride_role_num() == riders)
                return special.stick_bone();
        }
        return seat.stick_bone();
    }
    return {};
}

std::string MountModule::GetStickBone() const {
    return m_state.manner.seat == 0 ? Info().mount_stickbone()
                                    : SeatBone(m_state.sheet->seat_info(), m_state.manner.seat, m_state.manner.riders);
}

void MountModule::OnUpdateMountHeight(float deltaTime) {
    const float ground = m_ownerEntity.moveModule().groundHeight();
    const float height = m_ownerEntity.position().y;
    if (!riding() || Utils::floatEqual(height, ground))
        return;
    constexpr float Unseen = 0.05f;
    const bool isAtOnce = m_ownerEntity.pbEntityData()->parade();
    m_ownerEntity.SetPositionY(isAtOnce ? ground : MoveRules::FollowGround(height, ground, deltaTime, Unseen));
    m_ownerEntity.ActionMoveTo();
}

float MountModule::GetCurPlayAniSpeedRate(const std::string& aniName) const {
    using Common::Config::CfgAniSpeedSheet;
    const auto* const speeds = FindSheet<CfgAniSpeedSheet>(Info().anim_speed_id());
    if (!speeds)
        return 1;
    // Searched from the back, so of two entries with one name the later counts.
    const auto named = std::find_if(speeds->info().rbegin(), speeds->info().rend(),
                                    [&](const auto& info) { return info.ani_name() == aniName; });
    if (named == speeds->info().rend())
        return 1;
    // Moving at 6 with an ani_speed of 4 plays at 1.5; an ani_speed of 0 gives 0 and spares the
    // division.
    return named->ani_speed() == 0 ? 0 : m_ownerEntity.moveModule().movingSpeed() / named->ani_speed();
}

// Plays on the owner's own mount, not on the one he sits on as a passenger.
void MountModule::PlayMountAction() const {
    if (m_state.body && !LingqiManager::MountBornAnim().empty())
        m_state.body->PlayAnimation(LingqiManager::MountBornAnim());
}

}
