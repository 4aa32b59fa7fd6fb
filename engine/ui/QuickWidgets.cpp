/*
 * Turns calls that are repeated each frame into lasting widget objects. Take hands out the next
 * widget of a kind, building it with Make when needed, and HideUnused later switches off those
 * nobody asked for and starts the count again. A widget is known only by its place in the order of
 * calls: if one call is left out, later calls of that kind get the widget before theirs, with its
 * pending click or typed text.
 */
#include "engine/ui/QuickWidgets.h"

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Raycaster.h"

namespace engine {

namespace {

constexpr int Order = 32000;
constexpr Colour Dark{0.08f, 0.09f, 0.12f, 0.8f}, Raised{0.25f, 0.3f, 0.42f, 0.95f};
constexpr float Margin = 5;

struct Widget {
    Ref<Image> area;
    Ref<Text> text;
    Ref<engine::Button> button;
    Ref<InputField> field;
    bool wasClicked = false;
    // The last one from outside.
    std::string given;
};

// The values index the shelves, so Count has to stay last.
enum class Kind { Label, Box, Button, Field, Count };

}

// The widgets of a kind are used again in the order in which they are asked for.
struct QuickWidgets::State {
    struct Shelf {
        // Held by pointer because the click handler keeps a reference to its widget, which must
        // not move when the vector grows.
        std::vector<std::unique_ptr<Widget>> widgets;
        std::size_t used = 0;
    };
    std::array<Shelf, static_cast<std::size_t>(Kind::Count)> shelves;
    Ref<Object> root;

    // Before the canvases are brought up to date.
    PhaseStep step{Phase::Drawing, [this] { HideUnused(); }, -200};

    // With five buttons made and three asked for, those at 3 and 4 are switched off. The count
    // then returns to 0 for the next frame.
    void HideUnused() {
        for (Shelf& shelf : shelves) {
            for (std::size_t i = shelf.used; i < shelf.widgets.size(); ++i) {
                if (shelf.widgets[i]->area)
                    shelf.widgets[i]->area->GetObject().SetActive(false);
            }
            shelf.used = 0;
        }
    }

    Widget& Take(Kind kind, const Rect& place, std::string_view text, int size) {
        Shelf& shelf = shelves[static_cast<std::size_t>(kind)];
        if (shelf.used == shelf.widgets.size())
            shelf.widgets.push_back(std::make_unique<Widget>());
        Widget& widget = *shelf.widgets[shelf.used++];
        // Also true when the objects of a used widget were destroyed; it is then built anew in the
        // same slot.
        if (!widget.area)
            Make(widget, kind);
        RectTransform& rect = widget.area->GetRectTransform();
        rect.Attach(Edge::OnLeft, place.x, place.width);
        rect.Attach(Edge::OnTop, place.y, place.height);
        rect.GetObject().SetActive(true);
        widget.text->SetFontSize(size);
        // In a field the text belongs to the InputField. Writing it here would undo what the
        // player typed, so Field decides about it.
        if (!widget.field)
            widget.text->SetText(std::string(text));
        return widget;
    }

    void Make(Widget& widget, Kind kind) {
        // Built at the first request, and again if the root has been destroyed.
        if (!root) {
            root = Object::CreateWith<RectTransform>("Quick widgets");
            root->Persist();
            root->AddComponent<Canvas>()->SetSortingOrder(Order);
            root->AddComponent<CanvasRaycaster>();
        }
        // Drops what a destroyed predecessor left behind, such as a click or the last given text.
        widget = {};
        widget.area = Object::CreateWith<RectTransform>("Widget", &root->GetTransform())->AddComponent<Image>();
        widget.area->SetColour(kind == Kind::Label ? Colour{0, 0, 0, 0} : kind == Kind::Button ? Raised : Dark);
        // Labels let the pointer through to what lies behind them; boxes, buttons and fields stop
        // it.
        widget.area->SetTakesHits(kind != Kind::Label);
        widget.text = Object::CreateWith<RectTransform>("Text", &widget.area->GetTransform())->AddComponent<Text>();
        widget.text->GetRectTransform().Fill(kind == Kind::Label ? 0 : Margin);
        // Hits then land on the area, which carries the button or the field.
        widget.text->SetTakesHits(false);
        widget.text->SetCutsHeight(false);
        if (kind == Kind::Button) {
            widget.text->SetAnchor(TextAnchor::MiddleCentre);
            widget.button = widget.area->AddComponent<engine::Button>();
            // The click is only noted here, and handed over when Button next takes this widget.
            widget.button->clicked.Add(Event<>::Handler([&widget] { widget.wasClicked = true; }));
        } else if (kind == Kind::Field) {
            widget.field = widget.area->AddComponent<InputField>();
            widget.field->SetParts(widget.text, {});
        }
    }
};

QuickWidgets::State& QuickWidgets::Now() {
    return Service<State>::Get();
}

void QuickWidgets::Label(const Rect& place, std::string_view text, int size, Colour colour) {
    // Set on each call, since the same label may have shown another colour for another caller.
    Now().Take(Kind::Label, place, text, size).text->SetColour(colour);
}

void QuickWidgets::Box(const Rect& place, std::string_view title, int size) {
    Now().Take(Kind::Box, place, title, size);
}

bool QuickWidgets::Button(const Rect& place, std::string_view text, int size) {
    // Reading clears the mark, so that one click isn't reported twice.
    return std::exchange(Now().Take(Kind::Button, place, text, size).wasClicked, false);
}

std::string QuickWidgets::Field(const Rect& place, const std::string& text, int size) {
    Widget& widget = Now().Take(Kind::Field, place, text, size);
    // Replaces the text only if the caller's differs from both the field and the one given last.
    // Given "a", the player types "ab": another "a" changes nothing and "ab" comes back, while a
    // "c" replaces it.
    if (widget.field->GetText() != text && widget.given != text)
        widget.field->SetText(text);
    widget.given = text;
    return widget.field->GetText();
}

}
