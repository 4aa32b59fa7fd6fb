#include "client/world/camera/CameraEffects.h"

#include "engine/input/Input.h"

namespace Ombrin {

using engine::Input;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

void UseGyroscope() {
    Input::SetGyroscopeInterval(0.1f);
}

}

void SceneCameraEffect::EnableCameraEffect(Transform& parent) {
    if (!s_instance)
        return;
    for (const Ref<Transform>& effect : s_instance->m_CameraEffects) {
        if (!effect)
            continue;
        effect->GetObject().SetActive(true);
        effect->SetParent(&parent);
        effect->SetLocalPlace({}, engine::NoRotation);
    }
}

void SceneCameraEffect::Destroyed() {
    for (const Ref<Transform>& effect : m_CameraEffects) {
        if (effect)
            effect->GetObject().Destroy();
    }
}

void PostProcessToggle::EnableAll(bool enable) {
    if (std::exchange(s_toogle.Get(), enable) == enable)
        return;
    for (const Ref<PostProcessToggle>& toggle : engine::Object::FindComponents<PostProcessToggle>())
        toggle->RefreshEnabled();
}

void PostProcessToggle::Created() {
    if (!mBehaviour)
        mBehaviour = GetComponent<engine::PostProcessing>();
}

void PostProcessToggle::RefreshEnabled() const {
    if (mBehaviour)
        mBehaviour->SetEnabled(s_toogle);
}

void PostProcessToggle::Disabled() {
    if (mBehaviour)
        mBehaviour->SetEnabled(false);
}

void PostProcessToggle::Destroyed() {
    if (s_enable_destroy && mBehaviour && mBehaviour->IsEnabled())
        RefreshEnabled();
}

void SimpleBlurEffect::Apply(const engine::RenderTexture& source, engine::RenderTexture& destination) {
    const engine::TemporaryTarget small(engine::Blur::SmallerShape(source, 1 << downSample));
    engine::Graphics::Copy(source, *small);
    engine::Blur::Soften(*small, BlurRadius, iteration);
    engine::Graphics::Copy(*small, destination);
}

void SimpleBlurEffect::Fields(engine::FieldList& fields) {
    fields.Add("radius", &SimpleBlurEffect::BlurRadius);
    fields.Add("halvings", &SimpleBlurEffect::downSample);
    fields.Add("rounds", &SimpleBlurEffect::iteration);
}

void AnchorToCamera::EachFrame() {
    constexpr float Visible = 0.0001f, Smallest = 0.001f;
    if (!mCamera)
        return;
    const float standard = mCamera->isOrthographic ? mStandardOrthographicSize : mStandardFieldOfView;
    const float present = mCamera->isOrthographic ? mCamera->orthographicSize : mCamera->fieldOfView;
    if (std::abs(m_current.value_or(standard) - present) < Visible)
        return;
    m_current = present;
    if (present >= Smallest && standard >= Smallest)
        GetTransform().SetLocalScale(mStandardScale * (present / standard));
}

void AnchorToCamera::Fields(engine::FieldList& fields) {
    fields.Add("camera", &AnchorToCamera::mCamera);
    fields.Add("scale", &AnchorToCamera::mStandardScale);
    fields.Add("fieldOfView", &AnchorToCamera::mStandardFieldOfView);
    fields.Add("orthographicSize", &AnchorToCamera::mStandardOrthographicSize);
}

void Gyro::Started() {
    UseGyroscope();
}

void Gyro::EachFrame() {
    GetTransform().SetLocalRotation(engine::Slerp(engine::NoRotation, Input::Attitude(), lowPassFilterFactor));
}

void UIGyro::Started() {
    mSrcPos = GetTransform().LocalPosition();
    UseGyroscope();
}

void UIGyro::EachFrame() {
    constexpr float Reach = -200;
    const engine::Quaternion attitude = Input::Attitude();
    // The lower bound wins where the box is turned inside out.
    const auto shift = [](float from, float by, float lowest, float highest) {
        return std::max(std::min(from + by, highest), lowest);
    };
    GetTransform().SetLocalPosition({shift(mSrcPos.x, attitude.x * mScaleX * Reach, mMin.x, mMax.x),
                                     shift(mSrcPos.y, attitude.y * mScaleY * Reach, mMin.y, mMax.y), mSrcPos.z});
}

void UIGyro::Fields(engine::FieldList& fields) {
    fields.Add("scaleX", &UIGyro::mScaleX);
    fields.Add("scaleY", &UIGyro::mScaleY);
    fields.Add("highest", &UIGyro::mMax);
    fields.Add("lowest", &UIGyro::mMin);
}

}
