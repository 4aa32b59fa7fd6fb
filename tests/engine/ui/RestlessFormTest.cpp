/*
 * Feeds random input to a form of nested widgets whose own events, through their handlers,
 * destroy, hide, show, reorder or select parts of that form. AddForm ties the widgets' events to
 * Change, AnyInput supplies the input, and m_objects holds the objects that Change picks from.
 * Input and changes draw from one generator with a fixed seed, so its numbers are the same in each
 * run. The test holds if no error has been logged after the last round.
 */
#include <random>

#include "tests/support/interface/InterfaceFixture.h"

#include "engine/ui/Button.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

// Widgets whose events change the form that they belong to, as a game's panels do.
class RestlessForm : public InterfaceTest {
protected:
    // Gives 0 to count - 1. The count must be above zero, since a remainder by zero is undefined.
    int Any(int count) { return static_cast<int>(m_chance() % static_cast<std::uint32_t>(count)); }
    Vector2 AnyPoint() { return {static_cast<float>(Any(400)), static_cast<float>(Any(400))}; }

    void Change() {
        // A Ref to a destroyed object compares equal to null, so this drops what earlier changes
        // or their parents took along.
        std::erase(m_objects, nullptr);
        // Three calls in four change nothing, which lets a form live for some frames. The check
        // for emptiness also keeps Any from being called with zero below.
        if (Any(4) != 0 || m_objects.empty())
            return;
        // A copy, not a reference: an event raised by the calls below may enter Change again and
        // erase from m_objects.
        const Ref<Object> object = m_objects[static_cast<std::size_t>(Any(static_cast<int>(m_objects.size())))];
        // Of 16 draws, two destroy, two hide, one reorders, four show and the remaining seven
        // select. Showing is more likely than hiding, so that hidden widgets come back into play.
        switch (Any(16)) {
        case 0:
            return object->DestroyNow();
        case 1:
            return object->Destroy();
        case 2:
        case 3:
            return object->SetActive(false);
        case 4:
            return object->GetTransform().SetSiblingIndex(0);
        case 5:
        case 6:
        case 7:
        case 8:
            // Walks over a copy, because a handler that runs during SetActive may alter m_objects.
            for (const Ref<Object>& other : std::vector(m_objects)) {
                // An earlier turn of this loop may have led to the destruction of this object.
                if (other)
                    other->SetActive(true);
            }
            return;
        default:
            return events->Select(object);
        }
    }

    // Puts an Image and a T on one object, lists that object for Change, and lets each kind of
    // trigger event call Change.
    template <class T>
    Ref<T> AddWidget(Rect place, Transform* parent) {
        const Ref<T> widget = Add<Image>("widget", place, parent)->template AddComponent<T>();
        m_objects.push_back(widget->GetObject());
        const auto trigger = widget->template AddComponent<EventTrigger>();
        // Relies on the kinds being numbered from zero without gaps up to Count.
        for (int kind = 0; kind < static_cast<int>(TriggerKind::Count); ++kind)
            trigger->On(static_cast<TriggerKind>(kind)).Add(Event<PointerEvent&>::Handler([this](PointerEvent&) {
                Change();
            }));
        return widget;
    }

    void AddForm() {
        const Ref<ScrollView> view = AddWidget<ScrollView>({0, 0, 400, 300}, nullptr);
        view->AddComponent<RectMask>();
        RectTransform& content = AddRect("content", {0, 0, 400, 800}, &view->GetTransform());
        // The widgets below share one place, and this layout is what stacks them.
        content.AddComponent<VerticalLayout>();
        content.AddComponent<ContentFitter>()->SetFit(Axis::Vertical, Fit::PreferredSize);
        // The content does not come from AddWidget, so it is listed by hand.
        m_objects.push_back(content.GetObject());
        view->SetContent(content);
        const Ref<ScrollBar> bar = AddWidget<ScrollBar>({380, 0, 20, 300}, &view->GetTransform());
        bar->SetHandle(AddRect("handle", {0, 0, 20, 50}, &bar->GetTransform()));
        view->SetBars({}, bar);
        view->moved.Add(Event<Vector2>::Handler([this](Vector2) { Change(); }));

        const Ref<InputField> field = AddWidget<InputField>({0, 0, 300, 40}, &content);
        field->SetParts(Add<Text>("label", {0, 0, 300, 40}, &field->GetTransform()), {});
        for (auto* const heard : {&field->changed, &field->submitted, &field->ended})
            heard->Add(Event<const std::string&>::Handler([this](const std::string&) { Change(); }));

        const Ref<Dropdown> dropdown = AddWidget<Dropdown>({0, 0, 300, 40}, &content);
        RectTransform& list = AddRect("list", {0, -100, 300, 100}, &dropdown->GetTransform());
        Add<Image>("row", {0, 70, 300, 30}, &list)->AddComponent<DropdownItem>();
        // The list is only the pattern for the one that opens, so it stays hidden and out of
        // m_objects.
        list.GetObject().SetActive(false);
        dropdown->SetParts({}, list);
        dropdown->SetOptions({"a", "b", "c"});
        dropdown->changed.Add(Event<int>::Handler([this](int) { Change(); }));

        const Ref<Slider> slider = AddWidget<Slider>({0, 0, 300, 40}, &content);
        slider->SetParts({}, AddRect("knob", {0, 0, 20, 20}, &slider->GetTransform()));
        slider->changed.Add(Event<float>::Handler([this](float) { Change(); }));
        const Ref<Toggle> toggle = AddWidget<Toggle>({0, 0, 300, 40}, &content);
        toggle->changed.Add(Event<bool>::Handler([this](bool) { Change(); }));
        AddWidget<Button>({0, 0, 300, 40}, &content)->clicked.Add(Event<>::Handler([this] { Change(); }));
    }

    InputEvent AnyInput() {
        constexpr Key keys[] = {Key::Tab,       Key::Return, Key::Escape,    Key::Space, Key::ArrowUp,
                                Key::ArrowDown, Key::V,      Key::Backspace, Key::End,   Key::LeftControl};
        switch (Any(8)) {
        case 0:
        case 1:
            return MouseMove{AnyPoint()};
        case 2:
        case 3:
            // Presses and releases are drawn independently, so a release may come without a press
            // and a press may come twice.
            return MouseButton{0, Any(2) == 0};
        case 4:
            return TouchChange{Any(2), static_cast<TouchPhase>(Any(5)), AnyPoint()};
        case 5:
            return TypedText{"字a"};
        case 6:
            // Turns the wheel by -1, 0 or 1, and one time in twenty takes the focus away instead.
            return Any(20) == 0 ? InputEvent(FocusLoss()) : InputEvent(WheelTurn{{0, Any(3) - 1}});
        default:
            return KeyChange{keys[Any(std::size(keys))], Any(2) == 0};
        }
    }

    std::mt19937 m_chance{7};
    std::vector<Ref<Object>> m_objects;
};

}

// The sanitizers look on.
TEST_F(RestlessForm, StaysWholeWhateverItsEventsDo) {
    const LogCapture log;
    // 500 rounds of 60 frames with three inputs each make 90,000 inputs.
    for (int round = 0; round < 500; ++round) {
        AddForm();
        for (int frame = 0; frame < 60; ++frame)
            Step({AnyInput(), AnyInput(), AnyInput()});
        // Parents were listed before their children, so going from the back destroys children
        // first. Entries that are already null are just dropped.
        while (!m_objects.empty()) {
            if (m_objects.back())
                m_objects.back()->DestroyNow();
            m_objects.pop_back();
        }
    }
    EXPECT_EQ(log.Lines(LogLevel::Error), std::vector<std::string>());
}
