/*
 * Builds each widget as a small tree of objects. AddRect makes a bare rectangle, AddImage and
 * AddText put a graphic on one, and the other methods combine these and end by handing the parts
 * to the component that runs the widget. So the parts come first and the component after them. The
 * methods are const and share nothing but the colours, the row height and the pictures in shapes.
 */
#include "tests/support/form/WidgetKit.h"

#include "engine/ui/CanvasParts.h"

using namespace engine;

namespace Ombrin::Sample {

RectTransform& WidgetKit::AddRect(std::string name, Transform& parent, Rect place) const {
    // The static_cast relies on CreateWith having given the object a RectTransform as its
    // transform.
    auto& rect =
        static_cast<RectTransform&>(Object::CreateWith<RectTransform>(std::move(name), &parent)->GetTransform());
    // Both anchors sit on one point, the parent's upper left corner, so the size delta is the size
    // itself and the rectangle does not stretch with its parent.
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetPivot({0, 1});
    // The engine's y goes up and a place's y goes down: a place at {38, 10} gets the position {38,
    // -10}.
    rect.SetAnchoredPosition({place.x, -place.y});
    rect.SetSizeDelta(place.Size());
    return rect;
}

Ref<Image> WidgetKit::AddImage(std::string name, Transform& parent, Rect place, const Ref<Sprite>& sprite,
                               Colour colour) const {
    const Ref<Image> image = AddRect(std::move(name), parent, place).AddComponent<Image>();
    image->SetSprite(sprite);
    image->SetColour(colour);
    // A sprite with a border is sliced, which keeps its corners in shape at any size. The sprite
    // is tested first, since it may be null; then the image is Simple.
    image->SetType(sprite && sprite->Border() != Vector4(0) ? ImageType::Sliced : ImageType::Simple);
    return image;
}

Ref<Text> WidgetKit::AddText(Transform& parent, Rect place, std::string text, int size, Colour colour) const {
    const Ref<Text> label = AddRect("Text", parent, place).AddComponent<Text>();
    label->SetAnchor(TextAnchor::MiddleLeft);
    label->SetText(std::move(text));
    label->SetFontSize(size);
    label->SetColour(colour);
    // A text lets hits through to what lies behind it. AddToggle turns this on again for its own
    // label.
    label->SetTakesHits(false);
    return label;
}

Ref<Button> WidgetKit::AddButton(Transform& parent, Rect place, std::string text) const {
    const Ref<Image> image = AddImage("Button", parent, place, shapes.button);
    // The place of 1 by 1 is only a start; Fill on the next line replaces it.
    const Ref<Text> label = AddText(image->GetTransform(), {0, 0, 1, 1}, std::move(text), 20, Pale);
    label->GetRectTransform().Fill();
    label->SetAnchor(TextAnchor::MiddleCentre);
    // The button goes on the picture's object, with the label as a child, so a hit on the picture
    // is a hit on the button itself.
    return image->AddComponent<Button>();
}

Ref<InputField> WidgetKit::AddField(Transform& parent, Rect place, std::string hint) const {
    const Ref<Image> image = AddImage("Field", parent, place, shapes.field);
    RectTransform& view = AddRect("View", image->GetTransform(), {0, 0, 1, 1});
    view.SetPivot(Vector2(0.5f));
    // The view keeps a margin of 8 inside the frame, and its mask cuts off text that grows longer
    // than the field. The frame is the view's parent, so it is not cut.
    view.Fill(8);
    view.AddComponent<RectMask>();
    const Ref<Text> placeholder = AddText(view, {0, 0, 1, 1}, std::move(hint), 18, Faint);
    const Ref<Text> label = AddText(view, {0, 0, 1, 1}, "", 18, Pale);
    placeholder->GetRectTransform().Fill();
    label->GetRectTransform().Fill();
    const Ref<InputField> field = image->AddComponent<InputField>();
    field->SetParts(label, placeholder);
    return field;
}

// The toggle's own rectangle has no graphic. What can be hit are its children, the box and the
// text.
Ref<Toggle> WidgetKit::AddToggle(Transform& parent, Rect place, std::string text) const {
    RectTransform& rect = AddRect("Toggle", parent, place);
    const Ref<Image> box = AddImage("Box", rect, {0, 0, 28, 28}, shapes.field);
    const Ref<Image> mark = AddImage("Mark", box->GetTransform(), {2, 2, 24, 24}, shapes.check, Gold);
    // The mark lies over the box and would otherwise take the hits meant for it.
    mark->SetTakesHits(false);
    // The text starts at 38, after the box of 28 and a gap of 10, and loses the same 38 from its
    // width. It takes hits, so that a click on the words counts as well as one on the box.
    AddText(rect, {38, 0, place.width - 38, 28}, std::move(text), 18, Pale)->SetTakesHits(true);
    const Ref<Toggle> toggle = rect.AddComponent<Toggle>();
    toggle->SetTargetGraphic(box);
    toggle->SetMark(mark);
    return toggle;
}

Ref<Slider> WidgetKit::AddSlider(Transform& parent, Rect place) const {
    RectTransform& rect = AddRect("Slider", parent, place);
    // The bar is 12 high and lies in the middle of the place: with a height of 30 it starts at 15
    // - 6 = 9.
    const Ref<Image> back =
        AddImage("Back", rect, {0, place.height / 2 - 6, place.width, 12}, shapes.pill, {0.16f, 0.2f, 0.3f, 1});
    const Ref<Image> fill = AddImage("Fill", back->GetTransform(), {0, 0, 1, 1}, shapes.pill, Gold);
    fill->GetRectTransform().Fill();
    // The knob gets a parent of its own, as large as the bar, beside the fill and not in it, so a
    // change of the fill's size does not touch the knob.
    RectTransform& way = AddRect("Way", back->GetTransform(), {0, 0, 1, 1});
    way.SetPivot(Vector2(0.5f));
    way.Fill();
    const Ref<Image> knob = AddImage("Knob", way, {0, 0, 26, 26}, shapes.knob);
    RectTransform& knobRect = knob->GetRectTransform();
    // With pivot and anchors changed, the position that AddRect set no longer fits, so it is set
    // to zero: the knob's middle then lies on the left end of the bar, with 13 of its 26 units
    // sticking out.
    knobRect.SetPivot(Vector2(0.5f));
    knobRect.SetAnchors({0, 0.5f}, {0, 0.5f});
    knobRect.SetAnchoredPosition(Vector2(0));
    const Ref<Slider> slider = rect.AddComponent<Slider>();
    slider->SetTargetGraphic(knob);
    // White cannot be lighter.
    slider->colours.highlighted = {1, 0.86f, 0.55f, 1};
    slider->SetParts(fill->GetRectTransform(), knobRect);
    return slider;
}

Ref<ScrollBar> WidgetKit::AddScrollBar(Transform& view) const {
    const Ref<Image> back = AddImage("Bar", view, {0, 0, 10, 10}, shapes.pill, {0.1f, 0.13f, 0.2f, 1});
    RectTransform& rect = back->GetRectTransform();
    rect.SetAnchors({1, 0}, {1, 1});
    // The bar runs along the right edge, from 16 to 6 units inside it, and stops 8 short of the
    // top and bottom. That makes it 10 wide and as high as the view allows, whatever place it was
    // made with.
    rect.SetOffsets({-16, 8}, {-6, -8});
    const Ref<Image> handle = AddImage("Handle", rect, {0, 0, 1, 1}, shapes.pill, {0.5f, 0.58f, 0.74f, 1});
    handle->GetRectTransform().Fill();
    const Ref<ScrollBar> bar = back->AddComponent<ScrollBar>();
    bar->direction = SlideDirection::BottomToTop;
    bar->SetTargetGraphic(handle);
    bar->SetHandle(handle->GetRectTransform());
    return bar;
}

Ref<ScrollView> WidgetKit::AddList(Transform& parent, Rect place) const {
    const Ref<Image> back = AddImage("List", parent, place, shapes.field);
    RectTransform& port = AddRect("Port", back->GetTransform(), {0, 0, 1, 1});
    port.SetPivot(Vector2(0.5f));
    port.Fill();
    // The right side leaves 20 for the scroll bar, which begins 16 from the edge, so 4 stay free
    // between them.
    port.SetOffsets({6, 5}, {-20, -5});
    port.AddComponent<RectMask>();
    RectTransform& content = AddRect("Content", port, {0, 0, 1, 1});
    content.SetAnchors({0, 1}, {1, 1});
    // The content is as wide as the port, hangs from its top and has no height yet. Whoever fills
    // the list must give it one.
    content.SetSizeDelta(Vector2(0));
    const Ref<ScrollView> view = back->AddComponent<ScrollView>();
    view->movesHorizontally = false;
    view->SetContent(content);
    view->SetViewport(port);
    // The first bar, for sideways scrolling, stays empty, in keeping with movesHorizontally above.
    view->SetBars({}, AddScrollBar(back->GetTransform()));
    return view;
}

Ref<Dropdown> WidgetKit::AddDropdown(Transform& parent, Rect place) const {
    const Ref<Image> image = AddImage("Dropdown", parent, place, shapes.field);
    const Ref<Text> caption = AddText(image->GetTransform(), {12, 0, place.width - 44, place.height}, "", 18, Pale);
    AddImage("Arrow", image->GetTransform(), {place.width - 34, place.height / 2 - 12, 24, 24}, shapes.arrow, Gold)
        ->SetTakesHits(false);

    // The list hangs 4 below the closed box. Its 4.5 rows of 34 make 153, of which the port shows
    // 143, a little over four rows.
    const Ref<ScrollView> list = AddList(image->GetTransform(), {0, place.height + 4, place.width, 4.5f * RowHeight});
    list->GetComponent<Image>()->SetSprite(shapes.menu);
    const Ref<Image> row =
        AddImage("Row", list->Content()->GetTransform(), {0, 0, 1, RowHeight}, shapes.row, {0.5f, 0.65f, 1, 0.16f});
    // The row takes the content's full width and keeps a fixed height; the width of 1 above is
    // dropped.
    row->GetRectTransform().SetAnchors({0, 1}, {1, 1});
    row->GetRectTransform().SetSizeDelta({0, RowHeight});
    const Ref<DropdownItem> item = row->AddComponent<DropdownItem>();
    item->colours.normal = {1, 1, 1, 0.15f};
    const Ref<Image> mark = AddImage("Mark", row->GetTransform(), {4, RowHeight / 2 - 12, 24, 24}, shapes.check, Gold);
    mark->SetTakesHits(false);
    // The text begins at 36, past the mark, which ends at 28. The port is 26 narrower than the
    // dropdown, so a width less 70 ends the text 8 before the row's right edge.
    item->SetParts(AddText(row->GetTransform(), {36, 0, place.width - 70, RowHeight}, "", 18, Pale), mark);
    // The list starts closed. It is switched off only once all its parts stand.
    list->GetObject().SetActive(false);

    const Ref<Dropdown> dropdown = image->AddComponent<Dropdown>();
    dropdown->SetParts(caption, list->GetRectTransform());
    return dropdown;
}

}
