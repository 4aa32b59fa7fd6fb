/*
 * Tests how messages become frames and how a stream of bytes is cut into messages again. Requests
 * carry a head with a counter, while answers start with a length and an id; the length counts the
 * whole frame in both. The codec keeps unfinished bytes and the counter between calls, so the
 * order of calls matters within a test. Byte order helpers and the pool of buffers follow at the
 * end.
 */
#include "client/net/codec/MessageProtocal.h"
#include "engine/base/Service.h"
#include "schema/protocol/core.pb.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using namespace Ombrin::Net;
using testing::ElementsAre;

namespace {

// The length is passed in rather than computed, so that wrong ones can be made. A right one is 8
// plus the body, such as 11 for "abc".
std::string Response(std::int32_t length, std::int32_t id, std::string_view body = {}) {
    std::string frame;
    MessageUtils::Append(frame, length);
    MessageUtils::Append(frame, id);
    return frame.append(body);
}

// What the codec makes of these reads, as "id:body" texts.
struct Receiver {
    MessageProtocal codec;
    std::vector<std::string> messages;

    // Gives back the codec's answer: false means that the stream cannot be read any further.
    bool operator()(std::string_view bytes) {
        return codec.ReceiveData(bytes, [this](const MessageDataBlock& body) {
            messages.push_back(std::to_string(body.MessageId) + ":" + body.Buffer);
        });
    }
};

}

TEST(MessageProtocal, WritesTheHeadThatServersExpect) {
    MessageProtocal codec;
    MessageProtocal::s_MsgRandom = 1234;
    codec.SetMsgCount(7);
    using namespace std::string_literals;
    // After the byte 02 come 1234 as D2 04, the counter 7, the length 15 and the id. The length is
    // 13 for the head plus 2. The body is a literal of its own, because \x00 would take the a and
    // b after it as hex digits.
    EXPECT_EQ(codec.EncodeMessage(65553, "ab")->Buffer, "\x02\xD2\x04\x07\x00\x0F\x00\x00\x00\x11\x00\x01\x00"s + "ab");
    // No body at all, and the next counter.
    EXPECT_EQ(codec.EncodeMessage(65553, "")->Buffer, "\x02\xD2\x04\x08\x00\x0D\x00\x00\x00\x11\x00\x01\x00"s);
    PBProto::PBMsgHeartbeatRequest request;
    request.set_key(5);
    EXPECT_EQ(codec.EncodeMessage(65553, request)->Buffer.substr(HEAD_UP_TOTAL_SIZE), "\x08\x05");
}

TEST(MessageProtocal, CountsTo30000) {
    MessageProtocal codec;
    codec.SetMsgCount(29999);
    // The counter stands at offset 3, after one byte and the random number. 30000 is still used,
    // then it starts again at 0.
    for (const int expected : {29999, 30000, 0, 1})
        EXPECT_EQ(MessageUtils::Read<std::uint16_t>(codec.EncodeMessage(1, "")->Buffer, 3), expected);
}

TEST(MessageProtocal, RefusesARequestThatNoServerTakes) {
    MessageProtocal codec;
    const std::string largest(MessageProtocal::SEND_BUFFER_SIZE - HEAD_UP_TOTAL_SIZE, 'x');
    EXPECT_FALSE(codec.EncodeMessage(1, largest + "x"));
    const auto frame = codec.EncodeMessage(1, largest);
    ASSERT_TRUE(frame);
    EXPECT_EQ(MessageUtils::Read<std::uint16_t>(frame->Buffer, 3), 0) << "the refused one is not counted";
}

TEST(MessageProtocal, CutsFramesHoweverTheyArrive) {
    const std::string stream = Response(11, 5, "abc") + Response(8, 6) + Response(9, 7, "d");
    // Cuts the 28 bytes into pieces of 1 up to 28, so even the length field arrives in parts, and
    // at the end three frames come at once.
    for (std::size_t piece = 1; piece <= stream.size(); ++piece) {
        Receiver receive;
        for (std::size_t at = 0; at < stream.size(); at += piece)
            EXPECT_TRUE(receive(std::string_view(stream).substr(at, piece)));
        EXPECT_THAT(receive.messages, ElementsAre("5:abc", "6:", "7:d")) << piece;
    }
}

TEST(MessageProtocal, TakesTheLargestFrameTogetherWithTheNext) {
    constexpr auto Largest = static_cast<std::int32_t>(MessageProtocal::RECV_BUFFER_SIZE);
    const std::string frame = Response(Largest, 5, std::string(Largest - 8, 'x'));
    Receiver receive;
    EXPECT_TRUE(receive(frame.substr(0, 60000)));
    // Both reads together hold 8 bytes more than the receive buffer's size, and neither frame may
    // be lost.
    EXPECT_TRUE(receive(frame.substr(60000) + Response(8, 6)));
    EXPECT_EQ(receive.messages.size(), 2u);
}

TEST(MessageProtocal, StopsWhereNoFrameCanBe) {
    // A length below 8 cannot hold the length and the id. The frame before it is still delivered,
    // the one after it is not.
    for (const std::int32_t length : {7, 0, -1, INT_MIN}) {
        Receiver receive;
        EXPECT_FALSE(receive(Response(8, 5) + Response(length, 6) + Response(8, 7)));
        EXPECT_THAT(receive.messages, ElementsAre("5:")) << length;
        // Even a good frame is refused from now on, until Clear forgets the broken stream.
        EXPECT_FALSE(receive(Response(8, 8)));
        receive.codec.Clear();
        EXPECT_TRUE(receive(Response(8, 9)));
    }
    Receiver receive;
    // The head alone is enough for the error; no body has arrived yet.
    EXPECT_THROW(receive(Response(65537, 5)), std::length_error);
}

TEST(MessageUtils, KnowBothByteOrders) {
    std::string buffer(6, '.');
    // The inner call writes 4 bytes and returns offset 4, where the short goes; the result is the
    // next free offset, 6.
    EXPECT_EQ(MessageUtils::writeShortToBuffer(buffer, 0x0102, MessageUtils::writeIntToBuffer(buffer, -2, 0)), 6u);
    EXPECT_EQ(buffer, "\xFE\xFF\xFF\xFF\2\1");
    EXPECT_EQ(MessageUtils::readInt32FromBuffer(buffer, 0), -2);
    std::stringstream stream;
    MessageUtils::writeIntToStream(stream, 0x01020304);
    MessageUtils::DATA_BIG_ENDIAN = true;
    MessageUtils::writeIntToStream(stream, 0x01020304);
    // Puts the byte order back. Otherwise the first read below would see 4 3 2 1 as 0x04030201.
    engine::EndServices();
    EXPECT_EQ(stream.str(), "\4\3\2\1\1\2\3\4");
    EXPECT_EQ(MessageUtils::readInt32FromStream(stream), 0x01020304);
    EXPECT_EQ(MessageUtils::readInt32FromNetwork(stream), 0x01020304);
    EXPECT_EQ(MessageUtils::readShortFromStream(stream), 0) << "the end";
    EXPECT_EQ(MessageUtils::BytesToStuct<std::uint16_t>(MessageUtils::StructToBytes(std::uint16_t(7))), 7);
    EXPECT_FALSE(MessageUtils::BytesToStuct<std::uint16_t>("x"));
}

TEST(MessageDataPool, KeepsThirtyBuffers) {
    std::vector<MessageDataBlock> blocks;
    // Asks for 40 buffers, more than the pool holds, so it also empties the pool. Reused buffers
    // are known by their capacity.
    const auto countLarge = [&] {
        blocks.clear();
        for (int i = 0; i < 40; ++i)
            blocks.push_back(MessageDataPool::ApplyDataBlock(i, ""));
        return std::count_if(blocks.begin(), blocks.end(), [](const auto& b) { return b.Buffer.capacity() >= 1000; });
    };
    // Drains what earlier tests may have left. Then 31 are returned and only 30 come back.
    countLarge();
    for (int i = 0; i < 31; ++i)
        MessageDataPool::ReclaimDataBlock({i, std::string(1000, 'x')});
    EXPECT_EQ(countLarge(), 30);
    EXPECT_TRUE(blocks.front().Buffer.empty());
}
