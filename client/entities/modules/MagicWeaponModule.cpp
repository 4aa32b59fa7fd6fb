/*
 * Builds the model of a character's magic weapon and moves it towards a place at one of the
 * owner's bones. ChangeMagicWeapon releases the old model and builds the new one; a weapon that is
 * taken off may be kept as a cached body for the next time it is put on. OnUpdate first settles
 * whether it is shown, then whether it idles, and only a weapon that does not idle changes its
 * position. Turning and the timed action come after that in either case.
 */
#include "client/entities/modules/MagicWeaponModule.h"

#include "client/characters/models/LingqiManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/base/CompanionModels.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "schema/config/fabao.pb.h"

namespace Ombrin {

using Common::ActorManager;
using Common::FindSheet;
using Common::Config::CfgFabaoClientInfo;
using Common::Config::CfgFabaoSheet;
using engine::Vector3;

namespace {

constexpr float SamePlace = 0.01f;

}

const CfgFabaoClientInfo& MagicWeaponModule::Info() const {
    return m_state.sheet ? m_state.sheet->client_info() : CfgFabaoClientInfo::default_instance();
}

void MagicWeaponModule::ChangeMagicWeapon(std::int32_t id) {
    if (id == m_state.id)
        return;
    // With weapon 7 taken off and kept, putting 7 on again skips the release and BuildMagicWeapon
    // finds its body; putting on 9 releases it.
    if (id == 0 || id != m_state.cachedId)
        ReleaseMagicWeapon(id);
    m_state.id = id;
    if (id != 0)
        BuildMagicWeapon();
}

bool MagicWeaponModule::BuildMagicWeapon() {
    const auto* const sheet = FindSheet<CfgFabaoSheet>(m_state.id);
    if (!m_ownerEntity.entityDisplay().isReady() || !sheet || !sheet->has_client_info())
        return false;
    if (!m_state.body || std::exchange(m_state.cachedId, 0) != m_state.id) {
        ActorManager::GetInstance().RemoveActorInstance(m_state.body);
        CompanionModels::Wish wish;
        if (m_ownerEntity.IsUser())
            wish.priority = Common::EActorPriorityType::EActorPriority_UserOwn;
        wish.isFake = !IsShown();
        const auto model = CompanionModels::Create(sheet, wish);
        m_state.body = model.body;
        m_state.sheet = model.sheet;
        CheckNeedMiniResUpdate(model.missing);
    }
    if (!m_state.body)
        return false;
    // A kept body comes through here too, for the release took it from the root and removed its
    // effects.
    ActorManager::GetInstance().AddToRoot(m_state.body);
    engine::Object& holder = m_state.body->GetObject();
    holder.SetName(engine::Format("fabao_{0}", m_ownerEntity.entityID()));
    ObjectCommonUtils::SetObjLayer(engine::Ref(holder), m_ownerEntity.layerMask(), true);
    holder.SetActive(true);
    Common::AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(
        Info().afx_id(), m_state.body, {m_ownerEntity.FxType(), m_ownerEntity.layerMask()});
    return true;
}

// One that is only taken off is kept.
void MagicWeaponModule::ReleaseMagicWeapon(std::int32_t nextId) {
    CheckNeedMiniResUpdate({});
    // Following, idling and the timed action start afresh; being put aside outlasts a change of
    // weapon.
    State next{.id = nextId, .isPutAside = m_state.isPutAside};
    if (m_state.body && nextId == 0 && EntityManager::GetInstance().fabaoCacheSwtich) {
        Common::AttachedFxManager::GetInstance().RemoveActorFx(*m_state.body);
        m_state.body->GetTransform().SetParent(&ActorManager::GetInstance().displayCacheTran());
        next.cachedId = m_state.id;
        next.body = m_state.body;
        next.sheet = m_state.sheet;
    } else {
        ActorManager::GetInstance().RemoveActorInstance(m_state.body);
    }
    m_state = std::move(next);
}

void MagicWeaponModule::Clear() {
    ActorManager::GetInstance().RemoveActorInstance(m_state.body);
    BaseEntityModule::Clear();
    m_state = {};
}

void MagicWeaponModule::OnMiniResUpdateComplete(bool isSuccess) {
    if (!isSuccess)
        return;
    // A next id other than 0 has the body removed, not kept, so that a new one is built.
    ReleaseMagicWeapon(m_state.id);
    BuildMagicWeapon();
}

void MagicWeaponModule::ChangeShowState(bool show) {
    m_state.isPutAside = !show;
    UpdateShown();
}

bool MagicWeaponModule::IsShown() const {
    const EntityManager& entities = EntityManager::GetInstance();
    // The wardrobe's player is shown whatever showFabao says; the user goes by a setting of his
    // own.
    const bool isWanted = m_ownerEntity.IsUser()
                              ? entities.showUserFabao()
                              : entities.showFabao() || m_ownerEntity.entityType() == EEntityType::Wardrobe_Player;
    return isWanted && !m_state.isPutAside && m_ownerEntity.lookModule().isSeen();
}

void MagicWeaponModule::UpdateShown() {
    // Equal means wrong here: it is fake and should be shown, or is not fake and should be hidden.
    if (m_state.body && m_state.body->isFake() == IsShown())
        m_state.body->ChangeShowState(!IsShown());
}

void MagicWeaponModule::PlayFabaoAction(float time) {
    if (!m_state.body)
        return;
    m_state.isIdle = false;
    m_state.idleFor = 0;
    m_state.show = time;
}

void MagicWeaponModule::OnUpdate(float deltaTime) {
    // Before the return below, so that it also goes out of sight when its owner does.
    UpdateShown();
    if (m_ownerEntity.isUseFake() || !m_ownerEntity.entityDisplay().isReady() || !m_state.body || m_state.id == 0)
        return;
    UpdateIdle(deltaTime);
    if (!m_state.isIdle)
        UpdatePosition(deltaTime);
    UpdateRotation(deltaTime);
    UpdateShow(deltaTime);
}

void MagicWeaponModule::Stand() {
    m_state.isIdle = false;
    m_state.idleFor = 0;
    m_state.body->PlayAnimation(LingqiManager::MagicWeaponStandAnim(),
                                {LingqiManager::MagicWeaponStandCrossFadeTime()});
}

void MagicWeaponModule::UpdateIdle(float deltaTime) {
    const Vector3 ownerPosition = m_ownerEntity.position();
    const bool isAtRest = Utils::GetDistance(ownerPosition, m_state.ownerPosition) < SamePlace &&
                          !m_ownerEntity.propertyModule().IsFighting();
    // While it idles the old position stands, so that small steps add up: 0.004 a frame reaches
    // 0.012 in the third and ends the idling. Otherwise each frame is compared with the one
    // before.
    if (!m_state.isIdle || !isAtRest)
        m_state.ownerPosition = ownerPosition;
    if (m_state.show)
        return;
    if (!isAtRest) {
        Stand();
        return;
    }
    const std::string& idle = LingqiManager::MagicWeaponIdleAnim();
    if (m_state.isIdle) {
        // In the first frame after PlayAnimation the check is left out; later an idle animation
        // that has ended brings Stand and a new count.
        if (!std::exchange(m_state.isJustIdle, false) && !m_state.body->IsAnimationPlaying(idle))
            Stand();
        return;
    }
    m_state.idleFor += deltaTime;
    if (m_state.idleFor < Info().circle_move_time())
        return;
    m_state.isIdle = m_state.isJustIdle = true;
    m_state.body->PlayAnimation(idle, {LingqiManager::MagicWeaponIdleCrossFadeTime()});
}

// Once it follows, it comes all the way. With a stand distance of 1 and a move distance of 5 it
// rests at 0.8 and follows from 1 on, but then goes on at 0.8 too, until it is nearer than 0.01.
// From 5 on it jumps.
MagicWeaponModule::Motion MagicWeaponModule::MotionFor(const CfgFabaoClientInfo& info, float distance,
                                                       bool isFollowing) {
    if (distance < SamePlace || (distance < info.stand_distance() && !isFollowing))
        return Motion::Stay;
    return distance < info.move_distance() ? Motion::Follow : Motion::Jump;
}

void MagicWeaponModule::UpdatePosition(float deltaTime) {
    constexpr float AtTheFeet = 0;
    Vector3 place =
        m_ownerEntity.entityDisplay().GetBonePosition(static_cast<EBoneType>(Info().fabao_stickbone()), AtTheFeet) +
        Utils::Str2Vec3(Info().pos_offset());
    if (m_ownerEntity.isRiding())
        place.y += m_ownerEntity.mountModule().GetMagicWeaponHeight();
    engine::Transform& body = m_state.body->GetTransform();
    const Motion motion = MotionFor(Info(), engine::Distance(body.Position(), place), m_state.isFollowing);
    m_state.isFollowing = motion == Motion::Follow;
    // When it follows with a move time of 0.2 and a frame of 0.02, it goes a tenth of the
    // remaining way, so it slows down as it comes near. A move time of 0 takes it there at once
    // and spares the division.
    if (motion == Motion::Jump)
        body.SetPosition(place);
    else if (motion == Motion::Follow)
        body.SetPosition(
            engine::Lerp(body.Position(), place, Info().move_time() == 0 ? 1 : deltaTime / Info().move_time()));
}

void MagicWeaponModule::UpdateRotation(float deltaTime) {
    engine::Transform& body = m_state.body->GetTransform();
    body.SetRotation(
        engine::RotateTowards(body.Rotation(), m_ownerEntity.rotation(), Info().rotation_speed() * deltaTime));
}

void MagicWeaponModule::UpdateShow(float deltaTime) {
    if (!m_state.show)
        return;
    // Tested before the time is taken off: 0.05 seconds with frames of 0.02 play in three frames
    // and end in the fourth.
    if (*m_state.show <= 0) {
        m_state.show.reset();
        Stand();
        return;
    }
    *m_state.show -= deltaTime;
    if (!m_state.body->IsAnimationPlaying(LingqiManager::MagicWeaponBornAnim()))
        m_state.body->PlayAnimation(LingqiManager::MagicWeaponBornAnim());
}

}
