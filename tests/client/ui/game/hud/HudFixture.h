#pragma once

#include "client/core/base/ClientEventManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

// A player among wolves, and a screen of 1280 by 720 with a panel on it whose parts a test makes by their paths.
class HudTest : public FightWorld {
protected:
    using Vector2 = engine::Vector2;
    static constexpr engine::Rect Screen{0, 0, 1280, 720};

    HudTest() {
        engine::AddInterfaceTypes();
        engine::Screen::SetSize(1280, 720);
        engine::Object::Create("Events")->AddComponent<engine::EventSystem>();
        canvas = engine::Object::CreateWith<engine::RectTransform>("Canvas");
        canvas->AddComponent<engine::Canvas>();
        canvas->AddComponent<engine::CanvasRaycaster>();
        panel = Part(*canvas, "Panel", Screen);
    }

    // The place counts from the lower left corner of its parent.
    static engine::Ref<engine::Object> Part(engine::Object& parent, const std::string& name, engine::Rect place) {
        const auto part = engine::Object::CreateWith<engine::RectTransform>(name, &parent.GetTransform());
        auto& rect = static_cast<engine::RectTransform&>(part->GetTransform());
        rect.SetAnchors(Vector2(0), Vector2(0));
        rect.SetPivot(Vector2(0));
        rect.SetOffsets({place.x, place.y}, {place.Right(), place.Top()});
        return part;
    }
    // With all that is missing on the way, which fills the screen.
    engine::Ref<engine::Object> Make(const std::string& path, engine::Rect place = Screen) const {
        if (const auto known = panel->GetTransform().Find(path))
            return known->GetObject();
        const std::size_t name = path.rfind('/') + 1;
        return Part(name > 0 ? *Make(path.substr(0, name - 1)) : *panel, path.substr(name), place);
    }
    // Where fingers hit.
    engine::Ref<engine::Object> MakeButton(const std::string& path, engine::Rect place) const {
        const auto button = Make(path, place);
        button->AddComponent<engine::Image>();
        return button;
    }

    void Finger(int finger, engine::TouchPhase phase, Vector2 place) {
        engine::Input::Feed(engine::TouchChange{finger, phase, place});
        world.Pass(0.02, 0.02);
    }
    void Tap(Vector2 place) {
        Finger(9, engine::TouchPhase::Began, place);
        Finger(9, engine::TouchPhase::Ended, place);
    }

    engine::Ref<engine::Object> canvas, panel;
};

}
