/*
 * Turns commands into enciphered frames on a pipe and takes incoming frames apart again. Connect
 * has to succeed before UpdateMsg reads anything, since only it raises m_readyForNewMsg.
 * Connecting, reading and sending each run inside Try, so a standard exception thrown there ends
 * in Disconnect. That drops the pipe and then tells the owner through OnConnectionBroken.
 */
#include "client/platform/lobby/NamedPipeClient.h"

namespace QQGameMsg {

namespace {

constexpr std::string_view PipePath = R"(\\.\PIPE\QQGAME)";
constexpr std::string_view Hello = "HELLO QQGAME";
constexpr std::uint32_t CheckBits = 0x12345678;
constexpr std::size_t HeaderSize = 12, CommandSize = 8;
constexpr std::uint32_t SmallestBody = 16, LargestBody = 65536;

// Low byte first: 0x12345678 is appended as 78 56 34 12.
void AddWord(std::string& bytes, std::uint32_t word) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes += static_cast<char>(word >> shift);
}

// The caller makes sure that four bytes follow `at`. The cast to an unsigned byte keeps values
// from 0x80 up from spreading their sign over the word.
std::uint32_t WordAt(std::string_view bytes, std::size_t at) {
    std::uint32_t word = 0;
    for (std::size_t i = 4; i > 0; --i)
        word = word << 8 | static_cast<std::uint8_t>(bytes[at + i - 1]);
    return word;
}

}

bool NamedPipeClient::Try(const std::function<void()>& step) {
    try {
        step();
        return true;
    } catch (const std::exception&) {
        Disconnect();
        return false;
    }
}

bool NamedPipeClient::Connect(const std::string& pipeName, std::chrono::milliseconds limit) {
    return Try([&] {
        m_pipe = m_open(std::string(PipePath) + pipeName, limit);
        // With no pipe opened, Disconnect finds nothing to close, so the caller gets false without
        // OnConnectionBroken. A hello that fails does call it.
        if (!m_pipe)
            throw std::runtime_error("管道连接失败");
        Send(Hello);
        m_readyForNewMsg = true;
    });
}

void NamedPipeClient::Disconnect() {
    m_readyForNewMsg = false;
    if (!m_pipe)
        return;
    // Reset before the callback, which thus sees IsConnected() as false. A second Disconnect does
    // nothing.
    m_pipe.reset();
    OnConnectionBroken();
}

void NamedPipeClient::UpdateMsg() {
    if (!m_readyForNewMsg)
        return;
    Try([this] {
        if (m_pipe->Available() == 0)
            return;
        // Its handler may ask for the next one.
        m_readyForNewMsg = false;
        // The handler runs in here, so an exception it throws also ends the link. It may
        // disconnect as well, hence the question afterwards.
        ReadMsg();
        m_readyForNewMsg = IsConnected();
    });
}

void NamedPipeClient::ReadMsg() {
    const std::string header = m_pipe->Read(HeaderSize);
    const std::uint32_t length = WordAt(header, 0), check = WordAt(header, 4);
    // Checked before the body is read, which bounds that read. A length of 16 needs the check
    // 0x12345668, or 0 for none.
    if (length < SmallestBody || length > LargestBody || (check != 0 && check != (length ^ CheckBits)))
        throw std::runtime_error("接收到的加密数据错误！");
    const std::string body = m_crypter.Decrypt(m_pipe->Read(length));
    // The size test must come first, because the subtraction would wrap round for a body under 8
    // bytes. A body of 20 bytes can hold at most 12 bytes of data.
    if (body.size() < CommandSize || WordAt(body, 4) > body.size() - CommandSize)
        throw std::runtime_error("解密后的数据格式错误！");
    OnReceiveMsg(static_cast<std::int32_t>(WordAt(body, 0)), body.substr(CommandSize, WordAt(body, 4)));
}

void NamedPipeClient::SendMsg(std::int32_t command, std::string_view data) {
    if (!IsConnected())
        return;
    std::string body;
    AddWord(body, static_cast<std::uint32_t>(command));
    AddWord(body, static_cast<std::uint32_t>(data.size()));
    body += data;
    AddWord(body, 0);
    Try([&] { Send(body); });
}

void NamedPipeClient::Send(std::string_view body) {
    const std::string enciphered = m_crypter.Encrypt(body);
    const auto length = static_cast<std::uint32_t>(enciphered.size());
    std::string frame;
    AddWord(frame, length);
    AddWord(frame, length ^ CheckBits);
    AddWord(frame, 0);
    m_pipe->Write(frame + enciphered);
}

}
