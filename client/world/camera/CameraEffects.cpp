/*
 * Small camera helpers that work apart from each other. Some act on the picture: effects hung onto
 * a camera, a common switch for post-processing, a blur. Others act on transforms: one keeps an
 * object's apparent size when the camera zooms, and the gyro ones tilt or shift things with the
 * device. UIGyroSetting draws input fields for tuning UIGyro while it runs; it reads the values
 * once at the start and writes them back only when its button is pressed.
 */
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
    for (const Ref<Transform>& effect : s_instance->m_cameraEffects) {
        if (!effect)
            continue;
        effect->GetObject().SetActive(true);
        // The parent comes first, since the local place is measured from it.
        effect->SetParent(&parent);
        effect->SetLocalPlace({}, engine::NoRotation);
    }
}

void SceneCameraEffect::Destroyed() {
    // Once hung onto a camera the effects are no longer children of the scene's objects and
    // wouldn't go with them, so they are removed here.
    for (const Ref<Transform>& effect : m_cameraEffects) {
        if (effect)
            effect->GetObject().Destroy();
    }
}

void PostProcessToggle::EnableAll(bool enable) {
    // Stores the new value before the toggles read it; an unchanged value spares the search
    // through the scene.
    if (std::exchange(s_toogle.Get(), enable) == enable)
        return;
    for (const Ref<PostProcessToggle>& toggle : engine::Object::FindComponents<PostProcessToggle>())
        toggle->RefreshEnabled();
}

void PostProcessToggle::Created() {
    // A behaviour that is already set goes before the one on the same object.
    if (!m_behaviour)
        m_behaviour = GetComponent<engine::PostProcessing>();
}

void PostProcessToggle::RefreshEnabled() const {
    if (m_behaviour)
        m_behaviour->SetEnabled(s_toogle);
}

void PostProcessToggle::Disabled() {
    // Goes off whatever the common switch says.
    if (m_behaviour)
        m_behaviour->SetEnabled(false);
}

void PostProcessToggle::Destroyed() {
    // One that is already off stays off; one that is on follows the common switch.
    if (s_enable_destroy && m_behaviour && m_behaviour->IsEnabled())
        RefreshEnabled();
}

void SimpleBlurEffect::Apply(const engine::RenderTexture& source, engine::RenderTexture& destination) {
    // More is a mistake of the author, and would take the graphics card's time and memory.
    constexpr int MostHalvings = 10, MostRounds = 10;
    // Bounded below too, as shifting by a negative count is undefined in C++. A downSample of 3
    // makes the divisor 1 << 3, which is 8.
    const int halvings = std::clamp(downSample, 0, MostHalvings);
    const engine::TemporaryTarget small(engine::Blur::SmallerShape(source, 1 << halvings));
    // Softening works on the small copy, so it costs less than on the full picture, and the copy
    // back stretches the result.
    engine::Graphics::Copy(source, *small);
    engine::Blur::Soften(*small, BlurRadius, std::min(iteration, MostRounds));
    engine::Graphics::Copy(*small, destination);
}

void SimpleBlurEffect::Fields(engine::FieldList& fields) {
    fields.Add("radius", &SimpleBlurEffect::BlurRadius);
    fields.Add("halvings", &SimpleBlurEffect::downSample);
    fields.Add("rounds", &SimpleBlurEffect::iteration);
}

void AnchorToCamera::EachFrame() {
    constexpr float Visible = 0.0001f, Smallest = 0.001f;
    if (!m_camera)
        return;
    const float standard = m_camera->isOrthographic ? m_standardOrthographicSize : m_standardFieldOfView;
    const float present = m_camera->isOrthographic ? m_camera->orthographicSize : m_camera->fieldOfView;
    // Before the first change the object counts as scaled for the standard value. Comparing with
    // the value last taken over, not the last frame's, lets a slow zoom add up until it counts.
    if (std::abs(m_current.value_or(standard) - present) < Visible)
        return;
    m_current = present;
    // With a standard of 60, a zoom to 30 halves the scale, so the object fills about the same
    // part of the picture. Values near zero would blow it up or make it vanish, and leave the
    // scale as it is.
    if (present >= Smallest && standard >= Smallest)
        GetTransform().SetLocalScale(m_standardScale * (present / standard));
}

void AnchorToCamera::Fields(engine::FieldList& fields) {
    fields.Add("camera", &AnchorToCamera::m_camera);
    fields.Add("scale", &AnchorToCamera::m_standardScale);
    fields.Add("fieldOfView", &AnchorToCamera::m_standardFieldOfView);
    fields.Add("orthographicSize", &AnchorToCamera::m_standardOrthographicSize);
}

void Gyro::Started() {
    UseGyroscope();
}

void Gyro::EachFrame() {
    // Takes a fixed share of the device's attitude, afresh each frame; nothing is carried over
    // from the frame before.
    GetTransform().SetLocalRotation(engine::Slerp(engine::NoRotation, Input::Attitude(), lowPassFilterFactor));
}

void UIGyro::Started() {
    // Each shift is measured from this place, so shifts don't add up from frame to frame.
    m_srcPos = GetTransform().LocalPosition();
    UseGyroscope();
}

void UIGyro::EachFrame() {
    constexpr float Reach = -200;
    const engine::Quaternion attitude = Input::Attitude();
    // The lower bound wins where the box is turned inside out.
    const auto shift = [](float from, float by, float lowest, float highest) {
        // std::clamp would be undefined with the bounds the wrong way round.
        return std::max(std::min(from + by, highest), lowest);
    };
    // attitude.x and y are parts of a quaternion, from -1 to 1, not degrees. With 0.1, a scale of
    // 0.5 and a start at 30, x moves by -10 to 20. The bounds limit the resulting place, not the
    // shift.
    GetTransform().SetLocalPosition({shift(m_srcPos.x, attitude.x * mScaleX * Reach, mMin.x, mMax.x),
                                     shift(m_srcPos.y, attitude.y * mScaleY * Reach, mMin.y, mMax.y), m_srcPos.z});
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
    // Missing parts count as 0 and those past the third are ignored: "5,6" gives 5, 6, 0.
    for (int i = 0; i < 3 && i < std::ssize(parts); ++i) {
        if (!Read(parts[static_cast<std::size_t>(i)], corner[i]))
            return false;
    }
    // Written only once each part has been read, so a bad one leaves the whole vector as it was.
    value = corner;
    return true;
}

}

void UIGyroSetting::Started() {
    for (const Ref<UIGyro>& gyro : m_gyros) {
        // The texts are copies from the start; later changes to a gyro by others don't show in the
        // fields.
        if (gyro)
            m_gyroInfos.push_back({gyro, engine::Format("{0}", gyro->mScaleX), engine::Format("{0}", gyro->mScaleY),
                                   TextOf(gyro->mMax), TextOf(gyro->mMin)});
    }
}

void UIGyroSetting::EachFrame() {
    for (int index = 0; index < std::ssize(m_gyroInfos); ++index)
        m_gyroInfos[static_cast<std::size_t>(index)].OnGyroGUI(index);
}

void UIGyroSetting::UIGyroSettingInfo::OnGyroGUI(int index) {
    using engine::QuickWidgets;
    const auto place = [index](int row) {
        // Each gyro has a column: index 1 begins at x 250, with fields at y 100 to 400 and the
        // button at 500.
        return engine::Rect{static_cast<float>(index * 150 + 100), static_cast<float>(row * 100), 100, 50};
    };
    int row = 0;
    // The widgets are drawn anew by each call, and what a field returns has to be kept as its text
    // for the next frame.
    for (std::string* const text : {&m_scaleXStr, &m_scaleYStr, &m_maxStr, &m_minStr})
        *text = QuickWidgets::Field(place(++row), *text);
    // The button is asked first, so it is drawn even when the gyro is gone.
    if (!QuickWidgets::Button(place(++row), "设置") || !m_gyro)
        return;
    // Up to the first that is no number.
    static_cast<void>(Read(m_scaleXStr, m_gyro->mScaleX) && Read(m_scaleYStr, m_gyro->mScaleY) &&
                      Read(m_maxStr, m_gyro->mMax) && Read(m_minStr, m_gyro->mMin));
}

}
