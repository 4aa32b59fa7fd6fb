/*
 * Sends each request to one of four players: a bake, the bound control, the states of the model's
 * own controller, or a clip player for motion capture. The last request stays in m_asked, and
 * m_isWaiting tells whether it still has to be played. Bind connects a model, Resume then starts
 * what is waiting, and Unbind takes the running request back, so that it can go on with the next
 * model.
 */
#include "client/characters/animation/CharacterAnimator.h"

#include "engine/skin/SkinnedRenderer.h"

namespace Ombrin::Common {

using engine::AnimatorCulling;
using engine::Ref;
using KinetraControlUtil::KinetraControl;

namespace {

// Callers give cross-fades in milliseconds and the players take seconds: 300 becomes 0.3.
constexpr float Milliseconds = 0.001f;

}

// Nothing starts here: a request from before is only marked as waiting until Resume is called.
void CharacterAnimator::Bind(const Ref<engine::Object>& model, const Ref<KinetraControl>& control,
                             AnimatorCulling culling) {
    m_model = model;
    m_animator = model->GetComponent<engine::Animator>();
    m_control = control;
    m_isWaiting = !m_asked.name.empty();
    // States wait for the end of their animations, seen or not: time never stops.
    if (m_animator)
        m_animator->culling = culling == AnimatorCulling::StopUnseen ? AnimatorCulling::StandUnseen : culling;
    // The listener and the event times belong to the figure, so each new model has to be told of
    // them again.
    if (m_eventNotify)
        SetAnimationEventNotify(m_eventNotify);
    for (const auto& [name, times] : m_eventTimes)
        TellEvents(name, times);
}

// `first` counts only if nothing was asked for. It then becomes the request itself and starts
// without a cross-fade.
void CharacterAnimator::Resume(const std::string& first) {
    if (m_asked.name.empty() && !first.empty()) {
        m_asked.name = first;
        m_asked.transitionSeconds = 0;
        m_isWaiting = true;
    }
    // If the start fails, m_isWaiting stays set and the next Resume tries again.
    if (m_isWaiting && !m_rests)
        m_isWaiting = !(m_asksDongbu ? PlayDongbu(m_asked.name) : Play(m_asked));
    if (!m_control)
        return;
    // While the requested clip is not there yet, the control shows `first` in its place, if that
    // one is loaded.
    m_control->StandIn(first);
    for (QueueAnimationParameter& queued : std::exchange(m_queue, {}))
        m_control->QueueAnimation(std::move(queued));
}

void CharacterAnimator::Unbind() {
    // m_bakedClip points into the bake, so the two go together. This comes before the check for a
    // model because BindBaked needs none.
    m_bake = nullptr;
    m_bakedClip = nullptr;
    if (!m_model)
        return;
    FreeAnimator();
    if (m_player)
        m_player->Destroy();
    m_dongbuClips.clear();
    if (m_control) {
        // This must come before the control's Clear, which empties both the request and the queue.
        // A request that is still waiting, or one for motion capture, never went to the control
        // and stays in m_asked as it is.
        if (!m_asked.name.empty() && !m_asksDongbu && !m_isWaiting) {
            m_asked = m_control->TakeCurrent();
            m_queue = m_control->TakeQueue();
        }
        m_control->Clear();
    }
    // The component stays on the model. With the handler left in place, events of the model's next
    // owner would reach this figure's listener.
    if (m_events)
        m_events->aniEventHandler = nullptr;
    if (m_animator)
        m_animator->SetSpeed(1);
    m_model = nullptr;
    m_animator = nullptr;
    m_control = nullptr;
    m_events = nullptr;
}

void CharacterAnimator::Forget() {
    m_asked = {};
    m_asksDongbu = false;
    m_isWaiting = false;
    m_queue.clear();
}

void CharacterAnimator::Clear() {
    Unbind();
    Forget();
    m_eventNotify = nullptr;
    m_eventTimes.clear();
    m_rests = false;
}

void CharacterAnimator::Rest(bool rests) {
    // Goes on only at the change from resting to not resting, and plays the request that was kept
    // meanwhile.
    if (std::exchange(m_rests, rests) && !rests && m_model)
        Resume({});
}

bool CharacterAnimator::PlayAnimation(const std::string& name, const Playing& playing, OnAnimationEnd onEnd) {
    if (name.empty())
        return false;
    PlayAnimationParameter param;
    param.name = name;
    param.transitionSeconds = playing.crossFadeTime * Milliseconds;
    param.speed = playing.speed;
    param.beginTime = playing.beginTime;
    param.onEnd = std::move(onEnd);
    param.restart = playing.restart;
    // Kept before it is tried, so a result of false does not lose the request: it waits for the
    // next Resume.
    m_asked = param;
    m_asksDongbu = false;
    m_isWaiting = m_rests || !Play(param);
    return !m_isWaiting;
}

// A bake comes first, then the control, then the model's own states. FreeAnimator has to run
// before the latter two, because motion capture leaves the animator switched off. With a control
// the answer is true even if the control does not know the name.
bool CharacterAnimator::Play(const PlayAnimationParameter& param) {
    if (m_bake)
        return PlayBaked(param.name);
    FreeAnimator();
    if (!m_control)
        return PlayState(param);
    m_control->PlayAnimation(param);
    return true;
}

bool CharacterAnimator::PlayState(const PlayAnimationParameter& param) {
    const std::int32_t state = engine::AnimatorController::Hash(param.name);
    // An unknown state is turned down before the speed changes, so what is playing goes on
    // untouched.
    if (!HasOwnStates() || !m_animator->HasState(state))
        return false;
    m_animator->SetSpeed(param.speed);
    return m_animator->CrossFadeInSeconds(state, param.transitionSeconds, param.beginTime);
}

bool CharacterAnimator::PlayBaked(const std::string& name) {
    const Rendering::Optimize::AnimationTickerClip* const clip = m_bake->FindClip(name);
    if (!clip)
        return false;
    m_bakedClip = clip;
    m_bakedSeconds = 0;
    return true;
}

std::optional<Rendering::Optimize::BakedFrame> CharacterAnimator::TickAnim(float seconds) {
    if (!m_bake || !m_bakedClip)
        return {};
    // The time only adds up here; FrameAt wraps it for a loop or holds it at the clip's end.
    m_bakedSeconds += seconds;
    return FrameAt(*m_bakedClip, m_bakedSeconds);
}

bool CharacterAnimator::PlayDongbuAnimation(const std::string& fileId) {
    if (fileId.empty())
        return false;
    m_asked = {};
    m_asked.name = fileId;
    m_asksDongbu = true;
    m_isWaiting = m_rests || !PlayDongbu(fileId);
    return !m_isWaiting;
}

bool CharacterAnimator::PlayDongbu(const std::string& fileId) {
    if (!m_model)
        return false;
    // Clips are added under their file's id, so a repeated request finds its clip in the player
    // and loads nothing.
    if (!m_player || !m_player->FindClip(fileId)) {
        Resource::ActorResHold hold = Resource::ActorAnimResManager::GetInstance().LoadDongbuAnim(fileId);
        const Ref<engine::AnimationClip> clip = hold.GetShared<engine::AnimationClip>();
        if (!clip)
            return false;
        if (!m_player) {
            m_player = m_model->AddComponent<engine::ClipPlayer>();
            m_player->playsOnCreation = false;
        }
        m_player->AddClip(clip, fileId);
        // The hold keeps the clip loaded while the player may need it. Unbind destroys the player
        // first and lets go of the holds after that.
        m_dongbuClips.push_back(std::move(hold));
    }
    // Animator and clip player would both move the same bones, so only one of them is on at a
    // time. FreeAnimator turns this round.
    if (m_animator)
        m_animator->SetEnabled(false);
    // The recording says how each bone turns from its rest.
    for (const Ref<engine::SkinnedRenderer>& skin : m_model->GetComponentsInChildren<engine::SkinnedRenderer>())
        skin->ToRest();
    m_player->SetEnabled(true);
    return m_player->Play(fileId);
}

void CharacterAnimator::FreeAnimator() {
    if (m_player && m_player->IsEnabled()) {
        m_player->Stop();
        m_player->SetEnabled(false);
    }
    if (m_animator)
        m_animator->SetEnabled(true);
}

bool CharacterAnimator::QueueAnimation(const std::string& name, float crossFadeTime, float speed) {
    // Without a model the entry is kept in m_queue, and Resume hands it to the control. With a
    // model but no control nothing could take it, so it is refused.
    if (name.empty() || m_rests || (m_model && !m_control))
        return false;
    QueueAnimationParameter param;
    param.name = name;
    param.transitionSeconds = crossFadeTime * Milliseconds;
    param.speed = speed;
    if (m_control)
        m_control->QueueAnimation(std::move(param));
    else
        m_queue.push_back(std::move(param));
    return true;
}

void CharacterAnimator::ClearQueueAnimation() {
    m_queue.clear();
    if (m_control)
        m_control->ClearQueueAnimation();
}

void CharacterAnimator::PauseAnimation(bool pause) {
    if (m_control)
        m_control->PauseAnimation(pause);
}

bool CharacterAnimator::IsAnimationPlaying() const {
    if (m_rests)
        return false;
    return m_control ? m_control->IsPlaying() : m_animator && m_animator->CurrentState().normalizedTime < 1;
}

bool CharacterAnimator::IsAnimationPlaying(const std::string& name, int loopTimes) const {
    if (name.empty() || m_rests)
        return false;
    // Asked before the animator, which is switched off while motion capture runs.
    if (m_player && m_player->IsEnabled())
        return m_player->IsPlaying(name);
    if (m_control)
        return m_control->IsPlaying(name, loopTimes);
    if (!HasOwnStates())
        return false;
    if (m_animator->IsInTransition())
        return true;
    const engine::AnimatorStateInfo now = m_animator->CurrentState();
    // The time counts whole passes: a looping state at 2.4 still plays for 3 loops but not for 2.
    // A state that does not loop, or a count of 0 or less, ends at 1.
    return now.nameHash == engine::AnimatorController::Hash(name) &&
           now.normalizedTime < (now.loops && loopTimes > 0 ? static_cast<float>(loopTimes) : 1);
}

bool CharacterAnimator::IsAnimationPlayEnd() const {
    if (m_rests)
        return true;
    return m_control ? m_control->IsPlayEnd() : !HasOwnStates() || m_animator->CurrentState().normalizedTime > 1;
}

std::string CharacterAnimator::GetCurPlayAnimationName() const {
    return m_control && !m_rests ? m_control->GetCurrentAnimationName() : std::string();
}

std::string CharacterAnimator::GetCurPlayAnimationInfo() const {
    return m_control && !m_rests ? m_control->Summary() : std::string();
}

void CharacterAnimator::SetAnimationEventNotify(const engine::Delegate<void(const std::string&)>& notify) {
    m_eventNotify = notify;
    if (m_control) {
        m_control->SetAnimationEventNotify(notify);
    } else if (m_model) {
        m_events = m_model->GetOrAddComponent<AnimationEventControl>();
        m_events->aniEventHandler = notify;
    }
}

void CharacterAnimator::RegisterAniEvent(const std::string& name, float startTime, float loopInterval) {
    if (name.empty())
        return;
    // A later call for the same name replaces the times for coming models. A clip that already has
    // events keeps them.
    m_eventTimes[name] = {startTime, loopInterval};
    TellEvents(name, m_eventTimes[name]);
}

void CharacterAnimator::TellEvents(const std::string& name, const KinetraControl::EventTimes& times) {
    if (m_control) {
        m_control->RegisterAniEvent(name, times.start, times.interval);
    } else if (m_model) {
        m_events = m_model->GetOrAddComponent<AnimationEventControl>();
        m_events->RegisterAniEventHandler(name, times.start, times.interval);
    }
}

void CharacterAnimator::ClearAnimationEvent() {
    m_eventTimes.clear();
    if (m_control)
        m_control->ClearAniEvent();
    if (m_events)
        m_eventNotify = m_events->aniEventHandler = nullptr;
}

}
