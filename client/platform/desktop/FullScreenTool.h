#pragma once

#include "engine/object/Component.h"
#include "engine/window/Window.h"

namespace Ombrin {

// Buttons for the game's window, and how it stood the last time. The first start shows it as large as it can be. A player
// who changes the size of a large window gets a normal one next time.
class FullScreenTool final : public engine::Component {
public:
    void OnClickMaximize() { Keep(engine::WindowState::Maximised); }
    void OnClickRestore() { Keep(engine::WindowState::Restored); }
    // For the moment only.
    void OnClickMinimize() { Show(engine::WindowState::Minimised); }

    void Created() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    static void Show(engine::WindowState state);
    static void Keep(engine::WindowState state);

    // None until the window stands as it was stored.
    std::optional<int> screenWidth;
    double m_standsFrom = 0;
    bool isSave = false;
};

}
