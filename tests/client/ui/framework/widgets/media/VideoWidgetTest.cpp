/*
 * Plays a film of two seconds in a video widget and follows it through time: its picture, its end,
 * the countdown and the volumes of the game. The fixture joins a RawImage and a VideoPlayer to the
 * widget, Play starts a film and counts its end callback, and Pass lets time go by in short
 * frames. The callback comes after the countdown, so a film that has stopped need not have ended
 * yet.
 */
#include "client/platform/media/SoundManager.h"
#include "client/ui/framework/widgets/media/UIVideoWidget.h"
#include "engine/audio/AudioTypes.h"
#include "engine/film/FilmTypes.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using namespace Ombrin;

namespace {

// Two seconds.
const std::string Colours = SourceFolder() + "/tests/engine/film/colours.mp4";

class VideoWidgetTest : public InterfaceTest {
protected:
    VideoWidgetTest() {
        AddAudioTypes();
        AddFilmTypes();
        widget->mRawImage = widget->AddComponent<RawImage>();
        widget->mVideoPlayer = widget->AddComponent<VideoPlayer>();
        widget->mVideoPlayer->playsOnCreation = false;
        Step();
    }

    void Play(const std::string& film) {
        widget->PlayWithUrl(film, true, Delegate<void()>([this] { ++ended; }));
    }
    static void Pass(double seconds) {
        // Repeated subtraction of 0.04 can leave a tiny rest, which would give a further frame if
        // this compared with 0.
        for (; seconds > 1e-6; seconds -= 0.04)
            Step({}, 0.04);
    }

    const Ref<UIVideoWidget> widget = Add<UIVideoWidget>("film", {0, 0, 200, 100});
    int ended = 0;
};

}

TEST_F(VideoWidgetTest, AFilmEndsOnceAndWaitsForWhoWantsItAgain) {
    Play(Colours);
    EXPECT_EQ(widget->mRawImage->GetColour().a, 0);
    Pass(1);
    EXPECT_EQ(widget->mRawImage->GetColour().a, 1);
    ClickAt({100, 50});
    Pass(3);
    EXPECT_FALSE(widget->mVideoPlayer->IsPlaying());
    ClickAt({100, 50});
    EXPECT_TRUE(widget->mVideoPlayer->IsPlaying());
    Pass(3);
    EXPECT_EQ(ended, 0);
    // Again, during the countdown.
    ClickAt({100, 50});
    Pass(1);
    EXPECT_TRUE(widget->mVideoPlayer->IsPlaying());
    // One second is left of the film; the countdown takes more than the second waited above and at
    // most 5.5.
    Pass(1 + 5.5);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(widget->mRawImage->IsEnabled());
}

TEST_F(VideoWidgetTest, ARunningFilmGetsAnotherSizeAndGoesOn) {
    Play(Colours);
    Pass(0.5);
    widget->SetLoop(true);
    widget->SetCountDownTime(0);
    widget->SetVideoResolution(64, 32);
    EXPECT_EQ(widget->GetRectTransform().Size(), Vector2(64, 32));
    EXPECT_EQ(widget->mRawImage->GetTexture()->Width(), 64);
    Pass(3);
    EXPECT_TRUE(widget->mVideoPlayer->IsPlaying());
    // The running round still plays to its end, which 2.5 seconds cover, and with a countdown of 0
    // the callback follows.
    widget->SetLoop(false);
    Pass(2.5);
    EXPECT_EQ(ended, 1);
}

TEST_F(VideoWidgetTest, WhatCannotBeShownEndsToo) {
    Play("nothing.mp4");
    Pass(3.5);
    EXPECT_EQ(ended, 0);
    Pass(3.5);
    EXPECT_EQ(ended, 1);
}

TEST_F(VideoWidgetTest, TheGameIsQuieterMeanwhile) {
    SoundManager& sounds = SoundManager::GetInstance();
    sounds.set_soundVolume(0.8f);
    sounds.set_musicVolume(0.4f);
    widget->mChangeSound = widget->mChangeMusic = 0.5f;
    // The factors take effect when the widget is enabled, so it is switched off and on: 0.8 * 0.5
    // = 0.4.
    widget->SetEnabled(false);
    widget->SetEnabled(true);
    EXPECT_FLOAT_EQ(sounds.soundVolume(), 0.4f);
    EXPECT_FLOAT_EQ(sounds.musicVolume(), 0.2f);
    widget->SetEnabled(false);
    EXPECT_FLOAT_EQ(sounds.soundVolume(), 0.8f);

    // A panel's script begins it before the widget wakes.
    sounds.set_soundVolume(0.6f);
    Play(Colours);
    widget->SetEnabled(true);
    // The film takes 0.6, the volume from before the widget halves that of the game.
    EXPECT_FLOAT_EQ(widget->mVideoPlayer->sound->Volume(), 0.6f);
    widget->SetEnabled(false);
    sounds.set_soundVolume(0.8f);

    sounds.set_enableSound(false);
    widget->SetEnabled(true);
    widget->SetEnabled(false);
    EXPECT_FLOAT_EQ(sounds.soundVolume(), 0.8f) << "who wants no sounds keeps his volume";
    EXPECT_FLOAT_EQ(sounds.musicVolume(), 0.4f);
}
