#include "client/platform/voice/GMEManager.h"
#include "client/platform/voice/VoiceService.h"
#include "engine/base/Log.h"

namespace gcloud_voice {

using engine::Bind;
using engine::LogInfo;
using Ombrin::VoiceService;
using enum GRealTimeVoiceState;

namespace {

bool IsJoined(GRealTimeVoiceState state) {
    return state == JoinTeamRoomState || state == AudienceJoinGuildRoomState || state == AnchorJoinGuildRoomState;
}

}

void GMEManager::EnterRoom(const std::string& roomId, GRealTimeVoiceState state) {
    if (!mIsInited || roomId.empty())
        return;
    const bool isElsewhere = !mRoomId.empty();
    if (isElsewhere)
        ExitRoom();
    mWantJoinRoomId = roomId;
    mWantJoinState = state;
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
    mRoomId = std::exchange(mWantJoinRoomId, {});
    mCurJoinState = std::exchange(mWantJoinState, RealTimeVoiceOther);
    ApplyJoinState();
}

int GMEManager::ExitRoom() {
    mWantJoinRoomId.clear();
    mWantJoinState = RealTimeVoiceOther;
    return mIsInited ? VoiceService::Get().ExitRoom(Bind<&GMEManager::OnExitRoom>(this)) : VoiceService::Failed;
}

void GMEManager::OnExitRoom() {
    mRoomId.clear();
    mCurJoinState = RealTimeVoiceOther;
    mForbiddedMembers.clear();
    ApplyJoinState();
    if (IsJoined(mWantJoinState))
        EnterRoom(std::string(mWantJoinRoomId), mWantJoinState);
}

// Listeners of a guild hear and say nothing; without a room both are off.
void GMEManager::ApplyJoinState() {
    EnableMic(mCurJoinState == JoinTeamRoomState || mCurJoinState == AnchorJoinGuildRoomState);
    EnableSpeaker(IsJoined(mCurJoinState));
}

void GMEManager::SwitchRoom(const std::string& roomId, GRealTimeVoiceState state) {
    if (!mIsInited)
        return;
    const int code = VoiceService::Get().SwitchRoom(roomId);
    if (code == VoiceService::InRoomAlready) {
        LogInfo("just in the room or switching");
    } else if (code == 0) {
        mRoomId = roomId;
        mCurJoinState = state;
    }
}

bool GMEManager::IsInRoom() const {
    return mIsInited && VoiceService::Get().IsInRoom();
}

void GMEManager::EnableMic(bool on) {
    if (mIsInited)
        VoiceService::Get().EnableMic(on);
}

void GMEManager::EnableSpeaker(bool on) {
    if (mIsInited)
        VoiceService::Get().EnableSpeaker(on);
}

int GMEManager::ForbidMemberVoice(const std::string& openId, bool forbid) {
    if (!mIsInited)
        return VoiceService::Failed;
    if (forbid)
        mForbiddedMembers.insert(openId);
    else
        mForbiddedMembers.erase(openId);
    VoiceService::Get().BlockMember(openId, forbid);
    return 0;
}

// The service counts to 200.
void GMEManager::SetSpeakVolume(int volume) {
    if (mIsInited)
        VoiceService::Get().SetSpeakerVolume(volume * 2);
}

void GMEManager::SetMicVolume(int volume) {
    if (mIsInited)
        VoiceService::Get().SetMicVolume(volume * 2);
}

int GMEManager::GetSpeakerVolume() const {
    return mIsInited ? VoiceService::Get().SpeakerVolume() / 2 : 0;
}

int GMEManager::GetMicVolume() const {
    return mIsInited ? VoiceService::Get().MicVolume() / 2 : 0;
}

}
