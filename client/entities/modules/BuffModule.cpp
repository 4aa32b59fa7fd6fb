/*
 * Keeps a character's buffs and derives from them what is seen, how large the character is and
 * what it may do. Notices enter through AddBuff, which adds or refreshes an entry; entries leave
 * through RemoveBuff or by running out in OnUpdate, and both ways end in DestoryBuff. Changes to
 * effects and transformations only set flags, which a later OnUpdate works off, so several changes
 * in a frame cost one recount. What is seen lives in a limited set of slots shared by buffs with
 * the same effect, and SetShowBuffListDirty tells listeners after a change to the list.
 */
#include "client/entities/modules/BuffModule.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SettingMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/NativeTime.h"
#include "client/core/utilities/CommonUtilities.h"
#include "client/entities/combat/SpecialEffectManager.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/media/SoundManager.h"
#include "schema/codec/Records.h"
#include "schema/config/effect.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;
using Common::ClientEvent::ClientEventManager;

namespace {

// Kinds of buffs, and the effects that a state may have.
constexpr int KnocksAbout = 4, Transforms = 13, WidensRange = 17;
constexpr int KnockedUp = 6, KnockedDown = 12;

constexpr std::int32_t ForEver = -1;

// The client type of buffs that look like the player's skills when they come from him or his pet.
constexpr std::int32_t ShownAsSkill = 1;

bool IsState(const CfgBuffSheet& sheet) {
    return sheet.buff_type() == BuffModule::s_stateBuffType;
}

}

// With a whole time of 10000 and 2500 left this gives 0.75. A permanent buff, or one without a
// whole time, gives 0, which also avoids dividing by zero; more time left than the whole is held
// at 0.
float EntityBuffInfo::GetCurPercent() const {
    if (m_IsPermanent || m_AllTimes <= 0)
        return 0;
    const std::int64_t left = m_BuffEndTime - NativeTime::GetInstance().tick_time();
    return std::max(0.0f, 1 - static_cast<float>(left) / static_cast<float>(m_AllTimes));
}

void BuffModule::InitBuffByList(const PBProto::PBBuffList& buffs) {
    // AddBuff puts each new buff at the front, so the last in the message counts as the newest.
    // The field end_time is taken as time left, not as a point in time, and actorID keeps its
    // default of -1.
    for (const PBProto::PBEntityBuff& buff : buffs.entity_buff()) {
        AddBuff({.buffID = buff.identify_id(),
                 .buffConfID = buff.buff_id(),
                 .remainTime = buff.end_time(),
                 .allTime = buff.all_time(),
                 .count = buff.buff_num(),
                 .isActive = buff.active_flag()});
    }
}

void BuffModule::AddBuff(const Notice& notice) {
    const auto* const sheet = FindSheet<CfgBuffSheet>(notice.buffConfID);
    // Without a record the notice is dropped. Since buffs enter the list only from here, each
    // entry has a sheet, and the other methods use m_CfgBuffSheet without a check.
    if (!sheet)
        return;
    // Matched by the buff's own ID, not by its configuration, so two buffs of one configuration
    // can stand side by side.
    const auto known = std::ranges::find(m_state.buffs, notice.buffID, &EntityBuffInfo::m_BuffID);
    if (known == m_state.buffs.end())
        Add(*sheet, notice);
    else
        Refresh(*known, *sheet, notice);
}

namespace {

void TakeTimes(EntityBuffInfo& buff, const BuffModule::Notice& notice) {
    buff.m_BuffCnt = notice.count;
    buff.m_IsActive = notice.isActive;
    buff.m_IsPermanent = notice.remainTime == ForEver;
    // The old times may stay, since GetCurPercent and OnUpdate look at m_IsPermanent before they
    // use them.
    if (buff.m_IsPermanent)
        return;
    buff.m_AllTimes = notice.allTime;
    // The time left becomes an end on the local tick: at tick 50000 with 3000 left the buff ends
    // at 53000.
    buff.m_BuffEndTime = NativeTime::GetInstance().tick_time() + notice.remainTime;
}

}

void BuffModule::Refresh(EntityBuffInfo& buff, const CfgBuffSheet& sheet, const Notice& notice) {
    const CfgBuffSheet& kept = *buff.m_CfgBuffSheet;
    // Must be read before TakeTimes overwrites the count. With the list 101, 102 and a count going
    // from 1 to 2, before is 101 and after is 102.
    const std::int32_t before = GetBuffShowID(kept, buff.m_BuffCnt);
    TakeTimes(buff, notice);
    const std::int32_t after = GetBuffShowID(kept, buff.m_BuffCnt);
    if (kept.accord_inactive())
        Choose({.buff = notice.buffID, .canActivate = true, .isActive = notice.isActive});
    if (after != before) {
        // The buff already has its new count here; otherwise RemoveBuffAfxID would find it still
        // showing the old effect and keep the slot.
        RemoveBuffAfxID(before);
        AddBuffAfxID(buff);
    }
    SetShowBuffListDirty();
    if (sheet.buff_type() != KnocksAbout)
        return;
    // A repeated knock replays its animation from the time that KnockAbout gives; other effects
    // give none and replay nothing. The duration is turned from milliseconds into seconds, 1500
    // into 1.5.
    if (const std::optional<float> beginTime = KnockAbout(sheet, notice)) {
        AnimationFxManager::GetInstance().PlayAnimationFxSetByID(
            m_ownerEntity.entityID(), sheet.buff_show_afxid(),
            {.isReplayed = true, .duration = static_cast<float>(notice.remainTime) / 1000, .aniBeginTime = *beginTime});
    }
}

void BuffModule::Add(const CfgBuffSheet& sheet, const Notice& notice) {
    if (IsState(sheet) && sheet.has_buff_param()) {
        // The buff is not in the list yet, so the recount waits for OnUpdate; until then HasEffect
        // answers by the old effects.
        m_state.areEffectsOld = true;
        KnockAbout(sheet, notice);
    }
    const auto* const set = FindSheet<ConfAnimationFxSet>(sheet.buff_show_afxid());
    if (sheet.buff_show_afxid() > 0 && set) {
        m_ownerEntity.stateManager().animator().SetState(
            {.state = static_cast<EAniStateType>(set->statetype()),
             .force = true,
             .allowMove = static_cast<EAllowMoveType>(set->allow_move_type()),
             .needRePlay = true});
    }

    EntityBuffInfo buff;
    buff.m_BuffID = notice.buffID;
    buff.m_CfgBuffSheet = &sheet;
    // Must be settled before AddBuffAfxID below, which hands m_FxType on to ShowSet.
    if (sheet.client_type() == ShownAsSkill && EntityManager::GetInstance().IsUserOrUserPet(notice.actorID))
        buff.m_FxType = Common::EFxType::EFx_UserSkill;
    TakeTimes(buff, notice);
    AddBuffAfxID(buff);
    // The front is the newest place; GetBuffModifyRange and GetShowBuffList rely on this order.
    m_state.buffs.insert(m_state.buffs.begin(), buff);
    // If a sheet allows both, cancelling wins. Either way the new buff takes the place of an
    // earlier choice.
    if (sheet.accord_delete())
        Choose({.buff = notice.buffID, .canCancel = true, .isActive = true});
    else if (sheet.accord_inactive())
        Choose({.buff = notice.buffID, .canActivate = true, .isActive = notice.isActive});
    SetShowBuffListDirty();
    // The first notice went out before the change of form, so a successful one sends another,
    // which also applies the scale again.
    if (sheet.buff_type() == Transforms && sheet.has_buff_param() &&
        m_ownerEntity.Transform2Npc(sheet.buff_param().buff_param1(), sheet.buff_param().buff_param2()))
        SetShowBuffListDirty();
}

std::optional<float> BuffModule::KnockAbout(const CfgBuffSheet& sheet, const Notice& notice) {
    StateCommand& command = m_ownerEntity.stateManager().stateCommand();
    switch (sheet.buff_param().buff_param1()) {
    case KnockedUp:
        return command.SetJiFeiParam(notice.allTime, notice.remainTime, notice.jifeiTime, notice.jifeiUpTime,
                                     notice.jifeiHeight, notice.jifeiHeight2);
    case KnockedDown:
        command.SetJiDaoParam(notice.allTime, notice.remainTime, notice.jifeiTime, notice.jifeiUpTime);
        return 0.0f;
    default:
        return {};
    }
}

void BuffModule::RemoveBuff(std::int32_t buffID) {
    const auto found = std::ranges::find(m_state.buffs, buffID, &EntityBuffInfo::m_BuffID);
    if (found == m_state.buffs.end())
        return;
    // A copy, because erasing ends the life of the element that DestoryBuff still needs.
    const EntityBuffInfo buff = *found;
    m_state.buffs.erase(found);
    DestoryBuff(buff);
    SetShowBuffListDirty();
}

// It is off the list already.
void BuffModule::DestoryBuff(const EntityBuffInfo& buff) {
    const CfgBuffSheet& sheet = *buff.m_CfgBuffSheet;
    // The set is not kept in a slot, so a parting effect neither takes up room nor displaces
    // another.
    if (sheet.buff_delete_afxid() != 0 && !m_ownerEntity.isUseFake())
        ShowSet(sheet.buff_delete_afxid(), buff.m_FxType);
    if (m_state.choice.buff == buff.m_BuffID)
        Choose({});
    // Joined with the old value, so that a buff of another kind does not wipe out a mark set
    // earlier in the frame.
    m_state.areEffectsOld = m_state.areEffectsOld || IsState(sheet);
    RemoveBuffAfxID(GetBuffShowID(sheet, buff.m_BuffCnt));
    // A dead character is not forced out of the state it is in.
    if (sheet.end_state() != 0 && !m_ownerEntity.IsDead())
        m_ownerEntity.stateManager().animator().ForceState(static_cast<EAniStateType>(sheet.end_state()));
    m_state.isTransformOld = m_state.isTransformOld || sheet.buff_type() == Transforms;
}

void BuffModule::OnUpdate(float /*deltaTime*/) {
    if (std::exchange(m_state.areEffectsOld, false))
        CheckBuffEffects();
    // Unlike areEffectsOld, this flag is not cleared here: CheckTransformBuff does so once no
    // transforming buff is left, and until then looks again each frame.
    if (m_state.isTransformOld)
        CheckTransformBuff();
    const std::int64_t now = NativeTime::GetInstance().tick_time();
    const auto isOver = [now](const EntityBuffInfo& buff) { return !buff.m_IsPermanent && buff.m_BuffEndTime < now; };
    // Stable, so that the buffs that remain stay sorted with the newest first.
    const auto over = std::stable_partition(m_state.buffs.begin(), m_state.buffs.end(), std::not_fn(isOver));
    if (over == m_state.buffs.end())
        return;
    // All ended buffs leave the list before the first is destroyed. Otherwise two that end
    // together and share an effect would each keep the other's slot taken.
    const std::vector<EntityBuffInfo> ended(over, m_state.buffs.end());
    m_state.buffs.erase(over, m_state.buffs.end());
    for (const EntityBuffInfo& buff : ended)
        DestoryBuff(buff);
    SetShowBuffListDirty();
}

void BuffModule::Clear() {
    const bool hadBuffs = !m_state.buffs.empty();
    ClearAllBuffAfx();
    // Goes through Choose, not just the reset below, so that listeners hear that the choice is
    // gone.
    if (m_state.choice.buff != 0)
        Choose({});
    // This also takes effects back to no list at all, with which nothing is forbidden.
    m_state = {};
    // Comes after the reset, so that listeners find an empty list and the scale returns to 1.
    if (hadBuffs)
        SetShowBuffListDirty();
}

void BuffModule::Choose(const Choice& choice) {
    // For other characters the choice stays at its default and no event is raised.
    if (!m_ownerEntity.IsUser())
        return;
    m_state.choice = choice;
    ClientEventManager::Raise(Common::ClientEvent::CE_BUFF_CAN_CANCEL_CHANGED);
}

void BuffModule::InitBuffEffects(const std::vector<std::int32_t>& effects) {
    // With s_CheckState the buffs are the source, and the server's list is ignored.
    if (s_CheckState)
        return;
    m_state.effects = effects;
    SyncUserBuffEffects2Lua();
}

void BuffModule::CheckBuffEffects() {
    if (!s_CheckState)
        return;
    std::vector<std::int32_t> effects;
    for (const EntityBuffInfo& buff : m_state.buffs) {
        const std::int32_t effect = buff.m_CfgBuffSheet->buff_param().buff_param1();
        // Effects of 0 or less and repeats are left out: state buffs with 3, 3, 0 and 5 give 3 and
        // 5.
        if (IsState(*buff.m_CfgBuffSheet) && effect > 0 && !Contains(effects, effect))
            effects.push_back(effect);
    }
    m_state.effects = std::move(effects);
    SyncUserBuffEffects2Lua();
}

void BuffModule::SyncUserBuffEffects2Lua() const {
    if (!m_ownerEntity.IsUser() || !m_state.effects)
        return;
    std::vector<std::int32_t> shown;
    // The filter is for the display only; the checks on moving and skills use the full list.
    std::ranges::copy_if(*m_state.effects, std::back_inserter(shown), [](std::int32_t effect) {
        return Common::SettingMgr::GetInstance().IsShowBuffEffect(effect);
    });
    CallLuaMethodManager::UserBuffEffectChange(shown);
}

// Another one may still hold the player in his form.
void BuffModule::CheckTransformBuff() {
    const auto transforms = [](const EntityBuffInfo& buff) { return buff.m_CfgBuffSheet->buff_type() == Transforms; };
    if (FindFirst(m_state.buffs, transforms))
        return;
    // Cleared only now, so that while another such buff lasts the question stays open for the next
    // frame.
    m_state.isTransformOld = false;
    if (m_ownerEntity.RevertTransform())
        SetShowBuffListDirty();
}

bool BuffModule::HasEffect(std::initializer_list<std::int32_t> effects) const {
    return m_state.effects &&
           std::ranges::any_of(effects, [this](std::int32_t effect) { return Contains(*m_state.effects, effect); });
}

bool BuffModule::IsCanMove() const {
    return !HasEffect({1, 2, 3, 5, 6, 7});
}

bool BuffModule::IsCanRotation() const {
    // The difference from IsCanMove is effect 2, which stops movement but leaves turning free.
    return !HasEffect({1, 3, 5, 6, 7});
}

bool BuffModule::IsCanAttacked() const {
    return !HasEffect({9});
}

bool BuffModule::IsCanUseSkill(std::int32_t mustbe_mask, std::int32_t canntbe_mask, bool reminder) const {
    constexpr int ForbiddenCode = 50050, LackingCode = 50099;
    const auto isIn = [](std::int32_t mask, std::int32_t effect) {
        // Each effect is the bit of its number, so effect 3 is in mask 8. The mask with 31 keeps
        // the shift within the 32 bits, as a wider one would be undefined; effect 33 thus shares
        // the bit of effect 1.
        return (static_cast<std::uint32_t>(mask) >> (effect & 31) & 1) != 0;
    };
    const auto refuse = [reminder](int code) {
        if (reminder)
            CallLuaMethodManager::ParseMsgCode(code);
        return false;
    };
    // No list at all allows everything, while an empty list can still fail mustbe_mask below.
    if (!m_state.effects)
        return true;
    for (const std::int32_t effect : *m_state.effects) {
        // Forbidden effects are tested first, so their code is the one reported: effect 3 gives
        // 50053.
        if (isIn(canntbe_mask, effect))
            return refuse(ForbiddenCode + effect);
    }
    const auto isWanted = [&](std::int32_t effect) { return isIn(mustbe_mask, effect); };
    // One of the wanted effects is enough. A refusal returns false, so it can stand as the last
    // term and reports only when the others fail.
    return mustbe_mask == 0 || std::ranges::any_of(*m_state.effects, isWanted) || refuse(LackingCode);
}

float BuffModule::GetBuffModifyRange(std::int32_t skillID) const {
    // Finds the first match, which is the newest; several such buffs do not add up.
    const auto* const buff = FindFirst(m_state.buffs, [skillID](const EntityBuffInfo& each) {
        const CfgBuffSheet& sheet = *each.m_CfgBuffSheet;
        return sheet.buff_type() == WidensRange && sheet.has_buff_param() &&
               sheet.buff_param().buff_param2() == skillID;
    });
    return buff ? static_cast<float>(buff->m_CfgBuffSheet->buff_param().buff_param1()) : 0;
}

void BuffModule::SetShowBuffListDirty() {
    using namespace Common::ClientEvent;
    // The size is set before the events, so that listeners meet the character as it now is.
    ActionBuffScale();
    if (m_ownerEntity.IsUser()) {
        ClientEventManager::Raise(CE_BUFF_CHANGED);
        ClientEventManager::RaiseInLua(CE_BUFF_CHANGED);
    } else {
        ClientEventManager::RaiseInLua(CE_ENTITY_BUFF_CHANGED, {m_ownerEntity.entityID()});
    }
}

void BuffModule::ActionBuffScale() {
    if (!m_ownerEntity.entityDisplay().isReady())
        return;
    float scale = 1;
    // The changes are added, not multiplied: 0.2 and 0.3 give 1.5. As the sum is made anew from
    // the whole list, a call after the display is ready makes up for those skipped before.
    for (const EntityBuffInfo& buff : m_state.buffs)
        scale += buff.m_CfgBuffSheet->change_scale();
    m_ownerEntity.entityDisplay().ActorInstance()->SetLogicScale(scale);
}

std::vector<EntityBuffInfo> BuffModule::GetShowBuffList() const {
    // By buff_type_ex; the newest first among equals.
    const auto place = [](const EntityBuffInfo& buff) {
        // Indexed by type, so type 1 comes first, then 0, then 2; types outside the table share
        // the last place, 3.
        constexpr int Places[] = {1, 0, 2};
        const int type = buff.m_CfgBuffSheet->buff_type_ex();
        return type >= 0 && type < std::ssize(Places) ? Places[type] : static_cast<int>(std::ssize(Places));
    };
    std::vector<EntityBuffInfo> shown;
    std::ranges::copy_if(m_state.buffs, std::back_inserter(shown),
                         [](const EntityBuffInfo& buff) { return buff.m_CfgBuffSheet->buff_ui_show() != 0; });
    std::ranges::stable_sort(shown, [&](const auto& a, const auto& b) { return place(a) < place(b); });
    return shown;
}

std::int32_t BuffModule::GetBuffShowID(const CfgBuffSheet& sheet, std::int32_t count) {
    // Also keeps the index below from wrapping around, as the count is turned into an unsigned
    // number.
    if (count < 1)
        return 0;
    const std::vector<std::int32_t> ids = CommonUtilities::Convert2Int(sheet.buff_show_afxid_list());
    // One ID for each count, the last for higher ones: with 101, 102, 103 a count of 2 gives 102
    // and a count of 5 gives 103.
    return ids.empty() ? sheet.buff_show_afxid() : ids[std::min(static_cast<std::size_t>(count), ids.size()) - 1];
}

AnimationFxManager::AnimationFxSetData BuffModule::ShowSet(std::int32_t afxId, Common::EFxType fxType) const {
    const std::int32_t id = m_ownerEntity.entityID();
    AnimationFxManager::AnimationFxSetData shown;
    // By the record, not its number: that would play the sounds, too, and they would not end with the buff.
    if (const auto* const set = FindSheet<ConfAnimationFxSet>(afxId))
        shown.fxIDList = Common::AttachedFxManager::GetInstance().AddFxByAnimFxConf4EntityByID(*set, id, {fxType});
    if (m_ownerEntity.IsUser() || m_ownerEntity.IsNpc())
        SpecialEffectManager::GetInstance().PlaySpecialEffectByAnimFxID(id, afxId);
    if (!SoundManager::IfLimitPlaySound())
        shown.audioIDList = AnimationFxManager::PlayAudioByAnimationID(id, afxId);
    return shown;
}

void BuffModule::AddBuffAfxID(const EntityBuffInfo& buff) {
    const std::int32_t afxId = GetBuffShowID(*buff.m_CfgBuffSheet, buff.m_BuffCnt);
    const std::int32_t weight = buff.m_CfgBuffSheet->show_afxid_weight();
    if (afxId == 0 || m_ownerEntity.isUseFake() || buff.m_isUnderForm)
        return;
    // Made at first use. Clearing empties the slots but keeps them, so a later change of the
    // setting does not alter their number.
    if (m_showAfxArr.empty())
        m_showAfxArr.resize(
            static_cast<std::size_t>(std::max(0, Common::SettingMgr::GetInstance().max_buff_afx_cnt())));
    for (BuffShowAfxInfo& slot : m_showAfxArr) {
        // A shared effect is played once and takes the greatest weight of its buffs.
        if (slot.m_afxID == afxId) {
            slot.m_weight = std::max(slot.m_weight, weight);
            return;
        }
    }
    // The first slot that is free or lighter is taken, and equal weight does not displace. With 5
    // and 3 in the slots, a newcomer of 4 replaces the 3, while one of 3 is not shown.
    const auto slot = std::ranges::find_if(
        m_showAfxArr, [weight](const BuffShowAfxInfo& taken) { return taken.m_afxID == 0 || taken.m_weight < weight; });
    if (slot == m_showAfxArr.end())
        return;
    // Must come before the slot is overwritten, since it holds the only IDs by which the old
    // effect can be ended.
    AnimationFxManager::ReleaseAnimFxSetData(slot->shown, true);
    *slot = {afxId, weight, ShowSet(afxId, buff.m_FxType)};
}

// The caller must have taken the buff off the list, or changed its count, before this looks for
// others that show the effect.
void BuffModule::RemoveBuffAfxID(std::int32_t afxId) {
    const auto shows = [afxId](const EntityBuffInfo& buff) {
        return GetBuffShowID(*buff.m_CfgBuffSheet, buff.m_BuffCnt) == afxId;
    };
    if (afxId == 0 || FindFirst(m_state.buffs, shows))
        return;
    const auto slot = std::ranges::find(m_showAfxArr, afxId, &BuffShowAfxInfo::m_afxID);
    if (slot == m_showAfxArr.end())
        return;
    AnimationFxManager::ReleaseAnimFxSetData(slot->shown, true);
    *slot = {};
}

void BuffModule::ClearAllBuffAfx() {
    for (BuffShowAfxInfo& slot : m_showAfxArr) {
        AnimationFxManager::ReleaseAnimFxSetData(slot.shown, true);
        slot = {};
    }
}

void BuffModule::InitAllBuffAfx() {
    // The buffs stayed in the list while out of sight, so the slots can be filled again from it.
    // Among equal weights the newest get them first.
    for (const EntityBuffInfo& buff : m_state.buffs)
        AddBuffAfxID(buff);
}

void BuffModule::SetUnderForm(bool isUnderForm) {
    // Only marks the buffs present now; later ones start unmarked and are seen. What is already
    // playing goes on until ClearAllBuffAfx.
    for (EntityBuffInfo& buff : m_state.buffs)
        buff.m_isUnderForm = isUnderForm;
}

}
