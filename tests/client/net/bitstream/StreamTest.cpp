/*
 * Tests the bit stream and the types built around it. A stream either writes or reads, and the
 * same Serial calls serve both directions, so one sequence of calls describes a format. An action
 * wraps a stream's content with its length, and the network object lends actions out and takes
 * them back. Bit sets and the bounded queue are tested on their own.
 */
#include "client/net/bitstream/XjNet.h"
#include "schema/protocol/core.pb.h"

#include <gtest/gtest.h>

using namespace XjNetwork;
using namespace std::string_literals;

TEST(BitMemStream, ReadsWhatItWrote) {
    BitMemStream stream(false);
    EXPECT_EQ(stream.Length(), 0);
    std::int32_t number = -2;
    std::uint16_t small = 0x1234;
    std::uint64_t large = 0x0102030405060708, wide = 0xAB12345678;
    std::uint32_t narrow = 0xABCDEF, none = 7;
    bool bit = true;
    double real = 0.5;
    std::string text = "caf\u00e9";
    std::u16string units = u"\u4e2d!";
    std::vector<std::int32_t> numbers{1, -1};
    std::vector<bool> bits{true, false};
    // Writes the variables now and fills them later, once the stream has been turned to reading.
    const auto serialAll = [&] {
        stream.Serial(number);
        stream.Serial(small);
        stream.Serial(large);
        stream.Serial(wide, 40);
        stream.Serial(narrow, 24);
        stream.Serial(none, 0);
        stream.Serial(none, 33);
        // The values after this have to come back whole although a single bit stands before them.
        stream.SerialBit(bit);
        stream.Serial(real);
        stream.Serial(text);
        stream.SerialUnicodeString(units);
        stream.SerialCont(numbers);
        stream.SerialCont(bits);
    };
    serialAll();
    // Numbers are written lowest byte first. The 40 bits of wide are split: the high byte AB comes
    // first, then the low 32 bits as 78 56 34 12. That makes 4 + 2 + 8 + 5 + 3 = 22 bytes.
    EXPECT_EQ(stream.Content().substr(0, 22), "\xFE\xFF\xFF\xFF\x34\x12\x08\x07\x06\x05\x04\x03\x02\x01"
                                              "\xAB\x78\x56\x34\x12\xEF\xCD\xAB"s);
    // FixMsg puts a length in front that counts its own 4 bytes too.
    EXPECT_EQ(stream.FixMsg().substr(0, 4), std::string(1, static_cast<char>(stream.Length() + 4)) + "\0\0\0"s);

    stream.LoadBytes(stream.WirteToByteArray());
    // Clear comes after the loading and has to leave the loaded bytes readable.
    stream.Clear();
    stream.SetInOut(true);
    number = 0, small = 0, large = wide = 0, narrow = 0, bit = false, real = 0;
    text.clear(), units.clear(), numbers.clear(), bits.clear();
    serialAll();
    EXPECT_TRUE(stream.End());
    EXPECT_EQ(number, -2);
    EXPECT_EQ(small, 0x1234);
    EXPECT_EQ(large, 0x0102030405060708u);
    EXPECT_EQ(wide, 0xAB12345678u);
    EXPECT_EQ(narrow, 0xABCDEFu);
    EXPECT_EQ(none, 7u);
    EXPECT_TRUE(bit);
    EXPECT_EQ(real, 0.5);
    EXPECT_EQ(text, "caf\u00e9");
    EXPECT_EQ(units, u"\u4e2d!");
    EXPECT_EQ(numbers, (std::vector{1, -1}));
    EXPECT_EQ(bits, (std::vector{true, false}));
    EXPECT_THROW(stream.Serial(number), std::out_of_range);
}

TEST(BitMemStream, ChecksCountsAgainstTheData) {
    std::string text;
    std::u16string units;
    std::vector<std::int32_t> numbers;
    const auto load = [](std::string content) {
        BitMemStream stream(true);
        stream.LoadBytes(content);
        return stream;
    };
    // Six bytes are announced and five are there. Below, 3 units need 6 bytes but find 5, and the
    // last count must fail as out of range rather than as a huge allocation.
    EXPECT_THROW(load("\6\0\0\0hello"s).Serial(text), std::out_of_range);
    EXPECT_THROW(load("\3\0\0\0abcde"s).SerialUnicodeString(units), std::out_of_range);
    EXPECT_THROW(load("\xFF\xFF\xFF\xFF"s).SerialCont(numbers), std::out_of_range);
}

TEST(BitMemStream, PacksMessages) {
    PBProto::PBMsgHeartbeatRequest request;
    request.set_key(5);
    BitMemStream message(false), outer(false);
    message.WirtePB(request);
    ActionGeneric packed, unpacked;
    packed.Set(message);
    // The size is in bits: 4 bytes of length and the 2 bytes 08 05 of the message.
    EXPECT_EQ(packed.Size(), 6 * 8);
    packed.Pack(outer);
    BitMemStream received(true);
    received.LoadBytes(outer.Content());
    unpacked.Unpack(received);
    request.Clear();
    EXPECT_TRUE(unpacked.Get().ReadPB(request));
    EXPECT_EQ(request.key(), 5);
}

TEST(BitMemStream, HasRoomForOneByteLess) {
    BitMemStream stream(false, 8);
    EXPECT_EQ(stream.BufferLengthR(), 4);
    std::string bytes = "abcd";
    // Four bytes are refused, while the three below fit. Reset has to make the stream usable after
    // the error.
    EXPECT_THROW(stream.SerialMemoryStream(bytes), std::out_of_range);
    stream.Reset();
    stream.ReadFromString("ab\xE9");
    EXPECT_EQ(stream.Length(), 3);
    // A byte beyond ASCII becomes a question mark in the text.
    EXPECT_EQ(stream.WirteToString(), "ab?");
    stream.Invert();
    EXPECT_EQ(stream.GetPos(), 4);
    stream.Invert();
    EXPECT_EQ(stream.GetPos(), 3);
    stream.IncreaseBufferIfNecessary(6);
    // The same four bytes that were refused above fit once the buffer has grown.
    stream.SerialMemoryStream(bytes);
    EXPECT_EQ(stream.Buffer().size(), 22u);
}

TEST(BitSet, ReadsFromAStream) {
    BitMemStream stream(true);
    stream.LoadBytes("\1\0\0\x80\2"s);
    // The lowest bit of each byte comes first: 0x80 in byte 3 is bit 31, and 2 in byte 4 is bit
    // 33.
    BitSet bits(40);
    stream.ReadBits(bits);
    EXPECT_TRUE(bits.Get(0) && bits.Get(31) && bits.Get(33));
    EXPECT_FALSE(bits.Get(1) || bits.Get(32) || bits.AllCleared());

    BitSet shorter(8);
    shorter.Set(0);
    EXPECT_EQ(bits, shorter) << "only what both have counts";
    BitSet shared = shorter;
    // A copy shares its bits, so flipping it clears bit 0 of shorter as well.
    shared.Flip();
    EXPECT_FALSE(shorter.Get(0));
    // Only the new bits 8 to 11 take the given value. The copy keeps its size of 8.
    shorter.ResizeNoReset(12, true);
    EXPECT_TRUE(shorter.Get(11) && shorter.Get(1) && !shorter.Get(0));
    EXPECT_EQ(shared.Size(), 8u);
    EXPECT_THROW(shared.Get(8), std::out_of_range);

    BitSet all(8);
    all.SetAll();
    EXPECT_TRUE(all.AllSet());
    shared &= all;
    // After the flip only bit 0 is clear. The and with all ones changes nothing, and the xor turns
    // it round, so only bit 0 is set.
    shared ^= all;
    EXPECT_TRUE(shared.Get(0) && !shared.Get(1));
    all.Resize(0);
    EXPECT_FALSE(all.AllSet() || all.AllCleared());
    // An empty set has no bits in common with another, so the two count as equal.
    EXPECT_EQ(all, shared);
}

TEST(SafeQueue, HoldsOneItemLessThanItHasSlots) {
    SafeQueue<int> queue(3);
    int item = 0;
    EXPECT_TRUE(queue.Push(1) && queue.Push(2));
    EXPECT_FALSE(queue.HasIdle() || queue.Push(3));
    EXPECT_TRUE(queue.Pop(item) && queue.Push(3));
    std::vector<int> items;
    EXPECT_TRUE(queue.PopAll(items));
    EXPECT_EQ(items, (std::vector{2, 3}));
    EXPECT_FALSE(queue.PopAll(items) || queue.Pop(item));
    // A failed Pop leaves the item as it was, here the 1 from before.
    EXPECT_EQ(item, 1);
}

TEST(XjNet, UsesActionsAgain) {
    XjNet net;
    auto action = net.GetActionGeneric();
    const ActionGeneric* const known = action.get();
    BitMemStream message(false);
    message.ReadFromString("hello");
    action->Set(message);
    // The size is in bits: 32 for the length and 5 * 8 for hello. A returned action has to drop
    // the 40.
    EXPECT_EQ(action->Size(), 72u);
    net.ReturnActionGeneric(std::move(action));
    action = net.GetActionGeneric();
    EXPECT_EQ(action.get(), known);
    EXPECT_EQ(action->Size(), 32u) << "empty";
}
