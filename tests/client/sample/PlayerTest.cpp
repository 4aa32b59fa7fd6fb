/*
 * Uses the sample form from outside, through a virtual display that sends pointer, button and key
 * input to a real window. Player turns a widget and a share of its rectangle into a screen point
 * and moves the pointer there. What follows arrives some frames later, so most steps wait for a
 * visible result before the next one starts. The steps build on each other: the name typed first
 * is looked for in the status after entering and is empty after the reset.
 */
#include <gtest/gtest.h>

#include "engine/audio/Audio.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Raycaster.h"
#include "engine/window/Window.h"
#include "tests/support/display/VirtualDisplay.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/form/SampleForm.h"
#include "tests/support/sample/SampleWorld.h"

using namespace engine;

namespace {

// A player's hands on a real window.
class Player {
public:
    explicit Player(VirtualDisplay& display) : m_display(display) {}

    void PointAt(const InterfaceComponent& widget, Vector2 share = Vector2(0.5f)) { PointAt(PlaceOf(widget, share)); }
    void PointAt(Vector2 screenPoint) {
        // The display counts rows from the top and the input from the bottom, so y is turned over:
        // 0 becomes Height - 1.
        m_display.MovePointer(static_cast<int>(screenPoint.x),
                              VirtualDisplay::Height - 1 - static_cast<int>(screenPoint.y));
        // The casts cut off fractions, so the pointer may miss the wanted point by almost one in
        // each direction; equality could wait in vain.
        Wait([&] { return Distance(Input::PointerPosition(), screenPoint) < 2; });
    }
    void Click(const InterfaceComponent& widget, Vector2 share = Vector2(0.5f)) {
        PointAt(widget, share);
        m_display.Click();
    }
    // The display has no fingers, so these come from the next step on.
    void Touch(const InterfaceComponent& widget) {
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            // Each phase gets a frame of its own, so that the interface sees the touch begin
            // before it ends.
            Input::Feed(TouchChange{0, phase, PlaceOf(widget, Vector2(0.5f))});
            Frame::Step(0.01);
        }
    }

private:
    static Vector2 PlaceOf(const InterfaceComponent& widget, Vector2 share) {
        const RectTransform& rect = widget.GetRectTransform();
        const Rect own = rect.GetRect();
        // A share is not limited to 0..1: a y of -1.8 lies 1.8 heights below the lower edge.
        return Vector2(rect.ToWorld({own.x + own.width * share.x, own.y + own.height * share.y, 0}));
    }

    VirtualDisplay& m_display;
};

}

TEST(Sample, APlayerUsesTheFormInARealWindow) {
    VirtualDisplay display;
    ASSERT_TRUE(display.IsThere());
    SampleWorld world(SourceFolder() + "/content");
    world.GetRuntime().OpenWindow({.width = VirtualDisplay::Width, .height = VirtualDisplay::Height});
    world.Enter();
    const Ombrin::Sample::SampleForm form;
    form.root->AddComponent<EventSystem>()->firstSelected = form.name->GetObject();
    // Pixels are worth reading only once the canvas has something to draw.
    ASSERT_TRUE(Wait([&] { return form.root->GetComponent<Canvas>()->BatchCount() > 0; }));
    Player player(display);
    const Picture seen = Screen::Frame().ReadPixels().value();
    const Colour8 sky = seen.At(640, 795), panel = seen.At(40, 400), paving = seen.At(640, 130);
    EXPECT_GT(sky.b, 150);
    EXPECT_LT(panel.b, 90);
    EXPECT_GT(paving.r, paving.b);

    player.Click(*form.name);
    ASSERT_TRUE(Wait([&] { return form.name->IsWriting(); }));
    display.TypeText("Li Bai");
    EXPECT_TRUE(Wait([&] { return form.name->GetText() == "Li Bai"; })) << form.name->GetText();

    player.Click(*form.profession);
    ASSERT_TRUE(Wait([&] { return form.profession->IsOpen(); }));
    // The open list hangs below its box, and the entry at this place is the one with value 1.
    player.PointAt(*form.profession, {0.5f, -1.8f});
    display.Click();
    EXPECT_TRUE(Wait([&] { return !form.profession->IsOpen(); }));
    EXPECT_EQ(form.profession->Value(), 1);

    player.Click(*form.enter);
    EXPECT_TRUE(Wait([&] { return form.status->GetText().find("Li Bai") != std::string::npos; }))
        << form.status->GetText();

    player.PointAt(*form.list, {0.5f, 0.3f});
    display.PressButton(1, true);
    // The display's button 1 arrives as button 0. The press has to be seen before the pointer
    // moves on, or the drag would not begin at 0.3.
    Wait([] { return Input::IsButtonHeld(0); });
    player.PointAt(*form.list, {0.5f, 0.8f});
    display.PressButton(1, false);
    EXPECT_TRUE(Wait([&] { return form.list->Position().y < 0.9f; }));

    // Off by the keys alone: the next widget, and the blank that presses it.
    player.Click(*form.remember, {0.05f, 0.5f});
    ASSERT_TRUE(Wait([&] { return !form.remember->IsOn(); }));
    display.TypeKey("Tab");
    display.TypeKey("space");
    EXPECT_TRUE(Wait([&] { return !form.music->IsOn(); }));
    EXPECT_TRUE(Audio::IsPaused());

    player.Touch(*form.reset);
    EXPECT_EQ(form.name->GetText(), "");

    EXPECT_TRUE(world.End());
}
