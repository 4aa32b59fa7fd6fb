#pragma once

#include "client/arena/ui/ArenaMenus.h"
#include "client/arena/ui/UIMessage.h"
#include "client/arena/ui/ZarnTouchInput.h"
#include "engine/ui/Canvas.h"

namespace Vortak_UI {

// On the arena's canvas: pauses and goes on, and lets the player be moved with keys.
class UIMainControl final : public engine::Component {
public:
    bool enableMouseNKeyInput = true;
    bool enableHPOverlay = true, enableTextOverlay = true, listAllAbility = true, enableItemSelectTab = true;
    bool showContinueButtonWhenLost = false;
    // Canvases for larger screens shrink with the screen, the others keep their size. Without it this one is as large
    // as the client's interface.
    bool limitScale = true;
    std::vector<engine::Ref<engine::CanvasScaler>> scalerList;
    engine::Ref<engine::Canvas> uiMainCavas;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Enabled() override;
    void Started() override;
    void EachFrame() override;
    void Disabled() override;

    // As for the first game: no menu is open, and no ability waits at the button.
    void StartOver();
    // Canvas units for a pixel of the screen.
    float GetScaleFactor() const;
    // Where something in the arena is seen on the canvas.
    engine::Vector3 PlaceOnCanvas(engine::Vector3 scenePoint) const;

    // Ends no pause but its own: not that of a dead player, nor that of a script.
    void TogglePause();
    void PauseGame();
    void ResumeGame();

    // For the buttons of menus: the whole client stands still meanwhile.
    void ToggleLevelPerkMenu();
    void ShowLevelPerkMenu();
    void CloseLevelPerkMenu();

    void OnGameMessage(const std::string& message);
    void OnGameOver(bool won);

private:
    template <class T>
    engine::Ref<T> FindPart() const {
        return GetObject().GetComponentInChildren<T>(engine::Search::WithInactive);
    }
    // What lies below a menu is blurred, and its sticks and buttons go.
    void Cover(bool isCovered) const;
    void MovePlayer() const;
    void MindPointer();
    engine::Task EndPerkMenu();
    engine::Task ShowGameOver(bool won);

    engine::Ref<engine::CanvasScaler> m_scaler;
    engine::Ref<UIPauseMenu> m_pauseMenu;
    engine::Ref<UIGameOver> m_gameOver;
    engine::Ref<ZarnTouchInput> m_touchInput;
    engine::Ref<UIMessage> m_messages;
    // Its own pause, by its number.
    std::optional<int> m_pause;
    engine::TaskHandle m_perkMenuEnd;
    bool m_hidesPointer = false;
    engine::Subscription m_messagesComing, m_ends;
};

}
