/*
 * Leads a voice message from the button to the scripts and back to the ear. When a recording ends,
 * its code is looked up in a table that says whether to upload the file again, ask for its text or
 * stop. The request for the text ends in OnSpeechToText, whether it succeeded or not. For playing,
 * the file is downloaded first and then given to the service. m_recordFlag and m_isPlaying hold
 * what is going on, and the service's answers or the calls here reset them.
 */
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/voice/GMEManager.h"
#include "client/platform/voice/VoiceManager.h"
#include "client/platform/voice/VoiceService.h"
#include "engine/base/Log.h"

namespace gcloud_voice {

using engine::Bind;
using engine::LogError;
using engine::LogInfo;
using Ombrin::CallLuaMethodManager;
using Ombrin::VoiceService;

namespace {

// How a recording ends, and what comes next.
enum class Next { Nothing, Upload, Convert };
// One row of the table: the service's code, the line for the log, and the step that follows.
struct RecordingEnd {
    int code;
    const char* text;
    Next next;
};
// The row for 32775 has only a local file, so it needs the upload first; those for 0 and 32777
// have a file id and go straight to the text.
constexpr RecordingEnd Ends[] = {
    {0, "流式录制成功 ", Next::Convert},
    {-1, "流式录制失败:流式正在录制中", Next::Nothing},
    {4103, "流式录制:录制时长太短", Next::Nothing},
    {32775, "流式录制:上传和翻译失败但是录音成功", Next::Upload},
    {32777, "流式录制:翻译失败但是录音和上传成功", Next::Convert},
};

// What the scripts are told of a message.
enum SpeechStatus { WithText = 6, WithoutText = 7 };

}

int GMEManager::StartRecording() {
    if (!m_isInited)
        return VoiceService::Failed;
    const auto done = [this](const VoiceService::Recording& recording) {
        for (const RecordingEnd& end : Ends) {
            if (end.code != recording.code)
                continue;
            LogInfo("{0}", end.text);
            if (end.next == Next::Upload)
                UploadFile(recording.path);
            else if (end.next == Next::Convert)
                SpeechToText(recording.fileId, recording.path);
            return;
        }
        // Reached only by a code without a row in the table, since a matching row returns.
        LogError("流式录制:失败 {0}", recording.code);
    };
    // The name is fixed, so a new recording replaces the file of the one before.
    const int code = VoiceService::Get().StartRecording(m_voiceDirectory + "/recordTemp.silk", Bind(this, done));
    LogInfo("开始录制:流式 {0}", code);
    // The scene is silenced and the scripts are told only once the service has really begun.
    if (code == 0) {
        SetRecordFlag(true);
        CallLuaMethodManager::BeginRecording();
    }
    return code;
}

void GMEManager::SetRecordFlag(bool isRecording) {
    // The exchange gives the old value, so the sound is switched only on a change. Uninit can
    // therefore pass false without a recording and leave the scene's sound alone.
    if (std::exchange(m_recordFlag, isRecording) != isRecording)
        Ombrin::Common::VoiceManager::SwitchAudio(!isRecording);
}

int GMEManager::StopRecording() {
    // Reset before the service is asked, so the scene is heard again even if stopping fails.
    SetRecordFlag(false);
    const int code = m_isInited ? VoiceService::Get().StopRecording() : VoiceService::Failed;
    LogInfo("停止录制: {0}", code);
    return code;
}

void GMEManager::CancelRecording() {
    SetRecordFlag(false);
    if (m_isInited)
        VoiceService::Get().CancelRecording();
}

void GMEManager::UploadFile(const std::string& path) {
    LogInfo("开始上传");
    const auto done = [this, path](int code, const std::string& fileId) {
        if (code != 0) {
            LogError("上传失败{0}", code);
            return;
        }
        LogInfo("上传成功 {0}", fileId);
        SpeechToText(fileId, path);
    };
    VoiceService::Get().Upload(path, Bind(this, done));
}

void GMEManager::SpeechToText(const std::string& fileId, const std::string& path) {
    // Whole seconds, rounded down: 2900 milliseconds give 2. The length is taken from the local
    // file and kept for the scripts until the answer comes.
    const int seconds = VoiceService::Get().Milliseconds(path) / 1000;
    const auto done = [fileId, seconds](int code, const std::string& text) {
        if (code == 0)
            LogInfo("转换成功 {0} {1} {2}", fileId, text, seconds);
        else
            LogError("转换失败{0}", code);
        // The message can be sent without its text.
        CallLuaMethodManager::OnSpeechToText(code == 0 ? WithText : WithoutText, fileId, seconds,
                                             code == 0 ? text : std::string());
    };
    VoiceService::Get().SpeechToText(fileId, m_speechLanguage, Bind(this, done));
}

void GMEManager::PlayReocrdFile(const std::string& fileId) {
    if (!m_isInited)
        return;
    LogInfo("正在下载 {0}", fileId);
    // A number for each download keeps a new file from replacing one that is still being fetched
    // or played.
    const std::string path = m_voiceDirectory + "/" + std::to_string(m_downloads++) + ".silk_down";
    const auto done = [this, path](int code) {
        if (code != 0) {
            LogError("下载失败{0}", code);
            return;
        }
        LogInfo("下载成功");
        PlayFile(path);
    };
    VoiceService::Get().Download(fileId, path, Bind(this, done));
}

void GMEManager::PlayFile(const std::string& path) {
    LogInfo("开始播放 {0}", path);
    // The request only stops the message that plays; its own file is not played. m_isPlaying stays
    // true until the service reports the end.
    if (m_isPlaying) {
        VoiceService::Get().StopPlaying();
        return;
    }
    // Set before Play, because Play reports an unreadable file at once. In the other order the
    // flag would stay true after that report, and the next request would only try to stop.
    m_isPlaying = true;
    const auto ended = [this](int code) {
        m_isPlaying = false;
        if (code != 0)
            LogError("播放失败{0}", code);
    };
    VoiceService::Get().Play(path, Bind(this, ended));
}

int GMEManager::StopPlayReocrdFile() {
    return m_isInited && m_isPlaying ? VoiceService::Get().StopPlaying() : VoiceService::Failed;
}

}
