/*
 * Plays a recorded session back through robots that log in to the test server. In record mode a
 * client writes what the player sends, with time and scene count, to a file; in play mode another
 * reads that file and starts robots one after another to send the same. The tests therefore either
 * record first or write a file by hand, then step time and count what the server was asked. Failed
 * logins add up in a static counter.
 */
#include "client/net/robot/RobotClient.h"
#include "engine/files/File.h"
#include "schema/protocol/scene.pb.h"
#include "tests/support/login/LoginFixture.h"

using namespace Ombrin;
using namespace PBProto;

namespace {

class RobotTest : public LoginFixture {
protected:
    // The mode and the changes are set before the first Pass, so the component has its settings
    // when its first frame runs.
    static RobotClient& Start(EWorkMode mode, const std::function<void(RobotClient&)>& change = {}) {
        const auto client = engine::Object::Create("Robots")->AddComponent<RobotClient>();
        client->m_WorkMode = mode;
        if (change)
            change(*client);
        Pass(0);
        return *client;
    }
    // Its body takes 7 bytes: tag and length of the position, then a tag and four bytes for x. The
    // check on the recorded frame's size relies on this.
    void Move() {
        PBMsgSceneEntityMoveReport report;
        report.mutable_pos()->set_x(3);
        NetManager::GetInstance().Send(MSGID_SCENE_ENTITY_MOVE_REPORT, report);
    }
    RobotClient& StartRobots(int count, const std::function<void(RobotClient&)>& change = {}) {
        return Start(EWorkMode::WORK_MODE_PLAY, [&](RobotClient& robots) {
            robots.m_LoginAddress = "127.0.0.1";
            robots.m_LoginPort = server.Port();
            robots.m_LoginCount = count;
            if (change)
                change(robots);
        });
    }
    // Waits for exactly this number, so 0 waits until no robot is in the game any more.
    static bool ArePlaying(std::ptrdiff_t count) {
        return StepUntil([=] {
            const auto robots = engine::Object::FindComponents<RobotPlayer>();
            return std::ranges::count_if(robots, [](const auto& robot) {
                       return robot->State() == ERobotState::ROBOT_STATE_GAME;
                   }) == count;
        });
    }
    // The recorder writes here and the robots read here, so a test can also put its own record in
    // place.
    std::string RecordFile() const { return engine::Folders::Packaged() + "/robot_rec.robot"; }
};

}

TEST_F(RobotTest, SendWhatAPlayerSent) {
    RobotClient& recorder = Start(EWorkMode::WORK_MODE_RECORD);
    EXPECT_TRUE(recorder.IsRecordMode());
    EXPECT_TRUE(recorder.GetObject().IsPersistent()) << "it goes on from scene to scene";
    int scenes = 0;
    NetManager::GetInstance().RegisterBytes(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY,
                                            Net::MsgBytesCallbackDelegate([&](auto...) { ++scenes; }));
    EnterGame();
    // The second scene is requested only after the first has been announced, so that the moves
    // fall on either side of the switch.
    ASSERT_TRUE(StepUntil([&] { return scenes == 1; }));
    Pass(2);
    Move();
    PBMsgSceneSwitchSceneReqReport travel;
    travel.set_scene_id(2);
    NetManager::GetInstance().Send(MSGID_SCENE_SWITCH_SCENE_REQ_REPORT, travel);
    ASSERT_TRUE(StepUntil([&] { return scenes == 2; }));
    Move();
    ASSERT_TRUE(Asked("move", 2));
    login.OnLogout();
    ASSERT_TRUE(Reach(EGameStateType::Login));
    // Comes after the logout and must not reach the server, whose count of moves is still 2
    // further down.
    Move();

    const auto record = Decode<PBRobotSendingRecord>(engine::ReadFile(RecordFile()).value_or(""));
    ASSERT_TRUE(record);
    // At least the two moves and the travel between them.
    ASSERT_GE(record->packet_size(), 3);
    const PBRobotSendingPacket& last = record->packet(record->packet_size() - 1);
    EXPECT_EQ(last.switch_scene_cnt(), 2);
    // The 2 seconds passed in the first scene. This packet belongs to the second, so the clock is
    // not set back by a switch.
    EXPECT_FLOAT_EQ(last.sending_time(), 2);
    EXPECT_EQ(last.sending_data().size(), 13u + 7u) << "a whole frame";

    const RobotClient& robots = StartRobots(2);
    // Just one robot starts at once; the next follows after a second.
    ASSERT_TRUE(ArePlaying(1));
    EXPECT_EQ(robots.StartedCount(), 1);
    Pass(1);
    ASSERT_TRUE(ArePlaying(2));
    // Both moves so far are the player's own. The robots hold theirs back until 2 seconds of their
    // own time are over.
    EXPECT_EQ(server.Count("move"), 2) << "it is not yet time";
    Pass(1);
    Pass(1.1);
    // The player's 2 moves and 2 from each of the 2 robots make 6. In the same way 1 + 2 = 3
    // travels.
    ASSERT_TRUE(Asked("move", 6));
    EXPECT_EQ(server.Count("travel"), 3);
    ASSERT_TRUE(ArePlaying(0)) << "who is done leaves";
    // Robots that have left are not replaced, however long it goes on.
    Pass(10);
    EXPECT_EQ(robots.StartedCount(), 2);
    EXPECT_EQ(RobotClient::m_LoginErrorCount, 0);
}

TEST_F(RobotTest, SendWhatAPlayerSentUntilHeQuit) {
    RobotClient& recorder = Start(EWorkMode::WORK_MODE_RECORD);
    EnterGame();
    Move();
    // No logout here: quitting alone must bring the record to the file.
    recorder.Quitting();
    const auto record = Decode<PBRobotSendingRecord>(engine::ReadFile(RecordFile()).value_or(""));
    ASSERT_TRUE(record);
    EXPECT_GE(record->packet_size(), 1);
}

TEST_F(RobotTest, GoWhereTheServerSendsThem) {
    PBRobotSendingRecord record;
    // A packet that is due after 1000 seconds does not come up during the test, so the robot has
    // no reason to leave.
    record.add_packet()->set_sending_time(1000);
    engine::ReplaceFile(RecordFile(), Encode(record));
    StartRobots(1);
    ASSERT_TRUE(ArePlaying(1));
    server.Tell("switch");
    // The second entry shows that the robot followed the switch; it must then be in the game again
    // without having counted as a failure.
    ASSERT_TRUE(Asked("enter", 2));
    ASSERT_TRUE(Asked("ready"));
    Pass(0);
    EXPECT_TRUE(ArePlaying(1));
    EXPECT_EQ(RobotClient::m_LoginErrorCount, 0);
}

TEST_F(RobotTest, AreCountedWhenTheyFail) {
    PBRobotSendingRecord record;
    record.add_packet()->set_sending_time(1000);
    engine::ReplaceFile(RecordFile(), Encode(record));
    for (const char* fault : {"refuse login -1", "refuse create -1", "refuse join -1", "refuse enter -1", "close enter",
                              "oversize enter", "refuse login -11428"})
        server.Tell(fault);
    // Seven of the eight robots meet a fault. Six of these count, the refusal with -11428 does
    // not, and the eighth plays. With no interval between logins none has to wait for its turn.
    StartRobots(8, [](RobotClient& robots) { robots.m_LoginInterval = 0; });
    ASSERT_TRUE(StepUntil([] { return RobotClient::m_LoginErrorCount == 6; })) << "the last one is not counted";
    ASSERT_TRUE(ArePlaying(1));
    Pass(0);
    EXPECT_EQ(engine::Object::FindComponent<engine::Text>()->GetText(), "登录失败数量 : 6/8");
}

TEST_F(RobotTest, PlayAlsoWhenContentPlacesThem) {
    PBRobotSendingRecord record;
    record.add_packet()->set_sending_time(1000);
    engine::ReplaceFile(RecordFile(), Encode(record));
    // Starts no robots of its own but supplies the address and the record for the one that is
    // placed by hand below.
    StartRobots(0);
    engine::Object::Create("placed")->AddComponent<RobotPlayer>();
    ASSERT_TRUE(ArePlaying(1));
}

TEST_F(RobotTest, NeedARecord) {
    // No record was written in this test, so no robot may start even though two are wanted.
    EXPECT_EQ(StartRobots(2).StartedCount(), 0);
    EXPECT_TRUE(log.Contains("robot_rec.robot is no record"));
}
