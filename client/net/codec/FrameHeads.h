#pragma once

#include "client/net/codec/MessageUtils.h"

namespace Ombrin::Net {

// Every frame has its own length in its head: up to the server with 9 bytes more, down to the client with 4.
constexpr std::size_t HEAD_LENGTH_SIZE = 4;
constexpr std::size_t HEAD_UP_INFO_SIZE = 9, HEAD_UP_TOTAL_SIZE = HEAD_LENGTH_SIZE + HEAD_UP_INFO_SIZE;
constexpr std::size_t HEAD_DOWN_INFO_SIZE = 4, HEAD_DOWN_TOTAL_SIZE = HEAD_LENGTH_SIZE + HEAD_DOWN_INFO_SIZE;

// What stands before the body of a request, client to server:
//
//     version 1 byte | random 2 | counter 2 | length of the whole frame 4 | message id 4
//
// and before that of a response, server to client:
//
//     length of the whole frame 4 | message id 4
struct RequestHead {
    static constexpr std::size_t LengthAt = 5, IdAt = LengthAt + HEAD_LENGTH_SIZE;

    std::uint8_t version = 0;
    std::uint16_t random = 0;
    std::uint16_t counter = 0;
    std::int32_t messageId = 0;

    // The frame has its body already, and room for the head before it.
    void WriteTo(std::string& frame) const {
        std::size_t at = MessageUtils::writeByteToBuffer(frame, version, 0);
        at = MessageUtils::writeUshortToBuffer(frame, random, at);
        at = MessageUtils::writeUshortToBuffer(frame, counter, at);
        at = MessageUtils::writeIntToBuffer(frame, static_cast<std::int32_t>(frame.size()), at);
        MessageUtils::writeIntToBuffer(frame, messageId, at);
    }
};

// Of a response, whole.
inline std::int32_t MessageIdOf(std::string_view frame) {
    return MessageUtils::readInt32FromBuffer(frame, HEAD_LENGTH_SIZE);
}
inline std::string_view BodyOf(std::string_view frame) {
    return frame.substr(HEAD_DOWN_TOTAL_SIZE);
}

}
