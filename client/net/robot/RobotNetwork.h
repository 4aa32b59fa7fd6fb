#pragma once

#include "client/net/codec/FrameCutter.h"
#include "client/net/codec/FrameHeads.h"
#include "engine/socket/Socket.h"
#include "schema/codec/Codec.h"

namespace Ombrin {

// A robot's own connection, without threads or handlers: it is asked once a frame.
class RobotNetwork {
public:
    // Waits for the outcome.
    bool ConnectServer(const std::string& hostName, int port);
    void DisconnectServer();

    bool SendMessage(std::int32_t msgId, const Record& message);
    // A whole frame, as it stands.
    bool SendMessage(std::string_view frame) { return m_socket.Send(frame); }

    using Receiver = std::function<void(std::int32_t msgId, std::string_view body)>;
    // Gives the messages that have come, up to 100 KB of them. False when the connection has failed or ended.
    bool Update(const Receiver& onMessage);

private:
    static constexpr std::uint8_t m_version = 1;
    static constexpr std::size_t ReceiveBuffLength = 102400;

    engine::Socket m_socket;
    Net::FrameCutter m_received{Net::HEAD_DOWN_TOTAL_SIZE, ReceiveBuffLength};
    std::uint16_t m_sendMsgSeq = 0;
};

}
