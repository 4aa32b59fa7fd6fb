/*
 * Checks that a new cooldown replaces the old one, except for the stiffness, which a shorter
 * common cooldown must not cut.
 */
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/SkillCDModule.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

class CooldownTest : public FightWorld {
protected:
    engine::Ref<NPCEntity> wolf = world.AnnounceWolf(5);
    SkillCDModule& cooldowns = wolf->skillCDModule();
};

TEST_F(CooldownTest, TheLastWordHoldsButStiffnessNeverShortens) {
    cooldowns.SetSkillCD(7, 500);
    cooldowns.SetSkillCD(SkillCDModule::C_YINGZHI_CD_ID, 500);
    EXPECT_NEAR(cooldowns.GetCDPercent(7, 1000), 0.5, 1e-4);
    cooldowns.SetSkillCD(7, 100);
    cooldowns.SetSkillCD(SkillCDModule::C_COMMON_CD_ID, 200);
    // After 0.3 seconds the 100 and 200 milliseconds are over, while the stiffness lasts until
    // 0.5.
    world.Pass(0.3);
    EXPECT_FALSE(cooldowns.IsInCDStatus(7));
    EXPECT_EQ(cooldowns.GetCDPercent(7, 1000), 0);
    EXPECT_TRUE(cooldowns.IsInYingZhiCD());
    EXPECT_FALSE(cooldowns.CheckSkillCDList({7, 8}));
    // One running cooldown in the list is enough for a yes.
    EXPECT_TRUE(cooldowns.CheckSkillCDList({7, SkillCDModule::C_YINGZHI_CD_ID}));
    world.Pass(0.25);
    EXPECT_FALSE(cooldowns.IsInYingZhiCD());
}

}
