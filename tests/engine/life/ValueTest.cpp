/*
 * Puts values of many types into one list and asks for each as its own type or as another. What
 * does not fit gives the default of the type asked for, not an exception. The second test fills
 * such values into a text.
 */
#include <gtest/gtest.h>

#include "engine/base/Math.h"
#include "engine/life/Value.h"

using namespace engine;

namespace {
struct Lamp : Mortal {};
struct Volume {
    int level = 0;
};
enum class Colours { Red = 3 };
}

TEST(Value, GivesWhatItHoldsAndDefaultsForTheRest) {
    auto lamp = std::make_unique<Lamp>();
    const ValueList values{
        7,         2.9,          "idle",           true, Vector3(1, 2, 3), Ref<Lamp>(lamp.get()), nullptr,
        Volume{4}, Colours::Red, ValueList{1, "a"}};
    EXPECT_EQ(values[0].To<int>(), 7);
    EXPECT_EQ(values[0].To<float>(), 7.0f);
    EXPECT_EQ(values[1].To<int>(), 2);
    EXPECT_EQ(values[2].To<std::string>(), "idle");
    // A text is not read as a number.
    EXPECT_EQ(values[2].To<int>(), 0);
    EXPECT_TRUE(values[3].To<bool>());
    EXPECT_EQ(values[4].To<Vector3>(), Vector3(1, 2, 3));
    EXPECT_EQ(values[0].To<Vector3>(), Vector3(0));
    EXPECT_EQ(values[5].To<Ref<Lamp>>().Get(), lamp.get());
    EXPECT_TRUE(values[6].IsNone());
    EXPECT_EQ(values[7].To<Volume>().level, 4);
    EXPECT_EQ(values[7].To<std::shared_ptr<Lamp>>(), nullptr);
    EXPECT_EQ(values[8].To<Colours>(), Colours::Red);
    EXPECT_EQ(values[9].To<ValueList>()[1].To<std::string>(), "a");

    lamp.reset();
    // The value holds a reference, not the lamp, and so goes absent with it.
    EXPECT_EQ(values[5].To<Ref<Lamp>>(), nullptr);
    // Far too large for an int, where a plain cast would be undefined; the result is fixed at -1.
    EXPECT_EQ(Value(1e300).To<int>(), -1);
}

TEST(Value, FillsTexts) {
    // None becomes empty text, which leaves two spaces; 2.25 is rounded up to 2.3; a list is
    // written in braces.
    EXPECT_EQ(Format("{0} hit {1} for {2:F1}, {3}", ValueList{"Ann", nullptr, 2.25, ValueList{1, 2}}),
              "Ann hit  for 2.3, {1, 2}");
}
