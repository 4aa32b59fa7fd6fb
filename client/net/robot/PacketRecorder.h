#pragma once

#include "schema/protocol/robot.pb.h"

namespace Ombrin {

// Writes down what a player sends, for robots to send it again.
class PacketRecorder {
public:
    void StartRecord();
    // Into that file, in place of what it had.
    void StopRecord(const std::string& file);
    bool IsStarted() const { return m_record.has_value(); }

    void RecordPacket(std::string_view frame);
    void SwitchScene() { ++m_switchSceneCount; }

private:
    std::optional<PBProto::PBRobotSendingRecord> m_record;
    double m_startTime = 0;
    int m_switchSceneCount = 0;
};

}
