/*
 * Turns microphone samples into message files and moves them to and from the web server.
 * StopRecording encodes what Speak has gathered, writes the file and uploads it, and the
 * recording's delegate hears one code for the whole chain. Requests get a number from Noted and
 * stay in m_calls until Poll erases them. A played message is watched by CheckPlaying, which Poll
 * calls, since the speaker itself reports no end.
 */
#include "client/platform/android/PhoneFile.h"
#include "client/platform/voice/DesktopVoice.h"
#include "engine/audio/SoundFile.h"
#include "engine/base/Address.h"
#include "engine/base/Json.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"

// Messages: recorded into a file, kept by the web server under a name of its own, and played again.
namespace Ombrin {

namespace {

// These must agree with the table in VoiceMessages.cpp, which chooses the next step by them.
constexpr int TooShort = 4103, OnlyRecorded = 32775;
// Half a second, counted in samples.
constexpr std::size_t Shortest = VoicePacket::Frequency / 2;
constexpr double LongestWait = 20;
// In bytes: minutes.
constexpr std::int64_t LargestMessage = 4 << 20;

std::string AddressOf(const std::string& path) {
    return PhoneAnswers("voices")["messages"].Text() + path;
}

engine::Ref<engine::AudioClip> Open(const std::string& path) {
    // A file that cannot be read is handed on as empty bytes; callers test the clip for null.
    return engine::AudioClip::FromFile(engine::ReadFile(path).value_or(""), path);
}

}

int DesktopVoice::StartRecording(const std::string& path, engine::Delegate<void(const Recording&)> done) {
    if (!m_microphone)
        m_microphone = engine::Microphone::Open(VoicePacket::Frequency);
    if (!m_microphone || m_recording)
        return Failed;
    m_recording = Running{path, std::move(done), {}};
    return 0;
}

int DesktopVoice::StopRecording() {
    if (!m_recording)
        return Failed;
    // Taken out first, so that the delegate may already begin another recording.
    const Running recording = *std::exchange(m_recording, {});
    const std::string bytes =
        recording.samples.size() < Shortest
            ? std::string()
            : engine::MakeOgg(recording.samples, VoicePacket::Frequency, 1, engine::OggKind::Opus);
    // No bytes means too short or not encoded, and gives TooShort; a file that cannot be written
    // gives Failed. The delegate hears it before this method returns, and the 0 only says that
    // there was a recording to stop.
    if (bytes.empty() || !engine::ReplaceFile(recording.path, bytes)) {
        recording.done(Recording{bytes.empty() ? TooShort : Failed, {}, recording.path});
        return 0;
    }
    // A failed upload becomes OnlyRecorded: the file is still at its path, and GMEManager uploads
    // it once more from there.
    const auto kept = [recording](int code, const std::string& fileId) {
        recording.done(Recording{code == 0 ? 0 : OnlyRecorded, fileId, recording.path});
    };
    Upload(recording.path, DoneWith(kept));
    return 0;
}

engine::Web::Callback DesktopVoice::Noted(engine::Web::Callback done) {
    // The number is taken when the callback is made, not when it runs, so right after Noted
    // m_lastCall is the number of this request.
    return [this, number = ++m_lastCall, done = std::move(done)](const engine::WebResult& result) {
        m_answered.push_back(number);
        done(result);
    };
}

void DesktopVoice::Start(engine::WebRequest request, engine::Web::Callback done) {
    request.timeout = LongestWait;
    // Noted has to come before the next line, which files the call under the number it has just
    // taken.
    engine::Web::Callback noted = Noted(std::move(done));
    m_calls[m_lastCall] = engine::Web::Start(std::move(request), std::move(noted));
}

void DesktopVoice::Upload(const std::string& path, DoneWith done) {
    std::string bytes = engine::ReadFile(path).value_or("");
    // The name is made from the content, so the same bytes get the same name and a repeated upload
    // goes to the same address.
    const std::string fileId = engine::Md5Of(bytes) + ".ogg";
    Start({.address = AddressOf("/files/" + fileId),
           .method = "PUT",
           .body = std::move(bytes),
           .contentType = "audio/ogg"},
          [done, fileId](const engine::WebResult& result) { done(result.IsFine() ? 0 : Failed, fileId); });
}

void DesktopVoice::Download(const std::string& fileId, const std::string& path, Done done) {
    engine::Web::Callback noted =
        Noted([done](const engine::WebResult& result) { done(result.IsFine() ? 0 : Failed); });
    engine::FileDownload file{.address = AddressOf("/files/" + engine::EncodeComponent(fileId)), .path = path};
    file.timeout = LongestWait;
    file.largest = LargestMessage;
    m_calls[m_lastCall] = engine::Web::Download(std::move(file), std::move(noted));
}

void DesktopVoice::SpeechToText(const std::string& fileId, const std::string& language, DoneWith done) {
    Start({.address = AddressOf("/speech_to_text?file=" + engine::EncodeComponent(fileId) +
                                "&language=" + engine::EncodeComponent(language))},
          [done](const engine::WebResult& result) {
              // An answer that is not JSON counts as failed even if the request went well.
              // Otherwise the server's own code is passed on, which may also be an error.
              const auto answer = engine::Json::Parse(result.body);
              if (!result.IsFine() || !answer)
                  done(Failed, "");
              else
                  done(static_cast<int>((*answer)["code"].Integer()), (*answer)["text"].Text());
          });
}

void DesktopVoice::Play(const std::string& path, Done ended) {
    m_playEnded = std::move(ended);
    const engine::Ref<engine::AudioClip> clip = Open(path);
    engine::AudioSource& speaker = Speaker(m_messageSpeaker, "Voice message");
    speaker.SetClip(clip);
    speaker.Play();
    // Without a clip the end is reported at once as Failed. The exchange empties m_playEnded, so
    // CheckPlaying does not report a second end with 0.
    if (!clip)
        std::exchange(m_playEnded, nullptr)(Failed);
}

int DesktopVoice::StopPlaying() {
    if (!m_playEnded)
        return Failed;
    // The end is not reported here: the next Poll finds the speaker silent, and CheckPlaying calls
    // the delegate with 0.
    m_messageSpeaker->Stop();
    return 0;
}

void DesktopVoice::CheckPlaying() {
    // Emptied before the call, so the delegate may start the next message.
    if (m_playEnded && !(m_messageSpeaker && m_messageSpeaker->IsPlaying()))
        std::exchange(m_playEnded, nullptr)(0);
}

int DesktopVoice::Milliseconds(const std::string& path) {
    const engine::Ref<engine::AudioClip> clip = Open(path);
    // The length is in seconds: 2.5 gives 2500.
    return clip ? static_cast<int>(clip->Length() * 1000) : 0;
}

}
