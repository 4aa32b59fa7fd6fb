/*
 * Once a frame this settles all canvases in the drawing phase: it places their roots, alternates
 * layouts and graphics until a round changes nothing or the rounds run out, then refreshes the
 * meshes. Canvases enter and leave the shared State through Add and Remove, and their order there
 * also breaks ties between hits in the raycaster.
 */
#include "engine/ui/Interface.h"

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/ScrollView.h"

namespace engine {

namespace {

// Building a text may change its size, and that a layout, and that another text.
constexpr int MostRounds = 5;

}

struct Interface::State {
    std::vector<Canvas*> canvases;
    std::uint32_t atlasVersion = 0;

    // The step of QuickWidgets stands at -200 in the same phase, so its unused widgets are hidden
    // before this one runs.
    PhaseStep step{Phase::Drawing, Update, -100};
};

Interface::State& Interface::Now() {
    return Service<State>::Get();
}

void Interface::Add(Canvas& canvas) {
    // The list doesn't own the canvas, so Remove has to come before the canvas is destroyed.
    Now().canvases.push_back(&canvas);
}

void Interface::Remove(Canvas& canvas) {
    std::erase(Now().canvases, &canvas);
}

const std::vector<Canvas*>& Interface::Canvases() {
    return Now().canvases;
}

void Interface::Update() {
    // Goes by index and asks for the size each time, because a step may add or remove canvases,
    // which would invalidate iterators.
    const auto forEach = [](auto&& step) {
        for (std::size_t i = 0; i < Canvases().size(); ++i)
            step(*Canvases()[i]);
    };
    forEach([](Canvas& canvas) { canvas.PlaceRoot(); });
    bool isDone = false;
    for (int round = 0; round < MostRounds && !isDone; ++round) {
        Layout::RebuildDirty();
        isDone = true;
        // The &= doesn't short-circuit: each canvas is rebuilt even after an earlier one has
        // reported a change.
        forEach([&](Canvas& canvas) { isDone &= !canvas.RebuildGraphics(); });
        // Stores the current version and compares the former one with it. With 3 stored and the
        // atlas at 4, glyphs are checked and another round follows; in that round 4 equals 4.
        if (std::exchange(Now().atlasVersion, GlyphAtlas::Version()) != GlyphAtlas::Version()) {
            forEach([](Canvas& canvas) { canvas.CheckGlyphs(); });
            isDone = false;
        }
    }
    // Comes after the loop, so that meshes are refreshed once, also when the rounds ran out.
    forEach([](Canvas& canvas) { canvas.RefreshMesh(); });
}

void AddInterfaceTypes() {
    Types::Add<Sprite, RectTransform, Canvas, CanvasScaler, CanvasGroup, RectMask, CanvasRaycaster, ColliderRaycaster,
               EventSystem, EventTrigger>();
    Types::Add<Graphic, MeshGraphic, Image, RawImage, Text, VerticalLayout, ContentFitter>();
    Types::Add<Button, Toggle, Slider, ScrollBar, ScrollView, Dropdown, DropdownItem, InputField>();
}

}
