/*
 * Sets up an event system and a canvas for each test and ends the services after it. Tests place
 * rectangles with AddRect or Add, then drive them with Step, which feeds input and runs one frame.
 * Places count upwards from the lower left corner, the same way as the points given to ClickAt.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Interface.h"

namespace engine {

// A screen of 800 by 600 with an overlay canvas, whose units are its pixels, and nothing that draws.
class InterfaceTest : public testing::Test {
protected:
    InterfaceTest() {
        // The interface's types are added before the first of its components is made.
        AddInterfaceTypes();
        Screen::SetSize(800, 600);
        events = Object::Create("Events")->AddComponent<EventSystem>();
        canvas = Object::CreateWith<RectTransform>("Canvas")->AddComponent<Canvas>();
        canvas->AddComponent<CanvasRaycaster>();
        // A frame of no length lets the new objects go through their first frame before the test
        // begins.
        Frame::Step(0);
    }
    ~InterfaceTest() override { EndServices(); }

    // The place is that of the lower left corner, in the parent's lower left corner.
    RectTransform& AddRect(std::string name, Rect place, Transform* parent = nullptr) const {
        const Ref<Object> object =
            Object::CreateWith<RectTransform>(std::move(name), parent ? parent : &canvas->GetTransform());
        auto& rect = static_cast<RectTransform&>(object->GetTransform());
        rect.SetAnchors(Vector2(0), Vector2(0));
        // Both anchors are at the parent's lower left corner, so the offsets are the corners
        // themselves: {10, 20, 30, 40} reaches from (10, 20) to (40, 60).
        rect.SetOffsets({place.x, place.y}, {place.Right(), place.Top()});
        return rect;
    }
    template <class T>
    Ref<T> Add(std::string name, Rect place, Transform* parent = nullptr) const {
        return AddRect(std::move(name), place, parent).template AddComponent<T>();
    }

    static void Step(std::initializer_list<InputEvent> input = {}, double seconds = 0.02) {
        // All events given together fall into one frame. What has to be seen one after the other
        // needs a Step for each.
        for (const InputEvent& event : input)
            Input::Feed(event);
        Frame::Step(seconds);
    }
    static void ClickAt(Vector2 point) {
        // Press and release go into separate frames, so the press is handled while the button is
        // still down.
        Step({MouseMove{point}, MouseButton{0, true}});
        Step({MouseButton{0, false}});
    }

    Ref<EventSystem> events;
    Ref<Canvas> canvas;
};

}
