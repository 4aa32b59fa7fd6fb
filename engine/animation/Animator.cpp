/*
 * Plays a controller's states as a stack of running entries, blended by their shares. The play
 * calls go through Begin(), which replaces the stack or puts a fading entry on top. In each frame
 * Animate() lets Advance() move the times, gather events and follow transitions, then WritePose()
 * blends the clips, and Tell() comes last since a handler may end the component. Entries hold
 * indices into the controller's states, so a new controller has to empty the stack.
 */
#include "engine/animation/Animator.h"

namespace engine {

void Animator::Fields(FieldList& fields) {
    fields.Add("controller", &Animator::m_controller);
    fields.Add("speed", &Animator::m_speed);
    fields.Add("culling", &Animator::culling, {"always", "standUnseen", "stopUnseen"});
    fields.Add("movesRoot", &Animator::movesRoot);
}

void Animator::Created() {
    // A state that was begun before this call is kept.
    if (m_running.empty())
        BeginAnew();
}

void Animator::Disabled() {
    Animated::Disabled();
    if (!GetObject().IsActiveInScene())
        BeginAnew();
}

void Animator::SetController(Ref<AnimatorController> controller) {
    m_controller = std::move(controller);
    Rebind();
    BeginAnew();
}

// Both are only caches; IsSeen() searches for the renderers again once its list is empty.
void Animator::Rebind() {
    m_pose.Forget();
    m_renderers.clear();
}

// The default entry is the first state at full share. Triggers are dropped, but numbers keep their
// values. Without states the stack stays empty.
void Animator::BeginAnew() {
    m_running.clear();
    m_triggers.clear();
    m_isStopped = false;
    m_isNew = true;
    if (m_controller && !m_controller->Base().states.empty())
        m_running.emplace_back();
}

bool Animator::Play(std::int32_t hash, float normalizedTime) {
    return Begin(hash, normalizedTime, 0);
}

bool Animator::PlayFromSecond(std::int32_t hash, float seconds) {
    if (!Begin(hash, 0, 0))
        return false;
    // Divided only now, because the round is that of the state just begun: second 1 of a 4-second
    // clip is 0.25.
    m_running.back().normalizedTime = seconds / RoundOf(m_running.back());
    return true;
}

bool Animator::CrossFade(std::int32_t hash, float normalizedLength, float normalizedTime) {
    // Read before Begin() changes the stack, as the fade is measured by the state that is left:
    // 0.5 of a 2-second clip fades for 1 second. With nothing running there is no fade.
    const double round = m_running.empty() ? 0 : RoundOf(m_running.back());
    return Begin(hash, normalizedTime, static_cast<float>(normalizedLength * round));
}

bool Animator::CrossFadeInSeconds(std::int32_t hash, float seconds, float normalizedTime) {
    return Begin(hash, normalizedTime, seconds);
}

bool Animator::Begin(std::int32_t hash, float normalizedTime, float fadeSeconds) {
    const std::optional<std::size_t> state = m_controller ? m_controller->FindState(hash) : std::nullopt;
    if (!state)
        return false;
    const bool fades = fadeSeconds > 0 && !m_running.empty();
    if (!fades)
        m_running.clear();
    else if (m_running.back().share <= 0)
        // Nothing was seen of it yet. Without this, those called while the animator rests would pile up.
        m_running.pop_back();
    // Only an entry with a fade above 0 starts below full share, so Advance() can divide by
    // fadeSeconds. It also lies on top of another one, so the bottom entry keeps a share of 1.
    m_running.push_back({*state, normalizedTime, fades ? 0.0f : 1.0f, fadeSeconds});
    m_isStopped = false;
    m_isNew = true;
    return true;
}

Ref<AnimationClip> Animator::ClipOf(const Running& running) const {
    if (!m_controller || running.state >= m_controller->Base().states.size())
        return {};
    return m_controller->ClipOf(m_controller->Base().states[running.state]);
}

// Never 0, because callers divide by it.
double Animator::RoundOf(const Running& running) const {
    const Ref<AnimationClip> clip = ClipOf(running);
    const float length = clip ? clip->Length() : 0;
    return length > 0 ? length : 1;
}

AnimatorStateInfo Animator::InfoOf(const Running& running) const {
    if (!m_controller || running.state >= m_controller->Base().states.size())
        return {};
    const Ref<AnimationClip> clip = ClipOf(running);
    return {AnimatorController::Hash(m_controller->Base().states[running.state].name), clip ? clip->Length() : 0,
            clip && clip->loops, static_cast<float>(running.normalizedTime)};
}

AnimatorStateInfo Animator::CurrentState() const {
    if (m_running.empty())
        return {};
    // When a fade is begun during another, there are more than two entries; the one just below the
    // newest then counts as current.
    return InfoOf(IsInTransition() ? m_running[m_running.size() - 2] : m_running.back());
}

AnimatorStateInfo Animator::NextState() const {
    return IsInTransition() ? InfoOf(m_running.back()) : AnimatorStateInfo();
}

float Animator::Number(std::string_view parameter) const {
    const auto found = m_numbers.find(parameter);
    return found == m_numbers.end() ? 0 : found->second;
}

void Animator::SetNumber(std::string_view parameter, float value) {
    m_numbers.insert_or_assign(std::string(parameter), value);
}

void Animator::ResetTrigger(std::string_view parameter) {
    if (const auto found = m_triggers.find(parameter); found != m_triggers.end())
        m_triggers.erase(found);
}

// Works while stopped or unseen, too, since it skips the tests of Animate().
void Animator::Evaluate(float seconds) {
    std::vector<AnimationEvent> passed;
    Advance(seconds * m_speed, passed);
    WritePose();
    Tell(GetObject(), passed);
}

void Animator::Animate(float seconds) {
    const bool isSeen = culling == AnimatorCulling::Always || IsSeen();
    // With StopUnseen, neither time nor events go on while nobody looks. With StandUnseen they do,
    // and only the pose below is left out.
    if (m_isStopped || (!isSeen && !m_isNew && culling == AnimatorCulling::StopUnseen))
        return;
    std::vector<AnimationEvent> passed;
    Advance(seconds * m_speed, passed);
    if (isSeen || m_isNew)
        WritePose();
    Tell(GetObject(), passed);
}

void Animator::Advance(float seconds, std::vector<AnimationEvent>& passed) {
    for (Running& running : m_running) {
        const double round = RoundOf(running);
        // Events are counted in seconds since the start, so the normalized time is turned back: in
        // a round of 2 seconds, a step of 0.3 from 1.4 leads to 1.55 and collects from 2.8 to 3.1.
        const double before = running.normalizedTime * round;
        running.normalizedTime += seconds / round;
        if (const Ref<AnimationClip> clip = ClipOf(running))
            clip->CollectEvents(before, running.normalizedTime * round, passed);
        if (running.share < 1)
            running.share = std::min(running.share + seconds / running.fadeSeconds, 1.0f);
    }
    // The newest entry with full share hides all before it. base() points one past that entry,
    // hence the - 1 that keeps it: of the shares 1, 1, 0.4 only the first entry goes.
    const auto inCharge = std::find_if(m_running.rbegin(), m_running.rend(), [](auto& one) { return one.share >= 1; });
    if (inCharge != m_running.rend())
        m_running.erase(m_running.begin(), inCharge.base() - 1);
    FollowTransitions();
}

void Animator::FollowTransitions() {
    // Runs after the erasing above, so a fade that has just ended can lead on to the next
    // transition in the same step.
    if (!m_controller || m_running.empty() || IsInTransition())
        return;
    const std::vector<AnimatorTransition>& transitions = m_controller->Base().transitions;
    const auto due = std::ranges::find_if(transitions, [&](auto& one) { return Holds(one); });
    if (due == transitions.end())
        return;
    // Only the transition that is taken uses up its triggers, and the first in the list that holds
    // wins.
    for (const AnimatorCondition& condition : due->conditions) {
        if (condition.kind == AnimatorCondition::Kind::Trigger)
            ResetTrigger(condition.parameter);
    }
    CrossFadeInSeconds(AnimatorController::Hash(due->to), due->seconds);
}

bool Animator::Holds(const AnimatorTransition& transition) const {
    const Running& running = m_running.back();
    const std::string& state = m_controller->Base().states[running.state].name;
    const auto isTrigger = [](auto& condition) { return condition.kind == AnimatorCondition::Kind::Trigger; };
    const auto& conditions = transition.conditions;
    const bool hasTrigger = std::ranges::any_of(conditions, isTrigger);
    // An empty `from` fits any state. It must not lead to the state already playing unless a
    // trigger asks for it, or that state would begin again whenever the other conditions hold.
    if (transition.from.empty() ? transition.to == state && !hasTrigger : transition.from != state)
        return false;
    // A negative exit time means none. Whole rounds count, so 1.5 waits for the middle of the
    // second round.
    if (transition.exitTime >= 0 && running.normalizedTime < transition.exitTime)
        return false;
    // True for an empty list, so a transition without conditions depends on its exit time alone.
    return std::ranges::all_of(conditions, [this](const AnimatorCondition& condition) {
        switch (condition.kind) {
        case AnimatorCondition::Kind::Above:
            return Number(condition.parameter) > condition.value;
        case AnimatorCondition::Kind::Below:
            return Number(condition.parameter) < condition.value;
        case AnimatorCondition::Kind::Trigger:
            return m_triggers.contains(condition.parameter);
        }
        return false;
    });
}

bool Animator::HasSettled() const {
    if (IsInTransition())
        return false;
    const Ref<AnimationClip> clip = m_running.empty() ? nullptr : ClipOf(m_running.back());
    return !clip || clip->loops || m_running.back().normalizedTime >= 1;
}

void Animator::WritePose() {
    // Set before writing: once things have settled, the pose written below is the last that is
    // shown regardless of being seen.
    m_isNew = !HasSettled();
    // What newer entries leave over goes to the older ones. Shares of 1, 0.5 and 0.2, oldest
    // first, weigh 0.4, 0.4 and 0.2. A state without a clip still takes its share but adds no
    // pose.
    float left = 1;
    for (auto running = m_running.rbegin(); running != m_running.rend(); ++running) {
        if (const Ref<AnimationClip> clip = ClipOf(*running)) {
            const float point = clip->PointAt(running->normalizedTime * RoundOf(*running));
            m_pose.Add(GetObject(), *clip, point, left * running->share);
        }
        left *= 1 - running->share;
    }
    m_pose.Write(GetObject(), movesRoot);
}

bool Animator::IsSeen() {
    // The search is repeated only when no renderer is left, so ones added later need Rebind(). An
    // object without any counts as seen.
    std::erase(m_renderers, nullptr);
    if (m_renderers.empty())
        m_renderers = GetObject().GetComponentsInChildren<Renderer>(Search::WithInactive);
    return m_renderers.empty() || std::ranges::any_of(m_renderers, [](auto& one) { return one->IsVisible(); });
}

}
