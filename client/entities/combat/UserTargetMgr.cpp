/*
 * Keeps the one the player aims at, and with it the ring and the scripts: the id changes only in
 * SetTargetForUserEntity, which brings both up to date. Skills ask for a target, which is found by
 * masks, a distance limit and a ranking, and get an id back without the aim being changed. The
 * player's button goes through the same ranking but passes over recent targets, which OnUpdate
 * lets expire. Attackers are kept in a list of their own, from which CheckFightBackID may take
 * over the aim.
 */
#include "client/entities/combat/UserTargetMgr.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/FightSettingConfigManager.h"
#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/combat/TargetMasks.h"
#include "client/entities/combat/TargetRules.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/navigation/NavMeshManager.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Records.h"
#include "schema/config/creature.pb.h"
#include "schema/config/scene.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::AttachedFxManager;
using engine::Clock;
using engine::Vector3;
using Ids = UserTargetMgr::Ids;

namespace {

// Both the relation type of an enemy and its bit in a skill's relation mask, where it is 1 << 2 =
// 4. TargetMasks.cpp has the same constant, and the two must agree.
constexpr int Enemy = 2;
constexpr int NoTargetCode = 50022, NewcomerCode = 53002, FightBackCode = 53006;

// -1 for none.
std::int32_t CircleFor(const CharacterEntity& target, bool isEnemy) {
    const CfgCommonSetting* const setting = Common::SettingMgr::GetInstance().common();
    if (!setting)
        return -1;
    // Generic, because the common setting and the entry for a figure are different types that
    // share these two fields.
    const auto ringOf = [isEnemy](const auto& rings) {
        return isEnemy ? rings.enemy_circle_id() : rings.friend_circle_id();
    };
    const CfgCreatureArtSheet* const art = target.cfgCreatureSheet() ? target.cfgCreatureArtSheet() : nullptr;
    const CfgCircleSetting* const own =
        art ? FindFirst(setting->circle_ids(), &CfgCircleSetting::figure_type, art->figure_type()) : nullptr;
    // The entry for the target's figure type wins. Without a creature sheet, an art sheet or such
    // an entry, the rings of the common setting are used.
    return own ? ringOf(*own) : ringOf(*setting);
}

// Where a target counts to be: monsters hover and jump, but are hit on the ground.
Vector3 PlaceOf(const CharacterEntity& target) {
    Vector3 place = target.position();
    if (target.IsMonster() && !target.isFlying())
        place.y = target.moveModule().groundHeight();
    return place;
}

Ids Masked(const Ids& entities, const CfgSkillLogicSheet& skill) {
    // Pets go out first, and each mask can only narrow the list further, so no mask of a skill
    // brings one back.
    Ids left = TargetMasks::GetEntityByEntityType(entities);
    left = TargetMasks::GetEntityByRelationMask(skill.relation_mask(), left);
    left = TargetMasks::GetEntityByStatusMask(skill.die_status_mask(), left);
    left = TargetMasks::GetEntityByEntityTypeMask(skill.entity_type_mask(), left);
    return TargetMasks::GetEntityByCreatureTypeMask(skill.creature_type_mask(), left);
}

// The player's usual attack, by which he chooses his targets.
const CfgSkillLogicSheet* UsualAttack() {
    // Slot 0 holds it. The result is null when the slot is empty, so callers have to test it.
    const std::int32_t user = EntityManager::GetInstance().userEntityID();
    const auto slot = SkillSlotMgr::GetInstance().GetSkillDataBySlot(user, 0);
    return slot ? slot->GetConfSkillLogic(0) : nullptr;
}

}

void UserTargetMgr::OnInit() {
    // Without the common setting the defaults from the class stay in force.
    if (const CfgCommonSetting* const setting = Common::SettingMgr::GetInstance().common()) {
        s_target_remove_time = setting->target_duration();
        s_max_old = setting->target_count();
    }
}

void UserTargetMgr::SetTargetForUserEntity(std::int32_t entityId) {
    // Setting the same id again neither restarts the ring nor tells the scripts. A changed look
    // therefore has to go to ShowCircle directly, as OnLookChanged does.
    if (entityId == m_targetId)
        return;
    // The id is stored first, because ShowCircle reads it.
    m_targetId = entityId;
    ShowCircle();
    CallLuaMethodManager::UpdateEntityTargetID(entityId);
}

void UserTargetMgr::ShowCircle() {
    // The old ring goes in every case. Its id becomes 0 in the same step, so that the returns
    // below can't leave behind the id of an effect that has been removed.
    AttachedFxManager::GetInstance().DestoryAttachedFx(std::exchange(attachEffectRuntimeID, 0), 0);
    const CharacterEntity* const target = FindCharacter(m_targetId);
    if (!target)
        return;
    const std::int32_t circle = CircleFor(*target, EntityManager::GetInstance().GetRelationType(m_targetId) == Enemy);
    if (circle != -1)
        attachEffectRuntimeID = AttachedFxManager::GetInstance().AddFxByEffectID4EntityByID(circle, m_targetId);
}

void UserTargetMgr::OnLookChanged(std::int32_t entityId) {
    if (m_targetId == entityId)
        ShowCircle();
}

void UserTargetMgr::OnEntityDie(std::int32_t entityId) {
    if (m_targetId == entityId)
        SetTargetForUserEntity(0);
}

std::int32_t UserTargetMgr::GetTargetBySkill(std::int32_t sourceId, const Skill& skill) const {
    const EntityManager& entities = EntityManager::GetInstance();
    const CharacterEntity* const source = FindCharacter(sourceId);
    if (!source)
        return 0;
    // The order counts: the player's pet answers with its own target, then the current aim is kept
    // as long as it is valid for this source, and only the player himself gets a search. The
    // result isn't made the aim here.
    if (const auto* const pet = dynamic_cast<const UserPetEntity*>(source))
        return pet->GetAttackTargetID();
    if (IsValidTarget(*source, skill, m_targetId))
        return m_targetId;
    const UserEntity* const user = entities.userEntity();
    if (source != user)
        return 0;

    // By hand the warning range counts, in auto fight the hang-up range. Where the scene has a
    // hang-up point, the search is centred on that and not on the player, whom the fight may have
    // led away. The user can't be null from here on, since he is the source.
    const FightSettingConfigManager& settings = FightSettingConfigManager::GetInstance();
    Ids candidates;
    if (!user->IsAutoFight())
        candidates = entities.GetAliveEntitiesInRange(sourceId, settings.GetWarningRange(), m_taskNpcId);
    else if (CurrentScene().hangup_type() == EHangup_Point)
        candidates = entities.GetAliveEntitiesInRange(user->HangupPos(), settings.GetHangupFindRange());
    else
        candidates = entities.GetAliveEntitiesInRange(sourceId, settings.GetHangupFindRange(), m_taskNpcId);
    const Ids targets = MaskEntityListBySkillAndSort(candidates, skill, *user);
    return targets.empty() ? 0 : targets.front();
}

bool UserTargetMgr::IsValidTarget(const CharacterEntity& source, const Skill& skill, std::int32_t targetId) const {
    const CharacterEntity* const target = FindCharacter(targetId);
    if (!target || target->IsDead() || (m_taskNpcId > 0 && target->cfgCreatureSheetID() != m_taskNpcId))
        return false;

    // How far away a target may be and still be kept: bosses and players have limits of their own,
    // the rest share the change radius. Without the warning sheet the limit stays 0, and only a
    // target at the very same position would pass.
    float limit = 0;
    const FightSettingConfigManager& settings = FightSettingConfigManager::GetInstance();
    if (const CfgWarning* const warning = settings.GetWarningConf()) {
        limit = settings.GetChangeTargetRadius();
        if (target->entityLogicType() == EEntityLogicType::EEntityLogic_Boss)
            limit = warning->lock_boss_dis();
        else if (target->IsPlayer())
            limit = warning->lock_player_dis();
    }
    if (Utils::GetDistance(source.position(), target->position()) > limit)
        return false;
    // A single id goes through the same filters as a whole list, so a kept target and a newly
    // found one obey the same rules.
    if (!Masked({targetId}, skill).empty())
        return true;
    // The shift binds tighter than the &, so this tests the mask against 4. Although the method is
    // const, asking can show the player a message: when a skill for enemies is used actively on a
    // newcomer whom the filters refuse.
    const bool isForEnemies = (skill.relation_mask() & 1 << Enemy) != 0;
    if (isForEnemies && UseSkillModule::s_ActiveUseSkill && target->m_IsNewBie)
        CallLuaMethodManager::ParseMsgCode(NewcomerCode);
    return false;
}

Ids UserTargetMgr::MaskEntityListBySkillAndSort(const Ids& entities, const Skill& skill, const UserEntity& user) {
    const Ids masked = Masked(entities, skill);
    const CfgTargetSortSetting* const sorting =
        FightSettingConfigManager::GetInstance().GetTargetSortSetting(CurrentScene().client().target_sort_id());
    std::vector<std::pair<TargetRules::Rank, std::int32_t>> ranked;
    for (const std::int32_t id : masked) {
        // The default rank has fight type 0, which sorts behind all that fight.
        TargetRules::Rank rank;
        if (const CharacterEntity* const target = FindCharacter(id)) {
            rank.fightType = target->fightType();
            rank.distance = engine::Distance(target->position(), user.position());
        }
        // The fight type is also the index into the weights, hence the bounds. Without a setting
        // or an entry the weight stays 0 and, among equals, the distance decides. With weights 0,
        // 5 and 9, a target of type 2 at a distance of 10 comes before one of type 1 at 3.
        if (sorting && rank.fightType >= 0 && rank.fightType < sorting->weight_size())
            rank.weight = sorting->weight(rank.fightType);
        ranked.emplace_back(rank, id);
    }
    // Stable, so that targets of equal rank keep the order in which they came.
    std::ranges::stable_sort(ranked,
                             [](const auto& a, const auto& b) { return TargetRules::ComesBefore(a.first, b.first); });
    Ids sorted;
    for (const auto& [rank, id] : ranked)
        sorted.push_back(id);
    return sorted;
}

Ids UserTargetMgr::GetTargetEntityList(const Ids& entities, const Skill& skill, const UserEntity& user) {
    Ids targets = MaskEntityListBySkillAndSort(entities, skill, user);
    // Looked for among all the entities, not among the masked ones, and added unranked at the end.
    // One of these is first only when the skill itself has no target.
    const Ids gathered = EntityManager::GetInstance().GetGatherEntityList(entities);
    targets.insert(targets.end(), gathered.begin(), gathered.end());
    return targets;
}

Ids UserTargetMgr::GetTargetEntityList(const Ids& entities) {
    const UserEntity* const user = FindUser();
    const CfgSkillLogicSheet* const attack = UsualAttack();
    return user && attack ? MaskEntityListBySkillAndSort(entities, *attack, *user) : Ids();
}

float UserTargetMgr::GetCanAttackRange(const Skill& skill, const CharacterEntity& source,
                                       const CharacterEntity& target) {
    // The reach is measured to the middle of the target, so its radius is added: a buff's 0.5, a
    // radius of 1 and a skill range of 4 make 5.5.
    return source.buffModule().GetBuffModifyRange(skill.skill_id()) + target.propertyModule().Radius +
           skill.max_range();
}

bool UserTargetMgr::IsValidRange(std::int32_t sourceId, const Skill& skill, std::int32_t targetId, bool* isBlocked) {
    const CharacterEntity* const source = FindCharacter(sourceId);
    const CharacterEntity* const target = FindCharacter(targetId);
    if (!source || !target)
        return false;
    // It is enough that one of the two flies for the height to count in the distance.
    const TargetRules::Reach reach{.range = GetCanAttackRange(skill, *source, *target),
                                   .height = FightSettingConfigManager::GetInstance().GetAtkHeightRange(),
                                   .isFlying = source->isFlying() || target->isFlying()};
    // When an entity is missing or out of reach, isBlocked is left as it was, so a caller that
    // reads it must set it beforehand.
    if (!TargetRules::IsWithin(reach, source->position(), PlaceOf(*target)))
        return false;
    const bool isInBlock =
        source->IsUser() && source->isRiding() && NavMeshManager::IsBlock(source->position(), source->pathLayer());
    if (isBlocked)
        *isBlocked = isInBlock;
    return !isInBlock;
}

void UserTargetMgr::ChangeTarget() {
    const EntityManager& entities = EntityManager::GetInstance();
    const CfgSkillLogicSheet* const attack = UsualAttack();
    if (!attack || !entities.userEntity())
        return;
    // The current target is remembered as old before the search, or it could be chosen again at
    // once. It is also given up before anything new is found, so the player may end up with no
    // target.
    if (m_targetId != 0) {
        AddOldTarget(m_targetId);
        SetTargetForUserEntity(0);
    }
    const Ids candidates = entities.GetAliveEntitiesInRange(
        entities.userEntityID(), FightSettingConfigManager::GetInstance().GetWarningRange(), m_taskNpcId);
    const UserEntity* const user = entities.userEntity();
    if (candidates.empty() || !user)
        return;
    // This list includes what can be gathered, which GetTargetBySkill doesn't offer. The message
    // below comes only when somebody is near but nobody suits; with no candidates at all the
    // method ends silently.
    const Ids targets = GetTargetEntityList(candidates, *attack, *user);
    if (targets.empty()) {
        CallLuaMethodManager::ParseMsgCode(NoTargetCode);
        return;
    }
    // With A ranked before B, the button goes from A to B. On the next press both are old, so the
    // list is emptied and the best, A, is taken again. A lone target is likewise chosen anew each
    // time.
    const auto fresh = std::ranges::find_if(targets, [this](std::int32_t id) { return !IsOldTarget(id); });
    if (fresh == targets.end())
        m_oldList.clear();
    SetTargetForUserEntity(fresh == targets.end() ? targets.front() : *fresh);
}

void UserTargetMgr::AddOldTarget(std::int32_t entityId) {
    // A list that has grown past the limit is emptied as a whole, not trimmed, after which all
    // earlier targets may be chosen again.
    if (static_cast<int>(m_oldList.size()) > s_max_old)
        m_oldList.clear();
    // An earlier entry for the same id is replaced, so that each id is listed once and its time
    // starts afresh.
    std::erase_if(m_oldList, [entityId](const OldTarget& old) { return old.entity_id == entityId; });
    m_oldList.push_back({entityId, Clock::UnscaledTime() + s_target_remove_time});
}

bool UserTargetMgr::IsOldTarget(std::int32_t entityId) const {
    // The time isn't looked at here: an entry counts until OnUpdate removes it, which can be some
    // two seconds after it has run out.
    return FindFirst(m_oldList, [entityId](const OldTarget& old) { return old.entity_id == entityId; }) != nullptr;
}

void UserTargetMgr::OnUpdate(float /*frameTime*/) {
    constexpr double Interval = 2;
    // Unscaled time, as in AddOldTarget; the two must use the same clock, or the comparison with
    // remove_time means nothing.
    const double now = Clock::UnscaledTime();
    if (now < m_oldRefreshTime)
        return;
    m_oldRefreshTime = now + Interval;
    std::erase_if(m_oldList, [now](const OldTarget& old) { return old.remove_time < now; });
}

void UserTargetMgr::SetFightBack(bool enable) {
    m_enableFightBack = enable;
    // Without the cooldown, so the lock is lifted and attackers can be listed at once after a
    // switch in either direction.
    ClearFightBackPlayer(0, false);
}

void UserTargetMgr::AddFightBackPlayer(const CharacterEntity& attacker) {
    // New attackers go to the end and each is listed once, so the front is the one who has been
    // there longest.
    if (Clock::Time() >= m_fightTimeLock && !attacker.IsDead() && !Contains(m_fightBackList, attacker.entityID()))
        m_fightBackList.push_back(attacker.entityID());
}

void UserTargetMgr::ClearFightBackPlayer(int clear_code, bool cd_cooling) {
    engine::LogInfo("ClearFightBackPlayer {0} {1}", clear_code, cd_cooling);
    m_fightBackList.clear();
    // Cleared at 100 with a lock of 15, the list takes nobody before 115. The code goes only into
    // the log.
    m_fightTimeLock = cd_cooling ? Clock::Time() + s_FightBackLock : 0;
}

void UserTargetMgr::CheckUserFightBack() {
    constexpr int UserIsDead = 3, UserIsElsewhere = 4;
    const UserEntity* const user = FindUser();
    // The test for an empty list also protects the lock: without it, every call with a dead or
    // distant player would push the lock further into the future.
    if (!user || m_fightBackList.empty() || !m_enableFightBack)
        return;
    if (user->IsDead())
        ClearFightBackPlayer(UserIsDead);
    else if (!EntityManager::GetInstance().IsInBossRange(user->position()))
        ClearFightBackPlayer(UserIsElsewhere);
}

std::int32_t UserTargetMgr::CheckFightBackID() {
    const auto isFoughtBack = [](const CharacterEntity* attacker) {
        return attacker && !attacker->IsDead() && EntityManager::GetInstance().IsInBossRange(attacker->position());
    };
    // A listed attacker who is already the target is kept while he lives and is in the boss's
    // range. Otherwise he leaves the list and the aim is cleared, before a successor is looked
    // for.
    if (Contains(m_fightBackList, m_targetId)) {
        if (isFoughtBack(FindCharacter(m_targetId)))
            return m_targetId;
        std::erase(m_fightBackList, m_targetId);
        SetTargetForUserEntity(0);
    }
    // Each round either removes the front or ends the loop, so it can't run forever. If nobody is
    // left, the target stays what it was, which may be someone who was never on the list.
    while (!m_fightBackList.empty()) {
        // A copy, not a reference, because erasing the entry would invalidate a reference to it.
        const std::int32_t first = m_fightBackList.front();
        if (!isFoughtBack(FindCharacter(first))) {
            std::erase(m_fightBackList, first);
            continue;
        }
        // The chosen one stays on the list, so the next call finds him as the current target and
        // returns above, without repeating the message.
        SetTargetForUserEntity(first);
        if (const auto* const player = FindEntity<PlayerEntity>(first))
            CallLuaMethodManager::ParseMsgCode(FightBackCode, {player->roleName()});
        break;
    }
    return m_targetId;
}

}
