#pragma once

#include "engine/render/ImageEffect.h"

namespace engine {

// A soft picture, for what lies behind a menu.
class Blur : public ImageEffect {
public:
    // 0 leaves the picture as it is.
    float size = 1;

    void Apply(const RenderTexture& source, RenderTexture& destination) override;
    bool HasEffect() const override { return size > 0; }
    static void Fields(FieldList& fields) { fields.Add("size", &Blur::size); }

    // Blurs the picture in place: `rounds` times, each reaching `radius` pixels further.
    static void Soften(RenderTexture& picture, float radius, int rounds);
    // For a target that holds the picture with its sides divided.
    static TargetShape SmallerShape(const RenderTexture& picture, int times);
};

// Streaks that run away from a point, (0.5, 0.5) for the middle of the picture.
class RadialBlur : public ImageEffect {
public:
    float intensity = 0.5f;
    float centreX = 0.5f, centreY = 0.5f;

    void Apply(const RenderTexture& source, RenderTexture& destination) override;
    bool HasEffect() const override { return intensity != 0; }
    static void Fields(FieldList& fields);
};

// What was shown before, to be left in part in what is shown now.
class LastPicture {
public:
    void MixInto(const RenderTexture& source, RenderTexture& destination, float amount);
    void Forget() { m_last.reset(); }

private:
    std::unique_ptr<RenderTexture> m_last;
};

// Leaves a part of the last pictures in the new one.
class MotionBlur : public ImageEffect {
public:
    // From 0 to 1: how much of the old pictures stays.
    float amount = 0.5f;

    void Apply(const RenderTexture& source, RenderTexture& destination) override {
        m_last.MixInto(source, destination, amount);
    }
    void Disabled() override { m_last.Forget(); }
    static void Fields(FieldList& fields) { fields.Add("amount", &MotionBlur::amount); }

private:
    LastPicture m_last;
};

}
