#pragma once

#include <set>

#include "client/core/base/SingleManager.h"
#include "client/platform/media/SoundPlayer.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Plays what the audio sheet describes: decides what may begin and what gives way to it, and applies the player's
// settings. Every sound that begins has a number of its own; -1 says that none began.
class SoundManager : public BaseSingle<SoundManager> {
public:
    using EndCallback = SoundPlayer::EndCallback;

    // Milliseconds between two starts of the same skill's sound, unless the user's own entity makes it.
    static constexpr int SOUND_PLAY_INTERVAL = 200;
    static inline engine::Setting<bool> s_CheckPlaySound{true};

    std::int64_t PlaySound(int soundId, bool isUser = true, EndCallback ended = {});
    std::int64_t PlaySound(const SoundPlayer::Row& row, bool isUser = true, EndCallback ended = {});
    void StopSound(std::int64_t id);
    // At the end of what it plays just now.
    void DelayStopSound(std::int64_t id);
    // A music that another one had replaced for a while gives way to that of the scene.
    void StopSoundRecoverSceneMusic(std::int64_t id);
    void StopSceneMusic();

    void PauseSound(ESoundType type);
    // From the beginning.
    void ContinuPlaySound(ESoundType type);
    void PauseAllSound();
    void ContinuPlayAllSound();
    bool IsAllPaused() const { return m_pauseAll; }

    // For scripts: another volume for a type, and for what plays a part of its own one.
    void TweenSoundVolume(ESoundType type, float endVolume, float duration);
    void ResumeSoundVolume(ESoundType type, float duration);
    // 0 while the player wants none.
    float GetVolume(ESoundType type) const;

    // The player's settings.
    bool enableMusic() const { return m_music.isOn; }
    bool enableSound() const { return m_sound.isOn; }
    float musicVolume() const { return m_music.volume; }
    float soundVolume() const { return m_sound.volume; }
    void set_enableMusic(bool isOn);
    void set_enableSound(bool isOn);
    void set_musicVolume(float volume);
    void set_soundVolume(float volume);

    // While a film plays.
    void SetTmpDisable(bool music, bool sound);
    bool can_play_music() const { return m_music.CanPlay(); }
    bool can_play_sound() const { return m_sound.CanPlay(); }
    bool CanPlay(ESoundType type) const { return GroupOf(type).CanPlay(); }

    // Whoever switches the ears off, by its key, does so for what stands in the scene. The sounds here are heard.
    void ChangeAudioListener(const std::string& key, bool isOn);
    // Nothing new sounds behind the loading screen.
    static bool IfLimitPlaySound();

    void OnInit() override { isInited = true; }
    void DoUpdate(float frameTime) override;
    // What plays goes on.
    void Clear() override { m_soundPlayIntervals.clear(); }

private:
    // Music, and all the rest.
    struct Group {
        float volume = 1;
        bool isOn = true;
        bool isMuted = false;

        bool CanPlay() const { return isOn && !isMuted; }
    };

    static bool IsMusic(ESoundType type) { return type == ESoundType::ESound_Music; }
    const Group& GroupOf(ESoundType type) const { return IsMusic(type) ? m_music : m_sound; }
    void Apply(const Group& group);

    bool CheckExclusion(const SoundPlayer::Row& row);
    bool CheckInterval(int soundId);
    // False when this one is on already.
    bool GiveWay(const SoundPlayer::Row& music, bool& isOtherFading);
    SoundPlayer& GetSoundPlayer();
    // Those that have a sound. What the call does may add players, and take them away.
    template <class Call>
    void ForEachSound(Call call);
    template <class Call>
    void ForEachOf(ESoundType type, Call call);

    Group m_music{.volume = 0.3f}, m_sound;
    // What scripts have set; 0 for nothing.
    std::array<float, SoundTypeCount> m_volumes{};
    bool m_pauseAll = false;
    engine::Ref<engine::Object> m_soundRoot;
    std::vector<engine::Ref<SoundPlayer>> m_curSoundPlayerList;
    int m_curSoundPlayerNum = 0;
    std::int64_t m_lastId = 0;
    // When a skill's sound may begin again.
    std::unordered_map<int, double> m_soundPlayIntervals;
    std::set<std::string> m_audioPauseKeys;
};

}
