/*
 * Decides whether a row of the audio sheet may sound and hands it to a player from a growing pool.
 * PlaySound runs the tests for exclusion, interval and music, then lets a free SoundPlayer begin
 * under a new number. DoUpdate drives the players from there on. Settings, mutes and script
 * volumes are kept here; players ask for them when they begin or set a volume, and changes are
 * pushed to those already sounding.
 */
#include "client/platform/media/SoundManager.h"

#include "client/config/SheetCfgManager.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/neighbours/WorldServices.h"
#include "client/platform/media/ObjAudioSetting.h"
#include "client/resources/typed/SceneResManager.h"
#include "engine/audio/Audio.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;

namespace {

constexpr std::int64_t Refused = -1;

bool IsSoundType(ESoundType type) {
    return static_cast<int>(type) >= 0 && static_cast<int>(type) < SoundTypeCount;
}

// Music and skills neither exclude others nor are they excluded.
bool KnowsExclusion(const SoundPlayer::Row& row) {
    const auto type = static_cast<ESoundType>(row.audio_type());
    return type != ESoundType::ESound_Music && type != ESoundType::ESound_Skill;
}

}

// Goes by index and reads the size anew each time, because a call that starts a sound can grow the
// vector and would invalidate iterators.
template <class Call>
void SoundManager::ForEachSound(Call call) {
    for (std::size_t i = 0; i < m_curSoundPlayerList.size(); ++i)
        if (SoundPlayer* const player = m_curSoundPlayerList[i].Get(); player && !player->IsFree())
            call(*player);
}

template <class Call>
void SoundManager::ForEachOf(ESoundType type, Call call) {
    ForEachSound([&](SoundPlayer& player) {
        if (player.soundType() == type)
            call(player);
    });
}

// An id of 0 or less, an unknown one and a row without an audio name are all refused with -1.
std::int64_t SoundManager::PlaySound(int soundId, bool isUser, EndCallback ended) {
    const auto* const row = soundId > 0 ? Common::FindSheet<SoundPlayer::Row>(soundId) : nullptr;
    return row && !row->audio_name().empty() ? PlaySound(*row, isUser, std::move(ended)) : Refused;
}

std::int64_t SoundManager::PlaySound(const SoundPlayer::Row& row, bool isUser, EndCallback ended) {
    const auto type = static_cast<ESoundType>(row.audio_type());
    bool isOtherFading = false;
    // These tests also act: they stop other sounds, book the next start or fade music out.
    // CheckExclusion lets skills and music pass untouched, so a row meets only one test that can
    // change anything, and a refusal leaves the others as they were.
    if (!CheckExclusion(row) || (type == ESoundType::ESound_Skill && !isUser && !CheckInterval(row.id())) ||
        (IsMusic(type) && !GiveWay(row, isOtherFading)))
        return Refused;
    // Numbers start at 1 and are used up only by accepted sounds, so none equals Refused.
    const std::int64_t id = ++m_lastId;
    GetSoundPlayer().Begin(id, row, std::move(ended), isOtherFading);
    return id;
}

// The first pass only looks, so a refused sound stops nothing. With an exclusive sound of weight 5
// on, a newcomer of weight 3 is refused. One of weight 5 passes, and if it is exclusive itself, it
// stops everything of weight 5 or less that knows exclusion.
bool SoundManager::CheckExclusion(const SoundPlayer::Row& row) {
    if (!KnowsExclusion(row))
        return true;
    bool isAllowed = true;
    ForEachSound([&](const SoundPlayer& player) {
        const SoundPlayer::Row& other = player.confAudio();
        if (KnowsExclusion(other) && other.is_exclusion() && other.priority_weight() > row.priority_weight())
            isAllowed = false;
    });
    if (isAllowed && row.is_exclusion())
        ForEachSound([&](SoundPlayer& player) {
            if (KnowsExclusion(player.confAudio()) && player.confAudio().priority_weight() <= row.priority_weight())
                player.StopSound();
        });
    return isAllowed;
}

// A skill not heard before finds 0 in the map and passes. A start at 10.0 s books 10.2 s: a try at
// 10.1 s is refused without moving that time, and one at 10.25 s passes. Unscaled time keeps the
// gap the same when the game runs slower or faster.
bool SoundManager::CheckInterval(int soundId) {
    if (!s_CheckPlaySound)
        return true;
    double& next = m_soundPlayIntervals[soundId];
    if (next > Clock::UnscaledTime())
        return false;
    next = Clock::UnscaledTime() + SOUND_PLAY_INTERVAL / 1000.0;
    return true;
}

// Looks for the same music first, so that asking for it again fades nothing. A copy that is
// already fading out does not count, and the music can then start afresh.
bool SoundManager::GiveWay(const SoundPlayer::Row& music, bool& isOtherFading) {
    bool isOnAlready = false;
    ForEachOf(ESoundType::ESound_Music, [&](const SoundPlayer& player) {
        isOnAlready |= !player.IsFadingOut() && player.confAudio().id() == music.id();
    });
    if (isOnAlready)
        return false;
    ForEachOf(ESoundType::ESound_Music, [&](SoundPlayer& player) {
        // Must be read before SmoothStopMusic, which puts the player into the fading state. Music
        // that was fading before this call does not make the new one wait.
        isOtherFading |= !player.IsFadingOut();
        player.SmoothStopMusic();
    });
    return true;
}

// Empty references go first, since the loop below uses each one untested. A new player is made
// only when none is free, so the pool grows to the largest number of sounds held at once.
SoundPlayer& SoundManager::GetSoundPlayer() {
    std::erase(m_curSoundPlayerList, nullptr);
    for (const engine::Ref<SoundPlayer>& player : m_curSoundPlayerList)
        if (player->IsFree())
            return *player;
    if (!m_soundRoot) {
        m_soundRoot = engine::Object::Create("Sound_Root");
        m_soundRoot->Persist();
    }
    const auto object =
        engine::Object::Create("SoundPlayer" + std::to_string(++m_curSoundPlayerNum), &m_soundRoot->GetTransform());
    return *m_curSoundPlayerList.emplace_back(object->AddComponent<SoundPlayer>());
}

// Free players are passed over, so the -1 of a refused sound matches nothing here.
void SoundManager::StopSound(std::int64_t id) {
    ForEachSound([id](SoundPlayer& player) {
        if (player.uSoundID() == id)
            player.StopSound();
    });
}

void SoundManager::DelayStopSound(std::int64_t id) {
    ForEachSound([id](SoundPlayer& player) {
        if (player.uSoundID() == id)
            player.DelayStopSound();
    });
}

// Only music brings back that of the scene; for other types this does the same as StopSound.
void SoundManager::StopSoundRecoverSceneMusic(std::int64_t id) {
    ForEachSound([id](SoundPlayer& player) {
        if (player.uSoundID() != id)
            return;
        if (IsMusic(player.soundType()))
            WorldServices::Get().PlayCurSceneBgMusic();
        player.StopSound();
    });
}

void SoundManager::StopSceneMusic() {
    ForEachOf(ESoundType::ESound_Music, [](SoundPlayer& player) { player.SmoothStopMusic(); });
}

void SoundManager::PauseSound(ESoundType type) {
    ForEachOf(type, [](SoundPlayer& player) { player.PauseSound(); });
}

void SoundManager::ContinuPlaySound(ESoundType type) {
    ForEachOf(type, [](SoundPlayer& player) { player.ContinuPlaySound(); });
}

void SoundManager::PauseAllSound() {
    // The flag also reaches sounds whose delay ends later: their players hold music back and drop
    // the rest.
    m_pauseAll = true;
    ForEachSound([](SoundPlayer& player) { player.PauseSound(); });
}

// Wakes players that were paused by type too, as no record is kept of who paused them.
void SoundManager::ContinuPlayAllSound() {
    m_pauseAll = false;
    ForEachSound([](SoundPlayer& player) { player.ContinuPlaySound(); });
}

void SoundManager::TweenSoundVolume(ESoundType type, float endVolume, float duration) {
    // IsSoundType guards the index below, because scripts pass these numbers.
    const bool isOff =
        (IsMusic(type) && !m_music.isOn) || (type == ESoundType::ESound_UI && !m_sound.isOn) || !IsSoundType(type);
    if (isOff)
        return;
    // Kept for sounds of this type that begin later; those playing now are faded to it by their
    // players.
    m_volumes[static_cast<std::size_t>(type)] = endVolume;
    ForEachOf(type, [&](SoundPlayer& player) { player.TweenVolume(endVolume, duration); });
}

void SoundManager::ResumeSoundVolume(ESoundType type, float duration) {
    if (!IsSoundType(type))
        return;
    // Cleared before the players are told, because ResumeVolume asks GetVolume for the level to
    // return to.
    m_volumes[static_cast<std::size_t>(type)] = 0;
    ForEachOf(type, [&](SoundPlayer& player) { player.ResumeVolume(duration); });
}

// A script's value replaces the setting instead of scaling it: 0.5 wins over a music setting of
// 0.3, and 0 falls back to 0.3. Mutes are not looked at here; players ask CanPlay for those.
float SoundManager::GetVolume(ESoundType type) const {
    const Group& group = GroupOf(type);
    if (!group.isOn)
        return 0;
    const float ofScripts = IsSoundType(type) ? m_volumes[static_cast<std::size_t>(type)] : 0;
    return ofScripts > 0 ? ofScripts : group.volume;
}

// The groups are told apart by address, so `group` must be one of this object's own two members,
// not a copy.
void SoundManager::Apply(const Group& group) {
    const float volume = group.CanPlay() ? group.volume : 0;
    ForEachSound([&](SoundPlayer& player) {
        if (&GroupOf(player.soundType()) == &group)
            player.ChangVolume(volume);
    });
    if (&group == &m_music)
        Common::Resource::SceneResManager::GetInstance().OnMusicVolumeChange(volume);
}

void SoundManager::set_enableMusic(bool isOn) {
    // The new value is in place before Apply runs, because the players read it back through
    // GetVolume. An unchanged value causes no work.
    if (std::exchange(m_music.isOn, isOn) != isOn)
        Apply(m_music);
}

void SoundManager::set_enableSound(bool isOn) {
    if (std::exchange(m_sound.isOn, isOn) == isOn)
        return;
    ObjAudioSetting::s_enableSound = isOn;
    Apply(m_sound);
}

void SoundManager::set_musicVolume(float volume) {
    if (std::exchange(m_music.volume, volume) != volume)
        Apply(m_music);
}

void SoundManager::set_soundVolume(float volume) {
    if (std::exchange(m_sound.volume, volume) != volume)
        Apply(m_sound);
}

void SoundManager::SetTmpDisable(bool music, bool sound) {
    if (std::exchange(m_music.isMuted, music) != music)
        Apply(m_music);
    if (std::exchange(m_sound.isMuted, sound) == sound)
        return;
    Apply(m_sound);
    // What was to be heard during the film is not made up for.
    ForEachSound([&](SoundPlayer& player) {
        // DoUpdate skips muted groups, while delays go on by the clock. A sound with a delay of
        // 500 ms that ran out during the mute is stopped here, before the next update could start
        // it. One whose delay still runs stays.
        if (!sound && !IsMusic(player.soundType()) && player.IsOverdue())
            player.StopSound();
    });
}

// The pause lasts until the last key is taken back. A key switched off twice needs only one
// switching on, since the set holds it once.
void SoundManager::ChangeAudioListener(const std::string& key, bool isOn) {
    if (isOn)
        m_audioPauseKeys.erase(key);
    else
        m_audioPauseKeys.insert(key);
    engine::Audio::SetPaused(!m_audioPauseKeys.empty());
}

bool SoundManager::IfLimitPlaySound() {
    return LoadingServices::Get().IsLoading();
}

void SoundManager::DoUpdate(float) {
    ForEachSound([this](SoundPlayer& player) {
        // A muted player is not advanced, so its repeats and its end wait until the mute is over.
        if (!GroupOf(player.soundType()).isMuted)
            player.Update();
    });
}

}
