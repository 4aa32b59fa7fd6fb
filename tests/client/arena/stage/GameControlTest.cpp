/*
 * Checks how a game ends, is told to scripts and goes on, with GameControl in a small arena. A
 * boss whose end calls MiniGameWin, or the death of the player, starts an outcome, and world.Pass
 * lets the slow motion run out. The events scripts heard show which outcome was told: 10605 for a
 * win, 10604 for a defeat. Other tests watch the revival, the timer and the time scale.
 */
#include "client/arena/stage/GameControl.h"

#include "client/core/base/ClientEventManager.h"
#include "tests/support/arena/ArenaWorld.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Vortak;
using testing::ElementsAre;

namespace {

class GameControlTest : public testing::Test {
protected:
    GameControlTest() { world.arena.isInZarnGame = true; }

    // The callback stands in for what the level sets up: when this boss is destroyed, the game is
    // won.
    engine::Ref<UnitAI> AddBoss() {
        return world.AddEnemy({10, 0, 0}, [](UnitAI& boss) {
            boss.avatarType = Unit::Boss;
            boss.SetDestroyCallback(Unit::DestroyCallback([](Unit&) { ArenaContext::Get().control->MiniGameWin(); }));
        });
    }
    // The numbers of the events that scripts have heard since the last time.
    std::vector<int> TakeTold() {
        static const std::string Call = "CallMethodFromCS.PushClientEvent(";
        std::vector<int> told;
        for (const std::string& call : lua.TakeCalls()) {
            if (call.starts_with(Call))
                told.push_back(std::stoi(call.substr(Call.size())));
        }
        return told;
    }

    Ombrin::LuaCallRecorder lua;
    ArenaWorld world;
    // Refers into world, and so has to be declared after it.
    GameControl& control = *world.arena.control;
};

}

TEST_F(GameControlTest, SlowsTheWinDownAndPausesThen) {
    const engine::Ref<UnitAI> boss = AddBoss();
    boss->Die();
    // Still within the slow motion, so no script has heard of the win yet.
    world.Pass(0.2);
    EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), 0.1f);
    EXPECT_THAT(TakeTold(), ElementsAre());
    world.Pass(1);
    EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), 1);
    EXPECT_TRUE(world.manager->Pasused());
    EXPECT_THAT(TakeTold(), ElementsAre(10605));
}

TEST_F(GameControlTest, TellsTheWinToWhoLeavesAtOnce) {
    AddBoss()->Die();
    // Leaving cuts the slow motion short. The win still has to be told, but once, and the speed
    // has to be back at 1 even though the manager is switched off.
    GameControl::MiniGameOver();
    world.manager->GetObject().SetActive(false);
    EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), 1);
    world.Pass(1.2);
    EXPECT_THAT(TakeTold(), ElementsAre(10605));
}

TEST_F(GameControlTest, HasOneOutcome) {
    const engine::Ref<UnitAI> boss = AddBoss();
    world.player->Die();
    EXPECT_TRUE(world.manager->Pasused());
    // They fell together: he has to stand up to have won.
    boss->Die();
    world.Pass(2);
    EXPECT_THAT(TakeTold(), ElementsAre(10604));
    // The defeat came first and held the win back. Reviving him lets the win through, and then his
    // next death no longer counts.
    control.PlayerRevive();
    EXPECT_FALSE(world.player->IsDestroyed());
    world.Pass(2);
    EXPECT_THAT(TakeTold(), ElementsAre(10605));
    // Whatever still flies about.
    world.player->Die();
    EXPECT_THAT(TakeTold(), ElementsAre());
}

TEST_F(GameControlTest, EndsWithoutAWinOrADefeat) {
    AddBoss();
    // Its explosion would kill a player this near, so he survives only if clearing the field does
    // not set it off.
    world.AddEnemy({1, 0, 0}, [](UnitAI& enemy) { enemy.explodeDamage = 1000; });
    GameControl::MiniGameOver();
    world.Pass(2);
    EXPECT_EQ(world.arena.units.GetUnitCount(), 0);
    EXPECT_FALSE(world.player->IsDestroyed());
    EXPECT_THAT(TakeTold(), ElementsAre());
}

TEST_F(GameControlTest, LetsARevivedPlayerBreathe) {
    world.player->Die();
    // The two stand just inside and just outside a radius of 30, within which reviving destroys
    // enemies. The boss at 10 is spared all the same.
    const engine::Ref<UnitAI> near = world.AddEnemy({29.9f, 0, 0}), far = world.AddEnemy({30.1f, 0, 0});
    const engine::Ref<UnitAI> boss = AddBoss();
    control.PlayerRevive();
    EXPECT_TRUE(near->IsDestroyed());
    EXPECT_FALSE(far->IsDestroyed());
    EXPECT_FALSE(boss->IsDestroyed());
    EXPECT_EQ(world.player->hitPoint, 100);
}

TEST_F(GameControlTest, CountsDownWhileNobodyPauses) {
    control.enableTimer = true;
    control.timerDuration = 3;
    control.Begin();
    world.Pass(1);
    EXPECT_NEAR(control.GetRemainingDuration(), 2, 0.05);
    world.manager->SetPasused(true);
    // Longer than the whole timer. Only the 1 second before and the 2.1 after the pause count,
    // which makes 3.1 of 3.
    world.Pass(5);
    EXPECT_FALSE(control.TimesUp());
    world.manager->SetPasused(false);
    world.Pass(2.1);
    EXPECT_TRUE(control.TimesUp());
}

TEST_F(GameControlTest, GivesTheGameItsSpeedBack) {
    // The game ran at 0.8 before, so that has to come back when the control is switched off,
    // neither 1 nor the 0.1 set in between.
    engine::Clock::SetTimeScale(0.8f);
    control.speed.Set(0.1f);
    control.speed.Set(0);
    control.GetObject().SetActive(false);
    EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), 0.8f);
}
