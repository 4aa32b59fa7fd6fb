#pragma once

#include "engine/base/Setting.h"
#include "engine/render/Camera.h"

namespace Ombrin {

// Lets a flat surface mirror the scene above it. Each camera that is about to draw the surface has an eye of its own on
// the other side; the surface's materials get its picture as _ReflectionTex, and with _ProjMatrix the way there.
class PlanarReflection : public engine::Component {
public:
    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);

protected:
    explicit PlanarReflection(int textureSize) : m_textureSize(textureSize) {}

private:
    struct Eye {
        engine::Ref<engine::Camera> viewer, camera;
        // How often it was asked for a picture since the last one.
        int requests = 0;
        // From the surface to the last picture.
        std::optional<engine::Matrix4> way;
    };

    // One of this kind is drawing now: what it sees of others is what they were before.
    virtual bool& IsInsideRendering() const = 0;
    virtual bool IsAllowed() const { return true; }

    void Reflect(engine::Camera& viewer);
    Eye& EyeOf(engine::Camera& viewer);
    void Draw(Eye& eye, const engine::Camera& viewer) const;
    void Show(const Eye& eye) const;

    // In pixels, on both sides.
    int m_textureSize;
    // How far above the surface the mirror lies.
    float m_clipPlaneOffset = 0.07f;
    engine::LayerMask m_reflectLayers = engine::LayerMask::All();
    bool m_disablePixelLights = true;
    // A new picture each so many times. Waves hide that it lags behind.
    int TickInterval = 1;

    engine::Subscription m_drawn;
    std::vector<Eye> m_eyes;
};

class SimpleMirrorReflection final : public PlanarReflection {
public:
    SimpleMirrorReflection() : PlanarReflection(256) {}

private:
    bool& IsInsideRendering() const override { return s_InsideRendering; }

    static inline bool s_InsideRendering = false;
};

class SimpleWaterReflection final : public PlanarReflection {
public:
    SimpleWaterReflection() : PlanarReflection(512) {}

    // All water, also what is still to come.
    static void SetAllEnabled(bool bEnabled);

private:
    bool& IsInsideRendering() const override { return s_InsideRendering; }
    bool IsAllowed() const override { return s_bAllEnabled; }

    static inline bool s_InsideRendering = false;
    static inline engine::Setting<bool> s_bAllEnabled{true};
};

}
