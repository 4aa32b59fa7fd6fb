/*
 * Changes settings through plain operators, then ends the services and looks at what is left.
 * House is a service whose destructor copies watts into an ordinary static, which outlives it and
 * shows what a service still saw at its end. Lamp's settings have to go back to their starting
 * values after that copy, not before it.
 */
#include "engine/base/Setting.h"
#include "engine/base/Format.h"
#include "engine/base/Service.h"

#include <gtest/gtest.h>

using engine::Setting;

namespace {

struct Lamp {
    enum class Colour { White, Red };
    static inline Setting<bool> isOn{true};
    static inline Setting<int> watts{40};
    static inline Setting<Colour> colour{Colour::White};
    static inline Setting<std::string> maker{"Ann"};
    static inline Setting<std::vector<int>> rooms{1, 2};
};

// Reads the settings when it goes, as services do.
struct House {
    ~House() { lastWatts = Lamp::watts; }
    static inline int lastWatts = 0;
};

}

TEST(SettingTest, IsUsedLikeItsValueAndEndsAfterTheServices) {
    // Creates the service now, so that its destructor has something to run in EndServices.
    engine::Service<House>::Get();
    Lamp::isOn = !Lamp::isOn;
    Lamp::watts += 20;
    ++Lamp::watts;
    Lamp::colour = Lamp::Colour::Red;
    Lamp::maker = Lamp::maker + "a";
    Lamp::rooms.push_back(3);
    EXPECT_FALSE(Lamp::isOn);
    // 40 + 20 + 1.
    EXPECT_EQ(Lamp::watts, 61);
    EXPECT_TRUE(Lamp::colour == Lamp::Colour::Red);
    EXPECT_EQ(Lamp::maker, "Anna");
    EXPECT_EQ(Lamp::rooms.size(), 3u);
    EXPECT_EQ(engine::Format("{0} {1}", Lamp::watts, Lamp::maker), "61 Anna");

    engine::EndServices();
    EXPECT_EQ(House::lastWatts, 61);
    EXPECT_TRUE(Lamp::isOn);
    EXPECT_EQ(Lamp::watts, 40);
    EXPECT_TRUE(Lamp::colour == Lamp::Colour::White);
    EXPECT_EQ(Lamp::maker, "Ann");
    EXPECT_EQ(Lamp::rooms, (std::vector{1, 2}));
}
