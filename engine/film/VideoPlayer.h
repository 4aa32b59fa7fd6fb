#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/film/AspectMode.h"
#include "engine/film/FilmFile.h"
#include "engine/render/Camera.h"

namespace engine {

class FilmReader;

// Plays a film into a texture, or behind everything that a camera sees. It stops with its object; the next play begins
// with a new preparation.
class VideoPlayer final : public Component {
public:
    // Before the steps of those who watch it.
    static constexpr int Order = -100;

    // The path of a file, or a web address. Another one counts from the next preparation on.
    std::string source;
    bool playsOnCreation = false;
    bool loops = false;
    AspectMode aspect = AspectMode::FitInside;
    // Without a target the film is shown behind the scene of the camera, or of the main camera when there is none.
    Ref<RenderTexture> target;
    Ref<Camera> camera;
    // Where the sound comes from. The player adds one to its object when it has none.
    Ref<AudioSource> sound;

    // The first picture is there; it begins; it has reached its end, also when it goes round. What fails is stopped by
    // then and can be played again.
    Event<VideoPlayer&> prepared, started, ended;
    Event<VideoPlayer&, const std::string&> failed;

    VideoPlayer();
    ~VideoPlayer() override;

    void Prepare();
    // Prepares it if need be. Goes on after a pause, and begins anew after the end.
    void Play();
    void Pause();
    void Stop();
    // From the preparation to the next Stop or Play, the end included.
    bool IsPrepared() const { return m_facts.has_value(); }
    bool IsPlaying() const { return IsPrepared() && m_wantsToPlay && !m_hasEnded; }

    // Of the sound, 0 to 1.
    void SetVolume(float volume);

    // The number of the picture that is shown, from 0; the count once the end is reached; -1 before it is prepared.
    std::int64_t Frame() const;
    // 0 before it is prepared. Where nobody knows the end, it is always one picture away.
    std::int64_t FrameCount() const;

    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    static void Fields(FieldList& fields);

private:
    struct Shown;

    AudioSource& Speaker();
    void Begin();
    void PlaySound();
    void End();
    void Fail(const std::string& reason);
    // Holds the film while its pictures don't come.
    void KeepPace(double readyUntil);
    void Show(FilmPicture picture);
    void ShowBehindScene();

    std::unique_ptr<FilmReader> m_reader;
    std::optional<FilmFacts> m_facts;
    bool m_wantsToPlay = false;
    bool m_hasBegun = false;
    bool m_isHeld = false;
    bool m_wasMute = false;
    bool m_hasEnded = false;
    // Since the start, all rounds together.
    double m_time = 0;
    int m_round = 0;
    std::int64_t m_frame = 0;

    std::unique_ptr<Shown> m_shown;
    Ref<Camera> m_shownBy;
};

}
