#pragma once

#include "client/net/codec/FrameCutter.h"
#include "client/net/codec/FrameHeads.h"
#include "client/net/codec/MessageDataPool.h"
#include "engine/base/Setting.h"
#include "schema/codec/Codec.h"

namespace Ombrin::Net {

// Messages to frames and frames to messages, for the game connection. Knows neither threads nor sockets: requests are
// encoded on the main thread, and what comes in is cut where it arrives.
class MessageProtocal {
public:
    static constexpr std::uint8_t Version = 2;
    // The largest frame in each direction.
    static constexpr std::size_t SEND_BUFFER_SIZE = 16384, RECV_BUFFER_SIZE = 65536;

    // Goes into every request. The network manager draws it anew each frame.
    static inline engine::Setting<std::uint16_t> s_MsgRandom{1};

    // The whole frame; none, with a line in the log, for one that is too large.
    std::optional<MessageDataBlock> EncodeMessage(std::int32_t messageId, const Record& message);
    std::optional<MessageDataBlock> EncodeMessage(std::int32_t messageId, std::string_view body);
    void SetMsgCount(std::uint16_t msgCount) { _MsgCount = msgCount; }

    using ReceiveMessageDataNotify = std::function<void(MessageDataBlock body)>;
    // Gives every message that is complete now. False when the bytes are no frames; throws for a frame that is too
    // large.
    bool ReceiveData(std::string_view bytes, const ReceiveMessageDataNotify& onMessage);
    // For the next connection.
    void Clear() { m_received.Clear(); }
    // The message that has come in part is lost; the connection goes on.
    void DropPartialMessage() { m_received.DropPartialFrame(); }

private:
    std::optional<MessageDataBlock> Finish(MessageDataBlock frame);

    // Of the next request: 0 to 30000 and again.
    std::uint16_t _MsgCount = 0;
    FrameCutter m_received{HEAD_DOWN_TOTAL_SIZE, RECV_BUFFER_SIZE};
};

}
