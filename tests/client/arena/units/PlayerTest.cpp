#include "client/core/base/ClientEventManager.h"
#include "client/platform/sdk/SDKInterfaceDefault.h"
#include "tests/support/arena/ArenaWorld.h"
#include "tests/support/lua/LuaCallRecorder.h"

using namespace Vortak;
using engine::Ref;
using engine::Vector2;
using engine::Vector3;
using testing::ElementsAre;

namespace {

class PlayerTest : public testing::Test {
protected:
    Vector3 Place() const { return player.GetTransform().Position(); }
    void Walk(Vector2 stick, double seconds) {
        // The stick holds for a single frame, so it is given anew before each. Half a frame is
        // taken off the end so that rounding adds no extra step: 1 second makes 50 frames.
        for (double passed = 0; passed < seconds - 0.01; passed += 0.02) {
            player.Move(stick, false);
            world.Pass(0.02);
        }
    }

    ArenaWorld world;
    UnitPlayer& player = *world.player;
};

}

TEST_F(PlayerTest, WalksAsTheCameraLooks) {
    // A stick of length 50 counts as 1, so the way is 5 and not 250.
    Walk({0, 50}, 1);
    EXPECT_LT(engine::Distance(Place(), {0, 0, 5}), 0.01f);
    EXPECT_EQ(player.GetVelocity(), 1);
    world.Pass(1);
    EXPECT_LT(engine::Distance(Place(), {0, 0, 5}), 0.01f) << "no stick, no way";
    EXPECT_EQ(player.GetVelocity(), 0);

    const auto eye = engine::Object::Create("eye");
    // Turned by 90 degrees it looks along x, and its right is -z: the walk leads back from z = 5
    // to 0. The tilt of 60 degrees must not shorten the way.
    eye->GetTransform().SetEulerAngles({60, 90, 0});
    world.manager->cam = eye->AddComponent<engine::Camera>();
    Walk({1, 0}, 1);
    EXPECT_LT(engine::Length(Place()), 0.01f) << "right of a camera that looks along x";
    EXPECT_LT(engine::Distance(player.GetTransform().Forward(), {0, 0, -1}), 1e-3f);
}

TEST_F(PlayerTest, StopsAtWalls) {
    const auto wall = engine::Object::Create("wall");
    wall->SetLayer(ArenaLayer::Terrain);
    wall->GetTransform().SetPosition({0, 0, 3.5f});
    wall->AddComponent<engine::BoxCollider>()->SetSize({9, 9, 1});
    Walk({0, 1}, 2);
    // The wall's near face lies at 3.5 - 0.5 = 3. Two seconds would lead to 10 without it; the
    // player halts about 1.1 before the face.
    EXPECT_NEAR(Place().z, 1.9f, 0.12f);
}

TEST_F(PlayerTest, IsHurtOnlyOnceInAWhile) {
    struct Phone : Ombrin::SDKInterfaceDefault {
        void triggerVibrate(const std::vector<std::int64_t>&, int) override { ++felt; }
        int felt = 0;
    };
    // Install takes over the phone and hands back a reference, through which the count is read at
    // the end.
    const Phone& phone = Ombrin::SdkServices::Install(std::make_unique<Phone>());
    const auto hit = [&](float damage) { return player.ApplyAttack({nullptr, {.damage = damage}}, nullptr); };
    // Refused, and it starts no wait, since the next hit counts at once.
    EXPECT_FALSE(hit(0.5f));
    EXPECT_TRUE(hit(10));
    EXPECT_FALSE(hit(10));
    player.GainHitPoint(-10);
    EXPECT_EQ(player.hitPoint, 80) << "what is taken directly is another thing";
    world.Pass(2.1);
    EXPECT_TRUE(hit(10));
    // One for each accepted hit; neither the refused ones nor the direct loss is felt.
    EXPECT_EQ(phone.felt, 2);
}

TEST_F(PlayerTest, RecoversInTicks) {
    player.hpRegenRate = 0.01f;
    player.hitPoint = 50;
    world.Pass(0.9);
    EXPECT_EQ(player.hitPoint, 50);
    // 0.01 of 100 is one point, given when a full second is over and not bit by bit.
    world.Pass(0.2);
    EXPECT_EQ(player.hitPoint, 51);
}

TEST_F(PlayerTest, GainsLevelsByExperience) {
    Ombrin::LuaCallRecorder lua;
    world.manager->levelExps = engine::MakeAsset<AvatarLevelDB>();
    world.manager->levelExps->levelExps = {{1, 10}, {2, 20}, {3, 40}};
    world.manager->MaxLevel = 3;
    std::vector<std::pair<int, int>> heard;
    const auto subscription = world.arena.events.onPlayerExpChange.Subscribe(
        engine::Event<int, int>::Handler([&](int gathered, int needed) { heard.emplace_back(gathered, needed); }));
    player.GainExp(9);
    EXPECT_EQ(player.GetLevel(), 1);
    // 9 + 22 = 31 pays 10 for the first level and 20 for the second, which leaves 1 at level 3.
    // Both steps are told in one event, and -1 stands for the need at the highest level.
    player.GainExp(22);
    EXPECT_EQ(player.GetLevel(), 3);
    EXPECT_THAT(heard, ElementsAre(std::pair(9, 10), std::pair(1, -1)));
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.PushClientEvent(10602, false, 0, {})",
                                             "CallMethodFromCS.PushClientEvent(10602, false, 0, {})"));

    player.StartOver();
    EXPECT_EQ(player.GetLevel(), 1);
    EXPECT_EQ(player.currExp, 0);
}

TEST_F(PlayerTest, AnInterruptedDashIsOver) {
    player.Dash(10, 0.5f);
    world.Pass(0.2);
    EXPECT_TRUE(player.IsDashing());
    // Breaks off the dash at 0.2 of its 0.5 seconds, at about 4 of 10. The rest must not be made
    // up later, so the walk below covers its plain 5.
    world.manager->GetObject().SetActive(false);
    world.Pass(0.2);
    world.manager->GetObject().SetActive(true);
    const float there = Place().z;
    EXPECT_GT(there, 3);
    EXPECT_LT(there, 6);
    Walk({0, 1}, 1);
    EXPECT_NEAR(Place().z, there + 5, 0.01f);
}

TEST_F(PlayerTest, DiesOnceAndComesBack) {
    player.GainHitPoint(-200);
    EXPECT_TRUE(player.IsDestroyed());
    EXPECT_TRUE(world.manager->Pasused());
    // Lifts the pause that the death brought. Were the next loss to count as a second death, the
    // pause would come back.
    world.manager->SetPasused(false);
    player.GainHitPoint(-1);
    EXPECT_FALSE(world.manager->Pasused());
    player.DoStart();
    EXPECT_FALSE(player.IsDestroyed());
    EXPECT_EQ(player.hitPoint, 100);
}
