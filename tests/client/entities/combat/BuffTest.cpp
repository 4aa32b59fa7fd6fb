/*
 * Drives the BuffModule of a wolf or of the player and checks what buffs change: permitted
 * actions, the player's choice, the form, effects, sounds and the list for the interface. A test
 * first adds the config sheets its buffs refer to, then adds and removes buffs by their own ids
 * and looks at the result. Several changes are read only after an update or after world time has
 * passed, so the helpers that add, wait and count do this themselves. Buffs that share an effect,
 * a form or a range test that it stays until the last of them is gone.
 */
#include "client/characters/effects/FxManager.h"
#include "client/core/base/NativeTime.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/BuffModule.h"
#include "client/platform/media/SoundPlayer.h"
#include "schema/config/buff.pb.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/effect.pb.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using namespace Common::Config;
using testing::ElementsAre;

class BuffTest : public FightWorld {
protected:
    BuffTest() {
        wolf = world.AnnounceWolf(5);
        world.Pass(0.1);
    }
    BuffModule& Buffs() { return wolf->buffModule(); }
    // Makes a sheet numbered 1000 + effect whose first parameter is the effect, so effect 2
    // becomes sheet 1002. Times are in milliseconds, and -1 is for buffs that a test ends itself.
    // The update of zero length lets the state take hold before the caller checks it.
    void AddState(std::int32_t id, int effect, std::int32_t remain = -1) {
        world.AddSheet<CfgBuffSheet>(
            engine::Format("id: {0} buff_type: 4 buff_param { buff_param1: {1} }", 1000 + effect, effect));
        Buffs().AddBuff({.buffID = id, .buffConfID = 1000 + effect, .remainTime = remain, .allTime = remain});
        Buffs().OnUpdate(0);
    }
    // Moves the world and NativeTime on by the same steps of 0.1 seconds, as NativeTime is
    // advanced by hand here and would otherwise lag behind. The buffs are then updated without
    // further time passing.
    void Wait(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) {
            world.Pass(0.1, 0.1);
            NativeTime::GetInstance().OnUpdate(0.1f);
        }
        Buffs().OnUpdate(0);
        Buffs().OnUpdate(0);
    }

    engine::Ref<NPCEntity> wolf;
};

TEST_F(BuffTest, EffectsForbidWhatTheyForbid) {
    // Effects 1 and 7 forbid both moving and turning, 2 forbids moving alone, 9 protects from
    // attacks, and 4 and 8 forbid none of the three.
    const struct {
        int effect;
        bool mayMove, mayTurn, mayBeAttacked;
    } cases[] = {{1, false, false, true}, {2, false, true, true}, {4, true, true, true},
                 {7, false, false, true}, {8, true, true, true},  {9, true, true, false}};
    for (const auto& [effect, mayMove, mayTurn, mayBeAttacked] : cases) {
        AddState(1, effect);
        EXPECT_EQ(Buffs().IsCanMove(), mayMove) << effect;
        EXPECT_EQ(Buffs().IsCanRotation(), mayTurn) << effect;
        EXPECT_EQ(Buffs().IsCanAttacked(), mayBeAttacked) << effect;
        // The same buff id serves all cases, so it has to go before the next one. The check after
        // the update shows that the ban left with its buff.
        Buffs().RemoveBuff(1);
        Buffs().OnUpdate(0);
        EXPECT_TRUE(Buffs().IsCanMove() && Buffs().IsCanRotation() && Buffs().IsCanAttacked());
    }
}

TEST_F(BuffTest, SkillsAskForEffectsAndForbidThem) {
    // An effect is asked for by the bit of its number: effect 3 is 1 << 3, or 8.
    constexpr int None = 0, Third = 1 << 3, Sixth = 1 << 6;
    EXPECT_TRUE(Buffs().IsCanUseSkill(Sixth, None, true)) << "nobody has told of effects yet";
    AddState(1, 3);
    // Drops the calls made so far, so that the list at the end holds just the messages of the
    // questions below.
    world.lua().TakeCalls();
    // The first mask holds effects the skill needs, the second those that forbid it. With effect 3
    // active, the first question fails on the ban, the next two on the missing effect 6, and the
    // last one passes.
    EXPECT_FALSE(Buffs().IsCanUseSkill(None, Third, true));
    EXPECT_FALSE(Buffs().IsCanUseSkill(Sixth, None, true));
    EXPECT_FALSE(Buffs().IsCanUseSkill(Sixth, None, false)) << "and the player is not told";
    EXPECT_TRUE(Buffs().IsCanUseSkill(Third, Sixth, true));
    // Three refusals give two messages, since the third was asked with the last argument false. A
    // ban gives 50053, a missing effect 50099.
    EXPECT_THAT(world.lua().TakeCalls(),
                ElementsAre("CallMethodFromCS.ParseMsgCode(50053, {})", "CallMethodFromCS.ParseMsgCode(50099, {})"));
}

TEST_F(BuffTest, ABuffEndsWithItsTimeUnlessItIsRefreshed) {
    AddState(1, 2, 500);
    AddState(2, 5);
    Wait(0.3);
    // The refresh at 0.3 seconds moves the end from 0.5 to 0.8. At 0.7 the wolf is therefore still
    // held, and at 1.0 it is free.
    Buffs().AddBuff({.buffID = 1, .buffConfID = 1002, .remainTime = 500, .allTime = 500});
    Wait(0.4);
    EXPECT_FALSE(Buffs().IsCanMove());
    Buffs().RemoveBuff(2);
    Wait(0.3);
    EXPECT_TRUE(Buffs().IsCanMove());
}

TEST_F(BuffTest, ThePlayerEndsAndBeginsSomeHimself) {
    world.AddSheet<CfgBuffSheet>("id: 20 accord_delete: true");
    world.AddSheet<CfgBuffSheet>("id: 21 accord_inactive: true");
    BuffModule& buffs = world.AnnounceUser()->buffModule();
    // Puts the module's current choice into words: the buff's id, then whether it can be cancelled
    // or switched. A buff that can be switched and is not active reads "2 is off", and no choice
    // reads "0".
    const auto choice = [&] {
        const BuffModule::Choice& now = buffs.choice();
        return engine::Format("{0}{1}{2}", now.buff, now.canCancel ? " can be cancelled" : "",
                              now.canActivate ? now.isActive ? " is on" : " is off" : "");
    };
    buffs.AddBuff({.buffID = 1, .buffConfID = 20, .remainTime = -1});
    EXPECT_EQ(choice(), "1 can be cancelled");
    buffs.AddBuff({.buffID = 2, .buffConfID = 21, .remainTime = -1});
    EXPECT_EQ(choice(), "2 is off");
    // Adding a buff under an id that is already there updates it, here from off to on.
    buffs.AddBuff({.buffID = 2, .buffConfID = 21, .remainTime = -1, .isActive = true});
    EXPECT_EQ(choice(), "2 is on");
    buffs.RemoveBuff(1);
    EXPECT_EQ(choice(), "2 is on");
    buffs.RemoveBuff(2);
    EXPECT_EQ(choice(), "0");
}

TEST_F(BuffTest, TheFormOfACreatureLastsAsLongAsOneOfItsBuffs) {
    world.AddSheet<CfgBuffSheet>("id: 30 buff_type: 13 buff_param { buff_param1: 2 }");
    UserEntity* const user = world.AnnounceDressedUser();
    world.Pass(0.5);
    const auto end = [&](std::int32_t buff) {
        user->buffModule().RemoveBuff(buff);
        user->buffModule().OnUpdate(0);
    };
    // Both buffs come from one sheet and give the same form, so ending the first must not end the
    // form that the second still holds.
    for (const std::int32_t buff : {1, 2})
        user->buffModule().AddBuff({.buffID = buff, .buffConfID = 30, .remainTime = -1});
    EXPECT_TRUE(user->IsTransform());
    end(1);
    EXPECT_TRUE(user->IsTransform());
    end(2);
    EXPECT_FALSE(user->IsTransform());
}

TEST_F(BuffTest, WhatIsSeenOfABuffOutlastsACreaturesForm) {
    using namespace Common;
    constexpr std::int32_t Form = 30, Shield = 31;
    world.AddSheet<CfgBuffSheet>("id: 30 buff_type: 13 buff_param { buff_param1: 2 }");
    world.AddSheet<CfgBuffSheet>("id: 31 buff_show_afxid: 7 change_scale: 1");
    world.AddSheet<ConfAnimationFxSet>(R"(id: 7 effect_list { fx_Name: "spark" fx_RepeatMode: 1 })");
    UserEntity* const user = world.AnnounceDressedUser();
    world.Pass(0.5);
    // Lets 0.3 seconds pass before counting, so that effects can begin or end first. Every call
    // therefore moves the world on.
    const auto shown = [&] {
        world.Pass(0.3);
        return FxManager::GetInstance().GetParticleCount(EFxType::EFx_User, EFxStateType::EFxState_All);
    };
    BuffModule& buffs = user->buffModule();
    buffs.AddBuff({.buffID = 1, .buffConfID = Form, .remainTime = -1});
    buffs.AddBuff({.buffID = 2, .buffConfID = Shield, .remainTime = -1, .count = 1});
    EXPECT_EQ(shown(), 1);
    buffs.RemoveBuff(1);
    // The spark was begun while the player wore the form. One is still expected after the form
    // ends, so it is neither lost with the form nor shown twice.
    EXPECT_EQ(shown(), 1);
    EXPECT_FALSE(user->IsTransform());
    buffs.RemoveBuff(2);
    EXPECT_EQ(shown(), 0);
}

TEST_F(BuffTest, WhatTwoHaveInCommonLastsAsLongAsOneOfThem) {
    using namespace Common;
    for (const int set : {7, 8})
        world.AddSheet<ConfAnimationFxSet>(
            engine::Format(R"(id: {0} effect_list {{ fx_Name: "spark" fx_RepeatMode: 1 }})", set));
    // Sheets 41 and 43 share effect set 8 and both change range 50, by 3 and by 4. Sheet 42 shows
    // set 7 with a weight of its own.
    world.AddSheet<CfgBuffSheet>(
        "id: 41 buff_show_afxid: 8 buff_type: 17 buff_param { buff_param1: 3 buff_param2: 50 }");
    world.AddSheet<CfgBuffSheet>("id: 42 buff_show_afxid: 7 show_afxid_weight: 5");
    world.AddSheet<CfgBuffSheet>(
        "id: 43 buff_show_afxid: 8 buff_type: 17 buff_param { buff_param1: 4 buff_param2: 50 }");
    const auto shown = [&] {
        world.Pass(0.3);
        return FxManager::GetInstance().GetParticleCount(EFxType::EFx_Monster, EFxStateType::EFxState_All);
    };
    // The second takes the first one's place, so that the third has to show it again.
    for (const std::int32_t buff : {1, 2, 3})
        Buffs().AddBuff({.buffID = buff, .buffConfID = 40 + buff, .remainTime = -1, .count = 1});
    // Sets 7 and 8 are shown once each, although three buffs are active. The range change is 4 and
    // not the sum 7.
    EXPECT_EQ(shown(), 2);
    EXPECT_EQ(Buffs().GetBuffModifyRange(50), 4);
    Buffs().RemoveBuff(1);
    // The third buff still holds set 8 and the change of 4, so the end of the first alters
    // nothing. Once the third goes too, set 7 is left and the range change is 0.
    EXPECT_EQ(shown(), 2);
    EXPECT_EQ(Buffs().GetBuffModifyRange(50), 4);
    Buffs().RemoveBuff(3);
    EXPECT_EQ(shown(), 1);
    EXPECT_EQ(Buffs().GetBuffModifyRange(50), 0);
}

TEST_F(BuffTest, ANewLifeBeginsWithoutBuffs) {
    AddState(1, 1);
    Buffs().Clear();
    // No update comes between clearing and this check, so the effects must end within Clear
    // itself.
    EXPECT_TRUE(Buffs().IsCanMove());
    EXPECT_TRUE(Buffs().GetShowBuffList().empty());
}

TEST_F(BuffTest, TheInterfaceListsThemByKindAndAge) {
    for (int kind = 0; kind < 3; ++kind)
        world.AddSheet<CfgBuffSheet>(engine::Format("id: {0} buff_ui_show: 1 buff_type_ex: {1}", 10 + kind, kind));
    world.AddSheet<CfgBuffSheet>("id: 9 buff_type_ex: 1");
    int id = 0;
    // The ids run from 1 to 5 in this order, so buffs 2 and 5 share sheet 10 of kind 0, buff 3 has
    // kind 1 and buff 1 has kind 2. Buff 4 uses sheet 9, which lacks buff_ui_show.
    for (const std::int32_t sheet : {12, 10, 11, 9, 10})
        Buffs().AddBuff({.buffID = ++id, .buffConfID = sheet, .remainTime = -1});
    std::vector<std::int32_t> listed;
    for (const EntityBuffInfo& buff : Buffs().GetShowBuffList())
        listed.push_back(buff.m_BuffID);
    // Kind 1 comes first, then kind 0, then kind 2. Within a kind the newer buff leads, hence 5
    // before 2.
    EXPECT_THAT(listed, ElementsAre(3, 5, 2, 1)) << "the fourth is not for players";
}

TEST_F(BuffTest, SomeLookLikeTheSkillsOfThePlayerWhoGivesThem) {
    world.AddSheet<ConfAnimationFxSet>(R"(id: 7 effect_list { id: 1 fx_Name: "spark" fx_RepeatMode: 1 })");
    world.AddSheet<CfgBuffSheet>("id: 40 buff_show_afxid: 7 client_type: 1");
    world.AnnounceUser();
    // The wolf wears the buff both times and just the giver changes. The effect counts among the
    // player's skill effects when the player gave it.
    for (const std::int32_t giver : {wolf->entityID(), EntityWorld::User}) {
        Buffs().AddBuff({.buffID = 1, .buffConfID = 40, .actorID = giver, .remainTime = -1, .count = 1});
        world.Pass(0.1);
        const auto shown = Common::FxManager::GetInstance().GetFxInstanceList(Common::EFxType::EFx_UserSkill);
        EXPECT_EQ(shown.size(), giver == EntityWorld::User ? 1u : 0u);
        Buffs().RemoveBuff(1);
    }
}

TEST_F(BuffTest, TheirSoundsEndWithThem) {
    world.AddSheet<ConfAnimationFxSet>(R"(id: 7 audioID_list { id: 5 audio_name: "hum" audio_playTimes: -1 })");
    world.AddSheet<CfgBuffSheet>("id: 40 buff_show_afxid: 7");
    const auto heard = [] {
        const engine::Ref<engine::Object> sounds = engine::Object::Find("Sound_Root");
        // Counts players that are in use, as a player may stay under the root after its sound has
        // ended. Without a root nothing has been played.
        return sounds ? std::ranges::count_if(sounds->GetComponentsInChildren<SoundPlayer>(),
                                              [](const auto& player) { return !player->IsFree(); })
                      : 0;
    };
    Buffs().AddBuff({.buffID = 1, .buffConfID = 40, .remainTime = -1, .count = 1});
    EXPECT_EQ(heard(), 1);
    Buffs().RemoveBuff(1);
    // No time passes after the removal, so the sound must stop within RemoveBuff.
    EXPECT_EQ(heard(), 0);
}

TEST_F(BuffTest, StacksChooseTheirEffect) {
    CfgBuffSheet sheet;
    sheet.set_buff_show_afxid(7);
    EXPECT_EQ(BuffModule::GetBuffShowID(sheet, 2), 7);
    sheet.set_buff_show_afxid_list("11:12:13");
    // A list takes precedence over the single id: one stack gives its first entry, three or more
    // its last, and no stacks give 0 instead of 7.
    const std::int32_t expected[] = {0, 11, 12, 13, 13, 13};
    for (int count = 0; count < 6; ++count)
        EXPECT_EQ(BuffModule::GetBuffShowID(sheet, count), expected[count]) << count;
}

}
