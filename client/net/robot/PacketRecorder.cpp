#include "client/net/robot/PacketRecorder.h"

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Codec.h"

namespace Ombrin {

void PacketRecorder::StartRecord() {
    m_record.emplace();
    m_startTime = engine::Clock::UnscaledTime();
    m_switchSceneCount = 0;
    engine::LogInfo("---Start Recording---");
}

void PacketRecorder::RecordPacket(std::string_view frame) {
    if (!m_record)
        return;
    PBProto::PBRobotSendingPacket& packet = *m_record->add_packet();
    packet.set_sending_time(static_cast<float>(engine::Clock::UnscaledTime() - m_startTime));
    packet.set_sending_data(std::string(frame));
    packet.set_switch_scene_cnt(m_switchSceneCount);
}

void PacketRecorder::StopRecord(const std::string& file) {
    if (!m_record)
        return;
    engine::ReplaceFile(file, Encode(*m_record));
    m_record.reset();
    engine::LogInfo("---Stop Record---");
}

}
