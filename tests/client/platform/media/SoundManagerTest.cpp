/*
 * These tests start sounds through SoundManager, step a simulated clock, and compare what is heard
 * and what has ended. Play hands a row to PlaySound with a callback that notes the row's id in
 * ended, while the returned number is the handle for stopping that sound, or -1 if it was refused.
 * Pass moves the world and the manager forward together. Volumes then lists the loudness of the
 * sources that are playing, so an expectation checks both how many sounds there are and how loud
 * each one is.
 */
#include "client/core/neighbours/WorldServices.h"
#include "client/platform/media/ObjAudioSetting.h"
#include "client/platform/media/SoundManager.h"
#include "client/resources/typed/AudioResManager.h"
#include "engine/audio/AudioTypes.h"
#include "engine/audio/Audio.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "tests/support/resources/PackageWorld.h"
#include "tests/support/sound/SoundFiles.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using engine::AudioSource;
using testing::ElementsAre;
using enum ESoundType;

namespace {

class SoundManagerTest : public testing::Test {
protected:
    // The tests count on these lengths: a bell lasts one second and a song ten. Two plays of the
    // bell therefore end after about two seconds, and a song outlasts the waits around it.
    SoundManagerTest() {
        engine::AddAudioTypes();
        m_world.Write("prefab/audio/bell.bundle", {{"bell.wav", engine::MakeWav(engine::Tone(1, 8000), 8000)}});
        m_world.Write("prefab/audio/song.bundle", {{"song.wav", engine::MakeWav(engine::Tone(10, 8000), 8000)}});
        m_world.Start();
    }

    static SoundPlayer::Row Row(int id, ESoundType type, const char* name = "bell") {
        SoundPlayer::Row row;
        row.set_id(id);
        row.set_audio_type(static_cast<int>(type));
        row.set_audio_name(name);
        return row;
    }
    std::int64_t Play(const SoundPlayer::Row& row, bool isUser = true) {
        // The id is copied into the callback, because the row is often a temporary that is gone
        // long before its sound ends.
        return sounds.PlaySound(row, isUser, SoundManager::EndCallback([this, id = row.id()] { ended.push_back(id); }));
    }
    std::int64_t Play(int id, ESoundType type) { return Play(Row(id, type)); }

    void Pass(double seconds) {
        // The end lies a millisecond early, so that rounding in the summed steps can't add one
        // more: Pass(0.3) takes six steps of 0.05, not seven.
        for (double end = engine::Clock::UnscaledTime() + seconds - 0.001; engine::Clock::UnscaledTime() < end;) {
            m_world.Step(1, 0.05);
            // The manager is given the same 0.05 seconds as the world's step, so its own timing
            // keeps up with the clock.
            sounds.DoUpdate(0.05f);
        }
    }
    // Of all that is heard, in the order of the players.
    static std::vector<int> Volumes() {
        // A source that plays at volume zero still gives a 0 here, while a stopped or paused one
        // gives no entry. Rounding to whole percents lets 0.3f compare equal to 30.
        std::vector<int> percents;
        for (const auto& source : engine::Object::FindComponents<AudioSource>())
            if (source->IsPlaying())
                percents.push_back(static_cast<int>(std::lround(source->Volume() * 100)));
        return percents;
    }

    PackageWorld m_world;
    SoundManager& sounds = SoundManager::GetInstance();
    // Ids of the rows, not handles, in the order in which their sounds ended.
    std::vector<int> ended;
};

}

TEST_F(SoundManagerTest, PlaysAsOftenAsTheRowSays) {
    // Row 1 plays from 0 to 3 seconds, row 2 from 0.5 to 1.5, and row 3 plays one second and rests
    // one. The looks at 0.3, 1.4 and 2.4 seconds thus find rows 1 and 3, then 1 and 2, then 1 and
    // 3 again.
    SoundPlayer::Row often = Row(1, ESound_UI), late = Row(2, ESound_UI), endless = Row(3, ESound_UI);
    often.set_audio_playtimes(3);
    late.set_audio_delay(500);
    // Of the negative counts, -1 repeats until stopped, while -5 plays once.
    late.set_audio_playtimes(-5);
    endless.set_audio_playtimes(-1);
    endless.set_interval(1000);
    Play(often);
    Play(late);
    const std::int64_t id = Play(endless);
    Pass(0.3);
    EXPECT_THAT(Volumes(), ElementsAre(100, 100));
    Pass(1.1);
    EXPECT_THAT(Volumes(), ElementsAre(100, 100)) << "the late one, while the endless one rests";
    Pass(1);
    EXPECT_THAT(Volumes(), ElementsAre(100, 100)) << "the endless one again";
    EXPECT_THAT(ended, ElementsAre(2));
    Pass(1);
    EXPECT_THAT(ended, ElementsAre(2, 1));
    sounds.StopSound(id);
    // Stopping a handle that has already ended does nothing: the callback has run once, not twice.
    sounds.StopSound(id);
    EXPECT_THAT(ended, ElementsAre(2, 1, 3));
}

TEST_F(SoundManagerTest, WhatHasNoClipEnds) {
    EXPECT_EQ(sounds.PlaySound(0, true), -1);
    EXPECT_EQ(sounds.PlaySound(777, true), -1);
    // Unlike the two refused ids, a row whose clip can't be found still has its callback called,
    // so whoever waits for the end isn't left waiting.
    Play(Row(1, ESound_Normal, "nowhere"));
    Pass(1);
    EXPECT_THAT(ended, ElementsAre(1));
}

TEST_F(SoundManagerTest, ExclusiveSoundsPushAsideTheWeaker) {
    const auto weighted = [](int id, ESoundType type, int weight, bool excludes) {
        SoundPlayer::Row row = Row(id, type);
        row.set_priority_weight(weight);
        row.set_is_exclusion(excludes);
        return row;
    };
    Play(weighted(1, ESound_Talk, 5, false));
    Play(weighted(2, ESound_Skill, 0, false));
    // The exclusive sound has weight 5 and ends the talk of equal weight. The skill stays,
    // although its weight is 0.
    Play(weighted(3, ESound_Talk, 5, true));
    EXPECT_THAT(ended, ElementsAre(1)) << "but no skill";
    // While the exclusive sound plays, a newcomer of weight 3 is refused and one of weight 5 is
    // let in. Skills are exempt in this direction too.
    EXPECT_EQ(Play(weighted(4, ESound_UI, 3, false)), -1);
    EXPECT_NE(Play(weighted(5, ESound_UI, 5, false)), -1);
    EXPECT_NE(Play(weighted(6, ESound_Skill, 0, false)), -1);
}

TEST_F(SoundManagerTest, OthersRepeatASkillOnlyAfterAWhile) {
    // The limit holds for one skill id played for others: a second id is let in at once, and so is
    // the user's own play of the same id.
    EXPECT_NE(Play(Row(1, ESound_Skill), false), -1);
    EXPECT_EQ(Play(Row(1, ESound_Skill), false), -1);
    EXPECT_NE(Play(Row(2, ESound_Skill), false), -1);
    EXPECT_NE(Play(Row(1, ESound_Skill), true), -1);
    Pass(0.25);
    EXPECT_NE(Play(Row(1, ESound_Skill), false), -1);
    // Clear also forgets when a skill was last played. Without it the next play would come right
    // after the one above and be refused.
    sounds.Clear();
    EXPECT_NE(Play(Row(1, ESound_Skill), false), -1);
}

TEST_F(SoundManagerTest, OneMusicFadesIntoTheNext) {
    Play(Row(1, ESound_Music, "song"));
    Pass(2);
    // 30 is the full loudness of music here, before a test changes the setting.
    EXPECT_THAT(Volumes(), ElementsAre(30));
    // Music that is already playing isn't begun a second time.
    EXPECT_EQ(Play(Row(1, ESound_Music, "song")), -1);
    Play(Row(2, ESound_Music, "song"));
    Pass(0.8);
    // The two fades follow one another. After 0.8 seconds the old music is partly down and the new
    // one plays at zero; after 1.6 the old one has ended and the new one is rising.
    EXPECT_THAT(Volumes(), ElementsAre(testing::AllOf(testing::Gt(10), testing::Lt(20)), 0));
    Pass(0.8);
    EXPECT_THAT(ended, ElementsAre(1));
    EXPECT_THAT(Volumes(), ElementsAre(testing::AllOf(testing::Gt(3), testing::Lt(15))));
    Pass(1.2);
    EXPECT_THAT(Volumes(), ElementsAre(30));

    // A fade ends with its sound: what begins in the same player is not touched by it.
    const std::int64_t third = Play(Row(3, ESound_Music, "song"));
    Pass(0.2);
    sounds.StopSound(third);
    Play(4, ESound_UI);
    Pass(0.9);
    // The new bell is at its full 100 after 1.1 seconds, so the fade of the stopped music didn't
    // reach it. The second entry is music 2, still on its way out.
    EXPECT_THAT(Volumes(), ElementsAre(100, testing::Lt(20)));
}

TEST_F(SoundManagerTest, TheScenesMusicComesBackAfterABuffs) {
    struct Scene : WorldServices {
        // Played without a callback, so the scene's music never appears in ended.
        void PlayCurSceneBgMusic() override { SoundManager::GetInstance().PlaySound(Row(1, ESound_Music, "song"), true); }
    };
    WorldServices::Install(std::make_unique<Scene>());
    WorldServices::Get().PlayCurSceneBgMusic();
    // Row 3 uses the song's clip but is of the normal type, so stopping it must not bring back the
    // scene's music.
    const std::int64_t buff = Play(Row(2, ESound_Music, "song")), bell = Play(Row(3, ESound_Normal, "song"));
    Pass(3);
    EXPECT_THAT(Volumes(), ElementsAre(30, 100));
    sounds.StopSoundRecoverSceneMusic(bell);
    Pass(0.1);
    EXPECT_THAT(Volumes(), ElementsAre(30)) << "the buff's still";
    sounds.StopSoundRecoverSceneMusic(buff);
    EXPECT_THAT(ended, ElementsAre(3, 2));
    Pass(3);
    // The buff's music is gone, and the scene's has been begun anew and has risen to its full
    // volume.
    EXPECT_THAT(Volumes(), ElementsAre(30));
}

TEST_F(SoundManagerTest, SoundsOfTheSceneryBeginOnlyWherePlayersWantThem) {
    const auto object = engine::Object::Create("waterfall");
    // The object stays inactive until its components are there and sound is switched off, so that
    // it wakes under the setting being tested.
    object->SetActive(false);
    object->AddComponent<AudioSource>()->SetClip(engine::AudioClip::FromFile(engine::MakeWav(engine::Tone(1, 8000), 8000), "water"));
    object->AddComponent<ObjAudioSetting>();
    sounds.set_enableSound(false);
    object->SetActive(true);
    Pass(0.1);
    EXPECT_THAT(Volumes(), ElementsAre());
    // Switching sound on is followed by a new activation, since the decision to play is made when
    // the object becomes active.
    object->SetActive(false);
    sounds.set_enableSound(true);
    object->SetActive(true);
    Pass(0.1);
    EXPECT_THAT(Volumes(), ElementsAre(100));
}

TEST_F(SoundManagerTest, WhatIsPausedStaysSo) {
    SoundPlayer::Row twice = Row(1, ESound_UI);
    twice.set_audio_playtimes(2);
    Play(twice);
    Pass(0.5);
    sounds.PauseSound(ESound_UI);
    // Continuing another type must leave the paused one as it is.
    sounds.ContinuPlaySound(ESound_Normal);
    Pass(5);
    EXPECT_THAT(Volumes(), ElementsAre());
    sounds.ContinuPlaySound(ESound_UI);
    // The pause came half a second into the first play. Going on from there would end after 1.5
    // seconds, but starting that play anew takes two, so nothing has ended after 1.9.
    Pass(1.9);
    EXPECT_THAT(ended, ElementsAre()) << "both plays, and the first one anew";
    Pass(0.3);
    EXPECT_THAT(ended, ElementsAre(1));

    // A sound begun during the pause ends unheard. Music is kept waiting and is the one source
    // that plays afterwards.
    sounds.PauseAllSound();
    Play(2, ESound_UI);
    Play(3, ESound_Music);
    Pass(0.2);
    EXPECT_THAT(ended, ElementsAre(1, 2)) << "no sound comes late, but music does";
    sounds.ContinuPlayAllSound();
    Pass(0.2);
    EXPECT_EQ(Volumes().size(), 1u);
}

TEST_F(SoundManagerTest, ADelayedStopLetsTheLoopFinish) {
    SoundPlayer::Row endless = Row(1, ESound_Normal), waiting = Row(2, ESound_Normal);
    endless.set_audio_playtimes(-1);
    waiting.set_audio_delay(1000);
    const std::int64_t loop = Play(endless), later = Play(waiting);
    Pass(0.3);
    // The stop comes at 0.3 seconds, yet the bell is still heard at 0.8 and ends once its second
    // is over. A sound still in its delay has no play to finish and ends at once.
    sounds.DelayStopSound(loop);
    sounds.DelayStopSound(later);
    EXPECT_THAT(ended, ElementsAre(2));
    Pass(0.5);
    EXPECT_THAT(Volumes(), ElementsAre(100));
    Pass(0.5);
    EXPECT_THAT(ended, ElementsAre(2, 1));
}

TEST_F(SoundManagerTest, FollowsThePlayersSettings) {
    Play(Row(1, ESound_Music, "song"));
    Play(Row(2, ESound_UI, "song"));
    Pass(2);
    EXPECT_THAT(Volumes(), ElementsAre(30, 100));
    sounds.set_enableSound(false);
    sounds.set_musicVolume(0.6f);
    // Settings reach sounds that are already playing without a step in between. A silenced sound
    // goes on at zero, which is why it can be heard again later.
    EXPECT_THAT(Volumes(), ElementsAre(60, 0));
    Play(Row(3, ESound_Talk, "song"));
    Pass(0.2);
    EXPECT_THAT(Volumes(), ElementsAre(60, 0, 0));
    // The new volume is kept while sound is off and shows once it is switched on.
    sounds.set_soundVolume(0.5f);
    EXPECT_THAT(Volumes(), ElementsAre(60, 0, 0));
    sounds.set_enableSound(true);
    EXPECT_THAT(Volumes(), ElementsAre(60, 50, 50));
    sounds.set_enableMusic(false);
    EXPECT_THAT(Volumes(), ElementsAre(0, 50, 50));
}

TEST_F(SoundManagerTest, ScriptsLowerATypeForAWhile) {
    Play(Row(1, ESound_Music, "song"));
    Pass(2);
    // The second round shows that the factor applies to the full volume: half of 30 is 15 each
    // time, not half of what the last round left.
    for (int times = 0; times < 2; ++times) {
        sounds.TweenSoundVolume(ESound_Music, 0.5f, 0.2f);
        Pass(0.3);
        EXPECT_THAT(Volumes(), ElementsAre(15));
        sounds.ResumeSoundVolume(ESound_Music, 0.2f);
        Pass(0.3);
        EXPECT_THAT(Volumes(), ElementsAre(30));
    }
    sounds.TweenSoundVolume(ESound_UI, 0.5f, 0);
    Play(2, ESound_UI);
    Pass(0.2);
    EXPECT_THAT(Volumes(), ElementsAre(30, 50)) << "what begins later is as loud as that";
    // These numbers are cast to the type unchecked, and the calls must simply return.
    sounds.TweenSoundVolume(static_cast<ESoundType>(6), 0.5f, 0);
    sounds.ResumeSoundVolume(static_cast<ESoundType>(-1), 0);

    // A music that is still rising has its full volume to count from.
    sounds.StopSceneMusic();
    // Long enough for the old music to fade out and the bell to end, so that the new music is the
    // single entry below.
    Pass(2);
    Play(Row(3, ESound_Music, "song"));
    Pass(0.3);
    sounds.TweenSoundVolume(ESound_Music, 0.5f, 0.2f);
    Pass(0.3);
    EXPECT_THAT(Volumes(), ElementsAre(15));
}

TEST_F(SoundManagerTest, IsSilentDuringAFilm) {
    Play(Row(1, ESound_Music, "song"));
    Pass(2);
    sounds.SetTmpDisable(true, true);
    for (int click = 0; click < 3; ++click)
        Play(10 + click, ESound_UI);
    Pass(1);
    // The music goes on at zero, while the three clicks have no entry because they have already
    // ended.
    EXPECT_THAT(Volumes(), ElementsAre(0));
    sounds.SetTmpDisable(false, false);
    EXPECT_THAT(ended, ElementsAre(10, 11, 12)) << "not heard all at once after it";
    Pass(0.1);
    EXPECT_THAT(Volumes(), ElementsAre(30));
}

TEST_F(SoundManagerTest, TheEarsOpenWhenNobodyShutsThem) {
    // Each name counts for itself: "a" opening again doesn't undo what "b" asked for.
    sounds.ChangeAudioListener("a", false);
    sounds.ChangeAudioListener("b", false);
    sounds.ChangeAudioListener("a", true);
    EXPECT_TRUE(engine::Audio::IsPaused());
    Play(1, ESound_UI);
    Pass(0.2);
    EXPECT_THAT(Volumes(), ElementsAre(100)) << "these go on";
    sounds.ChangeAudioListener("b", true);
    EXPECT_FALSE(engine::Audio::IsPaused());
}

TEST_F(SoundManagerTest, ACallbackMayBeginTheNextSound) {
    int count = 0;
    // Each end starts the next sound until count reaches 5, which makes four bells and about four
    // seconds. The references stay valid because the chain is over before the test returns.
    std::function<void()> next = [&] {
        if (++count < 5)
            sounds.PlaySound(Row(count, ESound_UI), true, SoundManager::EndCallback([&] { next(); }));
    };
    next();
    Pass(5);
    EXPECT_EQ(count, 5);
    EXPECT_EQ(engine::Object::FindComponents<SoundPlayer>().size(), 1u) << "players are used again";
}
