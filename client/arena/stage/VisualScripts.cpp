/*
 * Small components that move scales, colours, textures, lines and particles. The swinging and
 * scrolling ones work out their value from the clock in each frame instead of adding it up, so
 * equal settings move in step and uneven frames do no harm. Those with a course of their own start
 * a task whenever they are enabled. Where the renderer, image, line or particle system is missing,
 * nothing is changed.
 */
#include "client/arena/stage/VisualScripts.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/UnitPlayer.h"
#include "client/arena/units/ZarnUtility.h"
#include "engine/frame/Clock.h"

namespace Vortak {

using engine::Clock;

namespace {

// Between 0 and 1, in half waves.
float Swing(double phase) {
    // Without the sign the sine is back at 0 after a phase of pi, so each half wave is one full
    // rise and fall.
    return static_cast<float>(std::abs(std::sin(phase)));
}

}

void AutoAdjustGrid::Started() {
    // A scale of 4 by 2 with a grid size of 0.5 repeats the texture 2 times by 1. This happens
    // once at the start, so a later change of scale is not followed.
    const engine::Vector3 size = GetTransform().LocalScale() * gridSize;
    if (const auto renderer = GetComponent<engine::Renderer>())
        renderer->OwnMaterial()->SetTextureScale({size.x, size.y});
}

void CollectibleProps::EachFrame() {
    constexpr float Growth = 0.1f;
    const engine::Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    if (faceCamera && manager && manager->cam)
        GetTransform().SetRotation(manager->cam->GetTransform().Rotation());
    // Starts from the scale kept at creation, as growing the current one would add up frame by
    // frame. The size goes up to 1.1 times and back in pi / 3, about 1.05 seconds.
    if (oscillate)
        GetTransform().SetLocalScale(m_defaultScale * (1 + Growth * Swing(3 * Clock::Time())));
}

void DelayStopParticle::Enabled() {
    StartTask(StopLater());
}

engine::Task DelayStopParticle::StopLater() {
    const engine::Ref<engine::ParticleSystem> system = GetComponent<engine::ParticleSystem>();
    // Has to be switched on each time, because an earlier run has left it off.
    if (system)
        system->emits = true;
    co_await engine::Seconds(delay);
    // Checked again, since the particle system may be gone after the wait.
    if (system)
        system->emits = false;
}

void FadeOutBeam::Enabled() {
    StartTask(Fade());
}

engine::Task FadeOutBeam::Fade() {
    const engine::Ref<engine::LineRenderer> line = GetComponent<engine::LineRenderer>();
    // The condition also ends the fading when the line is missing or disappears on the way. With a
    // duration of 0.5 and frames of 0.1 seconds, part grows by 0.2, and a width of 0.5 goes
    // through 0.4, 0.3, 0.2 and 0.1 to 0.
    for (float part = 0; line; part += Clock::FrameTime() / fadeDuration) {
        line->look.startWidth = line->look.endWidth = startingWidth * (1 - engine::Clamp01(part));
        // Stands after the width is set, so that the last step still writes a width of 0. The
        // clamp catches a part that has gone past 1.
        if (part >= 1)
            break;
        co_await engine::NextFrame();
    }
}

void FollowPlayerOnEnable::Enabled() {
    // Taken once for each enabling: the effect does not go along with the player, and without one
    // it stays where it is.
    if (const engine::Ref<UnitPlayer> player = ArenaContext::Get().Player())
        GetTransform().SetPosition(player->GetTransform().Position());
}

void GunShotMuzzle::Enabled() {
    StartTask(Flicker());
}

engine::Task GunShotMuzzle::Flicker() {
    // A flash takes two waits, one lit and one dark, which makes at most 20 a second.
    constexpr double Seconds = 0.025;
    const engine::Ref<engine::LineRenderer> line = GetComponent<engine::LineRenderer>();
    while (line) {
        co_await engine::Seconds(Seconds);
        line->SetEnabled(!line->IsEnabled());
    }
}

void OscillateImageColor::EachFrame() {
    const engine::Ref<engine::Image> image = GetComponent<engine::Image>();
    if (!image)
        return;
    // With pi in the phase, freq counts full swings a second: at 5 the colour goes from min to max
    // and back in 0.2 seconds. One part serves all three channels, so they move together.
    const float part = Swing(freq * Clock::Time() * engine::Pi);
    // Alpha is passed on as it is, so the picture can be faded by something else.
    image->SetColour({engine::Lerp(minR, maxR, part), engine::Lerp(minG, maxG, part), engine::Lerp(minB, maxB, part),
                      image->GetColour().a});
}

void TextureScroll::EachFrame() {
    constexpr double Slowness = 0.1;
    if (const auto renderer = GetComponent<engine::Renderer>()) {
        // A scroll speed of 0.5 moves the texture by 0.05 a second, once through in 20 seconds.
        const double time = Clock::Time() * Slowness;
        renderer->OwnMaterial()->SetTextureOffset(
            {static_cast<float>(time * scrollSpeedX), static_cast<float>(time * scrollSpeedY)});
    }
}

void UnitPartRotate::Created() {
    // Looked up only here, so a part that is moved to another unit later still heeds the first
    // one.
    m_unit = ZarnUtility::GetUnitOfParentTransform(GetTransform());
}

void UnitPartRotate::EachFrame() {
    // Turns about its own position and so stays in place; without a unit it turns all the time. At
    // 90 degrees a second, a frame of 0.02 seconds makes 1.8 degrees.
    if (!m_unit || !m_unit->IsStunned())
        GetTransform().TurnAround(GetTransform().Position(), engine::Up, rotateRate * Clock::FrameTime());
}

void UI_OscImageAlpha::EachFrame() {
    const engine::Ref<engine::Image> image = GetComponent<engine::Image>();
    if (!image)
        return;
    engine::Colour colour = image->GetColour();
    // Uses real time, unlike the colour swing above, so the game's speed does not matter. A freq
    // of 1.5 takes two thirds of a second from min to max and back.
    colour.a = engine::Lerp(min, max, Swing(freq * Clock::RealTime() * engine::Pi));
    image->SetColour(colour);
}

void AutoAdjustGrid::Fields(engine::FieldList& fields) {
    fields.Add("gridSize", &AutoAdjustGrid::gridSize);
}

void CollectibleProps::Fields(engine::FieldList& fields) {
    fields.Add("faceCamera", &CollectibleProps::faceCamera);
    fields.Add("oscillate", &CollectibleProps::oscillate);
}

void DelayStopParticle::Fields(engine::FieldList& fields) {
    fields.Add("delay", &DelayStopParticle::delay);
}

void FadeOutBeam::Fields(engine::FieldList& fields) {
    fields.Add("fadeDuration", &FadeOutBeam::fadeDuration);
    fields.Add("startingWidth", &FadeOutBeam::startingWidth);
}

void OscillateImageColor::Fields(engine::FieldList& fields) {
    fields.Add("freq", &OscillateImageColor::freq);
    fields.Add("minR", &OscillateImageColor::minR);
    fields.Add("maxR", &OscillateImageColor::maxR);
    fields.Add("minG", &OscillateImageColor::minG);
    fields.Add("maxG", &OscillateImageColor::maxG);
    fields.Add("minB", &OscillateImageColor::minB);
    fields.Add("maxB", &OscillateImageColor::maxB);
}

void TextureScroll::Fields(engine::FieldList& fields) {
    fields.Add("scrollSpeedX", &TextureScroll::scrollSpeedX);
    fields.Add("scrollSpeedY", &TextureScroll::scrollSpeedY);
}

void UnitPartRotate::Fields(engine::FieldList& fields) {
    fields.Add("rotateRate", &UnitPartRotate::rotateRate);
}

void UI_OscImageAlpha::Fields(engine::FieldList& fields) {
    fields.Add("freq", &UI_OscImageAlpha::freq);
    fields.Add("min", &UI_OscImageAlpha::min);
    fields.Add("max", &UI_OscImageAlpha::max);
}

// Makes the components known to the engine; a new one in this file has to join the list.
void AddVisualScriptTypes() {
    engine::Types::Add<AutoAdjustGrid, CollectibleProps, DelayStopParticle, FadeOutBeam, FollowPlayerOnEnable,
                       GunShotMuzzle, OscillateImageColor, TextureScroll, UnitPartRotate, UI_OscImageAlpha>();
}

}
