#pragma once

#include "client/net/codec/MessageUtils.h"

namespace Ombrin::Net {

// What stands before the body of a request, client to server:
//
//     version 1 byte | random 2 | counter 2 | length of the whole frame 4 | message id 4
struct RequestHead {
    static constexpr std::size_t LengthAt = 5, IdAt = 9, Size = 13;

    std::uint8_t version = 0;
    std::uint16_t random = 0;
    std::uint16_t counter = 0;
    std::int32_t messageId = 0;

    // The frame has its body already, and room for the head before it.
    void WriteTo(std::string& frame) const {
        MessageUtils::Write(frame, 0, version);
        MessageUtils::Write(frame, 1, random);
        MessageUtils::Write(frame, 3, counter);
        MessageUtils::Write(frame, LengthAt, static_cast<std::int32_t>(frame.size()));
        MessageUtils::Write(frame, IdAt, messageId);
    }
};

// What stands before the body of a response, server to client:
//
//     length of the whole frame 4 | message id 4
struct ResponseHead {
    static constexpr std::size_t IdAt = 4, Size = 8;
};

}
