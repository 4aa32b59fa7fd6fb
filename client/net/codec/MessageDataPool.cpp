/*
 * Keeps up to 30 used string buffers under one lock, so that blocks for new messages can take over
 * their memory.
 */
#include "client/net/codec/MessageDataPool.h"

#include <mutex>

namespace Ombrin::Net {

namespace {

std::mutex s_lock;
std::vector<std::string> s_buffers;

}

MessageDataBlock MessageDataPool::ApplyDataBlock(std::int32_t messageId, std::string_view bytes) {
    MessageDataBlock block{messageId, {}};
    {
        const std::lock_guard lock(s_lock);
        if (!s_buffers.empty()) {
            block.Buffer = std::move(s_buffers.back());
            s_buffers.pop_back();
        }
    }
    // Replaces what the old buffer held, outside the lock so that other threads need not wait for
    // the copy.
    block.Buffer = bytes;
    return block;
}

void MessageDataPool::ReclaimDataBlock(MessageDataBlock block) {
    const std::lock_guard lock(s_lock);
    if (s_buffers.size() < _maxPoolSize)
        s_buffers.push_back(std::move(block.Buffer));
}

}
