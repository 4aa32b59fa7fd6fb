#pragma once

#include "client/arena/units/Unit.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/Image.h"

// Each lets one thing of the arena look alive. They go on while the arena is paused.
namespace Vortak {

// A texture that repeats with its object's size.
class AutoAdjustGrid final : public engine::Component {
public:
    float gridSize = 0.5f;
    static void Fields(engine::FieldList& fields);
    void Started() override;
};

// A pick-up that looks at the camera and swells.
class CollectibleProps final : public engine::Component {
public:
    bool faceCamera = true, oscillate = true;
    static void Fields(engine::FieldList& fields);
    void Created() override { m_defaultScale = GetTransform().LocalScale(); }
    void EachFrame() override;

private:
    engine::Vector3 m_defaultScale{1};
};

// Particles that stop coming a while after it was shown.
class DelayStopParticle final : public engine::Component {
public:
    float delay = 0.5f;
    static void Fields(engine::FieldList& fields);
    void Enabled() override;

private:
    engine::Task StopLater();
};

// A beam that grows thin and goes out.
class FadeOutBeam final : public engine::Component {
public:
    float fadeDuration = 0.5f, startingWidth = 0.5f;
    static void Fields(engine::FieldList& fields);
    void Enabled() override;

private:
    engine::Task Fade();
};

// An effect that begins where the player is.
class FollowPlayerOnEnable final : public engine::Component {
public:
    void Enabled() override;
};

// A line that flickers.
class GunShotMuzzle final : public engine::Component {
public:
    void Enabled() override;

private:
    engine::Task Flicker();
};

// A picture whose colour goes to and fro.
class OscillateImageColor final : public engine::InterfaceComponent {
public:
    float freq = 5;
    float minR = 0.5f, maxR = 1, minG = 0.5f, maxG = 1, minB = 0.5f, maxB = 1;
    static void Fields(engine::FieldList& fields);
    void EachFrame() override;
};

// A texture that flows.
class TextureScroll final : public engine::Component {
public:
    float scrollSpeedX = 0.5f, scrollSpeedY = 0.5f;
    static void Fields(engine::FieldList& fields);
    void EachFrame() override;
};

// A part that turns, unless its unit is stunned.
class UnitPartRotate final : public engine::Component {
public:
    // Degrees a second.
    float rotateRate = 90;
    static void Fields(engine::FieldList& fields);
    void Created() override;
    void EachFrame() override;

private:
    engine::Ref<Unit> m_unit;
};

// A picture that comes and goes, also in slow motion.
class UI_OscImageAlpha final : public engine::InterfaceComponent {
public:
    float freq = 1.5f, min = 0, max = 0.5f;
    static void Fields(engine::FieldList& fields);
    void EachFrame() override;
};

void AddVisualScriptTypes();

}
