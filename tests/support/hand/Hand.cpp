/*
 * Turns the path of a widget into a point on the screen, and the point into input events that run
 * through the engine's frames. Find resolves the path, PlaceOf projects the point, and clicks and
 * touches all end in Feed. Nothing is remembered here between calls, so a finger that began must
 * be ended by a later call.
 */
#include "tests/support/hand/Hand.h"

#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/RectTransform.h"

using engine::Object;
using engine::Ref;

namespace {

// Searches depth first and gives the first match. What is switched off is skipped with everything
// below it, so a hidden panel does not stand in for a visible one of the same name.
Ref<engine::Transform> FindPanel(const engine::Transform& below, std::string_view name) {
    for (const Ref<engine::Transform>& child : below.Children()) {
        if (!child->GetObject().IsActiveInScene())
            continue;
        if (child->GetObject().Name() == name)
            return child;
        // Panels stand on layers, not in one another.
        if (child->GetObject().Name().ends_with("Panel"))
            continue;
        if (const Ref<engine::Transform> found = FindPanel(*child, name))
            return found;
    }
    return {};
}

}

Ref<Object> Hand::Find(const std::string& path) {
    // For "BagPanel/Window/Close" this is 8. Without a slash, find gives npos, and the minimum
    // turns it into the length, so that substr(end) below gives an empty rest and does not throw.
    const std::size_t end = std::min(path.find('/'), path.size());
    const Ref<Object> canvas = Object::Find("Canvas");
    const Ref<engine::Transform> panel = canvas ? FindPanel(canvas->GetTransform(), path.substr(0, end)) : nullptr;
    // The panel's name is replaced by its full path and the rest is kept. If no panel matches, the
    // path is looked up as it stands.
    return Object::Find(panel ? panel->GetObject().Path() + path.substr(end) : path);
}

bool Hand::CanReach(const std::string& path) {
    const Ref<Object> widget = Find(path);
    if (!widget)
        return false;
    const auto hits = engine::Raycaster::CastAll(PlaceOf(*widget));
    // Only the first hit counts. It may also be a part below the widget, such as the label of a
    // button.
    return !hits.empty() && (hits[0].object == widget || hits[0].object->GetTransform().IsBelow(widget->GetTransform()));
}

engine::Vector2 Hand::PlaceOf(const Object& widget) {
    return PlaceOf(widget, engine::RectTransform::Of(&widget.GetTransform())->GetRect().Centre());
}

engine::Vector2 Hand::PlaceOf(const Object& widget, engine::Vector2 point) {
    const auto& rect = *engine::RectTransform::Of(&widget.GetTransform());
    const engine::Canvas* const canvas = rect.FindCanvas();
    return engine::WorldToScreen(rect.ToWorld(engine::Vector3(point, 0)), canvas ? canvas->EventCamera() : nullptr);
}

void Hand::Feed(std::initializer_list<engine::InputEvent> input) {
    for (const engine::InputEvent& event : input) {
        engine::Input::Feed(event);
        // Each event has a frame to itself, so a press and its release are never seen together. A
        // click takes three frames, 0.06 seconds.
        engine::Frame::Step(0.02);
    }
}

void Hand::Click(const std::string& path) {
    // The widget must exist and be switched on, since the result of Find is used unchecked.
    // CanReach can be asked first.
    ClickAt(PlaceOf(*Find(path)));
}

void Hand::ClickAt(engine::Vector2 place) {
    Feed({engine::MouseMove{place}, engine::MouseButton{0, true}, engine::MouseButton{0, false}});
}

void Hand::ClickOn(engine::Vector3 place) {
    ClickAt(engine::Vector2(engine::Camera::Main()->WorldToScreen(place)));
}

void Hand::Touch(const std::string& path) {
    Finger(0, engine::TouchPhase::Began, path);
    Finger(0, engine::TouchPhase::Ended, path);
}

void Hand::Finger(int finger, engine::TouchPhase phase, const std::string& path, engine::Vector2 beside) {
    // The offset is added after the projection, so it counts in screen units and not in the
    // widget's own.
    Feed({engine::TouchChange{finger, phase, PlaceOf(*Find(path)) + beside}});
}
