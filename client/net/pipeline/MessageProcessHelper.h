#pragma once

#include <atomic>
#include <thread>

#include "client/core/base/ThreadSafeQueue.h"
#include "client/net/codec/MessageProtocal.h"
#include "client/net/link/TcpClient.h"
#include "client/net/pipeline/MessageDataFactory.h"
#include "engine/base/Setting.h"

namespace Ombrin::Net {

// Carries messages between the main thread and the connection, each direction in a lane of its own and in order:
//
//     receiving   the socket thread cuts frames | the worker decodes them | the main thread dispatches them
//     sending     the main thread encodes frames | the worker sends them
//
// The worker sleeps while there is nothing to do.
class MessageProcessHelper {
public:
    // A frame dispatches one message more than this; the rest waits. The device's settings set it.
    static inline engine::Setting<int> s_FrameDisCount{40};

    // How many bytes of messages may wait for the game. Then the server has to wait too, until half of them are gone.
    static constexpr std::size_t MostWaiting = 8 << 20;

    // Scrambles bytes where they stand. Only version 1 of the protocol does, with a key that the server has too.
    static inline engine::Setting<int> version{2};
    static inline engine::Setting<std::string> s_EncryptKey;
    static void EncryptBuff(std::string& bytes, std::size_t position, std::size_t length);

    MessageProcessHelper(TcpClient& client, MessageProtocal& protocal, const MessageDataFactory& handlers);
    ~MessageProcessHelper() { StopWorker(); }
    // Before the connection goes. What arrives later stays where it is.
    void StopWorker();

    // Sending.
    void Send(MessageDataBlock frame);

    // Receiving. The first runs on the socket thread and says whether the bytes are frames.
    bool OnReceiveData(std::string_view bytes);
    void OnFrameUpdate(const NetReceiveDelegate& watcher);
    int receivePackageCount() const { return m_receivePackage.Count(); }
    int receivePackageDataCount() const { return m_receivePackageData.Count(); }
    // Everything that came has been dispatched.
    bool IsDrained() const;

    // Any thread. What was on its way before goes no further.
    void ClearData();
    // The same for a connection that is over.
    void EndConnection();

private:
    void Work();
    std::optional<MessagePackage> TakePackage();
    // Unless too much still waits. The caller holds the lane's lock.
    void GoOnReceiving();
    bool DecodeNext();
    bool SendNext();
    void WakeWorker();

    TcpClient& m_tcpClient;
    MessageProtocal& m_messageProtocal;
    const MessageDataFactory& m_handlers;

    // Each lane's lock is held while something moves along it.
    mutable std::mutex _packageRecvLock;
    ThreadSafeQueue<std::optional<MessageDataBlock>> m_receivePackageData;
    ThreadSafeQueue<std::optional<MessagePackage>> m_receivePackage;
    // What both hold, as it counts towards the most.
    std::size_t m_waiting = 0;
    bool m_isHeldBack = false;

    std::mutex _packageSendLock;
    ThreadSafeQueue<std::optional<MessageDataBlock>> m_sendPackageData;

    std::atomic<bool> m_isEnding = false;
    // Changes whenever there is something to do.
    std::atomic<int> m_calls = 0;
    std::thread m_parseThread;
};

}
