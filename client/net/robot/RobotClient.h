#pragma once

#include "client/net/robot/PacketRecorder.h"
#include "client/net/robot/RobotPlayer.h"
#include "engine/base/Setting.h"
#include "engine/life/Event.h"
#include "engine/ui/Text.h"

namespace Ombrin {

enum class EWorkMode { WORK_MODE_NO, WORK_MODE_RECORD, WORK_MODE_PLAY };

// Stands in a scene to put load on a server. It records what a player sends from entering the game until leaving it, or
// it starts robots that send the same.
class RobotClient : public engine::Component {
public:
    // None where no scene has one.
    static inline engine::Ref<RobotClient> instance;
    // Failures of all robots.
    static inline engine::Setting<int> m_LoginErrorCount{0};

    EWorkMode m_WorkMode = EWorkMode::WORK_MODE_NO;
    // Robots are called "<prefix>_0" and so on, and have one password.
    std::string m_RandAccountPrefix = "RandRobot";
    std::string m_Password;
    std::string m_LoginAddress;
    int m_LoginPort = 11004;
    int m_Gender = 1, m_Occupation = 1, m_FaceId = 1, m_Style = 1;
    // Seconds from one robot to the next.
    float m_LoginInterval = 1;
    int m_LoginCount = 30;
    // Of the record among the packaged files, without its ending.
    std::string m_ScriptName = "robot_rec";

    bool IsRecordMode() const { return m_WorkMode == EWorkMode::WORK_MODE_RECORD; }
    int StartedCount() const { return m_loginIndex; }
    void Instruct(RobotPlayer& robot) const;

    void Started() override;
    void EachFrame() override;
    // Ends a record that goes on.
    void Quitting() override;
    static void Fields(engine::FieldList& fields);

private:
    std::string RecordFile() const;
    void StartPlaying();
    void StartRecording();
    void OnStateChanged();
    void OnReceived(std::int32_t msgId);
    void CreateRobotPlayer();

    std::shared_ptr<RobotPlan> m_plan;
    engine::Ref<engine::Object> m_root;
    engine::Ref<engine::Text> m_failures;
    int m_loginIndex = 0;
    float m_loginTimeLeft = 0;

    PacketRecorder m_recorder;
    engine::Subscription m_states;
};

void AddRobotTypes();

}
