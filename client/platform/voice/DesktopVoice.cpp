/*
 * Carries room speech over one socket, driven by Poll. The socket's callbacks only write into a
 * locked Inbox; Poll takes the connection, the packets and the end out of it and acts on them, so
 * the shared state is changed there and not in a callback. EnterRoom connects, Poll then asks for
 * the wanted room, and the server's Entered packet turns m_wanted into m_room. From then on Speak
 * sends microphone samples in packets of a fixed size, while received speech goes into the
 * RoomSound that the room's speaker plays.
 */
#include "client/platform/voice/DesktopVoice.h"

#include "client/platform/android/PhoneFile.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Ombrin {

using engine::Samples;

// What the connection brings, until the next frame takes it.
struct DesktopVoice::Inbox {
    // Guards the reader and both flags, which the socket's callbacks write and Poll reads.
    std::mutex lock;
    VoicePacketReader reader;
    bool isConnected = false, hasEnded = false;
};

DesktopVoice::~DesktopVoice() {
    m_socket.Close();
}

bool DesktopVoice::Exists() const {
    // An empty address under "rooms" means that there is no voice service here, and GMEManager
    // then skips Init.
    return !PhoneAnswers("voices")["rooms"].Text().empty();
}

int DesktopVoice::Init(const std::string& appId, const std::string& userId, const std::string& authKey) {
    m_app = appId;
    m_user = userId;
    m_key = authKey;
    return 0;
}

// The delegates for entering, leaving, recording and playing are dropped without being called, so
// a caller must not wait for them after this.
void DesktopVoice::Uninit() {
    m_socket.Close();
    m_inbox.reset();
    m_room.clear();
    m_wanted.clear();
    m_entered = nullptr;
    m_left.clear();
    m_sound->Clear();
    EnableSpeaker(false);
    m_isMicOn = false;
    m_microphone.reset();
    m_recording.reset();
    m_playEnded = nullptr;
    if (m_messageSpeaker)
        m_messageSpeaker->Stop();
    m_calls.clear();
}

void DesktopVoice::EnterRoom(const std::string& roomId, DoneWith entered) {
    m_entered = std::move(entered);
    m_wanted = roomId;
    m_inbox = std::make_shared<Inbox>();
    // The callbacks hold the inbox by shared pointer and not this object. One that comes late,
    // after ExitRoom or another EnterRoom, fills an old inbox that Poll does not read any more.
    const auto change = [inbox = m_inbox](auto what) {
        const std::lock_guard guard(inbox->lock);
        what(*inbox);
    };
    const std::string address = PhoneAnswers("voices")["rooms"].Text();
    // Without a colon rfind gives npos, which is cut to the size: the whole address is then the
    // host and the port text is empty. "voice:7000" gives colon 5, host "voice" and port 7000. A
    // port that cannot be read becomes 0.
    const std::size_t colon = std::min(address.rfind(':'), address.size());
    const auto port = engine::ParseInteger(std::string_view(address).substr(std::min(colon + 1, address.size())));
    m_socket.Connect(address.substr(0, colon), static_cast<int>(port.value_or(0)),
                     {.connected = [change] { change([](Inbox& inbox) { inbox.isConnected = true; }); },
                      .received = [change](std::string_view bytes) {
                          change([&](Inbox& inbox) { inbox.reader.Add(bytes); });
                      },
                      .ended = [change](engine::SocketState) { change([](Inbox& inbox) { inbox.hasEnded = true; }); }});
}

void DesktopVoice::Ask(const std::string& room) {
    const std::string proof = VoicePacket::Proof(m_app, m_user, room, m_key);
    // The content is the room and the proof with a line break between them; the user goes in the
    // packet's name.
    m_socket.Send(VoicePacket{VoicePacket::Kind::Enter, m_user, room + '\n' + proof}.Encode());
}

int DesktopVoice::ExitRoom(engine::Delegate<void()> left) {
    m_socket.Close();
    m_inbox.reset();
    m_room.clear();
    m_sound->Clear();
    // Queued for the next Poll and not called here, so the caller has finished its own work before
    // it hears that the room is left.
    m_left.push_back(std::move(left));
    return 0;
}

int DesktopVoice::SwitchRoom(const std::string& roomId) {
    if (m_room.empty())
        return Failed;
    // A filled m_wanted means that an earlier request still waits for its answer, so a second
    // switch is turned away until then.
    if (roomId == m_room || !m_wanted.empty())
        return InRoomAlready;
    // The connection stays, and m_room keeps the old room until Entered arrives. A refusal closes
    // the connection, so the old room is lost too.
    m_wanted = roomId;
    m_sound->Clear();
    Ask(roomId);
    return 0;
}

void DesktopVoice::Poll() {
    // The list is taken out first: a delegate that calls ExitRoom adds to a fresh list, heard in
    // the next Poll, and does not disturb this loop.
    for (const auto& left : std::exchange(m_left, {}))
        left();
    // This copy keeps the inbox alive while Hear may reset m_inbox.
    if (const std::shared_ptr<Inbox> inbox = m_inbox) {
        std::vector<VoicePacket> packets;
        bool isNew, hasEnded;
        {
            // Held only while things are taken out, so the socket's callbacks do not wait for the
            // packets to be handled.
            const std::lock_guard guard(inbox->lock);
            isNew = std::exchange(inbox->isConnected, false);
            hasEnded = inbox->hasEnded;
            while (auto packet = inbox->reader.Next())
                packets.push_back(std::move(*packet));
        }
        if (isNew)
            Ask(m_wanted);
        for (const VoicePacket& packet : packets)
            Hear(packet);
        // The end comes after the packets, so a refusal that arrived just before it is reported
        // with the server's own reason. That refusal has reset m_inbox already, and the comparison
        // then keeps the loss from being reported as well.
        if (hasEnded && m_inbox == inbox)
            Refuse("the connection is lost");
    }
    Speak();
    CheckPlaying();
    // Answered calls are erased here and not in their own callbacks, which would destroy a call
    // while it delivers its answer.
    for (const int call : std::exchange(m_answered, {}))
        m_calls.erase(call);
}

void DesktopVoice::Hear(const VoicePacket& packet) {
    using enum VoicePacket::Kind;
    if (packet.kind == Speech) {
        // The division drops an odd last byte: 641 bytes give 320 samples.
        Samples samples(packet.content.size() / sizeof(std::int16_t));
        std::copy_n(packet.content.data(), samples.size() * sizeof(std::int16_t), reinterpret_cast<char*>(samples.data()));
        m_sound->Add(packet.name, std::move(samples));
    } else if (packet.kind == Entered) {
        // Emptying m_wanted allows the next SwitchRoom, and a filled m_room lets Speak send.
        m_room = std::exchange(m_wanted, {});
        if (const DoneWith entered = std::exchange(m_entered, nullptr))
            entered(0, "");
    } else if (packet.kind == Refused) {
        Refuse(packet.content);
    }
}

void DesktopVoice::Refuse(const std::string& reason) {
    m_socket.Close();
    m_inbox.reset();
    m_room.clear();
    m_wanted.clear();
    // Taken out before it is called, so the delegate may call EnterRoom and set a new one. It is
    // null when the refusal answers a switch or ends a room already entered; then there is only
    // the warning.
    if (const DoneWith entered = std::exchange(m_entered, nullptr))
        entered(Failed, reason);
    else
        engine::LogWarning("The voice room is left: {0}", reason);
}

void DesktopVoice::SetPaused(bool isPaused) {
    m_isPaused = isPaused;
    // Passes the stored wish again, which stops the speaker on a pause and starts it afterwards if
    // it was on.
    EnableSpeaker(m_isSpeakerOn);
}

void DesktopVoice::Speak() {
    const bool speaks = m_isMicOn && !m_room.empty() && !m_isPaused;
    // A recording needs the microphone even outside a room; with neither use it is closed, and the
    // samples left over are forgotten.
    if (!speaks && !m_recording) {
        m_microphone.reset();
        m_unsent.clear();
        return;
    }
    if (!m_microphone)
        m_microphone = engine::Microphone::Open(VoicePacket::Frequency);
    if (!m_microphone) {
        m_isMicOn = false;
        return engine::LogWarning("There is no microphone");
    }
    Samples said = m_microphone->Read();
    // The volume is in percent and the product is an int: 20000 at 200 gives 40000, which is cut
    // to 32767 instead of wrapping to a negative sample.
    for (std::int16_t& sample : said)
        sample = static_cast<std::int16_t>(std::clamp(sample * m_micVolume / 100, -32768, 32767));
    if (m_recording)
        m_recording->samples.insert(m_recording->samples.end(), said.begin(), said.end());
    if (!speaks)
        return;
    m_unsent.insert(m_unsent.end(), said.begin(), said.end());
    std::size_t sent = 0;
    // Only full packets go out; the rest waits for the next Poll. If a packet held 320 samples,
    // 700 waiting ones would give two packets and leave 60.
    for (; m_unsent.size() - sent >= VoicePacket::SamplesInPacket; sent += VoicePacket::SamplesInPacket) {
        const auto* const bytes = reinterpret_cast<const char*>(m_unsent.data() + sent);
        m_socket.Send(VoicePacket{VoicePacket::Kind::Speech, m_user,
                                  {bytes, VoicePacket::SamplesInPacket * sizeof(std::int16_t)}}
                          .Encode());
    }
    m_unsent.erase(m_unsent.begin(), m_unsent.begin() + static_cast<std::ptrdiff_t>(sent));
}

engine::AudioSource& DesktopVoice::Speaker(engine::Ref<engine::AudioSource>& speaker, const char* name) {
    // Made on first use and kept across scenes. It ignores the engine's pause, which is why
    // EnableSpeaker looks at m_isPaused itself.
    if (!speaker) {
        const engine::Ref<engine::Object> object = engine::Object::Create(name);
        object->Persist();
        speaker = object->AddComponent<engine::AudioSource>();
        speaker->SetIgnoresPause(true);
    }
    return *speaker;
}

void DesktopVoice::EnableSpeaker(bool on) {
    m_isSpeakerOn = on;
    if (on && !m_isPaused)
        Speaker(m_roomSpeaker, "Voices").Play(RoomSound::Listen(m_sound));
    else if (m_roomSpeaker)
        m_roomSpeaker->Stop();
}

void DesktopVoice::SetSpeakerVolume(int volume) {
    m_speakerVolume = volume;
    m_sound->SetVolume(static_cast<float>(volume) / 100);
}

}
