#include "client/world/camera/CameraEffects.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/QuickWidgets.h"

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

namespace {

std::string TextOf(Vector3 corner) {
    return engine::Format("{0},{1},{2}", corner.x, corner.y, corner.z);
}

// These leave the value as it is when the text is none.
bool Read(std::string_view text, float& value) {
    const std::optional<double> number = engine::ParseNumber(text);
    if (number)
        value = static_cast<float>(*number);
    else
        engine::LogError("no number: \"{0}\"", text);
    return number.has_value();
}

bool Read(std::string_view text, Vector3& value) {
    Vector3 corner(0);
    const std::vector<std::string_view> parts = engine::Split(text, ',');
    for (int i = 0; i < 3 && i < std::ssize(parts); ++i) {
        if (!Read(parts[static_cast<std::size_t>(i)], corner[i]))
            return false;
    }
    value = corner;
    return true;
}

}

void UIGyroSetting::Started() {
    for (const Ref<UIGyro>& gyro : mGyros) {
        if (gyro)
            mGyroInfos.push_back({gyro, engine::Format("{0}", gyro->mScaleX), engine::Format("{0}", gyro->mScaleY),
                                  TextOf(gyro->mMax), TextOf(gyro->mMin)});
    }
}

void UIGyroSetting::EachFrame() {
    for (int index = 0; index < std::ssize(mGyroInfos); ++index)
        mGyroInfos[static_cast<std::size_t>(index)].OnGyroGUI(index);
}

void UIGyroSetting::UIGyroSettingInfo::OnGyroGUI(int index) {
    using engine::QuickWidgets;
    const auto place = [index](int row) {
        return engine::Rect{static_cast<float>(index * 150 + 100), static_cast<float>(row * 100), 100, 50};
    };
    int row = 0;
    for (std::string* const text : {&mScaleXStr, &mScaleYStr, &mMaxStr, &mMinStr})
        *text = QuickWidgets::Field(place(++row), *text);
    if (!QuickWidgets::Button(place(++row), "设置") || !mGyro)
        return;
    // Up to the first that is no number.
    static_cast<void>(Read(mScaleXStr, mGyro->mScaleX) && Read(mScaleYStr, mGyro->mScaleY) &&
                      Read(mMaxStr, mGyro->mMax) && Read(mMinStr, mGyro->mMin));
}

}
