/*
 * Builds a scene of an event system, a camera and the form's opener, then runs it in a window or
 * renders it offscreen into a PNG. The window, or the screen size and offscreen graphics, are set
 * up before the scene is made.
 */
#include <cstdio>

#include "client/sample/form/SampleForm.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"
#include "engine/window/Window.h"

using namespace engine;

// show_form            opens the sample form in a window
// show_form FORM.png   writes its picture without one
int main(int count, char** arguments) {
    {
        // Declared inside the block, so that the window is gone before EndServices.
        std::unique_ptr<Window> window;
        if (count < 2) {
            window = Window::Open({.title = "Sample form"});
        } else {
            Screen::SetSize(1280, 720);
            Graphics::Use(MakeOffscreenOpenGl());
        }
        Object::Create("Events")->AddComponent<EventSystem>();
        const Ref<Camera> camera = Object::Create("Camera")->AddComponent<Camera>();
        camera->clearMode = ClearMode::Colour;
        camera->clearColour = {0.16f, 0.2f, 0.29f, 1};
        Object::Create("Form")->AddComponent<Ombrin::Sample::FormOpener>();
        if (window)
            Frame::Run([&] { return !window->WantsToClose(); });
        else if (count < 2)
            std::fprintf(stderr, "There is no display; name a file for the picture.\n");
        // Without a window, three steps of 0.1 move the scene on by 0.3 before the picture is
        // saved.
        for (int frame = 0; !window && frame < 3; ++frame)
            Frame::Step(0.1);
        if (count >= 2 && !Screen::SavePng(arguments[1]))
            return 1;
    }
    EndServices();
    return 0;
}
