/*
 * Moves the rig of the arena's camera after the player and works the camera below it. Each frame
 * the rig glides towards its goal, while shake and zoom write to the camera's local place, shake
 * to x and y and zoom to z, so they do not disturb one another. The blur is a separate fade that
 * runs on a tween. Created has to find camera and blur first; without a camera a frame does
 * nothing, without a blur the fades do nothing.
 */
#include "client/arena/stage/CameraControl.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/units/UnitPlayer.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/tween/Tween.h"

namespace Vortak {

using engine::Vector3;

void CameraControl::Created() {
    m_cam = GetObject().GetComponentInChildren<engine::Camera>();
    m_blur = GetObject().GetComponentInChildren<engine::Blur>();
    if (m_cam) {
        // The value is kept twice: defaultZoom can be changed from outside, m_ownZoom is what
        // StartOver goes back to.
        defaultZoom = m_ownZoom = m_cam->GetTransform().LocalPosition().z;
        defaultZoomOrtho = m_cam->orthographicSize;
    }
    if (m_blur)
        m_blur->SetEnabled(false);
}

void CameraControl::Enabled() {
    m_shakes = ArenaContext::Get().events.onCameraShake.Subscribe(engine::Bind<&CameraControl::CameraShake>(this));
}

void CameraControl::Disabled() {
    m_shakes.End();
    if (m_blur)
        m_blur->SetEnabled(false);
}

void CameraControl::JumpToPlayer() {
    const engine::Ref<UnitPlayer> player = ArenaContext::Get().Player();
    if (trackSpeed > 0 && player)
        GetTransform().SetPosition(player->GetTransform().Position() + posOffset);
}

void CameraControl::StartOver() {
    defaultZoom = m_ownZoom;
    if (m_blur) {
        // A running fade is stopped first, as it could otherwise switch the blur on again when it
        // ends.
        engine::Tween::KillAllOf(*m_blur);
        m_blur->SetEnabled(false);
    }
    JumpToPlayer();
}

void CameraControl::CameraShake(float magnitude) {
    if (magnitude != 0)
        m_shake = magnitude * 0.5f;
}

void CameraControl::EachFrame() {
    if (!m_cam)
        return;
    const float seconds = engine::Clock::FrameTime();
    // In a pause only the shake rests; following and zooming go on.
    if (!ArenaContext::Get().IsPaused())
        Shake(seconds);
    Follow(seconds);
    if (enableDynamicZoom)
        Zoom(seconds);
}

void CameraControl::Shake(float seconds) {
    constexpr float Decay = 5;
    // With the default multiplier, CameraShake(2) sets m_shake to 1, and the first offset is at
    // most 0.5 each way. A frame of 0.02 seconds leaves nine tenths of it, one of 0.2 seconds or
    // more ends it.
    const float reach = shakeMultiplier * m_shake;
    const float x = engine::Random::Range(-reach, reach), y = engine::Random::Range(-reach, reach);
    engine::Transform& eye = m_cam->GetTransform();
    eye.SetLocalPosition({x, y, eye.LocalPosition().z});
    m_shake *= std::max(0.0f, 1 - Decay * seconds);
}

void CameraControl::Follow(float seconds) {
    const engine::Ref<UnitPlayer> player = ArenaContext::Get().Player();
    if (!player)
        return;
    Vector3 goal = player->GetTransform().Position() + posOffset;
    // The goal is limited, not the rig, which therefore glides up to the border.
    if (enableLimit) {
        goal.x = std::max(minPosX, std::min(goal.x, maxPosX));
        goal.z = std::max(minPosZ, std::min(goal.z, maxPosZ));
    }
    GetTransform().SetPosition(engine::Lerp(GetTransform().Position(), goal, seconds * trackSpeed));
}

void CameraControl::Zoom(float seconds) {
    const engine::Ref<UnitPlayer> player = ArenaContext::Get().Player();
    // With a zoomNormalizeFactor of 3, a speed of 1.5 gives 1.5: a camera that rests at z -10
    // heads for -15. Without a player it goes back to its rest.
    const float factor = player ? 1 + player->GetVelocity() / zoomNormalizeFactor : 1;
    const float part = seconds * zoomSpeed;
    Vector3 place = m_cam->GetTransform().LocalPosition();
    place.z = engine::Lerp(place.z, defaultZoom * factor, part);
    m_cam->GetTransform().SetLocalPosition(place);
    if (player)
        m_cam->orthographicSize = engine::Lerp(m_cam->orthographicSize, defaultZoomOrtho * factor, part);
}

void CameraControl::FadeBlur(float from, float to) {
    constexpr float Seconds = 0.25f;
    if (!m_blur)
        return;
    m_blur->SetEnabled(true);
    engine::TweenPlan plan;
    plan.ease = engine::Ease::Linear;
    plan.ignoresTimeScale = true;
    plan.completed = engine::Bind(m_blur.Get(), [blur = m_blur, to] { blur->SetEnabled(to > 0); });
    // An earlier fade must go, or its end could switch off a blur that has just been turned on.
    engine::Tween::KillAllOf(*m_blur);
    engine::Tween::Value(*m_blur, from, to, Seconds,
                         engine::Bind(m_blur.Get(), [blur = m_blur](float size) { blur->size = size; }), plan);
}

void CameraControl::Fields(engine::FieldList& fields) {
    fields.Add("trackSpeed", &CameraControl::trackSpeed);
    fields.Add("posOffset", &CameraControl::posOffset);
    fields.Add("enableLimit", &CameraControl::enableLimit);
    fields.Add("minPosX", &CameraControl::minPosX);
    fields.Add("minPosZ", &CameraControl::minPosZ);
    fields.Add("maxPosX", &CameraControl::maxPosX);
    fields.Add("maxPosZ", &CameraControl::maxPosZ);
    fields.Add("enableDynamicZoom", &CameraControl::enableDynamicZoom);
    fields.Add("zoomNormalizeFactor", &CameraControl::zoomNormalizeFactor);
    fields.Add("zoomSpeed", &CameraControl::zoomSpeed);
    fields.Add("shakeMultiplier", &CameraControl::shakeMultiplier);
}

}
