#pragma once

#include "engine/effects/Blur.h"
#include "engine/render/Camera.h"

namespace Vortak {

// The rig of the arena's camera. It follows the player with a lag; the camera below it pulls back the faster he runs,
// shakes, and blurs behind menus.
class CameraControl : public engine::Component {
public:
    // 0 or less: the rig stays where it is.
    float trackSpeed = 0;
    // From the player to the rig.
    engine::Vector3 posOffset{0};
    bool enableLimit = false;
    float minPosX = -30, minPosZ = -30, maxPosX = 30, maxPosZ = 30;
    bool enableDynamicZoom = true;
    // The player's speed at which the camera is twice as far away.
    float zoomNormalizeFactor = 3;
    float zoomSpeed = 2;
    // At rest: the camera's own z, and its size when it is orthographic. As content has placed it.
    float defaultZoom = 0, defaultZoomOrtho = 0;
    float shakeMultiplier = 0.5f;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Enabled() override;
    void Started() override { JumpToPlayer(); }
    void EachFrame() override;
    void Disabled() override;

    const engine::Ref<engine::Camera>& GetCamera() const { return m_cam; }
    void JumpToPlayer();
    // For a new game: sharp, and as far away as content has placed it.
    void StartOver();
    void CameraShake(float magnitude);
    // Within a quarter of a second, also while the game stands still.
    void TurnBlurOn() { FadeBlur(0, FullBlur); }
    void TurnBlurOff() { FadeBlur(FullBlur, 0); }

private:
    static constexpr float FullBlur = 2;

    void Shake(float seconds);
    void Follow(float seconds);
    void Zoom(float seconds);
    void FadeBlur(float from, float to);

    engine::Ref<engine::Camera> m_cam;
    engine::Ref<engine::Blur> m_blur;
    float m_shake = 0, m_ownZoom = 0;
    engine::Subscription m_shakes;
};

}
