#include "client/net/robot/PacketRecorder.h"

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Codec.h"

namespace Ombrin {

void PacketRecorder::StartRecord() {
    m_Record.emplace();
    m_StartTime = engine::Clock::UnscaledTime();
    m_SwitchSceneCount = 0;
    engine::LogInfo("---Start Recording---");
}

void PacketRecorder::RecordPacket(std::string_view frame) {
    if (!m_Record)
        return;
    PBProto::PBRobotSendingPacket& packet = *m_Record->add_packet();
    packet.set_sending_time(static_cast<float>(engine::Clock::UnscaledTime() - m_StartTime));
    packet.set_sending_data(std::string(frame));
    packet.set_switch_scene_cnt(m_SwitchSceneCount);
}

void PacketRecorder::StopRecord(const std::string& file) {
    if (!m_Record)
        return;
    engine::ReplaceFile(file, Encode(*m_Record));
    m_Record.reset();
    engine::LogInfo("---Stop Record---");
}

}
