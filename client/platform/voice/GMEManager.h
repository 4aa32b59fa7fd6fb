#pragma once

#include "engine/object/Object.h"

namespace gcloud_voice {

// How a player is in a room. None but the first three are.
enum class GRealTimeVoiceState {
    JoinTeamRoomState = 1,
    AudienceJoinGuildRoomState = 2,
    AnchorJoinGuildRoomState = 3,
    QuitRoomState = 4,
    RealTimeVoiceOther = 5,
};

// What players say to one another: in the room of their team or guild, and as messages. Without a voice service nothing
// happens, and results are -1.
class GMEManager final : public engine::Component {
public:
    static GMEManager& instance();

    // For the account that is logged in; another one begins anew.
    void Init();
    void Uninit();

    // VoiceRooms.cpp. A room that the player is in is left first.
    void EnterRoom(const std::string& roomId, GRealTimeVoiceState state);
    void JoinTeamRoom(const std::string& roomId) { EnterRoom(roomId, GRealTimeVoiceState::JoinTeamRoomState); }
    void AudienceJoinGuildRoom(const std::string& roomId) {
        EnterRoom(roomId, GRealTimeVoiceState::AudienceJoinGuildRoomState);
    }
    void AnchorJoinGuildRoom(const std::string& roomId) {
        EnterRoom(roomId, GRealTimeVoiceState::AnchorJoinGuildRoomState);
    }
    void SwitchRoom(const std::string& roomId, GRealTimeVoiceState state);
    int ExitRoom();
    bool IsInRoom() const;
    void EnableMic(bool on);
    void EnableSpeaker(bool on);
    // Until the room is left.
    int ForbidMemberVoice(const std::string& openId, bool forbid);
    bool IsMemberVoiceForbidded(const std::string& openId) const { return m_forbiddedMembers.contains(openId); }
    // 0 to 100.
    void SetSpeakVolume(int volume);
    void SetMicVolume(int volume);
    int GetSpeakerVolume() const;
    int GetMicVolume() const;

    // VoiceMessages.cpp. The scripts hear that a recording begins, and get the message when it is kept.
    int StartRecording();
    int StopRecording();
    void CancelRecording();
    bool IsSpeaking() const { return m_recordFlag; }
    // A second request stops what plays.
    void PlayReocrdFile(const std::string& fileId);
    int StopPlayReocrdFile();

    void EachFrame() override;
    void PauseChanged(bool isPaused) override;
    void FocusChanged(bool hasFocus) override;
    void Destroyed() override { Uninit(); }

private:
    void OnEnterRoom(int result, const std::string& error);
    void OnExitRoom();
    void ApplyJoinState();
    void SetRecordFlag(bool isRecording);
    void UploadFile(const std::string& path);
    void SpeechToText(const std::string& fileId, const std::string& path);
    void PlayFile(const std::string& path);

    bool m_isInited = false;
    // By its voice id, which comes with the login.
    std::int32_t m_account = 0;
    std::string m_voiceDirectory;
    std::string m_speechLanguage;

    std::string m_roomId, m_wantJoinRoomId;
    GRealTimeVoiceState m_curJoinState = GRealTimeVoiceState::RealTimeVoiceOther;
    GRealTimeVoiceState m_wantJoinState = GRealTimeVoiceState::RealTimeVoiceOther;
    std::set<std::string> m_forbiddedMembers;

    bool m_recordFlag = false;
    bool m_isPlaying = false;
    int m_downloads = 0;

    static inline engine::Ref<GMEManager> m_instance;
};

}
