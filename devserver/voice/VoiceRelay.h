#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "client/platform/voice/rooms/VoicePacket.h"
#include "engine/socket/Socket.h"

// The rooms in which players talk: everybody hears all others of his room. Who doesn't know the key is refused.
class VoiceRelay {
public:
    // Port 0 takes any that is free.
    VoiceRelay(std::string app, std::string key, int port = 0);
    ~VoiceRelay();

    int Port() const { return m_listener.Port(); }

private:
    using Packet = Ombrin::VoicePacket;
    // Lives until the listening thread has seen its end.
    struct Member {
        engine::Socket socket;
        Ombrin::VoicePacketReader reader;
        std::string name, room;
        std::atomic<bool> isGone = false;
        // Its socket is there.
        bool isGreeted = false;
    };

    void Listen();
    void Take(Member& from, std::string_view bytes);
    void LetIn(Member& member, const Packet& packet) const;
    void PassOn(const Member& from, const Packet& packet);

    std::string m_app, m_key;
    engine::Listener m_listener;
    std::atomic<bool> m_isEnding = false;
    std::mutex m_lock;
    std::condition_variable m_greeted;
    std::vector<std::shared_ptr<Member>> m_members;
    std::thread m_thread;
};
