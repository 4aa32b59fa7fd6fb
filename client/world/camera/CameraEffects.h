#pragma once

#include "engine/base/Setting.h"
#include "engine/effects/PostProcessing.h"
#include "engine/render/Camera.h"

// What belongs to cameras, but comes with scenes and panels.
namespace Ombrin {

// Weather and the like: it moves with the game camera, and goes with its scene.
class SceneCameraEffect : public engine::Component {
public:
    static void EnableCameraEffect(engine::Transform& parent);

    void Created() override { s_instance = this; }
    void Destroyed() override;
    static void Fields(engine::FieldList& fields) { fields.Add("effects", &SceneCameraEffect::m_cameraEffects); }

private:
    static inline engine::Ref<SceneCameraEffect> s_instance;
    std::vector<engine::Ref<engine::Transform>> m_cameraEffects;
};

// Beside a camera's PostProcessing: all of these are switched together.
class PostProcessToggle : public engine::Component {
public:
    // One that goes leaves the finish as it is wanted.
    static inline engine::Setting<bool> s_enable_destroy{true};

    static void EnableAll(bool enable);

    void Created() override;
    void Enabled() override { RefreshEnabled(); }
    void Disabled() override;
    void Destroyed() override;
    static void Fields(engine::FieldList& fields) { fields.Add("post", &PostProcessToggle::m_behaviour); }

private:
    void RefreshEnabled() const;

    static inline engine::Setting<bool> s_toogle{true};
    engine::Ref<engine::PostProcessing> m_behaviour;
};

// A soft picture, for what lies behind something else.
class SimpleBlurEffect : public engine::ImageEffect {
public:
    void Apply(const engine::RenderTexture& source, engine::RenderTexture& destination) override;
    static void Fields(engine::FieldList& fields);

private:
    float BlurRadius = 1;
    // Its sides are halved so many times, and it is softened so many times.
    int downSample = 2, iteration = 3;
};

// Keeps its size in the picture when the camera zooms.
class AnchorToCamera : public engine::Component {
public:
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Ref<engine::Camera> m_camera;
    // Its scale, at this field of view or this size.
    engine::Vector3 m_standardScale{1};
    float m_standardFieldOfView = 40, m_standardOrthographicSize = 5;
    std::optional<float> m_current;
};

// Turns with the device, a little.
class Gyro : public engine::Component {
public:
    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("part", &Gyro::lowPassFilterFactor); }

private:
    float lowPassFilterFactor = 0.02f;
};

// Shifts an element of a panel with the device, inside a box.
class UIGyro : public engine::Component {
public:
    float mScaleX = 1, mScaleY = 1;
    engine::Vector3 mMax{0}, mMin{0};

    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Vector3 m_srcPos{0};
};

// For authors: the numbers of such elements can be typed while they are seen.
class UIGyroSetting : public engine::Component {
public:
    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("gyros", &UIGyroSetting::m_gyros); }

private:
    struct UIGyroSettingInfo {
        engine::Ref<UIGyro> m_gyro;
        std::string m_scaleXStr, m_scaleYStr, m_maxStr, m_minStr;

        void OnGyroGUI(int index);
    };

    std::vector<engine::Ref<UIGyro>> m_gyros;
    std::vector<UIGyroSettingInfo> m_gyroInfos;
};

}
