/*
 * Plays a model's clips, loaded on demand, through the empty states of one shared controller,
 * which each figure fills by an override of its own. PlayAnimation ends the request before it and
 * finds or loads the clip; Show gives the clip a state and starts it, or OnClipLoaded does so
 * later. LateInFrame notices the end, tells the requester and plays the next entry of the queue.
 * Init has to come first, because requests without an animator are dropped. m_requests grows with
 * each request, which shows whether a callback has asked for something else.
 */
#include "client/characters/animation/KinetraControl.h"

#include "client/characters/base/AnimatedEntity.h"
#include "engine/frame/Clock.h"

namespace Ombrin::KinetraControlUtil {

using engine::AnimatorController;
using engine::Ref;

namespace {

// So many clips can be bound to one figure at a time; for a further one BindToState takes a state
// away from another.
constexpr int StateCount = 15;
constexpr float ShortestEventTime = 0.0001f;

// What all figures share: empty states, to which each binds clips of its own.
struct BaseController {
    Ref<AnimatorController> controller = engine::MakeAsset<AnimatorController>();
    std::array<std::string, StateCount> names;
    std::array<std::int32_t, StateCount> hashes;

    BaseController() {
        for (std::size_t i = 0; i < StateCount; ++i) {
            // Names count from 1 and indices from 0, so index 0 is "State1". The index is what an
            // AnimationInfo keeps.
            names[i] = "State" + std::to_string(i + 1);
            hashes[i] = AnimatorController::Hash(names[i]);
            controller->states.push_back({names[i], {}, {}});
        }
    }
};

const BaseController& Base() {
    return engine::Service<BaseController>::Get();
}

// The part of a clip, played at this speed, in which another one takes its place.
float PartOf(float length, float speed, float seconds) {
    // The animator wants a cross-fade as a part of the clip: 0.3 seconds in a clip of 1.5 seconds
    // at speed 2 are 0.4. A clip without length, or a negative speed, gives 0, a hard cut.
    return length > 0 ? engine::Clamp01(seconds / length * std::max(speed, 0.0f)) : 0;
}

}

void AddClipEvents(engine::AnimationClip& clip, const std::string& function, const std::string& text, float startTime,
                   float loopInterval) {
    // A clip that has events is left alone, so registering twice does not double them. With
    // neither a start nor an interval nothing is added.
    if (!clip.events.empty() || std::max(startTime, loopInterval) < ShortestEventTime)
        return;
    const float length = clip.Length();
    // A clip of 1 second with start 0.2 and interval 0.3 gets events at 0.2, 0.5 and 0.8. Without
    // an interval the loop stops after the first, as the time would not advance.
    for (float time = startTime; time < length; time += loopInterval) {
        clip.events.push_back({time, function, text});
        if (loopInterval < ShortestEventTime)
            break;
    }
}

void KinetraControl::Fields(engine::FieldList& fields) {
    fields.Operation("AniEventNotify", &KinetraControl::AniEventNotify);
}

void KinetraControl::Init(const std::string& modelName, Common::Resource::EActorType actorType,
                          Common::Resource::EAssetType assetType) {
    if (modelName.empty()) {
        engine::LogError("KinetraControl modelName is null");
        return;
    }
    // Clear puts the model's own controller back before it is read below. Otherwise a second Init
    // would take the override for the model's own.
    Clear();
    m_modelName = modelName;
    m_actorType = actorType;
    m_assetType = assetType;
    m_animator = GetComponent<engine::Animator>();
    if (!m_animator)
        return;
    m_animator->movesRoot = false;
    // The override outlives Clear, which empties the states that were bound, so it can be used
    // again.
    if (!m_override)
        m_override = engine::MakeAsset<engine::AnimatorOverride>(Base().controller);
    m_ownController = m_animator->Controller();
    m_animator->SetController(m_override);
}

// States are emptied first, while m_infos still knows which of them were bound. The running
// request is dropped without a call to its onEnd.
void KinetraControl::Clear() {
    for (const auto& info : m_infos) {
        if (info->state && m_override)
            m_override->Set(Base().names[static_cast<std::size_t>(*info->state)], {});
    }
    if (m_animator)
        m_animator->SetController(m_ownController);
    m_animator = nullptr;
    m_current = nullptr;
    m_param = {};
    m_infos.clear();
    m_queue.clear();
    m_events.clear();
    m_eventNotify = nullptr;
    m_hasPlayed = false;
}

void KinetraControl::PlayAnimation(PlayAnimationParameter param) {
    const int request = ++m_requests;
    if (!m_animator || param.name.empty())
        return;
    if (param.clearQueue)
        m_queue.clear();

    const bool goesOn = HasCurrent() && m_param.name == param.name && !param.restart;
    // Measured on the clip that is leaving and at its speed, so this has to come before m_param is
    // replaced.
    const float length = m_current && m_current->clip ? m_current->clip->Length() : 0;
    const float transition = PartOf(length, m_param.speed, param.transitionSeconds);
    // The new request is in place before the old one is told. The other way round, a request made
    // inside that callback would be overwritten. A request that goes on with the same onEnd is not
    // told, since its animation has not ended.
    PlayAnimationParameter before = std::exchange(m_param, std::move(param));
    if (!goesOn || before.onEnd != m_param.onEnd)
        before.End(m_modelName, false);
    // Whoever heard of it may have asked for something else, or given the model back.
    if (request != m_requests || !m_animator)
        return;
    if (goesOn) {
        m_animator->SetSpeed(m_param.speed);
        return;
    }
    // For an unknown name m_current becomes empty and the animator stays in the state it was in.
    m_current = FindOrLoad(m_param.name);
    if (m_current)
        Show(*m_current, transition, m_param.beginTime);
}

// m_current is not changed, so OnClipLoaded still puts the requested clip in the place of this
// one.
void KinetraControl::StandIn(const std::string& name) {
    AnimationInfo* const info = m_current && m_current->clip ? nullptr : FindOrLoad(name);
    if (info)
        Show(*info, 0, 0);
}

void KinetraControl::Show(AnimationInfo& info, float normalizedTransition, float beginTime) {
    // On a model that is switched off nothing starts; Enabled shows the current animation again
    // later.
    if (!info.clip || !GetObject().IsActiveInScene())
        return;
    if (!info.state)
        BindToState(info);
    info.accessTime = engine::Clock::Time();
    const std::int32_t state = Base().hashes[static_cast<std::size_t>(*info.state)];
    // The first animation has nothing to fade from and starts at once.
    if (std::exchange(m_hasPlayed, true))
        m_animator->CrossFade(state, normalizedTransition, beginTime);
    else
        m_animator->Play(state, beginTime);
    m_animator->SetSpeed(m_param.speed);
}

void KinetraControl::BindToState(AnimationInfo& info) {
    // Lists the animations by their state. An empty place counts as -1, so a free state is taken
    // before one that was played at time 0 or later.
    std::array<AnimationInfo*, StateCount> bound{};
    for (const auto& other : m_infos) {
        if (other->state)
            bound[static_cast<std::size_t>(*other->state)] = other.get();
    }
    // A free one, or that of the animation that was played longest ago.
    const auto chosen = std::ranges::min_element(
        bound, [](auto* a, auto* b) { return (a ? a->accessTime : -1) < (b ? b->accessTime : -1); });
    // The animation that loses its state keeps its clip and gets another state when it is next
    // shown.
    if (*chosen)
        (*chosen)->state.reset();
    info.state = static_cast<int>(chosen - bound.begin());
    m_override->Set(Base().names[static_cast<std::size_t>(*info.state)], info.clip);
}

KinetraControl::AnimationInfo* KinetraControl::Find(std::string_view name) const {
    const auto found = std::ranges::find_if(m_infos, [name](const auto& info) { return info->name == name; });
    return found == m_infos.end() ? nullptr : found->get();
}

KinetraControl::AnimationInfo* KinetraControl::FindOrLoad(const std::string& name) {
    if (name.empty())
        return nullptr;
    if (AnimationInfo* const known = Find(name))
        return known;
    // Asked before an entry is made, so unknown names leave nothing behind in m_infos.
    if (!Common::AnimatedEntities::Get().HasAnimation(m_modelName, name))
        return nullptr;
    // Each entry has its own allocation, so m_current and this reference stay good when the list
    // grows.
    AnimationInfo& info = *m_infos.emplace_back(std::make_unique<AnimationInfo>());
    info.name = name;
    // The callback carries the name and not the entry, because Clear may have removed the entry by
    // then; OnClipLoaded then finds nothing and stops.
    info.hold = Common::Resource::ActorAnimResManager::GetInstance().LoadRes(
        m_modelName + "/" + name, m_actorType, m_assetType, engine::Bind(this, [this, name] { OnClipLoaded(name); }));
    TakeClip(info);
    return &info;
}

void KinetraControl::TakeClip(AnimationInfo& info) {
    info.clip = info.hold.GetShared<engine::AnimationClip>();
    AddEvents(info);
}

void KinetraControl::OnClipLoaded(const std::string& name) {
    AnimationInfo* const info = Find(name);
    if (!info)
        return;
    info->isLoading = false;
    TakeClip(*info);
    // Until now the one before it has been seen.
    if (info != m_current)
        return;
    // During a cross-fade the next state is the one that stays, so the new fade is measured by its
    // length.
    const engine::AnimatorStateInfo seen =
        m_animator->IsInTransition() ? m_animator->NextState() : m_animator->CurrentState();
    Show(*info, PartOf(seen.length, m_animator->Speed(), m_param.transitionSeconds), m_param.beginTime);
}

// Called both when a clip arrives and when times are registered, so the two may come in either
// order.
void KinetraControl::AddEvents(AnimationInfo& info) {
    const auto times = m_events.find(info.name);
    if (info.clip && times != m_events.end())
        AddClipEvents(*info.clip, "AniEventNotify", info.name, times->second.start, times->second.interval);
}

void KinetraControl::RegisterAniEvent(const std::string& name, float startTime, float loopInterval) {
    if (name.empty())
        return;
    m_events[name] = {startTime, loopInterval};
    if (AnimationInfo* const info = Find(name))
        AddEvents(*info);
}

void KinetraControl::QueueAnimation(QueueAnimationParameter param) {
    if (!m_animator || param.name.empty())
        return;
    if (!HasCurrent()) {
        PlayAnimation(PlayAnimationParameter(param));
        return;
    }
    LoadAnimation(param.name);
    // Only the last entry is compared: after A and B, another B replaces the last one, but another
    // A is added.
    if (param.removeDuplicate && !m_queue.empty() && m_queue.back().name == param.name)
        m_queue.back() = std::move(param);
    else if (m_queue.size() < MostQueued)
        m_queue.push_back(std::move(param));
    else
        engine::LogError("Queue animations's count should be less than 16 : {0}", param.name);
}

bool KinetraControl::HasEnded() {
    if (!HasCurrent())
        return true;
    // Until the clip is loaded and the fade is over, the animator's current state may still be the
    // one before, so its time says nothing about this request.
    if (m_current->isLoading || !m_current->state || m_animator->IsInTransition())
        return false;
    const engine::AnimatorStateInfo now = m_animator->CurrentState();
    if (m_param.playSeconds <= 0)
        return !now.loops && now.normalizedTime >= 1;
    // 5 seconds of a clip of 2 seconds are 2.5 passes. A clip that does not loop is started again
    // after each pass with 2 seconds less to go, so the limit falls to 1.5 and then to 0.5, where
    // it ends. What ran past the end is carried into the next pass.
    const float limit = now.length > 0 ? m_param.playSeconds / now.length : 1;
    if (now.normalizedTime >= limit)
        return true;
    if (now.normalizedTime >= 1 && !now.loops) {
        // Once more, for what is left of the time.
        m_param.playSeconds -= now.length;
        m_animator->Play(now.nameHash, now.normalizedTime - 1);
    }
    return false;
}

void KinetraControl::LateInFrame() {
    if (!m_animator || !m_animator->IsWorking() || !HasEnded())
        return;
    // If the callback asks for something new, that goes first and the queue waits.
    const int requests = m_requests;
    m_param.End(m_modelName, true);
    if (requests != m_requests || m_queue.empty())
        return;
    // Taken out before it is played, because PlayAnimation can empty the queue and runs callbacks
    // that may change it.
    const QueueAnimationParameter next = std::move(m_queue.front());
    m_queue.erase(m_queue.begin());
    PlayAnimation(PlayAnimationParameter(next));
}

void KinetraControl::Enabled() {
    // The animator forgot its state while the model was switched off.
    m_hasPlayed = false;
    if (m_current)
        Show(*m_current, 0, m_param.beginTime);
}

void KinetraControl::PauseAnimation(bool pause) {
    if (m_animator)
        m_animator->SetEnabled(!pause);
}

bool KinetraControl::IsPlaying() const {
    return m_animator && m_animator->IsWorking() && m_animator->CurrentState().normalizedTime < 1;
}

bool KinetraControl::IsPlaying(std::string_view name, int loopTimes) const {
    if (!m_animator || !m_animator->IsWorking() || !m_current || m_current->name != name)
        return false;
    if (m_current->isLoading || m_animator->IsInTransition())
        return true;
    if (!m_current->clip)
        return false;
    const engine::AnimatorStateInfo now = m_animator->CurrentState();
    // Without a count a loop plays on. With one, a loop at 1.7 still plays for 2 passes but not
    // for 1.
    if (loopTimes <= 0)
        return now.loops || now.normalizedTime < 1;
    return now.normalizedTime < (now.loops ? static_cast<float>(loopTimes) : 1);
}

bool KinetraControl::IsPlayEnd() const {
    return !m_animator || !m_animator->IsWorking() || m_animator->CurrentState().normalizedTime > 1;
}

// The callback leaves with the request, so the Clear that follows cannot lose it. The place
// reached becomes the beginning: a loop at 3.25 goes on at 0.25, and a clip that ran past its end
// stays at 1. If nothing was shown yet, the old beginning is kept.
PlayAnimationParameter KinetraControl::TakeCurrent() {
    PlayAnimationParameter current = std::exchange(m_param, {});
    if (m_current && m_current->clip && m_hasPlayed) {
        const engine::AnimatorStateInfo now =
            m_animator->IsInTransition() ? m_animator->NextState() : m_animator->CurrentState();
        current.beginTime = now.loops ? engine::Repeat(now.normalizedTime, 1) : std::min(now.normalizedTime, 1.0f);
    }
    return current;
}

// With a queue this reads like "idle 4 queue: walk run ", where 4 is the count of requests so far.
std::string KinetraControl::Summary() const {
    std::string summary = engine::Format("{0} {1}", GetCurrentAnimationName(), m_requests);
    if (m_queue.empty())
        return summary;
    summary += " queue: ";
    for (const QueueAnimationParameter& queued : m_queue)
        summary += queued.name + " ";
    return summary;
}

}
