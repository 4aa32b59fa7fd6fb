/*
 * Moves messages between the socket and the game through queues, with one worker thread in the
 * middle. Received bytes become bodies in OnReceiveData, packages in DecodeNext and handler calls
 * in OnFrameUpdate; frames to send wait in their own queue for SendNext. A counter wakes the
 * worker whenever a queue may have gained something. The weight of all undispatched messages is
 * tracked, and it switches receiving off and on again.
 */
#include "client/net/pipeline/MessageProcessHelper.h"

namespace Ombrin::Net {

namespace {

// The smallest message takes memory too.
std::size_t WeightOf(const MessageDataBlock& body) {
    // Added when a body is queued and subtracted when its package is taken, so the body must keep
    // its size in between, or m_waiting drifts.
    return sizeof(MessagePackage) + body.Buffer.size();
}

}

void MessageProcessHelper::EncryptBuff(std::string& bytes, std::size_t position, std::size_t length) {
    if (version != 1 || s_EncryptKey.empty())
        return;
    // Each result feeds the next byte. With a one-byte key of 0x01, the bytes 0x10 0x20 become
    // 0x11 and then 0x11 ^ 0x20 ^ 0x01 = 0x30.
    char running = 0;
    for (std::size_t i = 0; i < length; ++i) {
        char& byte = bytes.at(position + i);
        running = static_cast<char>(running ^ byte ^ s_EncryptKey[i % s_EncryptKey.size()]);
        byte = running;
    }
}

MessageProcessHelper::MessageProcessHelper(TcpClient& client, MessageProtocal& protocal,
                                           const MessageDataFactory& handlers)
    : m_tcpClient(client), m_messageProtocal(protocal), m_handlers(handlers), m_parseThread([this] { Work(); }) {}

void MessageProcessHelper::StopWorker() {
    // Set before the wake, or the worker could look, find no end and go back to sleep, and the
    // join would never return.
    m_isEnding = true;
    WakeWorker();
    if (m_parseThread.joinable())
        m_parseThread.join();
}

void MessageProcessHelper::WakeWorker() {
    ++m_calls;
    m_calls.notify_one();
}

void MessageProcessHelper::Work() {
    // Who calls after this look is not waited for.
    for (int seen = m_calls; !m_isEnding; seen = m_calls) {
        // Each lane has its turn, whatever the other did.
        while (!m_isEnding && (DecodeNext() | SendNext())) {
        }
        // If seen is 5 and a Send has made the counter 6 since, this returns at once instead of
        // sleeping past the new frame.
        m_calls.wait(seen);
    }
}

void MessageProcessHelper::Send(MessageDataBlock frame) {
    // Queued before the counter changes, so that a worker woken by the change finds the frame.
    m_sendPackageData.Enqueue(std::move(frame));
    WakeWorker();
}

bool MessageProcessHelper::SendNext() {
    // Held until the bytes are handed over, so that once ClearData returns no older frame is still
    // between queue and socket.
    const std::lock_guard lock(_packageSendLock);
    std::optional<MessageDataBlock> frame = m_sendPackageData.Dequeue();
    if (!frame)
        return false;
    m_tcpClient.SendData(frame->Buffer);
    MessageDataPool::ReclaimDataBlock(std::move(*frame));
    return true;
}

bool MessageProcessHelper::OnReceiveData(std::string_view bytes) {
    const std::lock_guard lock(_packageRecvLock);
    const bool areFrames = m_messageProtocal.ReceiveData(bytes, [this](MessageDataBlock body) {
        m_waiting += WeightOf(body);
        m_receivePackageData.Enqueue(std::move(body));
    });
    // The exchange lets only the first crossing of the limit call SetReceiving, not each message
    // after it.
    if (m_waiting > MostWaiting && !std::exchange(m_isHeldBack, true))
        m_tcpClient.SetReceiving(false);
    WakeWorker();
    return areFrames;
}

bool MessageProcessHelper::DecodeNext() {
    // Held while decoding too: a body in neither queue would make IsDrained true too early and
    // would slip past ClearData.
    const std::lock_guard lock(_packageRecvLock);
    std::optional<MessageDataBlock> body = m_receivePackageData.Dequeue();
    if (!body)
        return false;
    m_receivePackage.Enqueue(m_handlers.DeserializeMessageData(std::move(*body)));
    return true;
}

std::optional<MessagePackage> MessageProcessHelper::TakePackage() {
    const std::lock_guard lock(_packageRecvLock);
    std::optional<MessagePackage> package = m_receivePackage.Dequeue();
    if (package)
        m_waiting -= WeightOf(package->block);
    GoOnReceiving();
    return package;
}

void MessageProcessHelper::GoOnReceiving() {
    // Receiving stops above 8 MB and resumes only below 4 MB, so that it does not flip with every
    // message around one limit.
    if (m_waiting < MostWaiting / 2 && std::exchange(m_isHeldBack, false))
        m_tcpClient.SetReceiving(true);
}

void MessageProcessHelper::OnFrameUpdate(const NetReceiveDelegate& watcher) {
    // The loop counts from 0 to this number inclusive: 40 allows 41 messages, and a negative
    // setting still allows one.
    const int last = std::max<int>(s_FrameDisCount, 0);
    // What a new connection brings waits until somebody knows of it.
    for (int count = 0; count <= last && m_tcpClient.IsConnected(); ++count) {
        // The lane's lock is free again once the package is out, so a handler may itself call
        // ClearData.
        std::optional<MessagePackage> package = TakePackage();
        if (!package)
            return;
        watcher(package->block.MessageId);
        m_handlers.DispatcherMessageData(*package);
        // Only now, since the raw handler has been reading this very buffer.
        MessageDataPool::ReclaimDataBlock(std::move(package->block));
    }
}

bool MessageProcessHelper::IsDrained() const {
    const std::lock_guard lock(_packageRecvLock);
    return m_receivePackageData.Count() == 0 && m_receivePackage.Count() == 0;
}

void MessageProcessHelper::ClearData() {
    {
        const std::lock_guard lock(_packageRecvLock);
        m_messageProtocal.DropPartialMessage();
        m_receivePackageData.Clear();
        m_receivePackage.Clear();
        m_waiting = 0;
        // With nothing waiting, a connection that was held back may receive again.
        GoOnReceiving();
    }
    const std::lock_guard lock(_packageSendLock);
    m_sendPackageData.Clear();
}

void MessageProcessHelper::EndConnection() {
    {
        const std::lock_guard lock(_packageRecvLock);
        m_messageProtocal.Clear();
    }
    ClearData();
}

}
