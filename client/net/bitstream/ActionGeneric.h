#pragma once

#include "client/net/bitstream/BitMemStream.h"

namespace XjNetwork {

// A message that travels inside another one, behind its length.
class ActionGeneric {
public:
    void Set(const BitMemStream& message) { _Message = message.Content(); }
    BitMemStream Get() const {
        BitMemStream stream(true);
        stream.LoadBytes(_Message);
        return stream;
    }
    // In bits, with the length.
    int Size() const { return static_cast<int>(_Message.size() + sizeof(std::uint32_t)) * 8; }

    void Pack(BitMemStream& to) { to.Serial(_Message); }
    void Unpack(BitMemStream& from) { from.Serial(_Message); }

private:
    std::string _Message;
};

}
