/*
 * Moves the player between rooms with two pairs of fields: the room and state that are wanted, and
 * those that are current. The service holds one room at a time, so EnterRoom leaves the old one,
 * notes the wish and returns; OnExitRoom then picks the wish up and enters. OnEnterRoom makes the
 * wanted pair current, and ApplyJoinState sets microphone and speaker from the current state.
 */
#include "client/platform/voice/GMEManager.h"
#include "client/platform/voice/VoiceService.h"
#include "engine/base/Log.h"

namespace gcloud_voice {

using engine::Bind;
using engine::LogInfo;
using Ombrin::VoiceService;
using enum GRealTimeVoiceState;

namespace {

// OnExitRoom uses this to tell a waiting wish from none, as RealTimeVoiceOther is the value of no
// wish.
bool IsJoined(GRealTimeVoiceState state) {
    return state == JoinTeamRoomState || state == AudienceJoinGuildRoomState || state == AnchorJoinGuildRoomState;
}

}

void GMEManager::EnterRoom(const std::string& roomId, GRealTimeVoiceState state) {
    if (!m_isInited || roomId.empty())
        return;
    const bool isElsewhere = !m_roomId.empty();
    if (isElsewhere)
        ExitRoom();
    // Stored after ExitRoom, which clears both; in the other order the wish would be lost and
    // OnExitRoom would enter nothing.
    m_wantJoinRoomId = roomId;
    m_wantJoinState = state;
    // OnExitRoom goes on.
    if (isElsewhere)
        return;
    LogInfo("Enter Room");
    VoiceService::Get().EnterRoom(roomId, Bind<&GMEManager::OnEnterRoom>(this));
}

void GMEManager::OnEnterRoom(int result, const std::string& error) {
    LogInfo("EnterRoom {0}", result);
    if (result != 0) {
        engine::LogError("EnterRoom Failed err={0},{1}", result, error);
        return;
    }
    // The wish becomes the current room and is emptied in one step, so a later exit does not enter
    // it again.
    m_roomId = std::exchange(m_wantJoinRoomId, {});
    m_curJoinState = std::exchange(m_wantJoinState, RealTimeVoiceOther);
    ApplyJoinState();
}

int GMEManager::ExitRoom() {
    // A plain exit also gives up a waiting room, so OnExitRoom stays outside.
    m_wantJoinRoomId.clear();
    m_wantJoinState = RealTimeVoiceOther;
    return m_isInited ? VoiceService::Get().ExitRoom(Bind<&GMEManager::OnExitRoom>(this)) : VoiceService::Failed;
}

void GMEManager::OnExitRoom() {
    // Has to be empty before EnterRoom below, which would otherwise take the player for still
    // being elsewhere and leave again.
    m_roomId.clear();
    m_curJoinState = RealTimeVoiceOther;
    m_forbiddedMembers.clear();
    ApplyJoinState();
    // The argument is a copy because EnterRoom writes to m_wantJoinRoomId while it still uses the
    // id it was given.
    if (IsJoined(m_wantJoinState))
        EnterRoom(std::string(m_wantJoinRoomId), m_wantJoinState);
}

// Listeners of a guild hear and say nothing; without a room both are off.
void GMEManager::ApplyJoinState() {
    EnableMic(m_curJoinState == JoinTeamRoomState || m_curJoinState == AnchorJoinGuildRoomState);
    EnableSpeaker(IsJoined(m_curJoinState));
}

void GMEManager::SwitchRoom(const std::string& roomId, GRealTimeVoiceState state) {
    if (!m_isInited)
        return;
    const int code = VoiceService::Get().SwitchRoom(roomId);
    if (code == VoiceService::InRoomAlready) {
        LogInfo("just in the room or switching");
    } else if (code == 0) {
        // Taken over as soon as the service accepts the request; OnEnterRoom is not called for a
        // switch.
        m_roomId = roomId;
        m_curJoinState = state;
    }
}

bool GMEManager::IsInRoom() const {
    return m_isInited && VoiceService::Get().IsInRoom();
}

void GMEManager::EnableMic(bool on) {
    if (m_isInited)
        VoiceService::Get().EnableMic(on);
}

void GMEManager::EnableSpeaker(bool on) {
    if (m_isInited)
        VoiceService::Get().EnableSpeaker(on);
}

int GMEManager::ForbidMemberVoice(const std::string& openId, bool forbid) {
    if (!m_isInited)
        return VoiceService::Failed;
    // The set only answers IsMemberVoiceForbidded; the silence itself is the service's work.
    if (forbid)
        m_forbiddedMembers.insert(openId);
    else
        m_forbiddedMembers.erase(openId);
    VoiceService::Get().BlockMember(openId, forbid);
    return 0;
}

// The service counts to 200.
void GMEManager::SetSpeakVolume(int volume) {
    // 50 becomes 100, which DesktopVoice plays at factor 1; 100 becomes 200, twice as loud.
    if (m_isInited)
        VoiceService::Get().SetSpeakerVolume(volume * 2);
}

void GMEManager::SetMicVolume(int volume) {
    if (m_isInited)
        VoiceService::Get().SetMicVolume(volume * 2);
}

int GMEManager::GetSpeakerVolume() const {
    // Halved to undo the doubling: the service's 100 is reported as 50. Without a session it is 0,
    // not an error code.
    return m_isInited ? VoiceService::Get().SpeakerVolume() / 2 : 0;
}

int GMEManager::GetMicVolume() const {
    return m_isInited ? VoiceService::Get().MicVolume() / 2 : 0;
}

}
