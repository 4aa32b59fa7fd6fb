#pragma once

#include "schema/protocol/robot.pb.h"

namespace Ombrin {

// Writes down what a player sends, for robots to send it again.
class PacketRecorder {
public:
    void StartRecord();
    // Into that file, in place of what it had.
    void StopRecord(const std::string& file);
    bool IsStarted() const { return m_Record.has_value(); }

    void RecordPacket(std::string_view frame);
    void SwitchScene() { ++m_SwitchSceneCount; }

private:
    std::optional<PBProto::PBRobotSendingRecord> m_Record;
    double m_StartTime = 0;
    int m_SwitchSceneCount = 0;
};

}
