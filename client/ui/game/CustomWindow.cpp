/*
 * Builds a notice window in code and opens it after a long touch. UpdateShow keeps the time of the
 * last frame without a touch in timeLock, and calls Show when more than clickTime has passed since
 * then. Show builds the window on first use and otherwise just activates it. The button of the
 * window hides it without destroying it, so the same object serves again.
 */
#include "client/ui/game/CustomWindow.h"

#include "client/ui/framework/events/RivexTools.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/Text.h"

namespace Ombrin {

using engine::Clock;
using engine::Ref;
using engine::Vector2;

namespace {

constexpr const char* Notice = "This game, with its pictures, its music and its code, belongs to its makers. "
                               "Nobody may copy, change or pass it on without their written leave.";

Ref<engine::Text> AddText(engine::Transform& parent, const std::string& text, engine::TextAnchor anchor, float margin) {
    const Ref<engine::Text> widget = RivexTools::AddChild<engine::Text>(&parent);
    widget->SetFontSize(24);
    widget->SetColour({0, 0, 0, 1});
    widget->SetAnchor(anchor);
    widget->SetText(text);
    widget->GetRectTransform().Fill(margin);
    return widget;
}

// At a corner of its parent.
Ref<engine::Image> AddImage(engine::Transform& parent, const std::string& name, Vector2 corner, Vector2 position,
                            Vector2 size) {
    const Ref<engine::Image> widget = RivexTools::AddChild<engine::Image>(&parent, name);
    engine::RectTransform& rect = widget->GetRectTransform();
    // With both anchors at one point the size delta is the whole size, and the position is an
    // offset from that corner: {0, 1} with {240, -140} lies to the right of the upper left corner
    // and below it.
    rect.SetAnchors(corner, corner);
    rect.SetAnchoredPosition(position);
    rect.SetSizeDelta(size);
    return widget;
}

Ref<engine::Object> Build() {
    const Ref<engine::Object> root = engine::Object::CreateWith<engine::RectTransform>("Custom_Canvas");
    root->Persist();
    root->AddComponent<engine::Canvas>();
    const auto scaler = root->AddComponent<engine::CanvasScaler>();
    scaler->mode = engine::ScaleMode::ScaleWithScreenSize;
    root->AddComponent<engine::CanvasRaycaster>();

    const auto image = AddImage(root->GetTransform(), "Image", {0, 1}, {240, -140}, {400, 220});
    image->SetColour({0.23137255f, 1, 0.91764706f, 1});
    AddText(image->GetTransform(), Notice, engine::TextAnchor::UpperLeft, 20);
    const auto close = AddImage(image->GetTransform(), "Button", {1, 1}, {0, 0}, {30, 30});
    AddText(close->GetTransform(), "X", engine::TextAnchor::MiddleCentre, 0);
    close->AddComponent<engine::Button>()->clicked.Add(
        engine::Bind(root.Get(), [window = root.Get()] { window->SetActive(false); }));
    root->AddComponent<CustomWindow>();
    return root;
}

}

void CustomWindow::Show() {
    // Assigned only after Build has returned, so a build that fails on the way leaves it empty and
    // the next call tries again.
    if (!sCanvasObj)
        engine::Guarded("CustomWindow", [] { sCanvasObj = Build(); });
    if (sCanvasObj)
        sCanvasObj->SetActive(true);
}

void CustomWindow::UpdateShow(float) {
    if (!sEnableUpdate)
        return;
    if (engine::Input::Touches().empty()) {
        // Each frame without a touch moves the start forward, so lifting the finger begins the
        // wait anew. Where the screen is touched, or by how many fingers, makes no difference.
        ClearClickTime();
    } else if (Clock::UnscaledTime() > timeLock + clickTime) {
        // With the preset 120 seconds, a last frame without touch at 50 opens the window after
        // 170.
        Show();
        timeLock = 0;
    }
}

void CustomWindow::ClearClickTime() {
    // Unscaled, so that a slowed or halted game does not stretch the wait.
    timeLock = Clock::UnscaledTime();
}

}
