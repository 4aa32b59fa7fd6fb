/*
 * Passes speech between the members of a room. The listening thread accepts sockets and keeps the
 * members; what a socket receives goes to Take, which lets a member in or passes his speech on.
 * The members, their rooms and their readers are shared between these threads under m_lock.
 */
#include "devserver/voice/VoiceRelay.h"

#include "engine/base/Log.h"

// The thread is the last member of the class, so all that Listen uses exists before it starts.
VoiceRelay::VoiceRelay(std::string app, std::string key, int port)
    : m_app(std::move(app)), m_key(std::move(key)), m_listener(port), m_thread([this] { Listen(); }) {}

VoiceRelay::~VoiceRelay() {
    m_isEnding = true;
    // Listen sees the flag once its current Accept returns, which waits no longer than Patience.
    m_thread.join();
    // The members are taken out under the lock but closed without it, as a Take that is still
    // running needs the lock to finish.
    const auto members = [this] {
        const std::lock_guard guard(m_lock);
        return std::exchange(m_members, {});
    }();
    for (const auto& member : members)
        member->socket.Close();
}

void VoiceRelay::Listen() {
    constexpr engine::milliseconds Patience{100};
    while (!m_isEnding) {
        auto member = std::make_shared<Member>();
        // The callbacks hold the member weakly: it owns the socket that they belong to, and a
        // shared pointer would keep both alive in a circle.
        const std::weak_ptr<Member> guest = member;
        auto socket = m_listener.Accept(Patience, {.received =
                                                       [this, guest](std::string_view bytes) {
                                                           if (const auto from = guest.lock())
                                                               Take(*from, bytes);
                                                       },
                                                   .ended =
                                                       [guest](engine::SocketState) {
                                                           if (const auto from = guest.lock())
                                                               from->isGone = true;
                                                       }});
        const std::lock_guard guard(m_lock);
        // Happens in each round, with or without a new socket, so who is gone stays for about one
        // Patience at most.
        std::erase_if(m_members, [](const auto& each) { return each->isGone.load(); });
        if (socket) {
            member->socket = std::move(*socket);
            member->isGreeted = true;
            m_members.push_back(std::move(member));
            m_greeted.notify_all();
        }
    }
}

void VoiceRelay::Take(Member& from, std::string_view bytes) {
    std::unique_lock guard(m_lock);
    // Bytes can arrive before Listen has stored the socket, and LetIn needs it for the reply.
    m_greeted.wait(guard, [&] { return from.isGreeted; });
    from.reader.Add(bytes);
    while (const auto packet = from.reader.Next()) {
        if (packet->kind == Packet::Kind::Enter)
            LetIn(from, *packet);
        else if (packet->kind == Packet::Kind::Speech && !from.room.empty())
            PassOn(from, *packet);
    }
}

void VoiceRelay::LetIn(Member& member, const Packet& packet) const {
    // The content is the room, a line break and the proof: "lobby\nabc" gives end 5, the room
    // "lobby" and the proof "abc". Without a line break the whole content counts as the room and
    // the entry is refused.
    const std::size_t end = packet.content.rfind('\n');
    const std::string room = packet.content.substr(0, end);
    const bool isKnown =
        end != std::string::npos && packet.content.substr(end + 1) == Packet::Proof(m_app, packet.name, room, m_key);
    // Who is refused keeps the room he had, if any.
    if (isKnown) {
        member.name = packet.name;
        member.room = room;
    }
    engine::LogInfo("{0} {1} the voice room {2}", packet.name, isKnown ? "enters" : "is refused at", room);
    member.socket.Send(Packet{isKnown ? Packet::Kind::Entered : Packet::Kind::Refused, packet.name,
                              isKnown ? room : "the key is wrong"}
                           .Encode());
}

void VoiceRelay::PassOn(const Member& from, const Packet& packet) {
    // The name is the one he entered with, whatever this packet says. It is encoded once for all
    // listeners.
    const std::string bytes = Packet{packet.kind, from.name, packet.content}.Encode();
    // What a slow listener has not taken yet is enough for him.
    constexpr std::size_t MostUnsent = 64 * 1024;
    for (const auto& member : m_members) {
        // Runs with m_lock held by Take. Who has 64 KiB or more waiting misses this packet; it is
        // not kept for later.
        if (member.get() != &from && member->room == from.room && !member->isGone && member->socket.Unsent() < MostUnsent)
            member->socket.Send(bytes);
    }
}
