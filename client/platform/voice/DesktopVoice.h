/*
 * Holds the state that rooms and messages share on a desktop. One microphone serves live speech
 * and a recording at the same time, while the room and a played message have a speaker each. Most
 * calls only note a wish or begin a request; Poll has to run regularly for speech to move, for a
 * message's end to be noticed and for answered web calls to be released.
 */
#pragma once

#include "client/platform/voice/VoiceService.h"
#include "client/platform/voice/rooms/RoomSound.h"
#include "client/platform/voice/rooms/VoicePacket.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Microphone.h"
#include "engine/socket/Socket.h"
#include "engine/web/Web.h"

namespace Ombrin {

// Voices on a desktop: rooms on the server of "voices" in phone.json, messages as files on its web server.
class DesktopVoice final : public VoiceService {
public:
    ~DesktopVoice() override;

    bool Exists() const override;
    int Init(const std::string& appId, const std::string& userId, const std::string& authKey) override;
    void Uninit() override;
    void Poll() override;
    void SetPaused(bool isPaused) override;

    void EnterRoom(const std::string& roomId, DoneWith entered) override;
    int ExitRoom(engine::Delegate<void()> left) override;
    int SwitchRoom(const std::string& roomId) override;
    bool IsInRoom() override { return !m_room.empty(); }
    // Takes effect in the next Poll, where Speak opens or closes the microphone.
    void EnableMic(bool on) override { m_isMicOn = on; }
    void EnableSpeaker(bool on) override;
    void BlockMember(const std::string& userId, bool block) override { m_sound->Block(userId, block); }
    void SetSpeakerVolume(int volume) override;
    void SetMicVolume(int volume) override { m_micVolume = volume; }
    int SpeakerVolume() override { return m_speakerVolume; }
    int MicVolume() override { return m_micVolume; }

    // VoiceFiles.cpp
    int StartRecording(const std::string& path, engine::Delegate<void(const Recording&)> done) override;
    int StopRecording() override;
    // The samples are dropped and the recording's delegate is not called.
    void CancelRecording() override { m_recording.reset(); }
    void Upload(const std::string& path, DoneWith done) override;
    void Download(const std::string& fileId, const std::string& path, Done done) override;
    void SpeechToText(const std::string& fileId, const std::string& language, DoneWith done) override;
    void Play(const std::string& path, Done ended) override;
    int StopPlaying() override;
    int Milliseconds(const std::string& path) override;

private:
    // Defined in DesktopVoice.cpp; a shared pointer can hold the incomplete type here.
    struct Inbox;
    // A recording in progress: where it will be written, who hears of it, and the samples so far.
    struct Running {
        std::string path;
        engine::Delegate<void(const Recording&)> done;
        engine::Samples samples;
    };

    void Ask(const std::string& room);
    void Hear(const VoicePacket& packet);
    void Refuse(const std::string& reason);
    void Speak();
    void CheckPlaying();
    void Start(engine::WebRequest request, engine::Web::Callback done);
    // Remembers the request until its answer was heard.
    engine::Web::Callback Noted(engine::Web::Callback done);
    engine::AudioSource& Speaker(engine::Ref<engine::AudioSource>& speaker, const char* name);

    std::string m_app, m_user, m_key;
    engine::Socket m_socket;
    std::shared_ptr<Inbox> m_inbox;
    // m_room is the room the server has confirmed, m_wanted the one asked for. During a switch
    // both are filled.
    std::string m_room, m_wanted;
    DoneWith m_entered;
    std::vector<engine::Delegate<void()>> m_left;

    std::shared_ptr<RoomSound> m_sound = std::make_shared<RoomSound>();
    engine::Ref<engine::AudioSource> m_roomSpeaker, m_messageSpeaker;
    int m_speakerVolume = 100, m_micVolume = 100;

    std::unique_ptr<engine::Microphone> m_microphone;
    bool m_isMicOn = false, m_isSpeakerOn = false, m_isPaused = false;
    // Samples that do not fill a packet yet.
    engine::Samples m_unsent;

    std::optional<Running> m_recording;
    // Set from Play until the end is reported, so it also tells whether a message is playing.
    Done m_playEnded;
    // Web requests by the number that Noted gave them, kept until they are answered. Poll erases
    // the numbers gathered in m_answered.
    std::map<int, engine::WebCall> m_calls;
    int m_lastCall = 0;
    std::vector<int> m_answered;
};

}
