/*
 * Takes a film from request to callback. PlayWithUrl ends what ran before, keeps the callback and
 * sets the source; Play ties player and image together through a render texture, and Start begins
 * one attempt with a deadline. From then on EachFrame drives it: it waits for the player to be
 * prepared, reveals the image, and after the end lets the countdown run before Finish calls back.
 * m_playing gates this path, while m_endWait decides whether a click pauses or replays.
 */
#include "client/ui/framework/widgets/media/UIVideoWidget.h"

#include "client/platform/media/SoundManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;
using engine::Colour;

namespace {

// A countdown this short, 0 included, counts as none, so the film is over in the frame its end is
// noticed.
constexpr float NoCountDown = 0.01f;

}

void UIVideoWidget::Fields(engine::FieldList& fields) {
    fields.Add("mRawImage", &UIVideoWidget::mRawImage);
    fields.Add("mVideoPlayer", &UIVideoWidget::mVideoPlayer);
    fields.Add("mWidth", &UIVideoWidget::mWidth);
    fields.Add("mHeight", &UIVideoWidget::mHeight);
    fields.Add("mScale", &UIVideoWidget::mScale);
    fields.Add("mAutoStop", &UIVideoWidget::mAutoStop);
    fields.Add("mChangeSound", &UIVideoWidget::mChangeSound);
    fields.Add("mChangeMusic", &UIVideoWidget::mChangeMusic);
    fields.Add("mReplayCount", &UIVideoWidget::mReplayCount);
    fields.Add("mPreparedInterval", &UIVideoWidget::mPreparedInterval);
    fields.Add("mEnableClickPause", &UIVideoWidget::mEnableClickPause);
    fields.Add("mPlayObj", &UIVideoWidget::mPlayObj);
    fields.Add("mCountDownText", &UIVideoWidget::mCountDownText);
    fields.Add("mEndCountDown", &UIVideoWidget::mEndCountDown);
    fields.Add("mDragComponent", &UIVideoWidget::mDragComponent);
}

void UIVideoWidget::Created() {
    InterfaceComponent::Created();
    if (mEnableClickPause)
        EventTriggerListener::Get(GetObject()).onClick.Add(engine::Bind<&UIVideoWidget::OnClick>(this));
}

void UIVideoWidget::Enabled() {
    EnableDrag(true);
    SoundManager& sounds = SoundManager::GetInstance();
    // Read before the game's volume is lowered below, so the film keeps the full one.
    m_soundVolume = sounds.enableSound() ? sounds.soundVolume() : 0;
    // A panel's script may begin the film before this wakes.
    if (m_playing && mVideoPlayer)
        mVideoPlayer->SetVolume(m_soundVolume);
    // With a factor of 1 m_soundBefore stays empty and Disabled restores nothing. A volume of 0.8
    // and a factor of 0.5 give 0.4 until Disabled puts 0.8 back.
    if (sounds.enableSound() && mChangeSound != 1) {
        m_soundBefore = sounds.soundVolume();
        sounds.set_soundVolume(mChangeSound * sounds.soundVolume());
    }
    if (sounds.enableMusic() && mChangeMusic != 1) {
        m_musicBefore = sounds.musicVolume();
        sounds.set_musicVolume(mChangeMusic * sounds.musicVolume());
    }
}

void UIVideoWidget::Disabled() {
    Stop();
    SoundManager& sounds = SoundManager::GetInstance();
    if (const auto volume = std::exchange(m_soundBefore, {}))
        sounds.set_soundVolume(*volume);
    if (const auto volume = std::exchange(m_musicBefore, {}))
        sounds.set_musicVolume(*volume);
}

void UIVideoWidget::PlayWithUrl(const std::string& url, bool isAbsPath, engine::Delegate<void()> call_back) {
    Stop();
    m_videoAction = std::move(call_back);
    if (url.empty() || !mVideoPlayer)
        return;
    mVideoPlayer->source = isAbsPath ? url : ResourcePath::GetBundleResPath("video/" + url + ".mp4");
    Play();
}

void UIVideoWidget::Play() {
    if (!mVideoPlayer || !mRawImage)
        return;
    // Stop and SetVideoResolution drop the texture, so the next one is made here with the size
    // that holds by then; a replay by click uses the old one again.
    if (!m_renderTexture)
        m_renderTexture = engine::MakeAsset<engine::RenderTexture>(engine::TargetShape{mWidth, mHeight});
    mVideoPlayer->target = m_renderTexture;
    mRawImage->SetEnabled(true);
    mRawImage->SetTexture(m_renderTexture);
    // Until there is something to see.
    mRawImage->SetColour({1, 1, 1, 0});
    // Reset here and not in Start, because WaitUntilReady calls Start for its retries and has to
    // go on counting them.
    m_playTimes = 0;
    Start();
}

void UIVideoWidget::Start() {
    m_playing = true;
    m_preparedTime = Clock::UnscaledTime() + mPreparedInterval;
    Pause(false);
    mVideoPlayer->Play();
    mVideoPlayer->SetVolume(m_soundVolume);
}

void UIVideoWidget::EachFrame() {
    if (!m_playing || !mVideoPlayer || !mRawImage)
        return;
    if (!mVideoPlayer->IsPrepared())
        return WaitUntilReady();
    if (mRawImage->GetColour().a == 0)
        mRawImage->SetColour({1, 1, 1, 1});
    // A paused film doesn't count as ended. IsEndOver comes last because its first call starts the
    // countdown.
    if (mVideoPlayer->IsPlaying() || m_pause || !IsEndOver())
        return;
    if (mAutoStop)
        Stop();
    // Cleared before the callback, which may start the next film and set it again.
    m_playing = false;
    Finish();
}

void UIVideoWidget::WaitUntilReady() {
    if (Clock::UnscaledTime() < m_preparedTime)
        return;
    // With an mReplayCount of 1 the first missed deadline restarts the player (0 < 1) and the
    // second gives up (1 < 1 fails): two attempts of mPreparedInterval seconds each.
    if (m_playTimes++ < mReplayCount) {
        mVideoPlayer->Stop();
        return Start();
    }
    Stop();
    Finish();
}

void UIVideoWidget::Finish() {
    // The member is emptied before the call, so a callback that starts another film can store a
    // new one without losing it.
    std::exchange(m_videoAction, {})();
}

// The first call after the film's end moves None to Runs and fixes the end time; later calls only
// measure what is left until it is Over. Seconds are rounded up: 4.2 left shows 5, and 0 appears
// only at the end.
bool UIVideoWidget::IsEndOver() {
    if (mEndCountDown <= NoCountDown || m_endWait == EndWait::Over)
        return true;
    if (m_endWait == EndWait::None) {
        m_endWait = EndWait::Runs;
        m_cutDownEndTime = Clock::UnscaledTime() + mEndCountDown;
        ShowWaiting(true);
    }
    const double left = m_cutDownEndTime - Clock::UnscaledTime();
    if (mCountDownText)
        mCountDownText->SetText(std::to_string(static_cast<int>(std::ceil(std::max(left, 0.0)))));
    if (left <= 0)
        m_endWait = EndWait::Over;
    return left <= 0;
}

void UIVideoWidget::ShowWaiting(bool isShown) {
    if (mPlayObj)
        mPlayObj->SetActive(isShown);
    if (mCountDownText)
        mCountDownText->GetObject().SetActive(isShown);
}

void UIVideoWidget::OnClick() {
    if (!m_playing || !mVideoPlayer)
        return;
    if (m_endWait != EndWait::Runs)
        return Pause(!m_pause);
    // Play leaves m_endWait alone. Without this reset the end of the replay would be measured
    // against the old end time and be over at once.
    m_endWait = EndWait::None;
    ShowWaiting(false);
    Play();
}

void UIVideoWidget::Pause(bool pause) {
    if (std::exchange(m_pause, pause) == pause)
        return;
    if (mPlayObj)
        mPlayObj->SetActive(pause);
    if (!mVideoPlayer)
        return;
    if (pause)
        mVideoPlayer->Pause();
    else
        mVideoPlayer->Play();
}

// Ends the film without calling the callback, which is left to Finish. The player lets go of its
// target before the texture is dropped.
void UIVideoWidget::Stop() {
    m_playing = m_pause = false;
    m_endWait = EndWait::None;
    ShowWaiting(false);
    if (mVideoPlayer) {
        mVideoPlayer->Stop();
        mVideoPlayer->target = {};
    }
    m_renderTexture = {};
    if (mRawImage) {
        mRawImage->SetEnabled(false);
        mRawImage->SetTexture({});
    }
}

void UIVideoWidget::SetVideoResolution(int width, int height) {
    // mScale affects only the pixels of the texture: 1920 by 1080 at 0.5 renders 960 by 540, while
    // the size delta stays 1920 by 1080.
    mWidth = static_cast<int>(mScale * static_cast<float>(width));
    mHeight = static_cast<int>(mScale * static_cast<float>(height));
    GetRectTransform().SetSizeDelta({width, height});
    if (!mVideoPlayer || !mVideoPlayer->IsPlaying())
        return;
    m_renderTexture = {};
    Play();
}

void UIVideoWidget::SetAspectRatio(int value) {
    if (mVideoPlayer)
        mVideoPlayer->aspect = static_cast<engine::AspectMode>(value);
}

void UIVideoWidget::SetLoop(bool loop) {
    if (mVideoPlayer)
        mVideoPlayer->loops = loop;
}

void UIVideoWidget::EnableDrag(bool value) {
    if (mDragComponent)
        mDragComponent->SetEnabled(value);
}

}
