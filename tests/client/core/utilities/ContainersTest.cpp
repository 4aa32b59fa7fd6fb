/*
 * Checks the client's two growing lists and its counter of values by key. The lists are watched
 * through their public buffer, since their capacity steps are part of what is tested. The counter
 * is tried with plain texts and with scene objects, which it can destroy when a key holds too
 * many.
 */
#include <gtest/gtest.h>

#include "client/core/utilities/CommonCounter.h"
#include "client/core/utilities/QuickList.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

using namespace Ombrin;

TEST(QuickList, GrowsFromItsStorageAndCopiesIntoIt) {
    QuickList<int> list;
    std::vector<std::size_t> capacities;
    for (int i = 0; i < 33; ++i) {
        list.Add(i);
        // Notes a capacity only when it changes, so the result lists the steps of growth.
        if (capacities.empty() || capacities.back() != list.buffer.size())
            capacities.push_back(list.buffer.size());
    }
    // The buffer grows at the 9th and at the 33rd item.
    EXPECT_EQ(capacities, (std::vector<std::size_t>{8, 32, 64}));

    // A copy sizes its buffer differently from adding one by one: 40 items get exactly 40 places
    // instead of 64, and 12 get 16 instead of 32.
    for (const auto& [count, capacity] : {std::pair(40, 40), std::pair(12, 16)}) {
        QuickList<int> source, target;
        for (int i = 0; i < count; ++i)
            source.Add(i);
        target.CopyFrom(source);
        EXPECT_EQ(target.buffer.size(), static_cast<std::size_t>(capacity));
        EXPECT_EQ(target.Count(), count);
        EXPECT_EQ(target[count - 1], count - 1);
    }
}

TEST(UBetterList, EditsInPlace) {
    UBetterList<std::string> list;
    // An empty list gives a default value instead of failing.
    EXPECT_EQ(list.Pop(), "");
    for (const char* item : {"b", "d"})
        list.Add(item);
    EXPECT_EQ(list.buffer.size(), 32u);
    list.Insert(0, "a");
    list.Insert(2, "c");
    // A position outside the list appends: after both calls it reads a, b, c, d, e, f.
    list.Insert(-1, "e");
    list.Insert(9, "f");
    EXPECT_TRUE(list.Remove("b"));
    EXPECT_FALSE(list.Remove("b"));
    // Positions outside the list are ignored here, so only the removal at 0 takes an item.
    list.RemoveAt(-1);
    list.RemoveAt(list.size);
    list.RemoveAt(0);
    EXPECT_EQ(list.Pop(), "f");
    EXPECT_EQ(list.IndexOf("e"), 2);
    EXPECT_FALSE(list.Contains("f"));
    EXPECT_EQ(list.ToArray(), (std::vector<std::string>{"c", "d", "e"}));

    list.Add("dd");
    list.Sort([](const std::string& a, const std::string& b) {
        // Longer texts come first. Sizes are cast before subtracting, as unsigned values could not
        // go below zero. Items of equal length keep their order.
        return static_cast<int>(b.size()) - static_cast<int>(a.size());
    });
    EXPECT_EQ(list.ToArray(), (std::vector<std::string>{"dd", "c", "d", "e"}));
}

TEST(CommonCounter, CountsByKeyAndDropsEmptyOnes) {
    Common::Utility::CommonCounter<int, std::string> counter;
    EXPECT_EQ(counter.AddCountRef(1, "a"), 1);
    // A value already held under the key is not added again; the false at the end of the next call
    // allows it.
    EXPECT_EQ(counter.AddCountRef(1, "a"), 1);
    EXPECT_EQ(counter.AddCountRef(1, "a", false, false), 2);
    EXPECT_EQ(counter.AddCountRef(2, "b"), 1);
    // Two under key 1, one under key 2 and none under the unknown 3.
    EXPECT_EQ(counter.GetKeyCount(std::vector<int>{1, 2, 3}), 3);
    // Key 2 loses its last value and disappears from the list of keys.
    EXPECT_EQ(counter.RemoveValue(2, "b"), 0);
    EXPECT_EQ(counter.GetAllKeys(), (std::vector<int>{1}));
    counter.PopValue(1);
    EXPECT_EQ(counter.PopValue(1), "a");
    EXPECT_EQ(counter.PopValue(1), "");
    EXPECT_EQ(counter.GetTotalCount(), 0);
}

TEST(CommonCounter, DestroysSceneThingsAboveTheLimit) {
    using engine::Object;
    Common::Utility::CommonCounter<int, engine::Ref<Object>> counter;
    counter.set_maxLimitCnt(1);
    const engine::Ref<Object> kept = Object::Create("kept"), over = Object::Create("over");
    // An empty reference is not counted.
    EXPECT_EQ(counter.AddCountRef(1, {}), 0);
    EXPECT_EQ(counter.AddCountRef(1, kept, true), 1);
    // The limit is reached, so this object is not kept. It is destroyed, which shows after the
    // next frame.
    EXPECT_EQ(counter.AddCountRef(1, over, true), 1);
    engine::Frame::Step(0.1);
    EXPECT_FALSE(over);
    // With false the limit does not apply and the count rises to 2.
    EXPECT_EQ(counter.AddCountRef(1, Object::Create("added"), false), 2);
    engine::EndServices();
}
