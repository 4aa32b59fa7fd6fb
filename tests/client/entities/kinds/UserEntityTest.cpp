/*
 * Drives the user's own character by stick, by automatic fight and task, and by scripts, and
 * checks where he goes and which state he is in. The fixture gives short recovery times and a
 * speed of 6, from which the distances and waiting times in the tests follow. A hand on the
 * controls turns an automatic state into a manual one that remembers what it interrupted, and
 * after a while the automatic one returns.
 */
#include "client/entities/kinds/UserEntity.h"

#include "client/entities/combat/LogicStates.h"
#include "client/entities/manager/UserPetManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "engine/navigation/NavigationObstacle.h"
#include "schema/config/client_setting.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using engine::Vector3;
using enum UserEntity::AutoState;

class UserEntityTest : public testing::Test {
protected:
    // The tests wait just under and just over these times: 2 seconds for the fight and 5 for the
    // task.
    UserEntityTest() {
        m_world.SetConfig<Common::Config::CfgClientSettingConfig>(
            "client_setting", "common { recover_auto_time: 3 auto_task_track_time: 5 recover_autofight_time: 2 }");
        m_user = m_world.AnnounceUser();
        m_user->moveModule().moveSpeed = 6;
    }

    EntityWorld m_world;
    engine::Ref<UserEntity> m_user;
};

TEST_F(UserEntityTest, HeGoesWhereTheStickPointsUntilItIsLetGo) {
    m_world.Pass(0.1);
    m_user->OnJoystickMoveSta();
    m_user->ChangeDirMove({0, 0, 1});
    m_world.Pass(1);
    // A speed of 6 for one second makes 6 units; the tolerance covers about one frame of movement.
    EXPECT_NEAR(m_user->position().z, 6, 0.35f);
    EXPECT_TRUE(m_user->joyStickMoving());

    m_user->OnJoystickMoveEnd();
    m_world.Pass(0.1);
    const Vector3 end = m_user->position();
    m_world.Pass(0.5);
    EXPECT_EQ(m_user->position(), end);
    EXPECT_FALSE(m_user->moveModule().IsClientMoving());

    // The direction is ignored while manual operation is off, so he stays where he stopped.
    m_user->m_EnableManualOperation = false;
    m_user->ChangeDirMove({0, 0, 1});
    m_world.Pass(0.5);
    EXPECT_EQ(m_user->position(), end);
}

TEST_F(UserEntityTest, HeSlidesAlongWhatStandsInHisWayAndRoundItsCorners) {
    m_world.SetConfig<Common::Config::CfgClientSettingConfig>("client_setting",
                                                              "navmesh_setting { new_block: true sample_dis: 1 }");
    // The obstacle is 2 wide around the origin, right on the way from z -3 to beyond 2.
    const auto fountain = engine::Object::Create("fountain")->AddComponent<engine::NavigationObstacle>();
    fountain->shape = engine::ObstacleShape::Capsule;
    fountain->size = {2, 2, 2};
    m_world.Pass(0.1);
    m_user->OnJoystickMoveSta();
    m_user->ChangeDirMove({0, 0, 1});
    // The starts lie on both sides, some clear of the obstacle's middle line by little and some by
    // more than its half width of 1. The direction is set once and goes on holding after each
    // jump.
    for (const float beside : {-1.2f, -0.9f, -0.6f, 0.6f, 0.9f, 1.2f}) {
        m_user->ForceSetPostion({beside, 0, -3});
        // At full speed this would be 15 units where 5 are needed, so there is time for the way
        // round but not for getting stuck.
        m_world.Pass(2.5, 0.016);
        EXPECT_GT(m_user->position().z, 2) << "from " << beside << " he came to " << m_user->position().x;
    }
}

TEST_F(UserEntityTest, AHandOnTheControlsInterruptsWhatHeDoesByHimself) {
    struct Step {
        const char* what;
        std::function<void(UserEntity&)> act;
        UserEntity::AutoState state;
        bool isFighting;
    };
    // All steps act on one user, so each begins in the state that the former left. State and
    // fighting are separate: he can follow his task and fight on the way, and the state then still
    // names the task.
    const Step steps[] = {
        {"his task", [](UserEntity& user) { user.SetTaskAutoTrack(true); }, AutoTaskTrack, false},
        {"to fight on the way", [](UserEntity& user) { user.StartAutoFight(); }, AutoTaskTrack, true},
        {"the stick", [](UserEntity& user) { user.StopTaskAutoTrack(); }, ManualFromTrack, true},
        {"the task is done", [](UserEntity& user) { user.SetTaskAutoTrack(false); }, AutoFight, true},
        {"the stick in a fight", [](UserEntity& user) { user.SetManualFight(); }, ManualFromFight, false},
        {"nor is a task needed", [](UserEntity& user) { user.SetTaskAutoTrack(false); }, ManualFromFight, false},
        {"a stop does not end a pause", [](UserEntity& user) { user.StopAutoFight(); }, ManualFromFight, false},
        {"on", [](UserEntity& user) { user.StartAutoFight(true); }, AutoFight, true},
        {"enough", [](UserEntity& user) { user.StopAutoFight(); }, None, false},
    };
    for (const Step& step : steps) {
        step.act(*m_user);
        EXPECT_EQ(m_user->autoState(), step.state) << step.what;
        EXPECT_EQ(m_user->IsAutoFight(), step.isFighting) << step.what;
    }
}

TEST_F(UserEntityTest, AfterAWhileHeGoesOnByHimself) {
    m_user->StartAutoFight();
    m_user->SetManualFight();
    // 1.9 seconds are just short of the 2 he waits before fighting on; the next 0.2 pass them.
    m_world.Pass(1.9);
    EXPECT_EQ(m_user->autoState(), ManualFromFight);
    m_world.Pass(0.2);
    EXPECT_EQ(m_user->autoState(), AutoFight);
    m_user->StopAutoFight();

    // He has to stand for the waiting time of the task to run. 4.8 seconds are too few for the 5,
    // and 5.1 are enough.
    m_user->moveModule().OnStand();
    m_world.lua().TakeCalls();
    m_world.Pass(4.8);
    EXPECT_FALSE(m_world.lua().Heard("CallMethodFromCS.RecoverTaskAutoTrack(false)"));
    m_world.Pass(0.3);
    EXPECT_TRUE(m_world.lua().Heard("CallMethodFromCS.RecoverTaskAutoTrack(false)"));
}

TEST_F(UserEntityTest, AfterTheFightHeReturnsToWhereHeBegan) {
    constexpr int FightsPlayers = 2, Peace = 0;
    m_world.Enter("hangup_type: 2");
    // Starts a fight at x 1, moves him off by the given distance and ends the fight there. The
    // answer is read before any time passes, since he may have arrived and stopped looking for a
    // path two seconds later.
    const auto fightAway = [&](float distance) {
        m_user->ForceSetPostion({1, 0, 0});
        m_user->StartAutoFight();
        m_user->UpdateFightMode(FightsPlayers);
        m_user->ForceSetPostion({1 + distance, 0, 0});
        m_user->moveModule().OnStand();
        m_user->UpdateFightMode(Peace);
        const bool returns = m_user->aiController()->IsFindingPath();
        m_world.Pass(2);
        m_user->StopAutoFight();
        return returns;
    };
    EXPECT_FALSE(fightAway(1.5f)) << "near enough";
    EXPECT_TRUE(fightAway(5));
    // From x 6 it is 5 units back, which he walks within the two seconds at a speed of 6.
    EXPECT_NEAR(m_user->position().x, 1, 0.1f);
}

TEST_F(UserEntityTest, ScriptsSendHimSomewhere) {
    const auto send = [](const engine::ValueList& texts) {
        using namespace Common::ClientEvent;
        // The texts go in as a single argument that is itself a list, not as one argument each.
        ClientEventManager::Raise(CE_Entity_MoveAction, {texts});
    };
    send({"0", "0", "3"});
    EXPECT_FALSE(m_user->aiController()->IsFindingPath());
    // The third text is x and the fifth is z, so he goes to 3 and 4. The first call ends before
    // the fifth text and must not send him anywhere.
    send({"0", "0", "3", "somewhere", "4"});
    m_world.Pass(2);
    EXPECT_NEAR(m_user->position().x, 3, 0.2f);
    EXPECT_NEAR(m_user->position().z, 4, 0.2f);
}

TEST_F(UserEntityTest, HeTellsWhatKeepsHimFromFighting) {
    // Nothing is taken back between the steps, so the reasons pile up and each new one has to be
    // told before the older ones. Death comes last, as it outranks all the others here.
    const struct {
        const char* text;
        std::function<void()> act;
    } steps[] = {{"AutoFight Failed1", [] {}},
                 {"AutoFight Skill Failed1", [&] { m_user->StartAutoFight(); }},
                 {"AutoFight HasTargetSkill", [&] { m_user->skillAutoUseModule()->SetTargetUseSkillID(7, true); }},
                 {"AutoFight Failed7", [&] { m_user->useSkillModule()->StartCommonCD(); }},
                 {"AutoFight Failed4", [&] { m_user->SetGathering(true); }},
                 {"AutoFight Failed2", [&] { m_user->SetEntityState(EEntityStateType::EEntityState_Death); }}};
    for (const auto& [text, act] : steps) {
        act();
        // Only the beginning is compared, because more may follow the reason.
        EXPECT_THAT(LogicUserAutoFightState::GetAutoStateInfo(), testing::StartsWith(text));
    }
}

TEST_F(UserEntityTest, HisPetRestsDuringACutscene) {
    m_user->SetUserGameState(UserEntity::UserGameState::PlayCutscene);
    EXPECT_EQ(UserPetManager::GetInstance().aiState(), 0);
    m_user->SetUserGameState(UserEntity::UserGameState::Normal);
    EXPECT_EQ(UserPetManager::GetInstance().aiState(), 1);
    m_user->SetUserGameState(UserEntity::UserGameState::PlayCutscene);
    // The manager outlives the user, so his removal in the middle of a cutscene has to wake the
    // pet state again.
    m_world.entities().RemoveAllEntity();
    EXPECT_EQ(UserPetManager::GetInstance().aiState(), 1) << "for the next player";
}

}
