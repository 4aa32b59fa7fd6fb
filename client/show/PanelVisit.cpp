/*
 * Finds its way into the game by pressing buttons, then opens the wanted panel and reports it.
 * Each look presses at most one button, so the next panel has time to come. Once no such button
 * works and the main interface has been active for enough looks, the panel is shown. An empty name
 * means there is nothing to do.
 */
#include "client/show/PanelVisit.h"

#include "client/core/neighbours/PanelConst.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "engine/frame/Clock.h"
#include "engine/ui/Button.h"

namespace Ombrin {

namespace {

constexpr double SecondsBetweenLooks = 0.5;
// The opening follows soon after the first sight of the game.
constexpr int LooksBeforeOpening = 4;
// What leads on, wherever it is seen.
constexpr const char* Way[] = {"LoginPanel/Form/Enter", "CreatePlayerPanel/Window/Create",
                               "SelectPlayerPanel/Window/Enter", "CinemaPanel/Skip"};

}

void PanelVisit::EachFrame() {
    // Unscaled time runs on when the game's own time is slowed or stopped.
    if (panel.empty() || engine::Clock::UnscaledTime() < m_nextLook)
        return;
    m_nextLook = engine::Clock::UnscaledTime() + SecondsBetweenLooks;
    PanelCoreManager& panels = PanelCoreManager::GetInstance();
    for (const char* const path : Way) {
        const engine::Ref<engine::Object> widget = panels.GetUIObjByPath(path);
        const auto button = widget ? widget->GetComponent<engine::Button>() : engine::Ref<engine::Button>();
        if (button && button->IsWorking()) {
            // A button on the way means that the game has not been reached, so the count begins
            // anew.
            m_looksInGame = 0;
            return button->clicked.Raise();
        }
    }
    // The count rises just when the main interface is active. The fourth look opens the panel,
    // about 1.5 seconds after the first.
    if (!panels.IsActiveAndEnabled(PanelConst::Panel_MainInterface) || ++m_looksInGame < LooksBeforeOpening)
        return;
    // The name is taken out before anything is called. That ends the visit, and a listener of
    // opened may set a new name.
    panels.ShowUIPanel(std::exchange(panel, {}), true);
    opened();
}

}
