#include "client/platform/desktop/FullScreenTool.h"

#include "engine/files/Preferences.h"
#include "engine/frame/Clock.h"
#include "engine/graphics/Graphics.h"

namespace Ombrin {

using engine::WindowState;

namespace {

constexpr const char* FullScreenKey = "full_screen";
// What the system needs to give a window its new size.
constexpr double SettlingSeconds = 1;

}

void FullScreenTool::Show(WindowState state) {
    if (engine::Window* const window = engine::Window::Current())
        window->SetState(state);
}

void FullScreenTool::Keep(WindowState state) {
    Show(state);
    engine::Preferences::SetInteger(FullScreenKey, static_cast<int>(state));
}

void FullScreenTool::Created() {
    const bool isStored = engine::Preferences::Has(FullScreenKey);
    const auto stored = static_cast<WindowState>(
        engine::Preferences::Integer(FullScreenKey, static_cast<int>(WindowState::Maximised)));
    if (stored == WindowState::Restored || stored == WindowState::Maximised)
        Keep(stored);
    isSave = isStored && stored != WindowState::Restored;
    m_standsFrom = engine::Clock::UnscaledTime() + SettlingSeconds;
}

void FullScreenTool::EachFrame() {
    const auto width = static_cast<int>(engine::Screen::FullSize().x);
    if (engine::Clock::UnscaledTime() < m_standsFrom)
        return;
    if (!screenWidth)
        screenWidth = width;
    if (!isSave || width == *screenWidth)
        return;
    isSave = false;
    engine::Preferences::SetInteger(FullScreenKey, static_cast<int>(WindowState::Restored));
}

void FullScreenTool::Fields(engine::FieldList& fields) {
    fields.Operation("OnClickMaximize", &FullScreenTool::OnClickMaximize);
    fields.Operation("OnClickRestore", &FullScreenTool::OnClickRestore);
    fields.Operation("OnClickMinimize", &FullScreenTool::OnClickMinimize);
}

}
