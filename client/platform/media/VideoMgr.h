#pragma once

#include "engine/film/VideoPlayer.h"
#include "engine/ui/Image.h"

namespace Ombrin {

// Plays films: over the whole screen, or again and again in a picture of the interface. Meanwhile the world is hidden
// and the game silent. Whoever asked for a film hears once of its end, whatever ended it. The object works only while a
// film plays.
class VideoMgr final : public engine::Component {
public:
    using EndCallback = engine::Delegate<void()>;

    // Seconds in which a film has to begin; it gets two tries.
    static constexpr double mPreparedInterval = 3;

    // None before its object exists.
    static VideoMgr* instance() { return s_Instance.Get(); }

    // Where a packaged film lies.
    static std::string PackagedFilm(const std::string& name);

    // A film by its path or address. With `useInterface` the player can skip it. Ends at once when there is none.
    void PlayVideo(const std::string& source, bool useInterface, EndCallback ended = {});
    // One that came with the application.
    void PlayStreamingVideo(const std::string& video, bool useInterface, EndCallback ended);
    // Without a film nothing happens, and nobody is called.
    void PlayBgCG(engine::RawImage& image, const std::string& source, EndCallback ended = {});

    void Stop();
    // The player wants to skip it.
    void UIClickStop();
    // Shows the world whoever had hidden it.
    void CloseAudio();
    void PauseVideoPlay();
    void ContinueVideoPlay();
    void SetVideoPlayerAspectRatio(engine::AspectMode aspect) { mVideoPlayer->aspect = aspect; }
    bool GetVideoPlayStatus() const { return mVideoPlayer && mVideoPlayer->IsPlaying(); }
    // Frees the texture of films in pictures.
    void Dispose() { m_renderTexture.reset(); }

    // What films are drawn for: 720 high, or 1280 wide on screens that are less wide than most.
    static std::tuple<int, int> ScreenRealSize();

    void Created() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    static inline engine::Ref<VideoMgr> s_Instance;

    bool CanPlay() const { return mVideoPlayer && mVideoAudioSource; }
    void SilenceGame();
    void Start(const std::string& source, bool useInterface, EndCallback ended);
    // What only a film over the whole screen needs.
    void ShowFullScreen(bool isFullScreen, bool useInterface);

    // The start scene's content.
    engine::Ref<engine::VideoPlayer> mVideoPlayer;
    engine::Ref<engine::AudioSource> mVideoAudioSource;
    engine::Ref<engine::Object> mVideoObj, m_fullScreen;

    std::unique_ptr<engine::RenderTexture> m_renderTexture;
    EndCallback m_videoAction;
    bool m_useUI = false;
    // What was on before the film.
    bool m_recoverMusic = false, m_recoverSound = false;
    double m_preparedTime = 0;
    int mReplayCount = 0;
};

}
