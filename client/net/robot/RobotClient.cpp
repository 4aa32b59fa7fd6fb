#include "client/net/robot/RobotClient.h"

#include "client/core/base/ClientStateMgr.h"
#include "client/net/manager/NetManager.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/ui/Canvas.h"
#include "schema/protocol/message_ids.pb.h"

namespace Ombrin {

using engine::Bind;
using engine::Object;
using engine::RectTransform;

namespace {

engine::Ref<engine::Text> MakeFailureText(engine::Transform& root) {
    const engine::Ref<Object> canvas = Object::CreateWith<RectTransform>("Failures", &root);
    canvas->AddComponent<engine::Canvas>();
    const engine::Ref<Object> label = Object::CreateWith<RectTransform>("Text", &canvas->GetTransform());
    RectTransform& place = *RectTransform::Of(&label->GetTransform());
    place.Attach(engine::Edge::OnLeft, 100, 1000);
    place.Attach(engine::Edge::OnTop, 100, 100);
    const engine::Ref<engine::Text> text = label->AddComponent<engine::Text>();
    text->SetColour({1, 0, 0, 1});
    text->SetFontSize(24);
    return text;
}

}

void RobotClient::Fields(engine::FieldList& fields) {
    fields.Add("workMode", &RobotClient::m_WorkMode, {"no", "record", "play"});
    fields.Add("accountPrefix", &RobotClient::m_RandAccountPrefix);
    fields.Add("password", &RobotClient::m_Password);
    fields.Add("loginAddress", &RobotClient::m_LoginAddress);
    fields.Add("loginPort", &RobotClient::m_LoginPort);
    fields.Add("gender", &RobotClient::m_Gender);
    fields.Add("occupation", &RobotClient::m_Occupation);
    fields.Add("face", &RobotClient::m_FaceId);
    fields.Add("style", &RobotClient::m_Style);
    fields.Add("loginInterval", &RobotClient::m_LoginInterval);
    fields.Add("loginCount", &RobotClient::m_LoginCount);
    fields.Add("scriptName", &RobotClient::m_ScriptName);
}

void RobotClient::Started() {
    instance = this;
    if (m_WorkMode == EWorkMode::WORK_MODE_PLAY)
        StartPlaying();
    else if (m_WorkMode == EWorkMode::WORK_MODE_RECORD)
        StartRecording();
}

std::string RobotClient::RecordFile() const {
    return engine::Folders::Packaged() + "/" + m_ScriptName + ".robot";
}

void RobotClient::StartPlaying() {
    const std::optional<std::string> bytes = engine::ReadFile(RecordFile());
    auto record = bytes ? Decode<PBProto::PBRobotSendingRecord>(*bytes) : std::nullopt;
    if (!record) {
        engine::LogError("No robots: {0} is no record", RecordFile());
        return;
    }
    m_plan = std::make_shared<RobotPlan>(
        RobotPlan{m_LoginAddress, m_LoginPort, m_Gender, m_Occupation, m_FaceId, m_Style, std::move(*record)});
    m_root = Object::Create("RobotRoot");
    m_root->Persist();
    m_failures = MakeFailureText(m_root->GetTransform());
}

void RobotClient::EachFrame() {
    if (!m_plan)
        return;
    m_loginTimeLeft -= engine::Clock::FrameTime();
    if (m_loginTimeLeft <= 0) {
        m_loginTimeLeft = m_LoginInterval;
        if (m_loginIndex < m_LoginCount)
            CreateRobotPlayer();
    }
    m_failures->SetText(engine::Format("登录失败数量 : {0}/{1}", m_LoginErrorCount, m_loginIndex));
}

void RobotClient::CreateRobotPlayer() {
    const std::string account = m_RandAccountPrefix + "_" + std::to_string(m_loginIndex++);
    const engine::Ref<RobotPlayer> robot =
        Object::Create(account, &m_root->GetTransform())->AddComponent<RobotPlayer>();
    robot->m_Account = account;
    Instruct(*robot);
}

void RobotClient::Instruct(RobotPlayer& robot) const {
    robot.m_Passwd = m_Password;
    robot.plan = m_plan;
}

void RobotClient::StartRecording() {
    // A record goes on from scene to scene.
    GetObject().Persist();
    NetManager& network = NetManager::GetInstance();
    network.netSendDelegate() = Bind(this, [this](std::string_view frame) { m_recorder.RecordPacket(frame); });
    network.netReceiveDelegate() = Bind<&RobotClient::OnReceived>(this);
    m_states = ClientStateMgr::GetInstance().StateChanged.Subscribe(Bind<&RobotClient::OnStateChanged>(this));
}

void RobotClient::OnReceived(std::int32_t msgId) {
    if (msgId == PBProto::MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY)
        m_recorder.SwitchScene();
}

void RobotClient::Quitting() {
    m_recorder.StopRecord(RecordFile());
}

void RobotClient::OnStateChanged() {
    if (ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Game)
        m_recorder.StartRecord();
    else
        m_recorder.StopRecord(RecordFile());
}

void AddRobotTypes() {
    engine::Types::Add<RobotClient>();
    engine::Types::Add<RobotPlayer>();
}

}
