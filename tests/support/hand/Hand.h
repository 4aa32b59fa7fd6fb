#pragma once

#include "engine/input/InputEvent.h"
#include "engine/object/Object.h"

// Somebody before the screen: sees widgets, and points, touches and types as a player does.
class Hand {
public:
    // By a path, or by one that begins with a panel's name: "BagPanel/Window/Close". None while it is switched off.
    static engine::Ref<engine::Object> Find(const std::string& path);
    // It can be seen there, and nothing lies on it.
    static bool CanReach(const std::string& path);
    // Its middle on the screen, or this point of its own.
    static engine::Vector2 PlaceOf(const engine::Object& widget);
    static engine::Vector2 PlaceOf(const engine::Object& widget, engine::Vector2 point);

    // Each is one frame.
    static void Feed(std::initializer_list<engine::InputEvent> input);
    // Of what can be reached.
    static void Click(const std::string& path);
    static void ClickAt(engine::Vector2 place);
    // What stands at this place of the scene.
    static void ClickOn(engine::Vector3 place);
    static void Touch(const std::string& path);
    // One of several fingers, so far from the middle of a widget that can be covered.
    static void Finger(int finger, engine::TouchPhase phase, const std::string& path, engine::Vector2 beside = {});
    static void Type(const std::string& text) { Feed({engine::TypedText{text}}); }
    static void Press(engine::Key key, bool isDown = true) { Feed({engine::KeyChange{key, isDown}}); }
};
