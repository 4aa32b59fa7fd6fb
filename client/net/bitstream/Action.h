/*
 * Wraps pieces of data so that a stream can pack and unpack them through one interface. The base
 * moves nothing and reports a size of 0, so a kind overrides what it needs. ActionGeneric copies a
 * message's content in Set, moves it behind a 32-bit count in Pack and Unpack, and hands out a
 * fresh reading stream in Get.
 */
#pragma once

#include "client/net/bitstream/BitMemStream.h"

namespace XjNetwork {

// Something that a player does, in the form in which streams carry it.
class Action {
public:
    static constexpr std::uint8_t ACTION_POSITION_CODE = 0, ACTION_GENERIC_CODE = 1;
    static constexpr std::uint8_t INVALID_SLOT = 255;

    explicit Action(std::uint8_t typeCode) : Code(typeCode) {}
    virtual ~Action() = default;

    std::uint8_t Code;
    std::uint8_t Slot = INVALID_SLOT;
    std::uint32_t Priority = 1;

    // In bits.
    virtual std::uint32_t Size() const { return 0; }
    virtual void Reset() {}
    virtual void Serial(IStream& /*stream*/) {}
    virtual void Pack(BitMemStream& /*to*/) {}
    virtual void Unpack(BitMemStream& /*from*/) {}
    virtual bool IsContinuous() const { return false; }
};

// A whole message, behind its length.
class ActionGeneric : public Action {
public:
    ActionGeneric() : Action(ACTION_GENERIC_CODE) {}

    void Set(const BitMemStream& message) { _Message = message.WirteToByteArray(); }
    BitMemStream Get() const {
        BitMemStream stream(true);
        stream.LoadBytes(_Message);
        return stream;
    }

    std::uint32_t Size() const override {
        // Six bytes of content give (6 + 4) * 8 = 80 bits.
        return static_cast<std::uint32_t>(_Message.size() + sizeof(std::uint32_t)) * 8;
    }
    void Reset() override { _Message.clear(); }
    void Pack(BitMemStream& to) override { to.SerialBufferWithSize(_Message); }
    void Unpack(BitMemStream& from) override { from.SerialBufferWithSize(_Message); }

private:
    std::string _Message;
};

}
