/*
 * Builds small trees of rectangles on the fixture's canvas and compares their sizes and corners
 * with figures worked out by hand. The first tests set anchors, pivots, offsets and parents
 * directly and read the new rectangle at once. Those with a layout or a fitter read it only after
 * Step() has run a frame, because the children are placed then. InParent and the parent's own
 * rectangle are used together to get distances from the parent's edges.
 */
#include "engine/object/ObjectContent.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;

namespace {

class LayoutTest : public InterfaceTest {};

// GetRect() counts from the rectangle's own pivot and LocalPosition() places that pivot in the
// parent's space, so the sum is the rectangle as the parent sees it. Rotation and scale are left
// out.
Rect InParent(const RectTransform& rect) {
    const Rect own = rect.GetRect();
    const Vector3 place = rect.LocalPosition();
    return {place.x + own.x, place.y + own.y, own.width, own.height};
}

}

TEST_F(LayoutTest, AnchorsPivotAndOffsetsGiveTheRectangle) {
    // The parent is 200 by 100, and size is added to the span between the anchors: in the fourth
    // case 200 - 20 = 180 and 100 - 10 = 90. In the third the pivot, here the upper right corner,
    // lands on (200 - 5, 100 - 6), so the lower left corner is (195 - 30, 94 - 40) = (165, 54).
    constexpr struct {
        Vector2 anchorMin, anchorMax, pivot, position, size;
        Rect expected; // from the parent's lower left corner
    } cases[] = {
        {{0, 0}, {0, 0}, {0, 0}, {10, 20}, {30, 40}, {10, 20, 30, 40}},
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {30, 40}, {85, 30, 30, 40}},
        {{1, 1}, {1, 1}, {1, 1}, {-5, -6}, {30, 40}, {165, 54, 30, 40}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-20, -10}, {10, 5, 180, 90}},
        {{0, 1}, {1, 1}, {0, 1}, {0, 0}, {0, 25}, {0, 75, 200, 25}},
        {{0.25f, 0}, {0.75f, 0}, {0.5f, 0}, {0, 0}, {0, 10}, {50, 0, 100, 10}},
    };
    RectTransform& parent = AddRect("parent", {100, 100, 200, 100});
    // With this pivot the parent's rectangle starts at (-60, -90) instead of (0, 0), hence the
    // subtraction of outer below.
    parent.SetPivot({0.3f, 0.9f});
    RectTransform& child = AddRect("child", {}, &parent);
    for (const auto& one : cases) {
        child.SetAnchors(one.anchorMin, one.anchorMax);
        child.SetPivot(one.pivot);
        child.SetAnchoredPosition(one.position);
        child.SetSizeDelta(one.size);
        const Rect outer = parent.GetRect(), inner = InParent(child);
        EXPECT_NEAR(inner.x - outer.x, one.expected.x, 1e-3f);
        EXPECT_NEAR(inner.y - outer.y, one.expected.y, 1e-3f);
        EXPECT_NEAR(inner.width, one.expected.width, 1e-3f);
        EXPECT_NEAR(inner.height, one.expected.height, 1e-3f);
        const Vector2 min = child.OffsetMin(), max = child.OffsetMax();
        child.SetOffsets(min, max);
        EXPECT_TRUE(AreEqual(child.AnchoredPosition(), one.position));
    }
}

TEST_F(LayoutTest, RectanglesFollowTheirParentAndTheirTransform) {
    RectTransform& parent = AddRect("parent", {0, 0, 200, 100});
    RectTransform& child = AddRect("child", {}, &parent);
    child.Fill(10);
    RectTransform& grandchild = AddRect("grandchild", {}, &child);
    grandchild.Attach(Edge::OnRight, 5, 20);
    parent.SetSize(Axis::Horizontal, 300);
    EXPECT_EQ(child.Size(), Vector2(280, 80));
    EXPECT_FLOAT_EQ(InParent(grandchild).Right(), child.GetRect().Right() - 5);

    // A place that was set moves the anchored position with it, and the depth stays apart.
    child.SetLocalPosition({7, 8, 9});
    EXPECT_EQ(child.AnchoredPosition3D().z, 9);
    parent.SetSize(Axis::Vertical, 150);
    // The local position counts from the parent's pivot, the anchored one from the middle of the
    // parent, over which the child is stretched. A change of height must leave x alone.
    EXPECT_FLOAT_EQ(child.AnchoredPosition().x, 7 - parent.GetRect().Centre().x);

    const auto corners = AddRect("corners", {10, 20, 30, 40}).WorldCorners();
    const Vector3 expected[] = {{10, 20, 0}, {10, 60, 0}, {40, 60, 0}, {40, 20, 0}};
    for (int i = 0; i < 4; ++i)
        EXPECT_TRUE(AreEqual(corners[static_cast<std::size_t>(i)], expected[i])) << i;
}

TEST_F(LayoutTest, WhatIsNotFiniteChangesNothing) {
    constexpr float None = std::numeric_limits<float>::quiet_NaN(), Endless = std::numeric_limits<float>::infinity();
    RectTransform& bar = AddRect("bar", {10, 20, 200, 100});
    const auto corners = bar.WorldCorners();
    // One bad number voids the whole call, its finite parts included: an anchored y of 0, or
    // offsets that start at (0, 0), would move the bar if they were taken.
    for (const float number : {None, Endless}) {
        bar.SetSizeDelta({number, 100});
        bar.SetSize(Axis::Vertical, number);
        bar.SetAnchors({0, 0}, {number, 1});
        bar.SetAnchors({0, 0}, {0, 0});
        bar.SetPivot({0, number});
        bar.SetAnchoredPosition({number, 0});
        bar.SetOffsets({0, 0}, {number, number});
        EXPECT_EQ(bar.WorldCorners(), corners);
        EXPECT_EQ(AddRect("below", {0, 0, 5, 5}, &bar).Size(), Vector2(5, 5));
    }
}

TEST_F(LayoutTest, ReparentingKeepsTheWorldPlaceOrTheLocalOne) {
    RectTransform& left = AddRect("left", {0, 0, 100, 100});
    RectTransform& right = AddRect("right", {400, 0, 200, 200});
    RectTransform& child = AddRect("child", {10, 10, 20, 20}, &left);
    const Vector3 place = child.Position();
    child.SetParent(&right);
    EXPECT_TRUE(AreEqual(child.Position(), place));
    // This keeps the world place again, so the pivot is back at (20, 20) in left. LocalPlace then
    // counts the same (20, 20) from the corner of right: 400 + 20 = 420.
    child.SetParent(&left);
    child.SetParent(&right, Keep::LocalPlace);
    EXPECT_TRUE(AreEqual(child.AnchoredPosition(), Vector2(20, 20)));
    EXPECT_TRUE(AreEqual(child.Position(), Vector3(420, 20, 0)));
}

TEST_F(LayoutTest, ContentAndCopiesTakeTheSizeOfTheirPlace) {
    // On the canvas of 800 by 600 the panel reaches from (10, 10) to (790, 590). The bar hangs
    // from its top edge, so it is 780 wide and its upper left corner is (10, 590).
    const Json content = *Json::Parse(R"({"name": "panel",
        "components": [{"type": "engine.RectTransform", "fields": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [-20, -20]}}],
        "children": [{"name": "bar", "components": [
            {"type": "engine.RectTransform", "fields": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "size": [0, 30]}},
            {"type": "engine.Image"}]}]})");
    const TemplateObject panel = ObjectContent::Read(content, nullptr);
    const Ref<Object> copy = panel->Copy(&canvas->GetTransform());
    const auto* const bar = RectTransform::Of(copy->GetTransform().Find("bar").Get());
    EXPECT_EQ(bar->Size(), Vector2(780, 30));
    EXPECT_TRUE(AreEqual(bar->WorldCorners()[1], Vector3(10, 590, 0)));
    const Ref<Object> second = copy->Copy(&AddRect("small", {0, 0, 100, 100}));
    EXPECT_EQ(RectTransform::Of(second->GetTransform().Find("bar").Get())->Size(), Vector2(80, 30));
}

TEST_F(LayoutTest, AVerticalLayoutStacksItsActiveChildren) {
    RectTransform& list = AddRect("list", {0, 0, 100, 300});
    const auto layout = list.AddComponent<VerticalLayout>();
    layout->margins = {5, 5, 10, 10};
    layout->spacing = 4;
    for (const float height : {20.0f, 30.0f, 40.0f})
        AddRect("row", {0, 0, 50, height}, &list);
    // Goes by sibling order and has an entry for inactive rows too, so the third row stays at
    // index 2 while the second is switched off.
    const auto tops = [&] {
        std::vector<float> distances;
        for (const Ref<Transform>& row : list.Children())
            distances.push_back(list.GetRect().Top() - InParent(*RectTransform::Of(row.Get())).Top());
        return distances;
    };
    Step();
    // The top margin is 10, then 10 + 20 + 4 = 34 and 34 + 30 + 4 = 68.
    EXPECT_EQ(tops(), (std::vector<float>{10, 34, 68}));
    EXPECT_EQ(RectTransform::Of(&list.Child(0))->Size().x, 90);
    RectTransform& first = *RectTransform::Of(&list.Child(0));
    first.SetSize(Axis::Vertical, 50);
    Step();
    EXPECT_EQ(tops()[1], 64);
    first.SetSize(Axis::Vertical, 20);
    Step();

    list.Child(1).GetObject().SetActive(false);
    Step();
    EXPECT_EQ(tops()[2], 34);
    list.Child(1).GetObject().SetActive(true);
    list.Child(2).SetSiblingIndex(0);
    layout->anchor = TextAnchor::LowerLeft;
    layout->SetEnabled(false);
    layout->SetEnabled(true);
    Step();
    // The heights now run 40, 20, 30, which makes 98 with two gaps. Above the bottom margin the
    // first row starts at 300 - 10 - 98 = 192, then come 192 + 44 = 236 and 236 + 24 = 260.
    EXPECT_EQ(tops(), (std::vector<float>{192, 236, 260}));
}

TEST_F(LayoutTest, AFitterFollowsItsContent) {
    const auto text = Add<Text>("text", {0, 0, 100, 10});
    const auto fitter = text->AddComponent<ContentFitter>();
    fitter->SetFit(Axis::Vertical, Fit::PreferredSize);
    text->SetText("one two three four five six seven");
    Step();
    const float wrapped = text->GetRectTransform().Size().y;
    EXPECT_GE(wrapped, 3 * 20);
    EXPECT_EQ(text->GetRectTransform().Size().x, 100);
    fitter->SetFit(Axis::Horizontal, Fit::PreferredSize);
    text->SetText("one");
    Step();
    EXPECT_LT(text->GetRectTransform().Size().y, wrapped / 2);
    EXPECT_EQ(text->GetRectTransform().Size().x, std::ceil(text->PreferredWidth()));

    // A chat: rows as high as their texts, in a list as high as its rows.
    RectTransform& list = AddRect("list", {0, 0, 120, 50});
    // The texts give the rows their heights and the rows give the list its own, and both have to
    // be settled within the one step below.
    list.AddComponent<VerticalLayout>()->fitsHeight = true;
    list.AddComponent<ContentFitter>()->SetFit(Axis::Vertical, Fit::PreferredSize);
    for (const char* const line : {"short", "a line that needs more room than there is"})
        Add<Text>("row", {0, 0, 10, 10}, &list)->SetText(line);
    Step();
    const float rows = RectTransform::Of(&list.Child(0))->Size().y + RectTransform::Of(&list.Child(1))->Size().y;
    EXPECT_EQ(list.Size().y, rows);
    EXPECT_GT(rows, 60);

    // Rows that size themselves have their height before the list places them.
    RectTransform& bubbles = AddRect("bubbles", {0, 0, 120, 500});
    bubbles.AddComponent<VerticalLayout>();
    // With the long text first, the place of the second row depends on the new height of the
    // first. Had the list reckoned with the old height of 10, the edges compared below would not
    // meet.
    for (const char* const line : {"another line that needs more room than there is", "short"}) {
        const Ref<Text> bubble = Add<Text>("bubble", {0, 0, 10, 10}, &bubbles);
        bubble->AddComponent<ContentFitter>()->SetFit(Axis::Vertical, Fit::PreferredSize);
        bubble->SetText(line);
    }
    Step();
    EXPECT_EQ(InParent(*RectTransform::Of(&bubbles.Child(0))).y, InParent(*RectTransform::Of(&bubbles.Child(1))).Top());
    EXPECT_GT(RectTransform::Of(&bubbles.Child(0))->Size().y, 60);
}
