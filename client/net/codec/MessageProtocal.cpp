/*
 * Builds request frames and cuts received bytes into message blocks. Both EncodeMessage overloads
 * start with BeginFrame, add the body and end in Finish, which checks the size and fills in the
 * head; ReceiveData goes the other way through m_received.
 */
#include "client/net/codec/MessageProtocal.h"

#include <stdexcept>

#include "engine/base/Log.h"

namespace Ombrin::Net {

namespace {

constexpr std::uint16_t LastMsgCount = 30000;

MessageDataBlock BeginFrame(std::int32_t messageId) {
    // Zeros hold the place of the 13-byte head, so the body can be appended right behind it.
    static constexpr char head[HEAD_UP_TOTAL_SIZE] = {};
    return MessageDataPool::ApplyDataBlock(messageId, {head, sizeof head});
}

}

std::optional<MessageDataBlock> MessageProtocal::EncodeMessage(std::int32_t messageId, const Record& message) {
    MessageDataBlock frame = BeginFrame(messageId);
    AppendEncoded(message, frame.Buffer);
    return Finish(std::move(frame));
}

std::optional<MessageDataBlock> MessageProtocal::EncodeMessage(std::int32_t messageId, std::string_view body) {
    MessageDataBlock frame = BeginFrame(messageId);
    frame.Buffer += body;
    return Finish(std::move(frame));
}

std::optional<MessageDataBlock> MessageProtocal::Finish(MessageDataBlock frame) {
    if (frame.Buffer.size() > SEND_BUFFER_SIZE) {
        engine::LogError("Message Data invalid:{0}", frame.Buffer.size());
        return std::nullopt;
    }
    // Written last because the head has the whole length: a body of 10 bytes gives 23. A frame
    // refused above uses up no counter.
    const RequestHead head{Version, s_MsgRandom, _MsgCount, frame.MessageId};
    head.WriteTo(frame.Buffer);
    _MsgCount = _MsgCount >= LastMsgCount ? 0 : static_cast<std::uint16_t>(_MsgCount + 1);
    return frame;
}

bool MessageProtocal::ReceiveData(std::string_view bytes, const ReceiveMessageDataNotify& onMessage) {
    m_received.Append(bytes);
    while (const auto frame = m_received.Next()) {
        onMessage(MessageDataPool::ApplyDataBlock(MessageIdOf(*frame), BodyOf(*frame)));
    }
    // Whole frames before the bad length have been delivered by now. A length of 70000 throws,
    // while 5, less than the 8-byte head, returns false.
    const std::optional<std::int32_t> badLength = m_received.BadLength();
    if (badLength && *badLength > static_cast<std::int32_t>(RECV_BUFFER_SIZE))
        throw std::length_error(engine::Format("a frame of {0} bytes", *badLength));
    return !badLength;
}

}
