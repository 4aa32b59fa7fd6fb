#include "client/net/robot/RobotPlayer.h"

#include "client/config/PlayerConfigManager.h"
#include "client/net/robot/RobotClient.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"
#include "schema/protocol/message_ids.pb.h"

namespace Ombrin {

using namespace PBProto;

namespace {

constexpr const char* ClientVersion = "0.0.8.0";
// Not counted as a failure.
constexpr std::int32_t NotNow = -11428;

template <class T>
struct MessageOf;
template <class T>
struct MessageOf<void (RobotPlayer::*)(const T&)> {
    using Type = T;
};

// False when the body is no such message.
template <auto Method>
bool Hand(RobotPlayer& robot, std::string_view body) {
    const auto message = Decode<typename MessageOf<decltype(Method)>::Type>(body);
    if (message)
        (robot.*Method)(*message);
    return message.has_value();
}

}

struct RobotPlayer::MessageRow {
    std::int32_t id;
    bool (*hand)(RobotPlayer& robot, std::string_view body);
};

const RobotPlayer::MessageRow RobotPlayer::Messages[] = {
    {MSGID_CORE_LOGIN_DATA_RESPONSE, &Hand<&RobotPlayer::OnLogin>},
    {MSGID_CORE_NEW_ROLE_RESPONSE, &Hand<&RobotPlayer::OnNewRole>},
    {MSGID_CORE_ADDIN_GAME_RESPONSE, &Hand<&RobotPlayer::OnJoin>},
    {MSGID_CORE_ENTER_GAMESCENE_RESPONSE, &Hand<&RobotPlayer::OnEnter>},
    {MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY, &Hand<&RobotPlayer::OnSwitchScene>},
    {MSGID_CORE_SWITCH_SERVER_NOTIFY, &Hand<&RobotPlayer::OnSwitchServer>},
};

void RobotPlayer::OnMessage(std::int32_t msgId, std::string_view body) {
    for (const MessageRow& row : Messages) {
        if (row.id == msgId && !row.hand(*this, body))
            engine::LogError("msgId = {0}, Deserialize error = {1}", msgId, m_Account);
    }
}

void RobotPlayer::Started() {
    if (!plan && RobotClient::instance)
        RobotClient::instance->Instruct(*this);
    if (!plan || !m_netWork.ConnectServer(plan->loginAddress, plan->loginPort))
        return;
    PBMsgLoginDataRequest request;
    request.set_user_name(m_Account);
    // In the clear: load-test servers take nothing else.
    request.set_password(m_Passwd);
    request.set_client_version(ClientVersion);
    m_netWork.SendMessage(MSGID_CORE_LOGIN_DATA_REQUEST, request);
}

void RobotPlayer::EachFrame() {
    if (m_robotState == ERobotState::ROBOT_ERROR_OCCU)
        return;
    if (!m_netWork.Update([this](std::int32_t msgId, std::string_view body) { OnMessage(msgId, body); })) {
        Fail("{0} has lost its server");
        m_robotState = ERobotState::ROBOT_ERROR_OCCU;
        GetObject().Destroy();
    } else if (m_robotState == ERobotState::ROBOT_STATE_GAME) {
        Replay();
    }
}

void RobotPlayer::Replay() {
    const auto& packets = plan->record.packet();
    const double elapsed = engine::Clock::FixedTime() - m_startTime;
    for (; m_packetNo < packets.size(); ++m_packetNo) {
        const PBRobotSendingPacket& packet = packets[m_packetNo];
        if (packet.sending_time() > elapsed || m_switchSceneCount < packet.switch_scene_cnt())
            return;
        m_netWork.SendMessage(packet.sending_data());
    }
    engine::LogInfo("{0} run end!", m_roleId);
    GetObject().Destroy();
}

void RobotPlayer::Fail(std::string_view pattern, std::int32_t returnCode) {
    ++RobotClient::m_LoginErrorCount;
    engine::LogError(pattern, m_Account, returnCode);
}

void RobotPlayer::OnLogin(const PBMsgLoginDataResponse& reply) {
    if (reply.return_code() == NotNow)
        engine::LogError("{0}Login Failed {1}", m_Account, reply.return_code());
    else if (reply.return_code() != 0)
        Fail("{0}Login Failed {1}", reply.return_code());
    else if (!reply.has_acc_role_list())
        Fail("OnLoginResponse PBMsgS2CLoginInfoResponse data is error!");
    else if (reply.acc_role_list().acc_role().empty())
        CreateRole();
    else
        JoinGame(reply.acc_role_list().acc_role(0).role_id());
}

void RobotPlayer::CreateRole() {
    PBMsgNewRoleRequest request;
    request.set_role_name(m_Account);
    request.set_gender_id(plan->gender);
    request.set_occup_id(plan->occupation);
    request.set_role_face(plan->face);
    request.set_style(plan->style);
    *request.mutable_fashion_view() = Common::PlayerConfigManager::GetInstance().GetPBRoleFashionView();
    m_netWork.SendMessage(MSGID_CORE_NEW_ROLE_REQUEST, request);
}

void RobotPlayer::OnNewRole(const PBMsgNewRoleResponse& reply) {
    if (reply.return_code() != 0 || reply.acc_role_list().acc_role().empty())
        Fail("{0} : creatre role {1}", reply.return_code());
    else
        JoinGame(reply.acc_role_list().acc_role(0).role_id());
}

void RobotPlayer::JoinGame(std::int32_t roleId) {
    PBMsgAddInGameRequest request;
    request.set_role_id(roleId);
    m_netWork.SendMessage(MSGID_CORE_ADDIN_GAME_REQUEST, request);
}

void RobotPlayer::OnJoin(const PBMsgAddInGameResponse& reply) {
    if (reply.return_code() != 0) {
        Fail("{0} Join Game Fialed {1} ｛2｝", reply.return_code());
        return;
    }
    m_roleId = reply.role_id();
    m_accId = reply.acc_id();
    m_netWork.DisconnectServer();
    m_netWork.ConnectServer(reply.scene_listen_ip(), reply.scene_listen_port());
    EnterScene(reply.scene_session_id());
    engine::LogInfo("{0} Join Game", m_roleId);
}

void RobotPlayer::EnterScene(std::int32_t session) {
    PBMsgEnterGameSceneRequest request;
    request.set_scene_session_id(session);
    request.set_role_id(m_roleId);
    request.set_acc_id(m_accId);
    m_netWork.SendMessage(MSGID_CORE_ENTER_GAMESCENE_REQUEST, request);
}

void RobotPlayer::OnEnter(const PBMsgEnterGameSceneResponse& reply) {
    if (reply.return_code() != 0) {
        Fail("{0}Enter Game Failed {1}", reply.return_code());
        return;
    }
    // Another server does not begin the record anew.
    if (m_robotState == ERobotState::ROBOT_STATE_LOGIN)
        m_startTime = engine::Clock::FixedTime();
    m_robotState = ERobotState::ROBOT_STATE_GAME;
}

void RobotPlayer::OnSwitchScene(const PBMsgSceneSwitchSceneNotify& /*notice*/) {
    ++m_switchSceneCount;
}

void RobotPlayer::OnSwitchServer(const PBMsgSwitchServerNotify& notice) {
    m_netWork.DisconnectServer();
    if (!m_netWork.ConnectServer(notice.service_listen_ip(), notice.service_listen_port()))
        Fail("{0}Switch Server Failed");
    EnterScene(notice.session_id());
    m_netWork.SendMessage(MSGID_SCENE_ENTER_READY_REQUEST, PBMsgSceneEnterReadyRequest());
}

}
