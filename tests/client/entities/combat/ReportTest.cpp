/*
 * Feeds fight reports to ZhanbaoManager and checks what they do to life, places, casts and the
 * player's targets, and which blows are displayed. A test writes a report as short entries, which
 * Report turns into the protocol's messages. Receive queues the steps and DoUpdate plays them, so
 * Play does both. The display records blows as text, including the screen effect of the skill they
 * belong to, which is found through the skill's logic and express sheets.
 */
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/combat/ZhanbaoManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillModule.h"
#include "schema/config/skill.pb.h"
#include "schema/config/skill_express.pb.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

class ReportTest : public FightWorld {
protected:
    static constexpr std::int32_t Wolf = 5;

    // Skill 200 leads to "sparks" and skill 300 to "frost". Skill 400 also leads to "frost" but
    // has a singing time, which matters when its cast ends.
    ReportTest() {
        world.AddSheet<CfgSkillExpressSheet>(R"(id: 20 hit_screen_effect: "sparks")");
        world.AddSheet<CfgSkillExpressSheet>(R"(id: 30 hit_screen_effect: "frost")");
        world.AddSheet<CfgSkillLogicSheet>("id: 200 skill_show_id: 20");
        world.AddSheet<CfgSkillLogicSheet>("id: 300 skill_show_id: 30");
        world.AddSheet<CfgSkillLogicSheet>("id: 400 skill_show_id: 30 sing_ms: 500");
        world.AnnounceUser();
        wolf = world.AnnounceWolf(Wolf);
    }

    // A short form of one action. What the numbers mean depends on the type: for damage they are
    // the target, the kind of damage, the amount and the life left, as in {5, EFightDamage_Normal,
    // 10, 90}.
    struct Entry {
        PBProto::EFightActionType type;
        std::int32_t actor;
        std::vector<std::int64_t> numbers;
    };
    static PBProto::PBFightReport Report(const std::vector<Entry>& entries) {
        PBProto::PBFightReport report;
        for (const Entry& entry : entries) {
            PBProto::PBFightAction& action = *report.add_fight_action();
            action.set_action_type(entry.type);
            action.set_actor_id(entry.actor);
            action.mutable_action_param()->Add(entry.numbers.begin(), entry.numbers.end());
        }
        return report;
    }
    void Receive(const std::vector<Entry>& entries) { ZhanbaoManager::GetInstance().ZhanbaoReceive(Report(entries)); }
    void Play(const std::vector<Entry>& entries) {
        Receive(entries);
        ZhanbaoManager::GetInstance().DoUpdate(0);
    }
    std::int64_t WolfsLife() { return wolf->propertyModule().GetCurrentHp(); }

    engine::Ref<NPCEntity> wolf;
};

using namespace PBProto;

TEST_F(ReportTest, AHitBelongsToTheSkillOfItsReport) {
    const std::int32_t user = EntityWorld::User;
    const Entry hit{EFightAction_Damage, user, {Wolf, EFightDamage_Normal, 10, 90}};
    const Entry begin{EFightAction_CastSkillBegin, user, {200, Wolf}}, apply{EFightAction_ApplySkill, user, {300}};
    // A blow without a skill has no effect. Applying 300 right after the cast of 200 began takes
    // over, and so does a cast that begins after an apply, but a second apply does not replace the
    // first.
    const struct {
        std::vector<Entry> report;
        std::string effect;
    } cases[] = {{{hit}, ""},
                 {{apply, hit}, ", frost"},
                 {{begin, apply, hit}, ", frost"},
                 {{apply, begin, hit}, ", sparks"},
                 {{apply, {EFightAction_ApplySkill, user, {200}}, hit}, ", frost"}};
    for (const auto& [report, effect] : cases) {
        Play(report);
        // Emptying the record lets each case see its own blow alone.
        EXPECT_THAT(std::exchange(display->shown, {}), ElementsAre("user to other: 1 by 10" + effect));
    }
    EXPECT_EQ(display->blows, 5);
    // Life is set to the number in the report. Subtracting 10 five times would give another
    // result.
    EXPECT_EQ(WolfsLife(), 90);
}

TEST_F(ReportTest, CastsWithinCastsKeepTheirSkills) {
    const std::int32_t user = EntityWorld::User;
    const Entry hit{EFightAction_Damage, user, {Wolf, EFightDamage_Normal, 10, 90}};
    const Entry end{EFightAction_CastSkillEnd, user, {}};
    // The second blow keeps "sparks", as applying 300 after a blow of the running cast does not
    // take over. The inner cast of 300 brings "frost", and its end returns to 200. The third end
    // finds no open cast and must do no harm, and the last blow belongs to no skill.
    const PBFightReport report = Report({{EFightAction_CastSkillBegin, user, {200, Wolf}},
                                         hit,
                                         {EFightAction_ApplySkill, user, {300}},
                                         hit,
                                         {EFightAction_CastSkillBegin, user, {300, Wolf}},
                                         hit,
                                         end,
                                         hit,
                                         end,
                                         end,
                                         hit});
    ZhanbaoManager::Actions steps;
    // The steps are parsed and played by hand, past the manager's queue.
    ZhanbaoManager::ParseReport(report, steps);
    for (const auto& step : steps)
        step->Play();
    const std::string blow = "user to other: 1 by 10";
    EXPECT_THAT(display->shown,
                ElementsAre(blow + ", sparks", blow + ", sparks", blow + ", frost", blow + ", sparks", blow));
}

TEST_F(ReportTest, NothingIsPlayedBeforeTheNextUpdate) {
    Receive({{EFightAction_Damage, EntityWorld::User, {Wolf, EFightDamage_Normal, 10, 90}}});
    Receive({{EFightAction_Damage, EntityWorld::User, {Wolf, EFightDamage_Crit, 20, 70}}});
    EXPECT_THAT(display->shown, IsEmpty());
    ZhanbaoManager::GetInstance().DoUpdate(0);
    // Both reports are played in one update, in the order they came.
    EXPECT_THAT(display->shown, ElementsAre("user to other: 1 by 10", "user to other: 2 by 20"));
}

TEST_F(ReportTest, OnlyWhatConcernsThePlayerIsShown) {
    world.AnnounceWolf(6);
    // Blows between wolves are not displayed but still change life. The miss carries 5 as life
    // left, which must be ignored, while the miss against the player is displayed with an amount
    // of 0.
    Play({{EFightAction_Damage, 6, {Wolf, EFightDamage_Miss, 0, 5}},
          {EFightAction_Damage, 6, {Wolf, EFightDamage_Normal, 7, 80}},
          {EFightAction_Damage, 6, {EntityWorld::User, EFightDamage_Miss, 0, 5}}});
    EXPECT_THAT(display->shown, ElementsAre("other to user: 6 by 0"));
    EXPECT_EQ(WolfsLife(), 80) << "a miss takes no life";
}

TEST_F(ReportTest, LifeFollowsEachKindOfStep) {
    wolf->propertyModule().SetCurHp(30);
    constexpr std::int64_t Most = std::numeric_limits<std::int64_t>::max(),
                           Least = std::numeric_limits<std::int64_t>::min();
    // The cases build on each other, so a step without effect leaves the life of the one before.
    // Medicine takes the life from its third number, whatever the amount: after 70, an amount of
    // -100 gives 5. HpRestore takes it from the second and HpChange from the first.
    const struct {
        Entry step;
        std::int64_t life;
    } cases[] = {{{EFightAction_TakeMedicine, Wolf, {0, 40, 70}}, 70},
                 {{EFightAction_TakeMedicine, Wolf, {0, -100, 5}}, 5},
                 {{EFightAction_HpRestore, Wolf, {0, 50}}, 50},
                 {{EFightAction_HpRestore, Wolf, {0, 20}}, 20},
                 {{EFightAction_HpChange, Wolf, {300, 500}}, 300},
                 {{EFightAction_HpRestore, Wolf, {9}}, 300},
                 {{EFightAction_TakeMedicine, Wolf, {0, Most, 7}}, 7},
                 {{EFightAction_TakeMedicine, Wolf, {0, Least, Least + 1}}, Least + 1},
                 {{EFightAction_HpRestore, Wolf, {0, Most}}, Most}};
    for (const auto& [step, life] : cases) {
        Play({step});
        EXPECT_EQ(WolfsLife(), life) << step.type;
    }
}

TEST_F(ReportTest, WhoIsPushedWithoutATimeIsThereAtOnce) {
    wolf->SetPosition({0, 2, 0});
    // Places come in hundredths, so 300 and 400 mean 3 and 4. The given height of 900 is not used,
    // and the push already takes effect on receipt.
    Receive({{EFightAction_ChangePosition, 0, {Wolf, 300, 900, 400, 0, 0, 0}}});
    EXPECT_EQ(wolf->position(), Vector3(3, 2, 4)) << "at its own height";
    wolf->SetPosition({1, 2, 1});
    // The wolf was moved in between, so a push that was also queued would show up here.
    ZhanbaoManager::GetInstance().DoUpdate(0);
    EXPECT_EQ(wolf->position(), Vector3(1, 2, 1)) << "once";
    Play({{EFightAction_Blink, Wolf, {500, 100, 600, 0}}});
    // Unlike the push, a blink takes its height from the report, 100 becoming 1.
    EXPECT_EQ(wolf->position(), Vector3(5, 1, 6));
}

TEST_F(ReportTest, ThePlayerFightsBackWhereTheSceneSaysSo) {
    constexpr std::int32_t Attacker = 60;
    UserTargetMgr& targets = UserTargetMgr::GetInstance();
    world.lua().Run("CallMethodFromCS.IsInBossRange = function() return true end");
    auto* const attacker = world.Announce<PlayerEntity>(Attacker, EEntityType::Player);
    // Clears the target and lets the attacker hit the player, then asks whether he is the one to
    // fight back against. Each call is therefore a new attack under the settings of that moment.
    const auto isFoughtBack = [&] {
        targets.SetTargetForUserEntity(0);
        Play({{EFightAction_Damage, Attacker, {EntityWorld::User, EFightDamage_Normal, 10, 90}}});
        return targets.CheckFightBackID() == Attacker;
    };
    EXPECT_FALSE(isFoughtBack());
    targets.SetFightBack(true);
    EXPECT_TRUE(isFoughtBack());
    constexpr bool ForAWhile = true;
    // With true, later attacks are ignored as well, until the call with false lets them count
    // again.
    targets.ClearFightBackPlayer(0, ForAWhile);
    EXPECT_FALSE(isFoughtBack());
    targets.ClearFightBackPlayer(0, !ForAWhile);
    EXPECT_TRUE(isFoughtBack());
    attacker->SetEntityState(EEntityStateType::EEntityState_Death);
    // The attacker is still remembered from the last hit, so his death has to be noticed when the
    // id is asked for.
    EXPECT_EQ(targets.CheckFightBackID(), 0);
}

TEST_F(ReportTest, ACastEndsByItsKind) {
    world.Pass(1);
    SkillModule& cast = wolf->skillModule();
    const auto castIt = [&](std::int64_t skill) { Play({{EFightAction_CastSkillBegin, Wolf, {skill, 0}}}); };
    castIt(200);
    EXPECT_TRUE(cast.isCastingSkill);
    Play({{EFightAction_CastSkillEnd, Wolf, {999}}});
    EXPECT_TRUE(cast.isCastingSkill) << "an unknown skill ends nothing";
    Play({{EFightAction_CastSkillEnd, Wolf, {200}}});
    EXPECT_FALSE(cast.isCastingSkill);
    EXPECT_EQ(cast.m_SkillLogicID, 200) << "what is left to see goes on";
    castIt(400);
    Play({{EFightAction_CastSkillEnd, Wolf, {400}}});
    // This cast ended before its 500 milliseconds of singing were over, so nothing of it goes on
    // and the id is cleared. Skill 200 has no singing time and kept its id.
    EXPECT_EQ(cast.m_SkillLogicID, 0);
}

TEST_F(ReportTest, StepsForNobodyAndUnknownOnesDoNothing) {
    std::vector<Entry> report;
    // Every type from -1 to 22 comes once for entities that do not exist and once for the wolf
    // without any numbers. A step must therefore check both its lookup and the count of its
    // numbers.
    for (int type = -1; type < 23; ++type) {
        report.push_back({static_cast<EFightActionType>(type), 77, {78, 1, 2, 3}});
        report.push_back({static_cast<EFightActionType>(type), Wolf, {}});
    }
    Play(report);
    EXPECT_THAT(display->shown, IsEmpty());
    EXPECT_TRUE(wolf);
}

}
