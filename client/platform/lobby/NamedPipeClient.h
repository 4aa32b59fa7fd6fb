#pragma once

#include <chrono>
#include <functional>
#include <memory>

#include "client/platform/lobby/Crypter.h"

namespace QQGameMsg {

// An open pipe of the system. What fails, or takes longer than five seconds, throws the reason.
class Pipe {
public:
    virtual ~Pipe() = default;
    // Bytes that can be read by now.
    virtual std::size_t Available() = 0;
    // Exactly so many.
    virtual std::string Read(std::size_t length) = 0;
    virtual void Write(std::string_view bytes) = 0;
};

// None when the pipe does not appear within the time.
using OpenPipe = std::function<std::unique_ptr<Pipe>(const std::string& path, std::chrono::milliseconds limit)>;

// Messages between the game and the lobby. Each is a command and its data, enciphered, in one frame:
//
//     length of the body, that again with some bits turned as a check, 0      three little-endian words
//     command, length of the data, the data, and 0 when we send it            the body, before it is enciphered
//
// Whatever fails breaks the link for good.
class NamedPipeClient {
public:
    // That lobby and game share.
    static inline std::string Key = "ZORBLETUNMIXAFVYDKHW";

    std::function<void(std::int32_t command, const std::string& data)> OnReceiveMsg;
    std::function<void()> OnConnectionBroken;

    explicit NamedPipeClient(OpenPipe open, std::string_view key = Key) : m_open(std::move(open)), m_crypter(key) {}

    // Opens the pipe and says hello.
    bool Connect(const std::string& pipeName, std::chrono::milliseconds limit);
    // Once a frame: takes one message, if there is one.
    void UpdateMsg();
    void SendMsg(std::int32_t command, std::string_view data = {});
    void Disconnect();
    bool IsConnected() const { return m_pipe != nullptr; }

private:
    void Send(std::string_view body);
    void ReadMsg();
    // Runs the step, and ends the link when it fails.
    bool Try(const std::function<void()>& step);

    OpenPipe m_open;
    Crypter m_crypter;
    std::unique_ptr<Pipe> m_pipe;
    bool m_readyForNewMsg = false;
};

}
