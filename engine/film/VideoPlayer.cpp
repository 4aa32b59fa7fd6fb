/*
 * Runs a film along with the frames and shows it in a texture or behind a camera's scene. Play and
 * Pause mostly set what is wanted; EachFrame adds the frame's time to the film's time, asks the
 * reader how things stand there, shows a new picture and raises the events. The reader exists from
 * the preparation until the stop, the end or a failure, and without it EachFrame does nothing. The
 * film's time leads: when pictures lag too far behind, it is set back and held, and the sound is
 * opened anew from it.
 */
#include "engine/film/VideoPlayer.h"

#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/film/FilmReader.h"
#include "engine/frame/Clock.h"

namespace engine {

namespace {

// In seconds. Pictures that are a little late are left out; when more are missing the film waits for them.
constexpr double LongestLag = 0.3;
constexpr double EnoughAhead = 0.1;
// Frame times add up to a little less than the time of the picture that is due.
constexpr double Rounding = 0.001;

}

struct VideoPlayer::Shown {
    Texture2D texture{Picture(1, 1, {0, 0, 0, 255})};
    Material material{Shader::Find("Engine/Film")};

    Shown() {
        texture.SetWrap(TextureWrap::Clamp);
        material.SetMainTexture(texture);
    }
    // Scales the texture coordinates by the inverse of the shown size and centres them. For a
    // shown size of 0.5 along one axis the scale is 2 and the offset -0.5, which puts the picture
    // into the middle half.
    void Fit(AspectMode aspect, Vector2 size) {
        const Vector2 scale = 1.0f / ShownSize(aspect, {texture.Width(), texture.Height()}, size);
        material.SetTextureScale(scale);
        material.SetTextureOffset((1.0f - scale) / 2.0f);
    }
};

// Defined here because the header only declares Shown and FilmReader, and their unique_ptrs need
// the full types to delete them.
VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::Prepare() {
    if (!m_reader && IsWorking())
        m_reader = std::make_unique<FilmReader>(source);
}

void VideoPlayer::Play() {
    if (m_hasEnded)
        Stop();
    if (IsPlaying())
        return;
    Prepare();
    // If the facts are not there yet, this wish is kept and EachFrame begins the film once they
    // arrive. After a pause, Begin follows at once and resumes the sound at the current time.
    m_wantsToPlay = m_reader != nullptr;
    if (IsPlaying())
        Begin();
}

void VideoPlayer::Pause() {
    m_wantsToPlay = false;
    if (m_hasBegun && sound)
        sound->Stop();
}

void VideoPlayer::Stop() {
    if (std::exchange(m_hasBegun, false) && sound)
        sound->Stop();
    m_reader.reset();
    m_facts.reset();
    m_wantsToPlay = m_isHeld = m_hasEnded = false;
    m_time = 0;
    m_round = 0;
    m_frame = 0;
    // The backdrop is cleared only while it is still this film's, so one that somebody else has
    // set since then stays.
    if (m_shownBy && m_shown && m_shownBy->backdrop == Ref<Material>(m_shown->material))
        m_shownBy->backdrop = nullptr;
    m_shownBy = nullptr;
}

void VideoPlayer::SetVolume(float volume) {
    Speaker().SetVolume(volume);
}

AudioSource& VideoPlayer::Speaker() {
    if (!sound)
        sound = AddComponent<AudioSource>();
    return *sound;
}

std::int64_t VideoPlayer::FrameCount() const {
    // A stated count can be too low: with 100 stated and picture 104 on show, this gives 105.
    return m_facts ? std::max(m_facts->frameCount.value_or(0), m_frame + 1) : 0;
}

std::int64_t VideoPlayer::Frame() const {
    if (!m_facts)
        return -1;
    return m_hasEnded ? FrameCount() : m_frame;
}

void VideoPlayer::Enabled() {
    if (playsOnCreation)
        Play();
}

void VideoPlayer::Disabled() {
    Stop();
}

void VideoPlayer::Begin() {
    PlaySound();
    if (!std::exchange(m_hasBegun, true))
        started.Raise(*this);
}

void VideoPlayer::PlaySound() {
    // Needs the reader. While the film is held no stream is opened; KeepPace calls this again when
    // it goes on.
    auto stream = m_isHeld ? nullptr : m_reader->OpenSound(m_time);
    if (stream)
        Speaker().Play(std::move(stream));
}

void VideoPlayer::End() {
    // The facts stay, so the player still counts as prepared and Frame gives the full count.
    m_hasEnded = true;
    m_reader.reset();
    if (sound)
        sound->Stop();
    ended.Raise(*this);
}

void VideoPlayer::Fail(const std::string& reason) {
    const std::string text = Format("Film \"{0}\": {1}", source, reason);
    // Stopped before the event, so that a handler can call Play again at once.
    Stop();
    if (failed.IsEmpty())
        LogError("{0}", text);
    failed.Raise(*this, text);
}

void VideoPlayer::EachFrame() {
    if (!m_reader)
        return;
    const bool isRunning = IsPlaying();
    if (isRunning && !m_isHeld) {
        // Drawing the first picture can take a while. The second one follows all the same.
        const double passed = Clock::UnscaledFrameTime();
        // At 25 pictures a second, a first frame of 0.3 seconds moves the film by 0.04 only.
        m_time += m_time > 0 ? passed : std::min(passed, 1 / m_facts->frameRate);
    }
    FilmNews news = m_reader->Look(m_time + Rounding, loops);
    if (!news.error.empty())
        return Fail(news.error);
    if (!news.facts)
        return;
    // The second case arises when looping is turned off after the reader has already gone into the
    // next round.
    if (news.isOver || (news.round > m_round && !loops))
        return End();
    if (news.picture)
        Show(std::move(*news.picture));
    // A texture that went meanwhile is still where the film belongs.
    if (target.Number() == 0)
        ShowBehindScene();
    if (!m_facts) {
        m_facts = news.facts;
        prepared.Raise(*this);
        // Its handlers may have begun or stopped it.
        if (IsPlaying() && !m_hasBegun)
            Begin();
        return;
    }
    // The film goes on while all sounds are paused.
    const bool isHeardAgain = std::exchange(m_wasMute, Audio::IsPaused()) && !Audio::IsPaused();
    if (isRunning)
        KeepPace(news.readyUntil);
    // The film's time ran on during the pause, so the sound is opened anew where the pictures are
    // now.
    if (isRunning && isHeardAgain)
        PlaySound();
    // Comes last, because a handler may stop the player and take the reader away.
    if (std::exchange(m_round, news.round) != news.round)
        ended.Raise(*this);
}

// With pictures ready until 4.0, the film is held once its time passes 4.3, goes back to 4.0 and
// continues when they reach beyond 4.1. That margin keeps it from stopping again at once. No more
// pictures to come means an infinite time, which also ends a hold.
void VideoPlayer::KeepPace(double readyUntil) {
    if (!m_isHeld && m_time > readyUntil + LongestLag) {
        m_isHeld = true;
        m_time = readyUntil;
        if (sound)
            sound->Stop();
    } else if (m_isHeld && readyUntil > m_time + EnoughAhead) {
        m_isHeld = false;
        PlaySound();
    }
}

void VideoPlayer::Show(FilmPicture picture) {
    if (!m_shown)
        m_shown = std::make_unique<Shown>();
    m_frame = picture.frame;
    m_shown->texture.SetPixels(std::move(picture.pixels));
    if (!target)
        return;
    m_shown->Fit(aspect, Vector2(target->Width(), target->Height()));
    // Cleared first, so that nothing of the last picture remains where the new one does not reach.
    target->Clear({0, 0, 0, 1});
    Graphics::Copy(m_shown->texture, *target, &m_shown->material);
}

void VideoPlayer::ShowBehindScene() {
    const Ref<Camera> behind = camera ? camera : Camera::Main();
    if (!behind || !m_shown)
        return;
    // Fitted anew on each call, since the camera's size or the aspect may have changed.
    m_shown->Fit(aspect, behind->PixelRect().Size());
    if (m_shownBy && m_shownBy != behind)
        m_shownBy->backdrop = nullptr;
    m_shownBy = behind;
    behind->backdrop = m_shown->material;
}

void VideoPlayer::Fields(FieldList& fields) {
    fields.Add("source", &VideoPlayer::source);
    fields.Add("playsOnCreation", &VideoPlayer::playsOnCreation);
    fields.Add("loops", &VideoPlayer::loops);
    fields.Add("aspect", &VideoPlayer::aspect,
               {"noScaling", "fitVertically", "fitHorizontally", "fitInside", "fitOutside", "stretch"});
    fields.Add("camera", &VideoPlayer::camera);
    fields.Add("sound", &VideoPlayer::sound);
    fields.Operation("Play", &VideoPlayer::Play);
    fields.Operation("Pause", &VideoPlayer::Pause);
    fields.Operation("Stop", &VideoPlayer::Stop);
}

}
