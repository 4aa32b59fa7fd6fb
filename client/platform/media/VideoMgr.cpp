#include "client/platform/media/VideoMgr.h"

#include "client/core/neighbours/WorldServices.h"
#include "client/platform/media/SoundManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "engine/graphics/Graphics.h"

namespace Ombrin {

using engine::Bind;
using engine::Clock;

namespace {

std::unique_ptr<engine::RenderTexture> MakeTarget() {
    auto [width, height] = VideoMgr::ScreenRealSize();
    if (width == 0 || height == 0)
        width = height = 1024;
    return std::make_unique<engine::RenderTexture>(
        engine::TargetShape{.width = width, .height = height, .depthBits = 16});
}

}

std::tuple<int, int> VideoMgr::ScreenRealSize() {
    constexpr int Width = 1280, Height = 720;
    const int width = engine::Screen::Width(), height = engine::Screen::Height();
    if (width <= 0 || height <= 0)
        return {0, 0};
    if (width * Height > height * Width)
        return {Height * width / height, Height};
    return {Width, Width * height / width};
}

void VideoMgr::Created() {
    s_Instance = *this;
    GetObject().Persist();
    if (CanPlay()) {
        mVideoPlayer->sound = mVideoAudioSource;
        mVideoPlayer->failed.Add(Bind(this, [this](engine::VideoPlayer&, const std::string& reason) {
            engine::LogError("{0}", reason);
            Stop();
        }));
        mVideoPlayer->ended.Add(Bind(this, [this](engine::VideoPlayer& player) {
            if (!player.loops)
                Stop();
        }));
    }
    GetObject().SetActive(false);
}

std::string VideoMgr::PackagedFilm(const std::string& name) {
    return name.empty() ? name : ResourcePath::GetBundleResPath("video/" + name + ".mp4");
}

void VideoMgr::PlayVideo(const std::string& source, bool useInterface, EndCallback ended) {
    Stop();
    if (!CanPlay() || source.empty())
        return ended();
    ShowFullScreen(true, useInterface);
    SilenceGame();
    Start(source, useInterface, std::move(ended));
}

void VideoMgr::PlayStreamingVideo(const std::string& video, bool useInterface, EndCallback ended) {
    Stop();
    if (!CanPlay() || video.empty())
        return ended();
    ShowFullScreen(true, useInterface);
    Start(ResourcePath::streamingAssetsPath() + "/" + video, useInterface, std::move(ended));
}

void VideoMgr::PlayBgCG(engine::RawImage& image, const std::string& source, EndCallback ended) {
    if (!CanPlay() || source.empty())
        return;
    Stop();
    ShowFullScreen(false, false);
    if (!m_renderTexture)
        m_renderTexture = MakeTarget();
    image.SetTexture(*m_renderTexture);
    mVideoPlayer->target = *m_renderTexture;
    mVideoAudioSource->SetVolume(SoundManager::GetInstance().enableMusic() ? 1 : 0);
    WorldServices::Get().HideWorld(EWorldHider::Film, true);
    Start(source, false, std::move(ended));
}

void VideoMgr::ShowFullScreen(bool isFullScreen, bool useInterface) {
    mVideoPlayer->loops = !isFullScreen;
    mVideoPlayer->target = nullptr;
    if (m_fullScreen)
        m_fullScreen->SetActive(isFullScreen);
    if (mVideoObj)
        mVideoObj->SetActive(useInterface);
}

void VideoMgr::SilenceGame() {
    SoundManager& sounds = SoundManager::GetInstance();
    WorldServices::Get().HideWorld(EWorldHider::Film, true);
    // The end of the last film may have begun another one, which this one replaces.
    m_recoverMusic |= sounds.enableMusic();
    m_recoverSound |= sounds.enableSound();
    mVideoAudioSource->SetVolume(m_recoverMusic ? 1 : 0);
    sounds.set_enableMusic(false);
    sounds.set_enableSound(false);
}

void VideoMgr::Start(const std::string& source, bool useInterface, EndCallback ended) {
    engine::LogInfo("Play {0}", engine::WithoutSecrets(source));
    SoundManager::GetInstance().SetTmpDisable(true, true);
    m_videoAction = std::move(ended);
    m_useUI = useInterface;
    mReplayCount = 0;
    m_preparedTime = Clock::UnscaledTime() + mPreparedInterval;
    GetObject().SetActive(true);
    mVideoPlayer->Stop();
    mVideoPlayer->source = source;
    mVideoPlayer->Play();
}

void VideoMgr::EachFrame() {
    if (mVideoPlayer->IsPrepared() || Clock::UnscaledTime() < m_preparedTime)
        return;
    if (mReplayCount++ > 0) {
        engine::LogWarning("The film \"{0}\" does not begin", engine::WithoutSecrets(mVideoPlayer->source));
        Stop();
        return;
    }
    m_preparedTime = Clock::UnscaledTime() + mPreparedInterval;
    mVideoPlayer->Stop();
    mVideoPlayer->Play();
}

void VideoMgr::Stop() {
    if (!GetObject().IsActive())
        return;
    SoundManager& sounds = SoundManager::GetInstance();
    mVideoPlayer->Stop();
    if (m_renderTexture)
        m_renderTexture->Release();
    sounds.SetTmpDisable(false, false);
    WorldServices::Get().HideWorld(EWorldHider::Film, false);
    if (std::exchange(m_recoverMusic, false))
        sounds.set_enableMusic(true);
    if (std::exchange(m_recoverSound, false))
        sounds.set_enableSound(true);
    GetObject().SetActive(false);
    // It may begin the next film.
    const EndCallback ended = std::exchange(m_videoAction, nullptr);
    ended();
}

void VideoMgr::UIClickStop() {
    if (m_useUI)
        Stop();
}

void VideoMgr::CloseAudio() {
    Stop();
    WorldServices::Get().ShowWorld();
}

void VideoMgr::PauseVideoPlay() {
    // Also one that has yet to begin.
    if (GetObject().IsActive())
        mVideoPlayer->Pause();
}

void VideoMgr::ContinueVideoPlay() {
    if (GetObject().IsActive() && !GetVideoPlayStatus())
        mVideoPlayer->Play();
}

void VideoMgr::Fields(engine::FieldList& fields) {
    fields.Add("mVideoPlayer", &VideoMgr::mVideoPlayer);
    fields.Add("mVideoAudioSource", &VideoMgr::mVideoAudioSource);
    fields.Add("mVideoObj", &VideoMgr::mVideoObj);
    fields.Add("fullScreen", &VideoMgr::m_fullScreen);
}

}
