#pragma once

namespace Ombrin::Net {

// The bytes of one message on its way between threads.
struct MessageDataBlock {
    std::int32_t MessageId = 0;
    std::string Buffer;
};

// Blocks that have done their work keep their buffers here for the next messages. Any thread.
class MessageDataPool {
public:
    static constexpr std::size_t _maxPoolSize = 30;

    static MessageDataBlock ApplyDataBlock(std::int32_t messageId, std::string_view bytes);
    // One too many is dropped with its buffer.
    static void ReclaimDataBlock(MessageDataBlock block);
};

}
