/*
 * Drives widgets with pointer, touch, key and text input as well as with direct calls, then checks
 * their values, tints, selection and world positions. Input is handed to a frame through Step,
 * ClickAt or Press, and the outcome is read once that frame has run. Listen collects what an event
 * tells, so that a test can check both the values and the absence of needless notices. Coordinates
 * grow upwards, so a list below its dropdown has a smaller y. Many tests build on the state that
 * their earlier steps left, so the order of those steps matters.
 */
#include "tests/support/interface/InterfaceFixture.h"

#include "engine/input/TextInput.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/QuickWidgets.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextEditor.h"

using namespace engine;

namespace {

// Keeps what an event tells.
template <class T>
std::shared_ptr<std::vector<std::decay_t<T>>> Listen(Event<T>& event) {
    // The handler and the caller share the vector, so it lives as long as either needs it. The
    // decayed type makes an event of const std::string& store copies rather than references.
    auto heard = std::make_shared<std::vector<std::decay_t<T>>>();
    event.Add(typename Event<T>::Handler([heard](T value) { heard->push_back(value); }));
    return heard;
}

// Takes the call that a button makes by name: Fields registers Shine under that name, and
// brightness shows which argument arrived.
class Lamp : public Component {
public:
    int brightness = 0;
    void Shine(int value) { brightness = value; }
    static void Fields(FieldList& fields) { fields.Operation("Shine", &Lamp::Shine); }
};

class WidgetTest : public InterfaceTest {
protected:
    Ref<InputField> AddField() const {
        const Ref<Image> image = Add<Image>("field", {0, 0, 200, 40});
        const Ref<Text> label = Add<Text>("label", {0, 0, 200, 40}, &image->GetTransform());
        // The label covers the whole field, and without hits it leaves the pointer to the image
        // that carries the InputField.
        label->SetTakesHits(false);
        label->GetRectTransform().SetPivot({0, 1});
        const Ref<InputField> field = image->AddComponent<InputField>();
        field->SetParts(label, {});
        return field;
    }
    // The keys go down in the order given and stay down together for one frame, then are released
    // in a second one. {LeftControl, A} thus acts as a chord with the control key down first.
    static void Press(std::initializer_list<Key> keys) {
        for (const Key key : keys)
            Input::Feed(KeyChange{key});
        Frame::Step(0.02);
        for (const Key key : keys)
            Input::Feed(KeyChange{key, false});
        Frame::Step(0.02);
    }
};

}

TEST_F(WidgetTest, SettersClampAndTellOnlyChanges) {
    const Ref<Slider> slider = Add<Slider>("slider", {0, 0, 100, 20});
    const auto heard = Listen(slider->changed);
    // 0.5 is told once, 7 is clamped to 1, the 1 that follows changes nothing, and -3 is clamped
    // to 0. NaN tells nothing, so three notices remain.
    for (const float value : {0.5f, 0.5f, 7.0f, 1.0f, -3.0f, std::nanf("")})
        slider->SetValue(value);
    EXPECT_EQ(*heard, (std::vector<float>{0.5f, 1, 0}));
    // Widening the range tells nothing, since 0 still fits. Then 3.4 is rounded to 3, and the new
    // minimum lifts 3 to 5, which is told as well.
    slider->SetMax(10);
    slider->SetWholeNumbers(true);
    slider->SetValue(3.4f);
    slider->SetMin(5);
    EXPECT_EQ(*heard, (std::vector<float>{0.5f, 1, 0, 3, 5}));

    const Ref<Toggle> toggle = Add<Toggle>("toggle", {0, 0, 20, 20});
    const auto switched = Listen(toggle->changed);
    // A toggle starts switched off, so the first true is a change and the second is not.
    for (const bool isOn : {true, true, false})
        toggle->SetOn(isOn);
    EXPECT_EQ(*switched, (std::vector<bool>{true, false}));

    const Ref<Dropdown> dropdown = Add<Dropdown>("dropdown", {0, 0, 20, 20});
    const auto chosen = Listen(dropdown->changed);
    dropdown->SetOptions({"a", "b", "c"});
    // With three options the last index is 2, so 9 becomes 2 and -1 becomes 0. The repeated 1 is
    // not told.
    for (const int value : {1, 1, 9, -1})
        dropdown->SetValue(value);
    EXPECT_EQ(*chosen, (std::vector<int>{1, 2, 0}));
}

TEST_F(WidgetTest, AButtonClicksWhileItMayBeUsed) {
    const Ref<Image> image = Add<Image>("button", {0, 0, 100, 40});
    const Ref<Button> button = image->AddComponent<Button>();
    const Ref<Lamp> lamp = Object::Create("lamp")->AddComponent<Lamp>();
    // The argument is given as text, and the call turns it into the int that Shine takes.
    button->calls.push_back({lamp->GetObject(), "Shine", "7"});
    int clicks = 0;
    button->clicked.Add(Event<>::Handler([&] { ++clicks; }));
    ClickAt({50, 20});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(lamp->brightness, 7);
    // The keys mean something else until one goes through the interface with them.
    Press({Key::Space});
    Press({Key::ArrowUp});
    Press({Key::Return});
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(EventSystem::TookKey());
    Press({Key::Tab});
    Press({Key::Return});
    EXPECT_EQ(clicks, 2);

    // A button that is off ignores the click, so the count is still 2 at the end.
    button->SetInteractive(false);
    ClickAt({50, 20});
    button->SetInteractive(true);
    // The group sits on the canvas, so it reaches the button from above although the button itself
    // is interactive again.
    const auto group = canvas->AddComponent<CanvasGroup>();
    // The pointer leaves first, so the change of tint below comes from the group and not from the
    // pointer.
    Step({MouseMove{{700, 500}}});
    group->SetInteractive(false);
    Step({}, 1);
    EXPECT_EQ(image->Tint(), button->colours.disabled);
    ClickAt({50, 20});
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(image->Tint(), button->colours.disabled);
}

TEST_F(WidgetTest, ASliderFollowsThePointerAndTheKeys) {
    const Ref<Image> back = Add<Image>("slider", {100, 0, 200, 20});
    const Ref<Slider> slider = back->AddComponent<Slider>();
    const Ref<Image> fill = Add<Image>("fill", {0, 0, 1, 1}, &back->GetTransform());
    fill->GetRectTransform().Fill();
    slider->SetParts(fill->GetRectTransform(), {});
    // The slider spans x from 100 to 300, so 150 is a quarter of the way: the value is 0.25 and
    // the fill is 0.25 * 200 = 50 wide.
    ClickAt({150, 10});
    EXPECT_FLOAT_EQ(slider->Value(), 0.25f);
    EXPECT_FLOAT_EQ(fill->GetRectTransform().Size().x, 50);
    Step({MouseMove{{150, 10}}, MouseButton{0, true}});
    // At y 90 the pointer is well above the slider, which ends at 20, yet the drag goes on: (250 -
    // 100) / 200 = 0.75.
    Step({MouseMove{{250, 90}}});
    EXPECT_FLOAT_EQ(slider->Value(), 0.75f);
    // 900 lies past the right end, so the value stops at 1. The move counts although the button is
    // released in the same frame.
    Step({MouseMove{{900, 10}}, MouseButton{0, false}});
    EXPECT_FLOAT_EQ(slider->Value(), 1);
    // One key press moves by a tenth of the range, from 1 to 0.9.
    Press({Key::ArrowLeft});
    EXPECT_FLOAT_EQ(slider->Value(), 0.9f);
    // With the direction turned round, the same point that gave 0.25 gives 1 - 0.25 = 0.75.
    slider->direction = SlideDirection::RightToLeft;
    ClickAt({150, 10});
    EXPECT_FLOAT_EQ(slider->Value(), 0.75f);
}

TEST_F(WidgetTest, AScrollViewMovesItsContent) {
    const Ref<Image> back = Add<Image>("view", {0, 0, 100, 100});
    const Ref<ScrollView> view = back->AddComponent<ScrollView>();
    RectTransform& content = AddRect("content", {0, 0, 100, 500}, &back->GetTransform());
    view->SetContent(content);
    view->movesHorizontally = false;
    const auto heard = Listen(view->moved);
    // Position 1 shows the top of the content and 0 its bottom. The content is 500 high in a view
    // of 100, so 400 can be scrolled.
    view->SetPosition(Axis::Vertical, 1);
    EXPECT_FLOAT_EQ(heard->back().y, 1);
    const std::size_t notices = heard->size();
    // Setting the position that it already has must not raise another notice.
    view->SetPosition(Axis::Vertical, 1);
    EXPECT_EQ(heard->size(), notices);
    // The place of the content at position 1, from which the distances below are measured.
    const float top = content.AnchoredPosition().y;

    Step({MouseMove{{50, 20}}, MouseButton{0, true}});
    Step({MouseMove{{50, 40}}});
    // The pointer has gone up by 40 and right by 40. The content follows upwards only, since
    // sideways movement is off, and its x stays at 50.
    Step({MouseMove{{90, 60}}});
    EXPECT_FLOAT_EQ(content.AnchoredPosition().y - top, 40);
    EXPECT_FLOAT_EQ(content.AnchoredPosition().x, 50);
    EXPECT_GT(view->Velocity().y, 100);
    Step({MouseButton{0, false}});
    // No button is held any more, so what moves the content past 40 is the speed left from the
    // drag.
    Step();
    EXPECT_GT(content.AnchoredPosition().y - top, 40);

    // Beyond its end it gives way by less than the pointer went, and springs back.
    view->SetPosition(Axis::Vertical, 1);
    // Ends the motion left over from the drag, which would otherwise mix with the next
    // measurement.
    view->Stop();
    Step({MouseMove{{50, 90}}, MouseButton{0, true}});
    Step({MouseMove{{50, 80}}});
    Step({MouseMove{{50, 20}}});
    // The pointer went down by 70 while the content was already at its top, so the content may
    // follow only in part.
    const float beyond = top - content.AnchoredPosition().y;
    EXPECT_TRUE(beyond > 5 && beyond < 60) << beyond;
    Step({MouseButton{0, false}});
    // The way back takes many frames, so the test lets them run before it expects the content
    // within half a unit of its place.
    for (int i = 0; i < 100; ++i)
        Step();
    EXPECT_NEAR(content.AnchoredPosition().y, top, 0.5f);

    // At position 1 the content's lower edge is at 100 - 500 = -400, so the row begins at -300,
    // far below the view. Bringing it into view moves the content just far enough for the row's
    // lower edge to meet the view's at 0.
    RectTransform& row = AddRect("row", {0, 100, 100, 20}, &content);
    view->BringIntoView(row);
    EXPECT_NEAR(row.WorldCorners()[0].y, 0, 0.01f);
    // The row is visible now, so asking again must not move anything.
    view->BringIntoView(row);
    EXPECT_NEAR(row.WorldCorners()[0].y, 0, 0.01f);
    view->SetPosition(Axis::Vertical, 1);

    // Another finger does not pull it away from the first.
    Step({TouchChange{0, TouchPhase::Began, {50, 20}}, TouchChange{1, TouchPhase::Began, {50, 80}}});
    Step({TouchChange{0, TouchPhase::Moved, {50, 40}}, TouchChange{1, TouchPhase::Moved, {50, 95}}});
    // The first finger went from 20 to 50, which makes 30. The second one moved by 15 and left
    // while the first was still dragging, and neither shows in the result.
    Step({TouchChange{1, TouchPhase::Ended, {50, 95}}, TouchChange{0, TouchPhase::Moved, {50, 50}}});
    EXPECT_FLOAT_EQ(content.AnchoredPosition().y - top, 30);
    Step({TouchChange{0, TouchPhase::Ended, {50, 50}}});
    view->SetPosition(Axis::Vertical, 1);

    // Turning the wheel by -1 moves the content up by one wheelStep, towards what lies below.
    Step({MouseMove{{50, 50}}, WheelTurn{{0, -1}}});
    EXPECT_NEAR(content.AnchoredPosition().y - top, view->wheelStep, 0.5f);
    const Ref<ScrollBar> bar = Add<ScrollBar>("bar", {0, 0, 10, 100});
    view->SetBars({}, bar);
    // The link works both ways: first the bar moves the view, then the view moves the bar.
    bar->SetValue(0);
    EXPECT_NEAR(view->Position().y, 0, 1e-4f);
    view->SetPosition(Axis::Vertical, 0.5f);
    EXPECT_NEAR(bar->Value(), 0.5f, 1e-4f);
}

// As in a chat: new lines come, and the last one is to be seen.
TEST_F(WidgetTest, AScrollViewKnowsRowsThatHaveJustCome) {
    const Ref<ScrollView> view = Add<Image>("view", {0, 0, 100, 100})->AddComponent<ScrollView>();
    RectTransform& content = AddRect("content", {0, 0, 100, 0}, &view->GetTransform());
    // Hung from the view's top with no height of its own, the content gets its height from the
    // fitter as rows arrive.
    content.Attach(Edge::OnTop, 0, 0);
    content.AddComponent<VerticalLayout>();
    content.AddComponent<ContentFitter>()->SetFit(Axis::Vertical, Fit::PreferredSize);
    view->SetContent(content);
    for (int line = 0; line < 5; ++line) {
        for (int i = 0; i < 5; ++i)
            AddRect("row", {0, 0, 100, 30}, &content);
        // The position is set before a frame has run with the new rows, so it must take them into
        // account at once. The first five rows are already 150 high in a view of 100, so there is
        // something to scroll from the first round on.
        view->SetPosition(Axis::Vertical, 0);
        Step();
        // The last child is the newest row, and its lower edge must lie on the view's lower edge
        // at 0.
        EXPECT_NEAR(RectTransform::Of(&content.Child(content.ChildCount() - 1))->WorldCorners()[0].y, 0, 0.01f);
    }
}

TEST_F(WidgetTest, ADropdownOpensAListAboveEverything) {
    const Ref<Image> image = Add<Image>("dropdown", {100, 300, 100, 30});
    const Ref<Text> caption = Add<Text>("caption", {0, 0, 100, 30}, &image->GetTransform());
    caption->SetTakesHits(false);
    RectTransform& list = AddRect("list", {0, -120, 100, 120}, &image->GetTransform());
    const Ref<Image> row = Add<Image>("row", {0, 90, 100, 30}, &list);
    const Ref<Text> label = Add<Text>("label", {0, 0, 100, 30}, &row->GetTransform());
    label->SetTakesHits(false);
    row->AddComponent<DropdownItem>()->SetParts(label, {});
    // The list serves as a pattern and stays hidden; opening the dropdown shows a copy of it.
    list.GetObject().SetActive(false);
    const Ref<Dropdown> dropdown = image->AddComponent<Dropdown>();
    dropdown->SetParts(caption, list);
    dropdown->SetOptions({"one", "two", "three"});
    // Options alone leave the caption empty. It is filled when a value is set, even if that is 0.
    EXPECT_EQ(caption->GetText(), "");
    dropdown->SetValue(0);
    EXPECT_EQ(caption->GetText(), "one");
    // Covers the area from y 180 to 300 where the list opens and comes later among the siblings,
    // so a click reaches the rows only if the open list lies above it.
    Add<Image>("other", {100, 180, 100, 120});

    ClickAt({150, 315});
    EXPECT_TRUE(dropdown->IsOpen());
    // Rows are 30 high from y 300 downwards, so 45 below that edge is the middle of the second
    // one, "two".
    ClickAt({150, 300 - 45});
    EXPECT_FALSE(dropdown->IsOpen());
    EXPECT_EQ(caption->GetText(), "two");
    ClickAt({150, 315});
    // A click far from the list closes it without a choice.
    ClickAt({700, 500});
    EXPECT_FALSE(dropdown->IsOpen());
    Press({Key::Tab});
    Press({Key::Space});
    EXPECT_TRUE(dropdown->IsOpen());
    // Moves from the current "two" to "three", which Return then chooses as index 2.
    Press({Key::ArrowDown});
    Press({Key::Return});
    EXPECT_EQ(dropdown->Value(), 2);
    Press({Key::Return});
    Press({Key::ArrowDown});
    // Tab closes the list and gives the selection back to the dropdown, so no row of the closed
    // list stays selected.
    Press({Key::Tab});
    EXPECT_FALSE(dropdown->IsOpen());
    EXPECT_EQ(events->Selected().Get(), &image->GetObject());
    Press({Key::Return});
    Press({Key::Escape});
    EXPECT_FALSE(dropdown->IsOpen());
}

TEST_F(WidgetTest, ADropdownOpensWhereItsListHasRoom) {
    // Opens a dropdown at the given height and returns the lower and upper edge of its list. The
    // pattern is 300 high and ends 4 below the dropdown.
    const auto heightOf = [this](float place, int options) {
        const Ref<Image> image = Add<Image>("dropdown", {100, place, 100, 30});
        RectTransform& list = AddRect("list", {0, -304, 100, 300}, &image->GetTransform());
        AddRect("row", {0, 270, 100, 30}, &list).AddComponent<DropdownItem>();
        list.GetObject().SetActive(false);
        const Ref<Dropdown> dropdown = image->AddComponent<Dropdown>();
        dropdown->SetParts({}, list);
        dropdown->SetOptions(std::vector<std::string>(static_cast<std::size_t>(options), "one"));
        dropdown->Show();
        // The open list is a copy under the dropdown, found by the name that copying gives it.
        const auto corners = RectTransform::Of(image->GetTransform().Find("list(Clone)").Get())->WorldCorners();
        // Clears the dropdown and its list away, so that the next case starts without them.
        image->GetObject().DestroyNow();
        return std::pair(corners[0].y, corners[1].y);
    };
    // The screen is 600 high.
    EXPECT_EQ(heightOf(500, 20), std::pair(196.0f, 496.0f));
    // Two rows need only 60, so the list shrinks to 36 through 96 and keeps its gap of 4.
    EXPECT_EQ(heightOf(100, 2), std::pair(36.0f, 96.0f));
    // Only 96 are free below, so the list opens above, from 130 + 4 = 134 to 434.
    EXPECT_EQ(heightOf(100, 20), std::pair(134.0f, 434.0f));
    // Neither side has 300: below there are 276, above 600 - 314 = 286. The larger side wins and
    // the list is cut to fit.
    EXPECT_EQ(heightOf(280, 20), std::pair(314.0f, 600.0f));
}

TEST_F(WidgetTest, TheSelectionGoesWithItsWidget) {
    const Ref<Image> image = Add<Image>("close", {0, 0, 50, 20});
    const Ref<Button> close = image->AddComponent<Button>();
    Add<Button>("other", {100, 0, 50, 20});
    events->firstSelected = close->GetObject();
    // Nothing is selected yet, so Tab goes to firstSelected.
    Press({Key::Tab});
    Step({}, 1);
    EXPECT_EQ(image->Tint(), close->colours.highlighted);
    // Hiding the selected object also clears the selection. Once shown again, it must have its
    // normal tint at once, without a frame in between.
    close->GetObject().SetActive(false);
    EXPECT_FALSE(events->Selected());
    close->GetObject().SetActive(true);
    EXPECT_EQ(image->Tint(), close->colours.normal);
    // Who clicks needs no sign of where he is.
    ClickAt({25, 10});
    // The pointer moves away, so that a highlight could only come from the selection.
    Step({MouseMove{{500, 500}}});
    Step({}, 1);
    EXPECT_TRUE(close->IsSelected());
    EXPECT_EQ(image->Tint(), close->colours.normal);
}

TEST_F(WidgetTest, KeysEditALine) {
    constexpr TextEditor::Modifiers none{}, shift{true, false}, control{false, true};
    struct Stroke {
        Key key;
        TextEditor::Modifiers modifiers;
    };
    // The caret starts behind the text. In the fourth case Home and a control step put it before
    // "two", End with shift selects that word, and "2" replaces it. In the sixth, two shifted
    // steps select "bc", and the plain step goes to the selection's left edge, so "-" lands after
    // "a". In the last, line break and tab are left out of what is typed.
    const struct {
        std::string_view before;
        std::vector<Stroke> strokes;
        std::string_view typed, after;
    } cases[] = {
        {"hello", {{Key::Backspace, none}}, "", "hell"},
        {"你好", {{Key::ArrowLeft, none}, {Key::Delete, none}}, "们", "你们"},
        {"one two", {{Key::Backspace, control}}, "", "one "},
        {"one two", {{Key::Home, none}, {Key::ArrowRight, control}, {Key::End, shift}}, "2", "one 2"},
        {"abc", {{Key::A, control}}, "x", "x"},
        {"abc", {{Key::ArrowLeft, shift}, {Key::ArrowLeft, shift}, {Key::ArrowLeft, none}}, "-", "a-bc"},
        {"abc", {{Key::Home, none}, {Key::Backspace, none}}, "a\nb\t", "ababc"},
    };
    for (const auto& one : cases) {
        TextEditor editor;
        editor.SetText(one.before);
        // Press returns true even where there is nothing to do, as for Backspace at the start of
        // the line.
        for (const Stroke& stroke : one.strokes)
            EXPECT_TRUE(editor.Press(stroke.key, stroke.modifiers));
        editor.Insert(one.typed);
        EXPECT_EQ(editor.GetText(), one.after) << one.before;
    }
    TextEditor editor;
    editor.SetLimit(3);
    // The limit counts characters and not bytes: of five, three stay, although each takes three
    // bytes in UTF-8.
    editor.SetText("你好吗朋友");
    EXPECT_EQ(editor.GetText(), "你好吗");
    // The three characters count as one word, so the insertion replaces them, and the limit cuts
    // it to "123".
    editor.SelectWordAt(1);
    editor.Insert("12345");
    EXPECT_EQ(editor.GetText(), "123");
}

TEST_F(WidgetTest, AFieldTakesTypedAndComposedText) {
    const Ref<InputField> field = AddField();
    const Ref<Text> label = field->GetObject().GetComponentInChildren<Text>();
    const auto heard = Listen(field->changed);
    const auto submitted = Listen(field->submitted);
    // No field is being written in yet, so this text goes nowhere.
    Step({TypedText{"lost"}});
    ClickAt({20, 20});
    EXPECT_TRUE(field->IsWriting());
    // Keys and text of one frame act in their order: "ab" loses its "b" before "c" comes.
    Step({TypedText{"ab"}, KeyChange{Key::Backspace}, KeyChange{Key::Backspace, false}, TypedText{"c"}});
    EXPECT_EQ(field->GetText(), "ac");
    // Text that is still being composed shows in the label but is not yet part of the field's
    // text.
    Step({ComposedText{"nihao", 5}});
    EXPECT_EQ(label->GetText(), "acnihao");
    EXPECT_EQ(field->GetText(), "ac");
    // Losing the focus drops the unfinished composition.
    Step({FocusLoss()});
    EXPECT_EQ(label->GetText(), "ac");
    Step({ComposedText{"nihao", 5}});
    // The empty composition ends the one before, and the result then arrives as typed text.
    Step({ComposedText{"", 0}, TypedText{"你好"}});
    EXPECT_EQ(field->GetText(), "ac你好");
    EXPECT_EQ(heard->back(), "ac你好");
    int clicks = 0;
    // Return submits the field's text and also clicks the button named as its sender.
    field->sender = AddRect("sender", {200, 0, 50, 20}).GetObject();
    field->sender->AddComponent<Button>()->clicked.Add(Event<>::Handler([&] { ++clicks; }));
    Press({Key::Return});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(*submitted, (std::vector<std::string>{"ac你好"}));
    EXPECT_FALSE(field->IsWriting());

    // The escape key takes back what was written since, and only then is it taken from the game.
    ClickAt({20, 20});
    // This is the change that Escape takes back, to the text from when writing began.
    Step({TypedText{"x"}});
    Step({KeyChange{Key::Escape}});
    EXPECT_EQ(field->GetText(), "ac你好");
    EXPECT_TRUE(EventSystem::TookKey());
    // The key must be released before it can go down anew. The second Escape finds nothing to take
    // back, so it is left to the game.
    Step({KeyChange{Key::Escape, false}, KeyChange{Key::Escape}});
    EXPECT_FALSE(EventSystem::TookKey());
    EXPECT_FALSE(events->Selected());
    // Leaving with Escape does not submit: the one entry is still that of the Return key.
    EXPECT_EQ(submitted->size(), 1u);
    ClickAt({20, 20});
    // Two taps take a word, whichever finger it is.
    Step({TouchChange{0, TouchPhase::Began, {5, 20}}, TouchChange{0, TouchPhase::Ended, {5, 20}}});
    Step({TouchChange{1, TouchPhase::Began, {6, 20}}, TouchChange{1, TouchPhase::Ended, {6, 20}}});
    EXPECT_EQ(field->Editor().Selection(), "ac你好");
}

TEST_F(WidgetTest, AFieldShowsAsMuchOfALongTextAsItCan) {
    const Ref<InputField> field = AddField();
    const Ref<Text> label = field->GetObject().GetComponentInChildren<Text>();
    label->GetRectTransform().SetOffsets({0, 0}, {200, 40});
    // World x of the text's right end or left start, read from the characters as laid out, so it
    // shows how far the label has been shifted.
    const auto edge = [&](bool isEnd) {
        const auto& characters = label->Generator().Characters();
        const float x = isEnd ? characters.back().x + characters.back().advance : characters[0].x;
        return label->GetTransform().ToWorld({x, 0, 0}).x;
    };
    ClickAt({20, 20});
    Step({TypedText{"a text that is much longer than its field is wide"}});
    // The caret is at the end, so the text is shifted until its end lies just inside the field's
    // right edge at 200.
    EXPECT_NEAR(edge(true), 198, 1);
    Step({KeyChange{Key::Backspace}, KeyChange{Key::Backspace}, KeyChange{Key::Backspace}});
    // The shorter text moves along, so no gap opens at the right while more text is hidden at the
    // left.
    EXPECT_NEAR(edge(true), 198, 1);
    Step({KeyChange{Key::Home}});
    EXPECT_NEAR(edge(false), 0, 1);
    Step({KeyChange{Key::End}});
    // Once writing ends, the start shows again, although the caret stood at the end.
    Press({Key::Return});
    EXPECT_NEAR(edge(false), 0, 1);
    ClickAt({20, 20});
    Step({KeyChange{Key::End}});
    // The shift that the long text needed must not stay when the new text fits.
    field->SetText("short");
    EXPECT_NEAR(edge(false), 0, 1);
}

TEST_F(WidgetTest, AFieldKnowsLimitsPasswordsAndTheClipboard) {
    const Ref<InputField> field = AddField();
    field->SetCharacterLimit(6);
    field->SetText("secret word");
    EXPECT_EQ(field->GetText(), "secret");
    TextInput::Get().SetClipboard("old");
    ClickAt({20, 20});
    Press({Key::LeftControl, Key::A});
    // The selection of the whole text outlives the change of kind, so the copy below has something
    // that it could take.
    field->SetKind(InputKind::Password);
    EXPECT_EQ(field->GetObject().GetComponentInChildren<Text>()->GetText(), "••••••");
    // A password is not copied, so the clipboard keeps its old text.
    Press({Key::LeftControl, Key::C});
    EXPECT_EQ(TextInput::Get().Clipboard(), "old");
    field->SetKind(InputKind::Standard);
    // Back in the standard kind, the same selection can be cut.
    Press({Key::LeftControl, Key::X});
    EXPECT_EQ(TextInput::Get().Clipboard(), "secret");
    EXPECT_EQ(field->GetText(), "");
    Press({Key::LeftControl, Key::V});
    EXPECT_EQ(field->GetText(), "secret");

    // The caret stands behind the last letter, whatever the label's pivot is.
    const Ref<Text> label = field->GetObject().GetComponentInChildren<Text>();
    const Ref<MeshGraphic> caret = field->GetObject().GetComponentInChildren<MeshGraphic>();
    const TextCharacter& last = label->Generator().Characters().back();
    const Vector3 expected = label->GetTransform().ToWorld({last.x + last.advance, 0, 0});
    // Compares the first corner of the caret's mesh with the right end of the last character, both
    // in world space.
    EXPECT_NEAR(caret->GetTransform().ToWorld(caret->GetMesh().Positions()[0]).x, expected.x, 0.01f);
    // What is selected shines through below the letters.
    EXPECT_LT(caret->Depth(), label->Depth());

    // All within one frame.
    Step({KeyChange{Key::LeftShift}, KeyChange{Key::ArrowLeft}, KeyChange{Key::LeftShift, false}});
    EXPECT_EQ(field->Editor().Selection(), "t");

    // Dragging selects.
    const float middle = label->GetTransform().ToWorld({label->Generator().Characters()[3].x, 0, 0}).x;
    Step({MouseMove{{0.5f, 20}}, MouseButton{0, true}});
    Step({MouseMove{{middle, 20}}});
    Step({MouseButton{0, false}});
    EXPECT_EQ(field->Editor().Selection(), "sec");
}

TEST_F(WidgetTest, KeysGoFromWidgetToWidget) {
    const Ref<Button> first = Add<Button>("first", {0, 100, 50, 20});
    const Ref<Button> right = Add<Button>("right", {100, 105, 50, 20});
    const Ref<Button> off = Add<Button>("off", {0, 50, 50, 20});
    const Ref<Button> below = Add<Button>("below", {0, 0, 50, 20});
    // This button lies between first and below, so ArrowDown has to pass over it.
    off->SetInteractive(false);
    events->firstSelected = first->GetObject();
    // Each case starts from the selection that the one before it left. From below, Tab goes round
    // to first, and Tab with shift goes back round to below.
    const struct {
        std::vector<InputEvent> keys;
        const Button& selected;
    } cases[] = {
        {{KeyChange{Key::Tab}}, *first},
        {{KeyChange{Key::ArrowRight}}, *right},
        {{KeyChange{Key::ArrowLeft}}, *first},
        {{KeyChange{Key::ArrowDown}}, *below},
        {{KeyChange{Key::Tab}}, *first},
        {{KeyChange{Key::LeftShift}, KeyChange{Key::Tab}, KeyChange{Key::LeftShift, false}}, *below},
    };
    for (const auto& [keys, selected] : cases) {
        for (const InputEvent& key : keys)
            Input::Feed(key);
        Step();
        EXPECT_EQ(events->Selected()->Name(), selected.GetObject().Name());
    }
}

TEST_F(WidgetTest, KeysBringWhatTheyReachIntoView) {
    const Ref<ScrollView> view = Add<Image>("view", {0, 0, 100, 100})->AddComponent<ScrollView>();
    RectTransform& content = AddRect("content", {0, 0, 100, 500}, &view->GetTransform());
    view->SetContent(content);
    const Ref<Button> top = Add<Button>("top", {0, 470, 100, 30}, &content);
    const Ref<Button> bottom = Add<Button>("bottom", {0, 0, 100, 30}, &content);
    // The bar belongs to the view but lies outside the content.
    const Ref<ScrollBar> bar = Add<ScrollBar>("bar", {0, 0, 10, 100}, &view->GetTransform());
    view->SetBars({}, bar);
    view->SetPosition(Axis::Vertical, 1);
    events->Select(top->GetObject());
    // Tab goes from top to bottom, which scrolls to 0, then to the bar, which moves nothing, and
    // then round to top, which scrolls back to 1.
    for (const float position : {0.0f, 0.0f, 1.0f}) {
        Press({Key::Tab});
        EXPECT_NEAR(view->Position().y, position, 0.01f) << events->Selected()->Name();
    }
}

TEST_F(WidgetTest, QuickWidgetsAreThereWhileSomebodyAsks) {
    std::string name = "old";
    int clicks = 0;
    // Asks for the three widgets anew and then runs a frame with the input. What that input did is
    // returned by the calls of a later frame.
    const auto frame = [&](std::initializer_list<InputEvent> input) {
        QuickWidgets::Label({10, 10, 100, 20}, "label");
        clicks += QuickWidgets::Button({10, 40, 100, 30}, "go");
        name = QuickWidgets::Field({10, 80, 100, 30}, name);
        Step(input);
    };
    frame({});
    // Quick widgets measure y from the top of the 600 high screen. The button spans 40 to 70, so
    // its middle is at 600 - 55; that of the field is at 600 - 95.
    frame({MouseMove{{60, 600 - 55}}, MouseButton{0, true}, MouseButton{0, false}});
    frame({MouseMove{{60, 600 - 95}}, MouseButton{0, true}, MouseButton{0, false}});
    frame({KeyChange{Key::End}, TypedText{"er"}});
    // Lets the calls return the text typed in the frame before.
    frame({});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(name, "older");
    // The caller's text wins over what the field holds.
    name = "new";
    frame({});
    EXPECT_EQ(name, "new");
    const Ref<Object> root = Object::Find("Quick widgets");
    EXPECT_EQ(root->GetComponentsInChildren<Text>().size(), 3u);
    // A frame in which nobody asked for the widgets takes their three texts away.
    Step();
    EXPECT_EQ(root->GetComponentsInChildren<Text>().size(), 0u);
}
