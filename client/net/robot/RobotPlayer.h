#pragma once

#include "client/net/robot/RobotNetwork.h"
#include "engine/object/Component.h"
#include "schema/protocol/core.pb.h"
#include "schema/protocol/robot.pb.h"
#include "schema/protocol/scene.pb.h"

namespace Ombrin {

enum class ERobotState { ROBOT_STATE_LOGIN = 0, ROBOT_STATE_GAME = 1, ROBOT_ERROR_OCCU = 999 };

// What a robot does once it has started: the same for all.
struct RobotPlan {
    std::string loginAddress;
    int loginPort = 0;
    // Of the roles that robots make.
    int gender = 0, occupation = 0, face = 0, style = 0;
    PBProto::PBRobotSendingRecord record;
};

// One player of a load test: logs in, makes a role if it has none, enters the game and sends what was recorded, at the
// same times. What was recorded after a scene switch waits until the robot has switched scenes as often.
class RobotPlayer : public engine::Component {
public:
    std::string m_Account = "test_1106";
    std::string m_Passwd;
    // One that stands in a scene of its own accord does what the others do.
    std::shared_ptr<const RobotPlan> plan;

    ERobotState State() const { return m_robotState; }

    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("account", &RobotPlayer::m_Account); }

private:
    struct MessageRow;
    static const MessageRow Messages[];

    void OnMessage(std::int32_t msgId, std::string_view body);
    void OnLogin(const PBProto::PBMsgLoginDataResponse& reply);
    void OnNewRole(const PBProto::PBMsgNewRoleResponse& reply);
    void OnJoin(const PBProto::PBMsgAddInGameResponse& reply);
    void OnEnter(const PBProto::PBMsgEnterGameSceneResponse& reply);
    void OnSwitchScene(const PBProto::PBMsgSceneSwitchSceneNotify& notice);
    void OnSwitchServer(const PBProto::PBMsgSwitchServerNotify& notice);

    void CreateRole();
    void JoinGame(std::int32_t roleId);
    void EnterScene(std::int32_t session);
    void Replay();
    // Counted, and logged with the account and the server's code.
    void Fail(std::string_view pattern, std::int32_t returnCode = 0);

    RobotNetwork m_netWork;
    ERobotState m_robotState = ERobotState::ROBOT_STATE_LOGIN;
    // The next frame of the record.
    int m_packetNo = 0;
    // When it entered the game, on the clock of the fixed steps.
    double m_startTime = 0;
    int m_switchSceneCount = 0;
    std::int32_t m_roleId = 0, m_accId = 0;
};

}
