/*
 * Starts animations after a delay and serves curves by name. The delayed players share one course:
 * Created notes the scale and finds the player, and each switching on starts a task that holds the
 * player still, waits and then calls the subclass's Begin. Effects have a simpler task, which can
 * also switch their object off at the end.
 */
#include "client/world/nature/AnimationTools.h"

#include "engine/animation/AnimatorController.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Ref;
using engine::Vector3;

namespace {

template <class T>
void FindUnlessNamed(Ref<T>& player, const engine::Component& tool) {
    // A player set by the author wins; only an empty reference is filled from the tool's own
    // object.
    if (!player)
        player = tool.GetComponent<T>();
}

}

// The scale must be noted before Play first sets it to 0, so a subclass that overrides this has to
// call it.
void DelayedPlay::Created() {
    m_srcScale = GetTransform().LocalScale();
}

engine::Task DelayedPlay::Play() {
    const Ref<engine::Component> player = Player();
    if (!player)
        co_return;
    // Without a delay the player is neither disabled nor hidden, and Begin follows directly.
    if (delay_time > 0) {
        player->SetEnabled(false);
        if (disable_obj)
            GetTransform().SetLocalScale(Vector3(0));
        co_await engine::Seconds(delay_time);
        if (disable_obj)
            GetTransform().SetLocalScale(m_srcScale);
        player->SetEnabled(true);
    }
    Begin();
}

// Switched off in the middle of the wait, the object would otherwise keep the scale of 0 that Play
// gave it.
void DelayedPlay::Disabled() {
    if (disable_obj && m_srcScale != Vector3(0))
        GetTransform().SetLocalScale(m_srcScale);
}

void DelayedPlay::Fields(engine::FieldList& fields) {
    fields.Add("delay", &DelayedPlay::delay_time);
    fields.Add("hides", &DelayedPlay::disable_obj);
}

void AnimationPlayTools::Created() {
    DelayedPlay::Created();
    FindUnlessNamed(m_animation, *this);
}

void AnimationPlayTools::Fields(engine::FieldList& fields) {
    DelayedPlay::Fields(fields);
    fields.Add("animation", &AnimationPlayTools::m_animation);
}

void AnimatorPlayTools::Created() {
    DelayedPlay::Created();
    FindUnlessNamed(m_animator, *this);
}

void AnimatorPlayTools::Begin() {
    // A start before the state's beginning counts as its beginning: -2 becomes 0.
    m_animator->PlayFromSecond(engine::AnimatorController::Hash(stateName), std::max(fixed_time, 0.0f));
}

void AnimatorPlayTools::Fields(engine::FieldList& fields) {
    DelayedPlay::Fields(fields);
    fields.Add("animator", &AnimatorPlayTools::m_animator);
    fields.Add("state", &AnimatorPlayTools::stateName);
    fields.Add("from", &AnimatorPlayTools::fixed_time);
}

void FxDelayTools::Created() {
    FindUnlessNamed(m_animator, *this);
    FindUnlessNamed(m_animations, *this);
}

void FxDelayTools::SetPlaying(bool isPlaying) {
    if (m_animator)
        m_animator->SetEnabled(isPlaying);
    if (m_animations)
        m_animations->SetEnabled(isPlaying);
}

engine::Task FxDelayTools::Run() {
    SetPlaying(false);
    co_await engine::Seconds(m_delayTime);
    SetPlaying(true);
    // The duration counts from the end of the delay: with a delay of 1 and a duration of 2, the
    // object goes off after 3 seconds.
    if (m_duration <= 0)
        co_return;
    co_await engine::Seconds(m_duration);
    GetObject().SetActive(false);
}

void FxDelayTools::Fields(engine::FieldList& fields) {
    fields.Add("animator", &FxDelayTools::m_animator);
    fields.Add("animation", &FxDelayTools::m_animations);
    fields.Add("delay", &FxDelayTools::m_delayTime);
    fields.Add("duration", &FxDelayTools::m_duration);
}

void AnimationControlDemo::EachFrame() {
    constexpr float DegreesASecond = 20;
    if (rotate)
        GetTransform().Turn(engine::Up, DegreesASecond * engine::Clock::FrameTime());
}

void SetTransform::Fields(engine::FieldList& fields) {
    fields.Add("position", &SetTransform::pos);
    fields.Operation("reset", &SetTransform::ResetAction);
}

// Searches from the front and gives null for an unknown name. The pointer leads into the list
// itself, so it holds only as long as the list isn't changed.
const engine::Curve* CustomCurve::GetCurveByKey(std::string_view key) const {
    const auto found = std::ranges::find(m_curves, key, &Named::key);
    return found == m_curves.end() ? nullptr : &found->curve;
}

void CustomCurve::Named::Fields(engine::FieldList& fields) {
    fields.Add("name", &Named::key);
    fields.Add("curve", &Named::curve);
}

void CustomCurve::Fields(engine::FieldList& fields) {
    fields.Add("curves", &CustomCurve::m_curves);
}

}
