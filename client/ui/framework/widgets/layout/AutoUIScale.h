#pragma once

#include "engine/base/Setting.h"
#include "engine/ui/CanvasParts.h"

namespace Ombrin {

// Gives the interface more height on screens that are narrower than it was drawn for, and tells how large it is.
class AutoUIScale : public engine::Component {
public:
    // Interface units for a pixel of the screen, and how much higher the interface is than it was drawn.
    static inline engine::Setting<float> s_UIScreenScale{1.0f}, s_HeightScale{1.0f};
    // None before there is one.
    static const engine::Ref<AutoUIScale>& Instance() { return s_Instance; }
    // Of the interface, in its units.
    static float Height();

    // Draws with fewer pixels: a share from a half to the whole of the screen's.
    void SetScreenScale(float scale);

    // What an interface for `reference` is laid out for on such a screen.
    static engine::Vector2 Adapted(engine::Vector2 reference, engine::Vector2 screen);

    void Created() override;
    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("m_Scaler", &AutoUIScale::m_Scaler); }

private:
    void Adapt();

    static inline engine::Ref<AutoUIScale> s_Instance;

    engine::Ref<engine::CanvasScaler> m_Scaler;
    // What the interface was drawn for.
    engine::Vector2 m_reference{1280, 720};
    // The screen that this is adapted to.
    engine::Vector2 m_screen{0};
};

}
