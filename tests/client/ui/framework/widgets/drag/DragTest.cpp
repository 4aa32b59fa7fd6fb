/*
 * Drags widgets with a simulated mouse and checks where they end up and who is told. A floating
 * button follows the pointer and then slides to a side, a drag on a list item scrolls the list
 * around it, and a dragged icon reports its way through callbacks. The rule for the resting place
 * is a static function and is checked first, without a scene.
 */
#include "client/ui/framework/widgets/drag/UIDragComponent.h"
#include "engine/ui/Image.h"
#include "tests/support/interface/InterfaceFixture.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;
using testing::ElementsAre;

using DragTest = InterfaceTest;

TEST(RestingPlaceTest, AWidgetComesToRestAtTheNearerSide) {
    const UIDragComponent::Margins margins{10, 20, 30, 40};
    // x counts from the left edge, y from the middle. Half the width of 50 plus the margin of 10
    // gives 35 on the left, and 800 - 20 - 25 gives 755 on the right. Upwards 300 - 30 - 20 = 250
    // is the limit, downwards -300 + 40 + 20 = -240. Exactly in the middle, at 400, the left side
    // wins.
    constexpr struct {
        Vector2 place, rest;
    } cases[] = {
        {{300, 50}, {35, 50}},
        {{500, 50}, {755, 50}},
        {{400, 290}, {35, 250}},
        {{401, -290}, {755, -240}},
    };
    for (const auto& [place, rest] : cases)
        EXPECT_EQ(UIDragComponent::RestingPlace(place, {50, 40}, {800, 600}, margins), rest);
}

TEST_F(DragTest, AFloatingButtonIsPutElsewhere) {
    const Ref<Object> object = Object::CreateWith<RectTransform>("button", &canvas->GetTransform());
    object->SetActive(false);
    auto& rect = static_cast<RectTransform&>(object->GetTransform());
    // Anchored at the middle of the left edge, the position is measured the same way as in
    // RestingPlace.
    rect.SetAnchors({0, 0.5f}, {0, 0.5f});
    rect.SetAnchoredPosition({120, 0});
    rect.SetSizeDelta({40, 40});
    object->AddComponent<Image>();
    const Ref<UIDragComponent> drag = object->AddComponent<UIDragComponent>();
    // The object is inactive until its targets are set, so the component starts with them in
    // place.
    drag->mDragTarget = drag->mSelfTran = rect;
    object->SetActive(true);
    int clicks = 0;
    EventTriggerListener::Get(*object).onClick.Add(Event<>::Handler([&] { ++clicks; }));
    Step({MouseMove{{120, 300}}, MouseButton{0, true}});
    Step({MouseMove{{500, 350}}});
    Step({MouseMove{{600, 350}}});
    EXPECT_GT(rect.AnchoredPosition().x, 500);
    Step({MouseButton{0, false}});
    for (int i = 0; i < 20; ++i)
        Step();
    // Let go beyond the middle, it slides to the right side: 800 less half its width of 40. The
    // height stays where the pointer left it, 50 above the middle.
    EXPECT_NEAR(rect.AnchoredPosition().x, 780, 0.01);
    EXPECT_NEAR(rect.AnchoredPosition().y, 50, 1);
    EXPECT_EQ(clicks, 0);

    drag->SetEnabled(false);
    Step({MouseButton{0, true}});
    Step({MouseMove{{400, 350}}});
    Step({MouseButton{0, false}});
    EXPECT_NEAR(rect.AnchoredPosition().x, 780, 0.01);
}

TEST_F(DragTest, ADragThatBeginsOnAnItemMovesTheList) {
    const Ref<ScrollView> view = Add<ScrollView>("view", {0, 0, 200, 200});
    // From -800 to 200, the content has its upper end level with that of the view, and the item at
    // its top fills the view.
    RectTransform& content = AddRect("content", {0, -800, 200, 1000}, &view->GetTransform());
    view->SetContent(content);
    const Ref<Image> item = Add<Image>("item", {0, 800, 200, 200}, &content);
    EventTriggerListener::Get(item->GetObject());
    item->AddComponent<UIDragScrollRect>();
    Step();
    const float start = content.AnchoredPosition().y;
    Step({MouseMove{{100, 50}}, MouseButton{0, true}});
    Step({MouseMove{{100, 100}}});
    Step({MouseMove{{100, 150}}});
    EXPECT_NEAR(content.AnchoredPosition().y - start, 100, 1);
    Step({MouseButton{0, false}});
    for (int i = 0; i < 200; ++i)
        Step();
    // Read after 200 steps, when the movement left over from the drag has had time to end, so that
    // the change below comes from the wheel.
    const float rest = content.AnchoredPosition().y;
    Step({MouseMove{{100, 560}}, WheelTurn{{0, -1}}});
    EXPECT_GT(content.AnchoredPosition().y, rest);
}

TEST_F(DragTest, ScriptsHearOfADrag) {
    const Ref<Object> object = Object::CreateWith<RectTransform>("icon", &canvas->GetTransform());
    object->SetActive(false);
    object->AddComponent<Image>();
    const Ref<UIDragItem> item = object->AddComponent<UIDragItem>();
    item->m_DragObj = object;
    object->SetActive(true);
    std::vector<std::string> heard;
    item->Init(Delegate<void()>([&] { heard.push_back("begin"); }),
               UIDragItem::Callback([&](float x, float y) { heard.push_back(Format("{0} {1}", x, y)); }),
               UIDragItem::Callback([&](float x, float y) { heard.push_back(Format("end {0} {1}", x, y)); }));
    Step({MouseMove{{400, 300}}, MouseButton{0, true}});
    Step({MouseMove{{430, 310}}});
    Step({MouseButton{0, false}});
    // The press itself is not reported. The first move brings both the begin and a position, and
    // the end repeats the last place of the pointer.
    EXPECT_THAT(heard, ElementsAre("begin", "430 310", "end 430 310"));
}
