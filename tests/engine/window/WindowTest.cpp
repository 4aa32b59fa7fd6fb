/*
 * Opens real windows on a virtual display and checks that system events reach the engine's input,
 * that sizes and graphics resources survive changes, and that a missing display is reported. The
 * display is set up before the window, and conditions go through Wait because events arrive some
 * time after they are sent. The tests finish with EndServices while their window still exists.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/device/Device.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"
#include "engine/input/TextInput.h"
#include "engine/window/Window.h"
#include "tests/support/display/VirtualDisplay.h"

using namespace engine;

TEST(Window, RealEventsReachTheInputInScreenPixels) {
    VirtualDisplay display;
    ASSERT_TRUE(display.IsThere());
    const std::unique_ptr<Window> window =
        Window::Open({.title = "test", .width = VirtualDisplay::Width, .height = VirtualDisplay::Height});
    ASSERT_TRUE(window);
    EXPECT_EQ(Screen::Width(), VirtualDisplay::Width);
    EXPECT_NE(Device::Graphics(), "");
    // Half the resolution: the window stretches the picture.
    Screen::SetResolution(0.5f);

    display.MovePointer(200, 100);
    // The display counts y from the top and the engine from the bottom, and half the resolution
    // halves both axes: x is 200 / 2 = 100.
    const Vector2 expected(100, (VirtualDisplay::Height - 1 - 100) / 2.0f);
    ASSERT_TRUE(Wait([&] { return Input::PointerPosition() == expected; }));
    // A click that only brings the window to the front does not count, and it has just come there.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    display.Click();
    ASSERT_TRUE(Wait([] { return Input::ButtonWentDown(0); }));
    // The display's button 3 arrives as button 1, and its button 4 as one notch of the wheel.
    display.Click(3);
    EXPECT_TRUE(Wait([] { return Input::ButtonWentDown(1); }));
    display.Click(4);
    EXPECT_TRUE(Wait([] { return Input::Wheel().y == 1; }));

    std::string typed;
    TextInput::Get().Begin({0, 0, 100, 20});
    display.TypeText("Hi 5");
    EXPECT_TRUE(Wait([&] {
        // The text may come in pieces, so each check adds what Events holds. This needs each event
        // to be seen by just one check.
        for (const InputEvent& event : Input::Events()) {
            if (const auto* const text = std::get_if<TypedText>(&event))
                typed += text->text;
        }
        return typed == "Hi 5";
    })) << typed;
    display.TypeKey("Left");
    EXPECT_TRUE(Wait([] { return Input::WentDown(Key::ArrowLeft); }));
    display.TypeKey("F3");
    EXPECT_TRUE(Wait([] { return Input::WentDown(static_cast<Key>(284)); }));

    TextInput::Get().SetClipboard("字 copied");
    EXPECT_EQ(TextInput::Get().Clipboard(), "字 copied");
    EndServices();
}

TEST(Window, ThePictureOutlivesSizesAndDevices) {
    VirtualDisplay display;
    const std::unique_ptr<Window> window = Window::Open({.width = 400, .height = 300});
    ASSERT_TRUE(window);
    SDL_Window* const system = SDL_GL_GetCurrentWindow();
    Screen::SetResolution(0.5f);
    SDL_SetWindowSize(system, 600, 200);
    // 600 by 200 at half the resolution gives 300 by 100.
    EXPECT_TRUE(Wait([] { return Screen::Width() == 300 && Screen::Height() == 100; }));

    SDL_HideWindow(system);
    EXPECT_TRUE(Wait([] { return !Screen::IsSeen(); }));
    SDL_ShowWindow(system);
    EXPECT_TRUE(Wait([] { return Screen::IsSeen(); }));

    Texture2D red(Picture(1, 1, {255, 0, 0, 255}));
    RenderTexture target({2, 2});
    Graphics::Copy(red, target);
    // The reset takes the target's contents away. The next Copy has to create it again, and the
    // red texture must still have its pixel.
    SDL_Event reset{.type = SDL_RENDER_DEVICE_RESET};
    SDL_PushEvent(&reset);
    Frame::Step(0.01);
    EXPECT_FALSE(target.Exists());
    Graphics::Copy(red, target);
    EXPECT_EQ(target.ReadPixels()->At(1, 1), (Colour8{255, 0, 0, 255}));
    EndServices();
}

TEST(Window, APointerThatLeavesIsOutside) {
    VirtualDisplay display;
    const std::unique_ptr<Window> window = Window::Open({.width = 400, .height = 300});
    ASSERT_TRUE(window);
    int left = 0, top = 0;
    SDL_GetWindowPosition(SDL_GL_GetCurrentWindow(), &left, &top);
    display.MovePointer(left + 390, top + 100);
    // With 300 rows, 100 from the top is 300 - 1 - 100 = 199 from the bottom.
    ASSERT_TRUE(Wait([] { return Input::PointerPosition() == Vector2(390, 199); }));
    // This is 20 pixels beyond the right edge, so the position must not stay at the last one
    // inside.
    display.MovePointer(left + 420, top + 100);
    EXPECT_TRUE(Wait([] { return Input::PointerPosition().x > 400; }));
    EndServices();
}

TEST(Window, WithoutADisplayThereIsNone) {
    // This changes the environment of the whole process, not only of this test.
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    const LogCapture log;
    EXPECT_FALSE(Window::Open({}));
    EXPECT_EQ(log.Count(LogLevel::Warning), 1u);
    EndServices();
}
