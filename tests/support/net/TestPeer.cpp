/*
 * Plays the server's side of a connection with plain blocking calls: Accept takes the client,
 * ReceiveRequest reads one framed message, and Response builds a frame to send. StepUntil is the
 * counterpart for the client, running engine frames until a condition holds. Both sides give up
 * after the same patience and then report a failure.
 */
#include "tests/support/net/TestPeer.h"

#include <thread>

#include <gtest/gtest.h>

#include "client/net/codec/FrameHeads.h"
#include "engine/frame/Frame.h"

using namespace std::chrono_literals;
using namespace Ombrin::Net;

// Long enough for a busy machine.
constexpr engine::milliseconds Patience = 20s;

void TestPeer::Accept() {
    auto next = m_listener.Accept(Patience);
    ASSERT_TRUE(next) << "nobody came";
    m_socket = std::move(*next);
}

std::string TestPeer::Receive(std::size_t count) {
    std::string bytes(count, '\0');
    std::size_t received = 0;
    // A stream may deliver a message in pieces, so reading goes on until all is there. If nothing
    // more comes, the test fails and the part that did arrive is returned.
    while (received < count) {
        const std::size_t more = m_socket.Receive(bytes.data() + received, count - received, Patience);
        if (more == 0)
            break;
        received += more;
    }
    EXPECT_EQ(received, count);
    return bytes.substr(0, received);
}

std::pair<std::int32_t, std::string> TestPeer::ReceiveRequest() {
    const std::string head = Receive(HEAD_UP_TOTAL_SIZE);
    if (head.size() < HEAD_UP_TOTAL_SIZE)
        return {};
    const auto length = MessageUtils::Read<std::int32_t>(head, RequestHead::LengthAt);
    // The length in the head counts the head as well, so only the rest is still to be read.
    return {MessageUtils::Read<std::int32_t>(head, RequestHead::IdAt),
            Receive(static_cast<std::size_t>(length) - HEAD_UP_TOTAL_SIZE)};
}

bool TestPeer::IsLeft() {
    char byte;
    // Zero bytes are not proof enough; the socket must also have lost its connection.
    return m_socket.Receive(&byte, 1, Patience) == 0 && !m_socket.IsConnected();
}

std::string TestPeer::Response(std::int32_t id, std::string_view body) {
    std::string frame;
    MessageUtils::Append(frame, static_cast<std::int32_t>(HEAD_DOWN_TOTAL_SIZE + body.size()));
    MessageUtils::Append(frame, id);
    return frame.append(body);
}

bool StepUntil(const std::function<bool()>& isSo) {
    const auto end = std::chrono::steady_clock::now() + Patience;
    // What is already so takes no frame at all.
    while (!isSo()) {
        // The limit is in real time, since the frames below do not move the game's clock.
        if (std::chrono::steady_clock::now() > end) {
            ADD_FAILURE() << "this never happens";
            return false;
        }
        engine::Frame::Step(0);
        std::this_thread::yield();
    }
    return true;
}
