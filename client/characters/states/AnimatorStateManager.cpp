/*
 * Runs an entity's animation states from a table: which one is on, when it is over and what
 * follows. SetState translates and checks a request, then enters the state or, if the present one
 * may not be broken off, keeps the request in m_waiting. OnUpdate sends the waiting request or the
 * follower through SetState again once the state is over. Enter and Leave set up and undo what
 * belongs to a state, such as effects, end time and leave to move; a null m_stateInfo means that
 * none is on.
 */
#include "client/characters/states/AnimatorStateManager.h"

#include "client/characters/actors/ActorInstance.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/platform/media/SoundManager.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using Common::ERideState;
using engine::Clock;
using enum EAniStateType;

namespace {

// How a state can be broken off and when it is over.
enum class Kind { Normal, KnockedAbout, Dying };

Kind KindOf(EAniStateType state) {
    // Relies on the enum's numbers: 62 to 64 are the knock states, while GetHit (61) and XuanYun
    // (65) lie just outside.
    if (state >= GetHit_Fly && state <= GetHit_Down)
        return Kind::KnockedAbout;
    return state == Death || state == Dead ? Kind::Dying : Kind::Normal;
}

// What isn't named here counts as Action, and so isn't among the layers that IsOver lets last
// without end.
EAnimatorStateLayer LayerOf(EAniStateType state) {
    switch (state) {
    case None:
        return EAnimatorStateLayer::None;
    case XiuXian:
    case ZhanLi:
    case BeiZhan:
    case Fly_Stand:
    case DaZuo:
        return EAnimatorStateLayer::Stand;
    case Pao:
    case PaoEx:
    case Zou:
    case ZouEx:
    case Fly_Run:
        return EAnimatorStateLayer::Move;
    default:
        return EAnimatorStateLayer::Action;
    }
}

// Standing for long is now and then interrupted by something else; that is looked at this often, in frames.
constexpr std::int64_t VariationPace = 30;

// Out of a hundred, and one more: 0 still happens sometimes.
bool Happens(int percent) {
    return engine::Random::Range(0, 100) <= percent;
}

}

const AnimatorStateManager::StateInfo* AnimatorStateManager::Find(EAniStateType state) const {
    if (!m_table)
        return nullptr;
    const auto found = m_table->stateInfoMap().find(static_cast<std::int32_t>(state));
    return found == m_table->stateInfoMap().end() ? nullptr : found->second;
}

EAniStateType AnimatorStateManager::curStateID() const {
    return m_stateInfo ? static_cast<EAniStateType>(m_stateInfo->statetype()) : None;
}

// SetState needs this before it compares with the current state; Enter repeats it for requests
// that don't pass through SetState.
EAniStateType AnimatorStateManager::Standing(EAniStateType state) const {
    const bool isInTheAir = m_entity.RideState() == ERideState::Flying && IfHasState(Fly_Stand);
    return state == ZhanLi && isInTheAir ? Fly_Stand : state;
}

AnimatorStateManager::Request AnimatorStateManager::Present() const {
    constexpr double Soon = 0.001;
    // Enter takes 0 as having no end time, so an end that has already passed becomes 0.001. An end
    // at 12.5 seen at 10 gives 2.5.
    const double left = m_endTime ? std::max(*m_endTime - Clock::Time(), Soon) : 0;
    return {.state = curStateID(), .allowMove = m_allowMoveType, .duration = static_cast<float>(left)};
}

void AnimatorStateManager::InitStateInfo(Common::StateMachinePtr info) {
    // Taken before Leave, which clears the fields it is made from.
    const Request present = Present();
    const EAnimatorStateLayer layer = std::exchange(m_curStateLayer, EAnimatorStateLayer::None);
    Leave();
    m_waiting.reset();
    // With no new table the state is left and the waiting request dropped, but the old table
    // stays; Clear removes that itself.
    if (!info)
        return;
    m_table = std::move(info);
    if (!IfHasState(present.state))
        return;
    // The old state goes on with its remaining time if the new table has it, too.
    Enter(present);
    m_curStateLayer = layer;
}

void AnimatorStateManager::Clear() {
    InitStateInfo(nullptr);
    m_table = nullptr;
}

void AnimatorStateManager::SetState(Request request) {
    EAniStateType& state = request.state;
    if (m_entity.StateMapID() > 0)
        state = static_cast<EAniStateType>(
            Common::ConfFSMUtils::GetModifyState(m_entity.StateMapID(), static_cast<std::int32_t>(state)));
    state = Standing(state);
    if (!IfHasState(state))
        return;
    if (m_stateInfo && state == curStateID() && !request.needRePlay)
        return;
    // The same state gets here only with needRePlay, and restarts without asking MayBreak. There
    // is room for one waiting request; a later one replaces it.
    if (m_stateInfo && state != curStateID() && !MayBreak(state, request.force))
        m_waiting = request;
    else
        Enter(request);
}

void AnimatorStateManager::ReplayAni() {
    if (!m_stateInfo)
        return;
    // What was to come next still does.
    const std::optional<Request> waiting = m_waiting;
    const EAnimatorStateLayer layer = m_curStateLayer;
    // Replaying doesn't prolong the state: with 1.2 seconds left it still ends in 1.2. Enter
    // resets the waiting request and the layer, hence the copies above.
    Enter(Present());
    m_waiting = waiting;
    m_curStateLayer = layer;
}

// The table must have the state, since its entry is read unchecked; the callers look first.
void AnimatorStateManager::Enter(Request request) {
    request.state = Standing(request.state);
    Leave();
    m_waiting.reset();
    m_stateInfo = Find(request.state);
    m_curStateLayer = LayerOf(request.state);
    m_allowMoveType = request.allowMove;
    float duration = request.duration;
    loopTimes = m_stateInfo->looptimes();
    m_isNew = true;
    const double now = Clock::Time();
    // For a knock the command sets the length, not the request. Its up time is a point on the
    // clock: 20.5 at 19 leaves 1.5 seconds. If it has passed, no end time is set and IsOver goes
    // by the animation.
    if (KindOf(request.state) == Kind::KnockedAbout && m_stateCommand.isJiFei()) {
        duration = static_cast<float>(m_stateCommand.jifei_up_time() - now);
        m_jifeiLockTime = now + m_stateCommand.jifei_show_time();
    } else if (KindOf(request.state) == Kind::KnockedAbout && m_stateCommand.isJiDao()) {
        duration = static_cast<float>(m_stateCommand.jidao_up_time() - now);
    }
    if (duration > 0)
        m_endTime = now + duration;
    // A speed of 1 counts as not given, so the table's speed is used.
    PlayAnimation(request.speed == 1 ? m_stateInfo->ani_speed() : request.speed, request.beginTime);
    for (const std::int32_t effect : m_stateInfo->effext_list())
        m_effectList.push_back(
            Common::AttachedFxManager::GetInstance().AddFxByEffectID4EntityByID(effect, m_entity.EntityID()));
    PlaySound();
}

// Leaves m_waiting and the layer alone; the callers deal with both.
void AnimatorStateManager::Leave() {
    RemoveEffects();
    m_stateInfo = nullptr;
    m_allowMoveType = EAllowMoveType::Allow_All;
    m_endTime.reset();
    m_jifeiLockTime = 0;
    m_curAni.clear();
}

void AnimatorStateManager::RemoveEffects() {
    for (const std::int32_t effect : std::exchange(m_effectList, {}))
        Common::AttachedFxManager::GetInstance().RemoveActorFxByRuntimeID(effect);
}

void AnimatorStateManager::PlayAnimation(float speed, float beginTime) {
    const ERideState ride = m_entity.RideState();
    const int rideType = m_entity.RideType();
    const bool hasOwn = rideType >= 0 && rideType < m_stateInfo->ride_animations_size();
    Common::StateAnimations shown{.body = m_stateInfo->animation()};
    Common::Playing playing{static_cast<float>(m_stateInfo->crossfadetime()), speed, true, beginTime};
    // An animation for the ride type comes first. Without one, a flying body takes the fly
    // animation and a riding one keeps that for walking on foot; in both cases the request's speed
    // and begin time are dropped.
    if (ride != ERideState::OnFoot) {
        if (hasOwn)
            shown.body = m_stateInfo->ride_animations(rideType);
        else if (ride == ERideState::Flying)
            shown.body = m_stateInfo->fly_animation();
        (ride == ERideState::Riding ? shown.mount : shown.wings) =
            ride == ERideState::Riding ? m_stateInfo->mount_animation() : m_stateInfo->wing_animation();
        playing.speed = 1;
        playing.beginTime = 0;
    }
    // IsOver later asks about the body's animation, not that of mount or wings.
    m_curAni = shown.body;
    m_entity.PlayAnimation(shown, playing);
}

void AnimatorStateManager::PlaySound() const {
    if (m_stateInfo->audio() > 0 && m_entity.IsHeard() &&
        (m_stateInfo->audio_weight() >= 100 || Happens(m_stateInfo->audio_weight())))
        SoundManager::GetInstance().PlaySound(m_stateInfo->audio());
}

// Needs a current state and a table entry for the next one; SetState has made sure of both.
bool AnimatorStateManager::MayBreakByLevel(EAniStateType next) const {
    const StateInfo* const nextInfo = Find(next);
    if (nextInfo->limit_enter() == 1 && m_entity.IsClientMoving())
        return false;
    switch (static_cast<EEntityStateLevelType>(m_stateInfo->leveltype())) {
    case EEntityStateLevelType::NotUseLevel:
        return true;
    // At equal levels, say 3 and 3, this type refuses until the state is over, while
    // SameAndHighBreak gives way at once.
    case EEntityStateLevelType::HighLevelBreak:
        return m_stateInfo->level() < nextInfo->level() || IsOver();
    case EEntityStateLevelType::SameAndHighBreak:
        return m_stateInfo->level() <= nextInfo->level() || IsOver();
    }
    return IsOver();
}

// The current state decides which rule holds. `force` counts only in the default case, so it can't
// break off death or a knock.
bool AnimatorStateManager::MayBreak(EAniStateType next, bool force) const {
    const bool isKnock = KindOf(next) == Kind::KnockedAbout;
    switch (curStateID()) {
    case Death:
    case Dead:
        // The dead can still be knocked up or down; anything else waits until the entity lives
        // again.
        return next == GetHit_Fly || next == GetHit_Down || !m_entity.IsDead();
    case GetHit_Down:
        // Holds even when the state is over, so its follower in the table has to be a knock state.
        return isKnock;
    case GetHit_Up:
        return next == Death || next == Dead || next == GetHit_Fly || next == GetHit_Down || MayBreakByLevel(next);
    case GetHit_Fly:
        return isKnock ||
               ((next == GetHit || next == XuanYun) && Clock::Time() > m_jifeiLockTime && !m_entity.IsDead());
    default:
        return force || MayBreakByLevel(next);
    }
}

bool AnimatorStateManager::IsOver() const {
    if (!m_stateInfo)
        return true;
    const EAniStateType state = curStateID();
    if (KindOf(state) == Kind::Dying)
        return !m_entity.IsDead();
    // Standing or moving that follows itself has no end, not even by m_endTime, except in the
    // frames in which a variation may be picked.
    const bool followsItself =
        m_stateInfo->nextstatetype() == -1 || m_stateInfo->nextstatetype() == m_stateInfo->statetype();
    const bool isLasting =
        m_curStateLayer == EAnimatorStateLayer::Stand || m_curStateLayer == EAnimatorStateLayer::Move;
    const bool mayVary = m_stateInfo->randomweight() > 0 && Clock::Frame() % VariationPace == 0;
    if (followsItself && isLasting && !mayVary)
        return false;
    if (m_endTime)
        return Clock::Time() > *m_endTime;
    const engine::Ref<Common::ActorInstance> actor = m_entity.Actor();
    // Right after entering, or without a loaded model, an animation that isn't playing doesn't
    // mean that it has ended.
    if (m_isNew || !actor || !actor->actorObj())
        return false;
    return !m_entity.IsAnimationPlaying(m_curAni, loopTimes);
}

EAniStateType AnimatorStateManager::NextState() const {
    if (m_entity.IsDead())
        return Death;
    if (KindOf(curStateID()) == Kind::Dying)
        return ZhanLi;
    const int choices = m_stateInfo->optionalstatetype_size();
    // Happens(0) can still come true, so a weight of 0 is ruled out beforehand.
    if (m_stateInfo->randomweight() != 0 && choices > 0 && Happens(m_stateInfo->randomweight()))
        return static_cast<EAniStateType>(m_stateInfo->optionalstatetype(engine::Random::Range(0, choices)));
    return m_stateInfo->nextstatetype() == -1 ? curStateID() : static_cast<EAniStateType>(m_stateInfo->nextstatetype());
}

void AnimatorStateManager::OnUpdate() {
    if (!m_stateInfo)
        return;
    const bool isKnockedAbout = KindOf(curStateID()) == Kind::KnockedAbout;
    if (isKnockedAbout && m_stateCommand.isJiFei())
        m_entity.SetJiFeiHeight(m_stateCommand.GetJiFeiHeight());
    // Has to be asked before m_isNew is cleared, as it reads that flag.
    const bool isOver = IsOver();
    m_isNew = false;
    if (!isOver || m_entity.IsDead())
        return;
    const EAniStateType next = NextState();
    // SetState ignores a state that follows itself, so the animation runs on and the limit grows
    // instead: with 2 rounds in the table it goes from 2 to 4.
    if (next == curStateID())
        loopTimes += m_stateInfo->looptimes();
    // Whoever was knocked about gets up before anything else.
    Request request = m_waiting && !isKnockedAbout ? *m_waiting : Request{next};
    // Without the flags a state that follows itself isn't entered anew. A request that is refused
    // again lands back in m_waiting.
    request.force = request.needRePlay = false;
    SetState(request);
}

// Limits the user's own character; others may move in any state.
bool AnimatorStateManager::CanMove(EMoveStateType moveType) const {
    if (!m_entity.IsUser())
        return true;
    if (m_entity.IsDead())
        return false;
    if (!m_stateInfo)
        return true;
    switch (m_allowMoveType) {
    case EAllowMoveType::NotAllow:
    case EAllowMoveType::Allow_ChangePosition:
        return false;
    case EAllowMoveType::Allow_Normal:
        return moveType == EMoveStateType::Normal;
    case EAllowMoveType::Allow_All:
    case EAllowMoveType::None:
        break;
    }
    return true;
}

bool AnimatorStateManager::canBeBreakByStand() const {
    if (!m_stateInfo)
        return true;
    // A missing entry counts as -1, below any level from 0 up.
    const auto levelOf = [](const StateInfo* info) { return info ? info->level() : -1; };
    const StateInfo* const follower = Find(
        m_stateInfo->nextstatetype() == -1 ? curStateID() : static_cast<EAniStateType>(m_stateInfo->nextstatetype()));
    const int standLevel = levelOf(Find(ZhanLi)), nextLevel = levelOf(follower);
    // Standing is measured against the follower, not the current state. With both at level 1 the
    // answer is true for SameAndHighBreak and false for HighLevelBreak; no follower, or one that
    // doesn't use levels, gives false.
    switch (static_cast<EEntityStateLevelType>(follower ? follower->leveltype() : 0)) {
    case EEntityStateLevelType::HighLevelBreak:
        return standLevel > nextLevel;
    case EEntityStateLevelType::SameAndHighBreak:
        return standLevel >= nextLevel;
    case EEntityStateLevelType::NotUseLevel:
        break;
    }
    return false;
}

}
