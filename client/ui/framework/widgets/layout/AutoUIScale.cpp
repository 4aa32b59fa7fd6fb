/*
 * Fits the canvas scaler's reference resolution to the shape of the screen. Started records the
 * resolution the interface was drawn for, and Adapt computes from that record, not from the scaler
 * it overwrites, so repeated calls don't add up. EachFrame adapts again when the screen size
 * changes.
 */
#include "client/ui/framework/widgets/layout/AutoUIScale.h"

#include "engine/base/Log.h"
#include "engine/graphics/Graphics.h"

namespace Ombrin {

using engine::Screen;
using engine::Vector2;

namespace {

Vector2 ScreenSize() {
    return {Screen::Width(), Screen::Height()};
}

}

void AutoUIScale::Created() {
    s_Instance = this;
}

void AutoUIScale::Started() {
    if (m_Scaler)
        m_reference = m_Scaler->referenceResolution;
    Adapt();
}

float AutoUIScale::Height() {
    return s_Instance && s_Instance->m_Scaler ? s_Instance->m_Scaler->referenceResolution.y : 720;
}

Vector2 AutoUIScale::Adapted(Vector2 reference, Vector2 screen) {
    const float aspect = screen.x / std::max(screen.y, 1.0f);
    if (aspect <= 0 || aspect > reference.x / reference.y)
        return reference;
    const float width = std::trunc(reference.x);
    // For a reference of 1280 * 720 on a screen of 1000 * 800 the aspect is 1.25, so the height
    // becomes 1280 / 1.25 = 1024. Adapt then sets s_UIScreenScale to 1024 / 800 = 1.28.
    return {width, std::ceil(width / aspect)};
}

void AutoUIScale::Adapt() {
    m_screen = ScreenSize();
    const Vector2 adapted = Adapted(m_reference, m_screen);
    if (m_Scaler)
        m_Scaler->referenceResolution = adapted;
    s_HeightScale = adapted.y / m_reference.y;
    s_UIScreenScale = adapted.y / std::max(m_screen.y, 1.0f);
}

void AutoUIScale::EachFrame() {
    if (ScreenSize() != m_screen)
        Adapt();
}

void AutoUIScale::SetScreenScale(float scale) {
    const Vector2 full = Screen::FullSize();
    Screen::SetResolution(std::clamp(scale, 0.5f, 1.0f));
    engine::LogInfo("SetScreenScale {0} * {1} ---> {2} * {3}", full.x, full.y, Screen::Width(), Screen::Height());
    Adapt();
}

}
