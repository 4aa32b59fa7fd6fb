#include "client/world/nature/AnimationTools.h"

#include "engine/animation/AnimatorController.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Ref;
using engine::Vector3;

namespace {

template <class T>
void FindUnlessNamed(Ref<T>& player, const engine::Component& tool) {
    if (!player)
        player = tool.GetComponent<T>();
}

}

void DelayedPlay::Created() {
    mSrcScale = GetTransform().LocalScale();
}

engine::Task DelayedPlay::Play() {
    const Ref<engine::Component> player = Player();
    if (!player)
        co_return;
    if (delay_time > 0) {
        player->SetEnabled(false);
        if (disable_obj)
            GetTransform().SetLocalScale(Vector3(0));
        co_await engine::Seconds(delay_time);
        if (disable_obj)
            GetTransform().SetLocalScale(mSrcScale);
        player->SetEnabled(true);
    }
    Begin();
}

void DelayedPlay::Disabled() {
    if (disable_obj && mSrcScale != Vector3(0))
        GetTransform().SetLocalScale(mSrcScale);
}

void DelayedPlay::Fields(engine::FieldList& fields) {
    fields.Add("delay", &DelayedPlay::delay_time);
    fields.Add("hides", &DelayedPlay::disable_obj);
}

void AnimationPlayTools::Created() {
    DelayedPlay::Created();
    FindUnlessNamed(mAnimation, *this);
}

void AnimationPlayTools::Fields(engine::FieldList& fields) {
    DelayedPlay::Fields(fields);
    fields.Add("animation", &AnimationPlayTools::mAnimation);
}

void AnimatorPlayTools::Created() {
    DelayedPlay::Created();
    FindUnlessNamed(mAnimator, *this);
}

void AnimatorPlayTools::Begin() {
    mAnimator->PlayFromSecond(engine::AnimatorController::Hash(stateName), std::max(fixed_time, 0.0f));
}

void AnimatorPlayTools::Fields(engine::FieldList& fields) {
    DelayedPlay::Fields(fields);
    fields.Add("animator", &AnimatorPlayTools::mAnimator);
    fields.Add("state", &AnimatorPlayTools::stateName);
    fields.Add("from", &AnimatorPlayTools::fixed_time);
}

void FxDelayTools::Created() {
    FindUnlessNamed(mAnimator, *this);
    FindUnlessNamed(mAnimations, *this);
}

void FxDelayTools::SetPlaying(bool isPlaying) {
    if (mAnimator)
        mAnimator->SetEnabled(isPlaying);
    if (mAnimations)
        mAnimations->SetEnabled(isPlaying);
}

engine::Task FxDelayTools::Run() {
    SetPlaying(false);
    co_await engine::Seconds(m_DelayTime);
    SetPlaying(true);
    if (m_Duration <= 0)
        co_return;
    co_await engine::Seconds(m_Duration);
    GetObject().SetActive(false);
}

void FxDelayTools::Fields(engine::FieldList& fields) {
    fields.Add("animator", &FxDelayTools::mAnimator);
    fields.Add("animation", &FxDelayTools::mAnimations);
    fields.Add("delay", &FxDelayTools::m_DelayTime);
    fields.Add("duration", &FxDelayTools::m_Duration);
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

const engine::Curve* CustomCurve::GetCurveByKey(std::string_view key) const {
    const auto found =
        std::find_if(m_curves.begin(), m_curves.end(), [&](const Named& curve) { return curve.key == key; });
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
