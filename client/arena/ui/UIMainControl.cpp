/*
 * Steers the arena's pause, its menus and movement by keys, and maps scene points onto the canvas.
 * Each frame first closes its own pause if something else has ended it, then minds pointer and
 * pause key, and moves the player only while the arena runs. Pausing, the perk menu and the end of
 * the game share Cover for the blur and the touch controls. The pause number noted by PauseGame is
 * what tells its own pause from others.
 */
#include "client/arena/ui/UIMainControl.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/CameraControl.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"
#include "client/ui/game/heads/UIHeadNamePanel.h"
#include "engine/input/Input.h"

namespace Vortak_UI {

using engine::Bind;
using engine::Input;
using Vortak::ArenaContext;

namespace {

bool IsPlaying() {
    return !ArenaContext::Get().IsPaused();
}

void SetPaused(bool isPaused) {
    if (const auto manager = ArenaContext::Get().manager)
        manager->SetPasused(isPaused);
}

int PauseCount() {
    const auto manager = ArenaContext::Get().manager;
    return manager ? manager->PauseCount() : 0;
}

}

void UIMainControl::Created() {
    m_scaler = GetComponent<engine::CanvasScaler>();
    m_pauseMenu = FindPart<UIPauseMenu>();
    m_gameOver = FindPart<UIGameOver>();
    m_touchInput = FindPart<ZarnTouchInput>();
    m_messages = FindPart<UIMessage>();
}

void UIMainControl::Enabled() {
    m_messagesComing = ArenaContext::Get().events.onGameMessage.Subscribe(Bind<&UIMainControl::OnGameMessage>(this));
    m_ends = ArenaContext::Get().events.onGameOver.Subscribe(Bind<&UIMainControl::OnGameOver>(this));
}

void UIMainControl::Started() {
    if (const auto manager = ArenaContext::Get().manager; manager && uiMainCavas)
        Ombrin::MiniGameDamageHUD::s_Cameras = Ombrin::SceneCameras{manager->cam, uiMainCavas->GetCamera()};
    if (!limitScale)
        return;
    for (const auto& scaler : scalerList) {
        // On a screen 1280 wide, a canvas made for 1920 scales with the screen, and one made for
        // 800 keeps its pixel size, as does one made for exactly 1280.
        const bool isForLarger = scaler->referenceResolution.x > static_cast<float>(engine::Screen::Width());
        scaler->mode = isForLarger ? engine::ScaleMode::ScaleWithScreenSize : engine::ScaleMode::ConstantPixelSize;
    }
}

void UIMainControl::Disabled() {
    m_messagesComing.End();
    m_ends.End();
    // The pointer is given back only if ResumeGame hid it and no movement has shown it since.
    if (std::exchange(m_hidesPointer, false))
        Input::ShowPointer(true);
}

void UIMainControl::StartOver() {
    // The tasks go first, so that a result or the end of a perk menu that is still waiting doesn't
    // reach into the new game.
    StopTasks();
    // Only the note of the pause is dropped; the manager's own pause state isn't touched here.
    m_pause.reset();
    for (FadingPanel* const menu :
         {static_cast<FadingPanel*>(m_pauseMenu.Get()), static_cast<FadingPanel*>(m_gameOver.Get())}) {
        if (menu)
            menu->Put(false);
    }
    if (m_touchInput)
        m_touchInput->StartOver();
}

float UIMainControl::GetScaleFactor() const {
    // At 2 pixels for a unit this gives 0.5; without a canvas it gives 1.
    return uiMainCavas ? 1 / uiMainCavas->PixelsPerUnit() : 1;
}

// Goes through the screen: the arena's camera turns the point into a pixel, and the canvas's
// camera turns that pixel into a point at the distance of the canvas plane. When a camera or the
// manager is missing, the point comes back unchanged.
engine::Vector3 UIMainControl::PlaceOnCanvas(engine::Vector3 scenePoint) const {
    const auto manager = ArenaContext::Get().manager;
    const engine::Camera* const eye = uiMainCavas ? uiMainCavas->EventCamera() : nullptr;
    if (!manager || !manager->cam || !eye)
        return scenePoint;
    const engine::Vector3 onScreen = manager->cam->WorldToScreen(scenePoint);
    return eye->ScreenToWorld({onScreen.x, onScreen.y, uiMainCavas->PlaneDistance()});
}

void UIMainControl::EachFrame() {
    if (m_scaler && !limitScale)
        m_scaler->referenceResolution.y = Ombrin::AutoUIScale::Height();
    // A script has let the game go on.
    if (m_pause && IsPlaying())
        ResumeGame();
    // The check above has to run without key input too, or the menu of a pause that has ended
    // would stay open.
    if (!enableMouseNKeyInput)
        return;
    MindPointer();
    if (Input::NamedButtonWentDown("Cancel") || Input::WentDown(engine::Key::Escape))
        TogglePause();
    // Asked after the toggle, so the frame that pauses no longer moves the player.
    if (IsPlaying())
        MovePlayer();
}

void UIMainControl::MovePlayer() const {
    const auto player = ArenaContext::Get().Player();
    // The mouse can appear among the touches under a finger number of its own; only other fingers
    // keep the keys from moving the player.
    const bool isTouched = std::ranges::any_of(
        Input::Touches(), [](const engine::Touch& touch) { return touch.finger != Input::MouseFinger; });
    const engine::Vector2 way{Input::RawAxis("Horizontal"), Input::RawAxis("Vertical")};
    if (player && !player->IsDestroyed() && !isTouched && way != engine::Vector2(0))
        player->Move(way, Input::IsHeld(engine::Key::LeftShift));
}

// Nobody searches for a pointer that he moves.
void UIMainControl::MindPointer() {
    const bool isMoved = Input::Axis("Mouse X") != 0 || Input::Axis("Mouse Y") != 0;
    // Movement is tested first, so the flag is cleared only when the pointer is really shown
    // again.
    if (isMoved && std::exchange(m_hidesPointer, false))
        Input::ShowPointer(true);
}

void UIMainControl::Cover(bool isCovered) const {
    if (const auto manager = ArenaContext::Get().manager; manager && manager->CamControl) {
        if (isCovered)
            manager->CamControl->TurnBlurOn();
        else
            manager->CamControl->TurnBlurOff();
    }
    if (m_touchInput && isCovered)
        m_touchInput->Hide();
    else if (m_touchInput)
        m_touchInput->Show();
}

void UIMainControl::TogglePause() {
    if (IsPlaying())
        PauseGame();
    else if (m_pause == PauseCount())
        ResumeGame();
}

void UIMainControl::PauseGame() {
    Cover(true);
    SetPaused(true);
    // Read after pausing, so that the number noted already includes this pause.
    m_pause = PauseCount();
    Input::ShowPointer(true);
    if (m_pauseMenu)
        m_pauseMenu->Show();
}

void UIMainControl::ResumeGame() {
    // Without this, EachFrame would find a pause of its own in a running game and resume again
    // every frame.
    m_pause.reset();
    Cover(false);
    SetPaused(false);
    Input::ShowPointer(false);
    // Lets MindPointer bring the pointer back at the next mouse movement, or Disabled if that
    // comes sooner.
    m_hidesPointer = true;
    if (m_pauseMenu)
        m_pauseMenu->Hide();
}

void UIMainControl::ToggleLevelPerkMenu() {
    if (IsPlaying())
        ShowLevelPerkMenu();
    else
        CloseLevelPerkMenu();
}

void UIMainControl::ShowLevelPerkMenu() {
    // A closing still under way would otherwise restore the speed and end the pause beneath the
    // menu just opened.
    m_perkMenuEnd.Stop();
    Cover(true);
    SetPaused(true);
    if (const auto control = ArenaContext::Get().control)
        control->speed.Set(0);
}

void UIMainControl::CloseLevelPerkMenu() {
    m_perkMenuEnd.Stop();
    m_perkMenuEnd = StartTask(EndPerkMenu());
}

// The blur goes at once, while speed and pause are given back a quarter of a second later. The
// wait counts real time because ShowLevelPerkMenu has set the speed to 0.
engine::Task UIMainControl::EndPerkMenu() {
    constexpr double Seconds = 0.25;
    Cover(false);
    co_await engine::RealSeconds(Seconds);
    if (const auto control = ArenaContext::Get().control)
        control->speed.Restore();
    SetPaused(false);
}

void UIMainControl::OnGameMessage(const std::string& message) {
    if (m_messages)
        m_messages->Display(message);
}

void UIMainControl::OnGameOver(bool won) {
    StartTask(ShowGameOver(won));
}

engine::Task UIMainControl::ShowGameOver(bool won) {
    constexpr double Seconds = 0.1;
    // Real time again, so a game that stands still at its end doesn't hold the result back.
    co_await engine::RealSeconds(Seconds);
    Cover(true);
    if (m_gameOver)
        m_gameOver->ShowResult(won, showContinueButtonWhenLost);
}

void UIMainControl::Fields(engine::FieldList& fields) {
    fields.Add("enableMouseNKeyInput", &UIMainControl::enableMouseNKeyInput);
    fields.Add("enableHPOverlay", &UIMainControl::enableHPOverlay);
    fields.Add("enableTextOverlay", &UIMainControl::enableTextOverlay);
    fields.Add("listAllAbility", &UIMainControl::listAllAbility);
    fields.Add("enableItemSelectTab", &UIMainControl::enableItemSelectTab);
    fields.Add("showContinueButtonWhenLost", &UIMainControl::showContinueButtonWhenLost);
    fields.Add("limitScale", &UIMainControl::limitScale);
    fields.Add("scalerList", &UIMainControl::scalerList);
    fields.Add("uiMainCavas", &UIMainControl::uiMainCavas);
    fields.Operation("TogglePause", &UIMainControl::TogglePause);
    fields.Operation("PauseGame", &UIMainControl::PauseGame);
    fields.Operation("ResumeGame", &UIMainControl::ResumeGame);
    fields.Operation("ToggleLevelPerkMenu", &UIMainControl::ToggleLevelPerkMenu);
    fields.Operation("ShowLevelPerkMenu", &UIMainControl::ShowLevelPerkMenu);
    fields.Operation("CloseLevelPerkMenu", &UIMainControl::CloseLevelPerkMenu);
}

}
