#pragma once

#include "client/ui/framework/widgets/drag/UIDragComponent.h"
#include "engine/film/VideoPlayer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// Plays a film inside a panel. A click pauses it; at its end it waits for some seconds whether the player wants to see
// it again. While it is there the game is as much quieter as its author wants.
class UIVideoWidget : public engine::InterfaceComponent {
public:
    // The name of a film that came with the game, or with `isAbsPath` a path or an address. The callback hears once
    // that it is over, or that it can't be shown.
    void PlayWithUrl(const std::string& url, bool isAbsPath, engine::Delegate<void()> call_back);
    void Play();
    void Pause(bool pause);
    void Stop();

    void SetVideoResolution(int width, int height);
    // Seconds; 0 for none.
    void SetCountDownTime(float time) { mEndCountDown = time; }
    void SetAspectRatio(int value);
    void SetLoop(bool loop);
    void EnableDrag(bool value);

    // What shows it, and what plays it.
    engine::Ref<engine::RawImage> mRawImage;
    engine::Ref<engine::VideoPlayer> mVideoPlayer;
    // What is left of the game's volumes while this is there.
    float mChangeSound = 1, mChangeMusic = 1;

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    enum class EndWait { None, Runs, Over };

    void OnClick();
    void Start();
    void WaitUntilReady();
    void Finish();
    // True once nobody has to wait any more.
    bool IsEndOver();
    void ShowWaiting(bool isShown);

    int mWidth = 1280, mHeight = 720;
    float mScale = 1;
    bool mAutoStop = true;
    int mReplayCount = 1;
    // Seconds.
    int mPreparedInterval = 3;
    bool mEnableClickPause = true;
    engine::Ref<engine::Object> mPlayObj;
    engine::Ref<engine::Text> mCountDownText;
    float mEndCountDown = 5;
    engine::Ref<UIDragComponent> mDragComponent;

    engine::Ref<engine::RenderTexture> m_renderTexture;
    // What the game's sounds had before, which the film has. 0 without sounds.
    float m_soundVolume = 1;
    std::optional<float> m_soundBefore, m_musicBefore;
    bool m_playing = false;
    bool m_pause = false;
    engine::Delegate<void()> m_videoAction;
    double m_preparedTime = 0;
    int m_playTimes = 0;
    EndWait m_endWait = EndWait::None;
    double m_cutDownEndTime = 0;
};

}
