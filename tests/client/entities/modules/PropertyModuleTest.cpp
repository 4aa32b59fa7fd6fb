/*
 * Checks the hit points of a wolf: their range, their way to the scripts and the values from the
 * server that replace what the client worked out. SetCurHp, AddHp and ReduceHp change the shown
 * value, while SetCurActualHp stores one that RevertCurActualHp shows later.
 */
#include "client/entities/modules/PropertyModule.h"

#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

class PropertyModuleTest : public testing::Test {
protected:
    PropertyModuleTest() {
        // The scripts answer with a maximum of 100, and have to be ready before the wolf is
        // announced.
        m_world.lua().Run("CallMethodFromCS = {GetEntityMaxHp = function() return 100 end}");
        m_wolf = m_world.AnnounceWolf(5);
    }
    PropertyModule& Values() { return m_wolf->propertyModule(); }

    EntityWorld m_world;
    engine::Ref<NPCEntity> m_wolf;
};

TEST_F(PropertyModuleTest, HitPointsStayWithinTheirRangeAndReachTheScriptsOnceAFrame) {
    Values().SetCurHp(90);
    // 90 + 50 is cut to 100, and 30 less makes 70, which is 0.7 of the maximum.
    Values().AddHp(50);
    EXPECT_EQ(Values().GetCurrentHp(), 100);
    Values().ReduceHp(30);
    EXPECT_FLOAT_EQ(Values().hpPercent(), 0.7f);
    m_world.lua().TakeCalls();
    m_world.Pass(0.1);
    EXPECT_TRUE(m_world.lua().Heard("CallMethodFromCS.SetEntityCurHp(5, 70)"));
    m_world.lua().TakeCalls();
    // A value that came from the scripts is not sent back to them.
    Values().SetScriptHp(60);
    m_world.Pass(0.1);
    EXPECT_FALSE(m_world.lua().Heard("CallMethodFromCS.SetEntityCurHp(5, 60)"));
    Values().ReduceHp(100);
    EXPECT_EQ(Values().GetCurrentHp(), 0);
}

TEST_F(PropertyModuleTest, AfterTheLastActionTheServersHitPointsHold) {
    Values().SetCurHp(100);
    Values().RevertCurActualHp();
    EXPECT_EQ(Values().GetCurrentHp(), 100);
    // Three values wait at once, and each revert takes the next one. In the last round 60 - 20
    // would be 40, but the stored 45 wins.
    for (const int actual : {80, 60, 45})
        Values().SetCurActualHp(actual);
    for (const int shown : {80, 60, 45}) {
        Values().ReduceHp(20);
        Values().RevertCurActualHp();
        EXPECT_EQ(Values().GetCurrentHp(), shown);
    }
}

TEST_F(PropertyModuleTest, WhoComesAfterADeadOneIsAlive) {
    EntityPoolManager::s_UsePool = true;
    // This value is still waiting when the wolf is removed. Its successor in the same object must
    // not get it, so the last revert leaves 0.
    Values().SetCurActualHp(3);
    m_wolf->SetEntityState(EEntityStateType::EEntityState_Death);
    m_world.Pass(0.1);
    const NPCEntity* const object = m_wolf.Get();
    m_world.entities().RemoveEntity(5);
    m_world.Pass(0.1);
    ASSERT_EQ(m_world.AnnounceWolf(6), object);
    m_wolf = m_world.entities().GetEntity<NPCEntity>(6);
    EXPECT_FALSE(m_wolf->IsDead());
    Values().RevertCurActualHp();
    EXPECT_EQ(Values().GetCurrentHp(), 0);
}

}
