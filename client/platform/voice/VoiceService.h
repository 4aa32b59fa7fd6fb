#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// The service that carries voices between players: rooms to talk in, and messages to keep. Codes are 0 for success.
// Answers come in Poll, on the main thread. While none is installed there are no voices.
class VoiceService : public Neighbour<VoiceService> {
public:
    using Done = engine::Delegate<void(int code)>;
    using DoneWith = engine::Delegate<void(int code, const std::string& text)>;

    static constexpr int Failed = -1, InRoomAlready = 1002;

    virtual bool Exists() const { return false; }
    virtual int Init(const std::string& /*appId*/, const std::string& /*userId*/, const std::string& /*authKey*/) {
        return Failed;
    }
    virtual void Uninit() {}
    virtual void Poll() {}
    virtual void SetPaused(bool /*isPaused*/) {}

    // One room at a time.
    virtual void EnterRoom(const std::string& /*roomId*/, DoneWith /*entered*/) {}
    virtual int ExitRoom(engine::Delegate<void()> /*left*/) { return Failed; }
    virtual int SwitchRoom(const std::string& /*roomId*/) { return Failed; }
    virtual bool IsInRoom() { return false; }
    virtual void EnableMic(bool /*on*/) {}
    virtual void EnableSpeaker(bool /*on*/) {}
    virtual void BlockMember(const std::string& /*userId*/, bool /*block*/) {}
    // 0 to 200.
    virtual void SetSpeakerVolume(int /*volume*/) {}
    virtual void SetMicVolume(int /*volume*/) {}
    virtual int SpeakerVolume() { return 0; }
    virtual int MicVolume() { return 0; }

    // A message is recorded into a file until it is stopped, and kept by the service, which gives its id. The codes of a
    // recording stand in VoiceMessages.cpp.
    struct Recording {
        int code = 0;
        std::string fileId, path;
    };
    virtual int StartRecording(const std::string& /*path*/, engine::Delegate<void(const Recording&)> /*done*/) {
        return Failed;
    }
    virtual int StopRecording() { return Failed; }
    virtual void CancelRecording() {}
    virtual void Upload(const std::string& /*path*/, DoneWith /*done*/) {}
    virtual void Download(const std::string& /*fileId*/, const std::string& /*path*/, Done /*done*/) {}
    virtual void SpeechToText(const std::string& /*fileId*/, const std::string& /*language*/, DoneWith /*done*/) {}
    // A play that is stopped reports its end too.
    virtual void Play(const std::string& /*path*/, Done /*ended*/) {}
    virtual int StopPlaying() { return Failed; }
    virtual int Milliseconds(const std::string& /*path*/) { return 0; }
};

}
