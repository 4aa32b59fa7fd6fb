/*
 * Tests scrolling lists that show many entries with a few items, which are moved and filled again.
 * The fixture builds a list by hand and notes in the fill callback which index an item got; Shown
 * turns these notes into the order on screen. FixedListTest covers cells of one size, RowsTest
 * rows with heights of their own, and WarpGridTest the arithmetic of places and lengths. The
 * fixture's fields are in place before a test calls Init with the number of entries.
 */
#include "client/ui/framework/widgets/lists/UIDynamicWarpContent.h"
#include "client/ui/framework/widgets/lists/UIWarpContent.h"
#include "client/ui/framework/widgets/lists/UIWarpContentItem.h"
#include "tests/support/interface/InterfaceFixture.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A list of 200 by 300 with cells of 50 by 50.
template <class List>
class ListTest : public InterfaceTest {
protected:
    explicit ListTest(WarpArrangement arrangement = WarpArrangement::Vertical) {
        const Ref<ScrollView> view = list->template AddComponent<ScrollView>();
        RectTransform& content = AddRect("content", {0, 0, 200, 300}, &list->GetTransform());
        // Anchors and pivot at the upper left make the places of items count down from 0, so y is
        // negative further along.
        content.SetAnchors({0, 1}, {0, 1});
        content.SetPivot({0, 1});
        content.SetAnchoredPosition(Vector2(0));
        view->SetContent(content);
        list->arrangement = arrangement;
        list->cellWidth = list->cellHeight = 50;
        // Six cells of 50 fill the height of 300; two more are in reserve for scrolling.
        list->viewCount = 8;
        list->scrollRect = view;
        list->content = content;
        list->goItemPrefab = Add<Image>("item", {0, 0, 50, 50}, &content)->GetObject();
        list->goItemPrefab->SetActive(false);
        list->onInitializeItem = Delegate<void(Object&, int)>([this](Object& go, int index) {
            shows[go] = index;
            ++fills;
        });
    }

    // What the items in sight show, from the top.
    std::vector<int> Shown() const {
        // Negated y as the key sorts from the top. Two items at one height would count as one, so
        // this fits a single column.
        std::map<float, int> rows;
        for (const auto& [object, index] : shows) {
            if (object && object->IsActive())
                rows[-object->GetTransform().LocalPosition().y] = index;
        }
        std::vector<int> shown;
        for (const auto& [place, index] : rows)
            shown.push_back(index);
        return shown;
    }

    const Ref<List> list = Add<List>("list", {0, 0, 200, 300});
    std::map<Ref<Object>, int> shows;
    int fills = 0;
};

class FixedListTest : public ListTest<UIWarpContent> {
protected:
    FixedListTest() { list->createImmediately = true; }
};
using RowsTest = ListTest<UIDynamicWarpContent>;

}

TEST_F(FixedListTest, ItemsComeBackOnTheOtherSide) {
    list->Init(1000);
    EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
    EXPECT_EQ(list->content->Size().y, 50000);
    list->MoveTo(500, true);
    EXPECT_THAT(Shown(), ElementsAre(500, 501, 502, 503, 504, 505, 506, 507));
    // The view ends at 50000 and begins at 49700, which is entry 994. Six entries are left for
    // eight items, and two of these stay hidden.
    list->MoveToEnd(true);
    EXPECT_TRUE(list->IsMoveEnd());
    EXPECT_THAT(Shown(), ElementsAre(994, 995, 996, 997, 998, 999));
    EXPECT_EQ(list->GetChildInstanceCount(), 8);
    EXPECT_EQ(list->GetItem(999)->Name(), "999");
    EXPECT_EQ(list->GetItem(999)->GetTransform().LocalPosition().y, -49950);
    list->MoveToStart(false);
    for (int i = 0; i < 200; ++i)
        Step();
    EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
    EXPECT_EQ(list->GetItem(6)->Name(), "06");
    list->Init(0);
    EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(FixedListTest, OpeningALongListMakesOneItemAFrame) {
    list->createImmediately = false;
    list->Init(1000);
    EXPECT_THAT(Shown(), IsEmpty());
    Step();
    Step();
    EXPECT_THAT(Shown(), ElementsAre(0, 1));
    // Those that are gone by now are not made any more.
    list->MoveTo(500, true);
    EXPECT_THAT(Shown(), ElementsAre(500, 501));
    // Three a frame now: the two from before and three more make five.
    UIWarpContent::s_create_count_frame = 3;
    Step();
    EXPECT_THAT(Shown(), ElementsAre(500, 501, 502, 503, 504));
}

TEST_F(FixedListTest, NoEntryIsShownTwiceWhileTheListFills) {
    list->createImmediately = false;
    list->Init(1000);
    Step();
    Step();
    list->MoveTo(1, true);
    // Six items are still to be made when the view moves and the entries shift, so an index
    // planned earlier could come twice.
    list->DelItem(1);
    for (int i = 0; i < 10; ++i)
        Step();
    EXPECT_EQ(list->GetChildInstanceCount(), 8);
    EXPECT_THAT(Shown(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
}

TEST_F(FixedListTest, ANewEntryIsSeenWhileTheListFillsAndInAnEmptyOne) {
    list->createImmediately = false;
    list->Init(1);
    list->InsertItem(1);
    for (int i = 0; i < 2; ++i)
        Step();
    EXPECT_THAT(Shown(), ElementsAre(0, 1));
    for (int i = 0; i < 2; ++i)
        list->DelItem(0);
    list->InsertItem(0);
    Step();
    EXPECT_THAT(Shown(), ElementsAre(0));
}

TEST_F(FixedListTest, MoreEntriesAreSeenWithTheWayToThem) {
    list->Init(0);
    for (const bool immediately : {true, false}) {
        list->AddItem(1);
        list->MoveToEnd(immediately);
        Step();
    }
    EXPECT_THAT(Shown(), ElementsAre(0, 1));
    list->AddItem(98);
    list->scrollRect->SetPosition(Axis::Vertical, 0.5f);
    Step();
    Step();
    EXPECT_EQ(Shown().size(), 8u) << "the player may move it, too";
}

TEST_F(FixedListTest, EntriesComeAndGo) {
    std::vector<int> cleared;
    list->onClearItem = Delegate<void(Object&, int)>([&](Object&, int index) { cleared.push_back(index); });
    list->Init(3);
    list->SetSelectByIndex(2);
    // Entry 2 moves up to 1 and the selection goes with it; an entry put in at 0 pushes it back to
    // 2.
    list->DelItem(1);
    EXPECT_THAT(Shown(), ElementsAre(0, 1));
    EXPECT_THAT(cleared, IsEmpty());
    EXPECT_EQ(list->SelectIndex(), 1);
    list->InsertItem(0);
    EXPECT_THAT(Shown(), ElementsAre(0, 1, 2));
    EXPECT_EQ(list->SelectIndex(), 2);
    // With three entries, 0 to 3 are places to insert, 3 being the end, while 0 to 2 can be
    // deleted. These calls lie outside and leave the count alone.
    for (const int wrong : {-1, 4})
        list->InsertItem(wrong);
    list->DelItem(3);
    EXPECT_EQ(list->DataCount(), 3);

    list->Init(100);
    cleared.clear();
    fills = 0;
    list->InsertItem(5);
    // Items 0 to 4 keep their entries, so just 5, 6 and 7 are filled.
    EXPECT_EQ(fills, 3);
    list->DelItem(0);
    EXPECT_THAT(cleared, ElementsAre(0));
    EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
    EXPECT_EQ(list->DataCount(), 100);
}

TEST_F(FixedListTest, TheEdgesAreToldOnce) {
    int tops = 0, ends = 0;
    list->Init(100);
    list->SetWarpDragToEndEvent(Delegate<void()>([&] { ++tops; }), Delegate<void()>([&] { ++ends; }));
    // 1 is the top and 0 the end. Two steps at each place show that staying there tells nothing
    // again.
    for (const float position : {0.0f, 0.5f, 1.0f, 0.5f, 0.0f}) {
        list->scrollRect->SetPosition(Axis::Vertical, position);
        Step();
        Step();
    }
    EXPECT_EQ(tops, 1);
    EXPECT_EQ(ends, 2);
}

TEST_F(FixedListTest, AThrownListTellsWhereItComesToRest) {
    std::vector<float> rests;
    list->Init(100);
    list->onMoveStop = Delegate<void(float, float)>([&](float, float y) { rests.push_back(y); });
    Step({MouseMove{{10, 60}}, MouseButton{0, true}});
    // Nineteen moves of 10 drag the pointer by 190. A first entry beyond 4 means that 250 or more
    // has gone by, so the rest came from the throw.
    for (int y = 70; y <= 250; y += 10)
        Step({MouseMove{{10, static_cast<float>(y)}}});
    Step({MouseButton{0, false}});
    EXPECT_THAT(rests, IsEmpty());
    for (int i = 0; i < 300; ++i)
        Step();
    ASSERT_EQ(rests.size(), 1u);
    EXPECT_NEAR(rests[0], list->scrollRect->Position().y, 0.01f);
    EXPECT_GT(Shown().front(), 4);
}

TEST_F(FixedListTest, TheSelectionIsSeenOnItsItem) {
    list->selFrame = Object::CreateWith<RectTransform>("frame", list->content.Get());
    list->Init(100);
    EXPECT_FALSE(list->selFrame->IsActive());
    list->SetSelectByIndex(3);
    EXPECT_EQ(list->selFrame->GetTransform().Parent(), &list->GetItem(3)->GetTransform());
    list->MoveTo(50, true);
    // The selection outlives its item: with entry 3 out of sight the frame hides, and later it
    // hangs on whichever item shows 3.
    EXPECT_FALSE(list->selFrame->IsActive());
    list->MoveToStart(true);
    EXPECT_TRUE(list->selFrame->IsActive());
    EXPECT_EQ(list->selFrame->GetTransform().Parent(), &list->GetItem(3)->GetTransform());
    // Whoever fills an item may start the list over.
    list->onInitializeItem = Delegate<void(Object&, int)>([&](Object&, int index) {
        // Init runs in the middle of the refill that called it. The new list has no entry 4, so
        // this does not go round in circles.
        if (index == 4)
            list->Init(2);
    });
    list->ChangeAllItem();
    EXPECT_EQ(list->DataCount(), 2);
}

TEST(WarpGridTest, CellsStandInLines) {
    // Four cells to a line: cell 6 is the third of the second line, at 2 * 55 and -1 * 70. Nine
    // cells take three lines, 3 * 70 - 10 = 200, without a gap after the last.
    const WarpGrid grid{WarpArrangement::Vertical, 4, {50, 60}, {5, 10}};
    EXPECT_EQ(grid.PositionOf(6), Vector2(110, -70));
    EXPECT_EQ(grid.Length(9), 200);
    EXPECT_EQ(grid.LineAt(140), 2);
    const WarpGrid columns{WarpArrangement::Horizontal, 4, {50, 60}, {5, 10}};
    EXPECT_EQ(columns.PositionOf(6), Vector2(55, -140));
    EXPECT_EQ(columns.Length(0), 0);
    const WarpGrid senseless{WarpArrangement::Vertical, 0, {0, 0}, {0, 0}};
    EXPECT_EQ(senseless.LineAt(100), 0);
    EXPECT_EQ(senseless.LineCount(3), 3);
}

TEST_F(RowsTest, RowsHaveTheirOwnHeights) {
    int questions = 0;
    list->cellHeight = 200;
    list->cellHeightSpace = 10;
    list->onGetItemSize = Delegate<float(int)>([&](int index) {
        ++questions;
        // 0 stands for no height of its own, so row 2 gets cellHeight: 80 + 10 + 120 + 10 + 200 =
        // 420.
        return index == 0 ? 80.0f : index == 1 ? 120.0f : 0.0f;
    });
    list->Init(3);
    EXPECT_EQ(list->content->Size().y, 420);
    EXPECT_EQ(list->GetItem(2)->GetTransform().LocalPosition().y, -220);
    questions = 0;
    Step();
    EXPECT_EQ(questions, 0);
    // Two changes are one new layout, in the next frame.
    list->SetItemSizeData(0, 100);
    list->SetItemSizeData(2, 50);
    EXPECT_EQ(list->content->Size().y, 420);
    Step();
    EXPECT_EQ(list->content->Size().y, 290);
    EXPECT_EQ(list->GetItem(2)->GetTransform().LocalPosition().y, -240);
    // Unlike a new size this counts at once: 120 + 10 + 50 = 180. The row put in at 1 then gets
    // 120 from the callback, which makes 310.
    list->DelItem(0);
    EXPECT_EQ(list->content->Size().y, 180);
    list->InsertItem(1);
    EXPECT_EQ(list->content->Size().y, 310);
    // Asks for heights again: row 0 had 120 since the deletion and gets 80 from the callback.
    list->SetWarpDataCount();
    EXPECT_EQ(list->GetItemSizeData(0), 80);
}

TEST_F(RowsTest, AChatStaysAtItsEnd) {
    list->onGetItemSize = Delegate<float(int)>([](int index) { return 20.0f + static_cast<float>(index % 3) * 10; });
    list->viewCount = 12;
    list->Init(100);
    list->MoveToEnd(true);
    EXPECT_TRUE(list->IsMoveEnd());
    EXPECT_EQ(Shown().back(), 99);
    // The view follows the new last entry because it was at the end; from the middle, below, the
    // first row shown stays.
    list->ChangeAllItem(101);
    EXPECT_TRUE(list->IsMoveEnd());
    EXPECT_EQ(Shown().back(), 100);
    list->MoveTo(50, true);
    const int first = Shown().front();
    list->ChangeAllItem(102);
    EXPECT_FALSE(list->IsMoveEnd());
    EXPECT_EQ(Shown().front(), first);
    list->Init(1);
    list->MoveTo(0, true);
    EXPECT_THAT(Shown(), ElementsAre(0));
}
