/*
 * Checks how effects are lent out, hidden, cached and tied to an actor, by running the managers in
 * a small simulated world. The first fixture writes two bundles and asks FxManager for instances
 * directly; the second dresses an actor and adds effects to it from text records through
 * AttachedFxManager. A request as a rule only starts the loading, so tests call Load before they
 * look for particles. Effects are given back with AddCache; dropping a Ref does not return them.
 */
#include <gmock/gmock.h>

#include <google/protobuf/text_format.h>

#include "client/characters/base/AnimatedEntity.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/models/CharactersForCore.h"
#include "client/resources/typed/FxResManager.h"
#include "client/resources/typed/ResourceTypes.h"
#include "engine/render/Camera.h"
#include "tests/support/characters/FigureWorld.h"

namespace Ombrin::Common {

using engine::Object;
using engine::Ref;
using engine::Vector3;
using testing::ElementsAre;
using enum EFxType;
using enum EFxStateType;

class EffectsTest : public testing::Test {
protected:
    EffectsTest() {
        AddResourceTypes();
        CharacterServices::Install(std::make_unique<CharactersForCore>());
        for (const char* const name : {"spark", "smoke"})
            m_world.WriteObject(engine::Format("prefab/fx/{0}.bundle", name));
        m_world.Start();
    }
    FxManager& Fx() { return FxManager::GetInstance(); }
    Ref<FxInstance> Get(EFxType type, const std::string& name = "spark") { return Fx().GetFxInstance(name, type); }
    static bool IsSeen(const Ref<FxInstance>& effect) {
        return effect && effect->particleObj() && effect->particleObj()->IsActiveInScene();
    }

    FigureWorld m_world;
};

// Instances are reused: after AddCache the next request, even for another name, gets the same
// holder object. The old Ref must stay empty through that, or its owner could return an effect
// that now belongs to someone else.
TEST_F(EffectsTest, AReturnedEffectBelongsToNobody) {
    const Ref<FxInstance> first = Get(EFx_User);
    int told = 0;
    first->AddLoadedCallback(engine::Delegate<void(FxInstance&)>([&told](FxInstance&) { ++told; }));
    m_world.Load();
    EXPECT_TRUE(IsSeen(first));
    EXPECT_EQ(told, 1);
    const Ref<Object> holder = first->GetObject();
    Fx().AddCache(first);
    EXPECT_FALSE(first);
    m_world.Load();
    const Ref<FxInstance> second = Get(EFx_User, "smoke");
    EXPECT_EQ(Ref<Object>(second->GetObject()), holder);
    EXPECT_FALSE(first);
    // first is still empty, so this return must not touch the effect held by second; the count
    // below has to stay at 1.
    Fx().AddCache(first, false);
    m_world.Load();
    EXPECT_TRUE(IsSeen(second));
    EXPECT_EQ(Fx().GetParticleCount(EFx_User, EFxState_All), 1);
}

// The effect is given back from inside its own loaded callback. Its hold on the bundle must be
// released all the same, so after a sweep and another Load the bundle has to be closed.
TEST_F(EffectsTest, OneThatIsReturnedWhenItComesLeavesNothingBehind) {
    const Ref<FxInstance> effect = Get(EFx_User);
    effect->AddLoadedCallback(
        engine::Delegate<void(FxInstance&)>([this](FxInstance& loaded) { Fx().AddCache(loaded); }));
    m_world.Load();
    EXPECT_FALSE(effect);
    Resource::FxResManager::GetInstance().ClearAllUselessRes();
    m_world.Load();
    EXPECT_FALSE(m_world.IsOpen("prefab/fx/spark.bundle"));
}

// Ordinary effects beyond their limit come back as empty instances, but skill effects beyond
// theirs come back as a null Ref, so a caller has to expect both.
TEST_F(EffectsTest, ACrowdHasOnlySoManyEffects) {
    // Players and mounts take turns because they fill one common limit. The Refs are dropped at
    // once, yet the effects go on counting since nobody returned them.
    for (int i = 0; i < FxManager::s_MaxActiveEffect; ++i)
        EXPECT_FALSE(Get(i % 2 ? EFx_Player : EFx_PlayerMount)->empty());
    EXPECT_TRUE(Get(EFx_Monster)->empty());
    EXPECT_FALSE(Get(EFx_PlayerChibang)->empty());
    EXPECT_FALSE(Get(EFx_User)->empty());
    Ref<FxInstance> skill;
    for (int i = 0; i < FxManager::s_MaxSkillEffect; ++i)
        skill = Get(EFx_PlayerSkill);
    EXPECT_FALSE(Get(EFx_PlayerSkill));
    EXPECT_TRUE(FxManager::s_FrameSkillFake);
    Fx().AddCache(skill);
    Fx().UpdateAllDisable();
    EXPECT_FALSE(FxManager::s_FrameSkillFake);
    EXPECT_TRUE(Get(EFx_PlayerSkill));
}

// The switches are independent, and an effect shows only when none that concerns it is on.
// Interface effects are touched neither by All nor by DisableAllFx.
TEST_F(EffectsTest, SwitchesHideWhatIsThere) {
    const Ref<FxInstance> wing = Get(EFx_UserChibang), panel = Get(EFx_UI), own = Get(EFx_User);
    wing->Play();
    m_world.Load();
    Fx().Hide(FxManager::Hidden::All, true);
    Fx().UpdateAllDisable();
    EXPECT_FALSE(IsSeen(wing) || IsSeen(own));
    EXPECT_TRUE(IsSeen(panel));
    EXPECT_FALSE(Get(EFx_MonsterSkill));
    EXPECT_FALSE(Get(EFx_TeleportFx)->empty());
    // Wings goes on before All goes off, so the wing stays hidden by its own switch while the
    // user's effect returns. EnableAllFx further down must not lift Wings either.
    Fx().Hide(FxManager::Hidden::Wings, true);
    Fx().Hide(FxManager::Hidden::All, false);
    Fx().UpdateAllDisable();
    m_world.Load();
    EXPECT_FALSE(IsSeen(wing));
    EXPECT_TRUE(IsSeen(own));
    Fx().DisableAllFx();
    EXPECT_FALSE(IsSeen(own));
    EXPECT_TRUE(IsSeen(panel));
    Fx().EnableAllFx();
    m_world.Load();
    EXPECT_FALSE(IsSeen(wing));
    EXPECT_TRUE(IsSeen(own));
}

// An Always preload survives RemovePreloadRes and an External one does not. spark is asked for in
// both ways, and the later External request must not weaken the earlier Always.
TEST_F(EffectsTest, WhatIsLoadedAheadStaysUntilTheGameBegins) {
    const auto sweep = [this] {
        Resource::FxResManager::GetInstance().ClearAllUselessRes();
        m_world.Load();
        return std::pair(m_world.IsOpen("prefab/fx/spark.bundle"), m_world.IsOpen("prefab/fx/smoke.bundle"));
    };
    Fx().PreloadRes("spark", EFxResPreloadType::EFxResPreload_Always);
    Fx().PreloadRes("spark", EFxResPreloadType::EFxResPreload_External);
    Fx().PreloadRes("smoke", EFxResPreloadType::EFxResPreload_External);
    m_world.Load();
    EXPECT_EQ(sweep(), std::pair(true, true));
    Fx().RemovePreloadRes();
    EXPECT_EQ(sweep(), std::pair(true, false));
}

// With s_isPartial set, a missing bundle may still arrive, so the fruitless search for rain must
// not be remembered. Preloading, plain and skill requests, and switching effects off and on all
// meet the missing bundle before it is written.
TEST_F(EffectsTest, WhatIsStillToBeDownloadedIsNotGivenUp) {
    Resource::ResourceProcessor::s_isPartial = true;
    Fx().SetCacheUserSkillFx(true);
    Fx().PreloadRes("rain", EFxResPreloadType::EFxResPreload_Always);
    const Ref<FxInstance> own = Get(EFx_User, "rain"), skill = Get(EFx_UserSkill, "rain");
    Fx().DisableAllFx();
    Fx().EnableAllFx();
    m_world.Load();
    EXPECT_TRUE(own->empty());
    Fx().AddCache(own);
    Fx().AddCache(skill);
    m_world.WriteObject("prefab/fx/rain.bundle");
    m_world.Start();
    for (const EFxType type : {EFx_User, EFx_UserSkill}) {
        const Ref<FxInstance> rain = Get(type, "rain");
        m_world.Load();
        EXPECT_TRUE(IsSeen(rain));
    }
}

// The first request fails before the bundle exists. A later one must go back to the bundle instead
// of reusing that failure.
TEST_F(EffectsTest, WhatFailedIsTriedAgain) {
    Get(EFx_User, "rain");
    m_world.Load();
    Resource::ResourceProcessor::s_isPartial = true;
    m_world.WriteObject("prefab/fx/rain.bundle");
    m_world.Start();
    const Ref<FxInstance> rain = Get(EFx_User, "rain");
    m_world.Load();
    EXPECT_TRUE(IsSeen(rain));
}

TEST_F(EffectsTest, WhatCannotBeLoadedShowsNothing) {
    const Ref<FxInstance> effect = Get(EFx_User, "nothing");
    m_world.Load();
    EXPECT_TRUE(effect->empty());
    EXPECT_EQ(Fx().GetParticleCount(EFx_User, EFxState_Failed), 1);
    EXPECT_FALSE(Get(EFx_User, ""));
}

// With SetCacheUserSkillFx on, a returned skill effect keeps its particles, so the next request
// has the same object without a Load. Changes by the last user must not come along: the duration
// set to 0 is 5 again.
TEST_F(EffectsTest, TheUsersSkillEffectsStayWhole) {
    Fx().SetCacheUserSkillFx(true);
    const Ref<FxInstance> effect = Get(EFx_UserSkill);
    m_world.Load();
    const Ref<Object> spark = effect->particleObj();
    effect->SetDuration(true, 0);
    Fx().AddCache(effect);
    EXPECT_FALSE(effect);
    const Ref<FxInstance> again = Get(EFx_UserSkill);
    EXPECT_EQ(again->particleObj(), spark);
    EXPECT_EQ(again->duration(), 5) << "its own";
    EXPECT_NE(Get(EFx_UserSkill), again);
    Fx().AddCache(again);
    Fx().ClearByName("spark", true);
    m_world.Load();
    const Ref<FxInstance> a = Get(EFx_UserSkill), b = Get(EFx_UserSkill);
    EXPECT_NE(a, b);
}

class AttachedEffectTest : public EffectsTest {
protected:
    AttachedEffectTest() : m_actor(ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("robe"))) {
        m_world.Load();
    }
    // The record is protobuf text that follows the name spark. delay is in seconds, while
    // fx_PlayDelay, fx_Duration and deleteDelay in the record are in milliseconds.
    std::int32_t Add(const std::string& record, float delay = 0) {
        Config::ConfEffect effect;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString("fx_Name: \"spark\" " + record, &effect));
        return m_effects.AddFxByConfEffect4Actor(effect, m_actor, {.type = EFx_User, .delay = delay});
    }
    std::vector<Ref<FxInstance>> Shown() { return Fx().GetFxInstanceList(EFx_User); }
    // Time goes in frames of 0.05 seconds. Adding 0.5 rounds to the nearest frame, so 0.65 gives
    // 13 even if the product falls a little short of 13.
    void Pass(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 20 + 0.5); ++i)
            m_world.Frame(0.05);
    }

    Ref<CharacterInstance> m_actor;
    AttachedFxManager& m_effects = AttachedFxManager::GetInstance();
};

// The offset lifts each effect by 1. Mode 0 ignores the hand and stays where it began, modes 1 and
// 2 start at the hand and move with the actor, and mode 4 starts at the hand but is left behind.
TEST_F(AttachedEffectTest, EachModeHasItsPlace) {
    const Vector3 hand = m_actor->GetBoneByName("Hand")->Position();
    const struct {
        const char* record;
        Vector3 before, after;
    } cases[] = {{R"(fx_StickMode: 0 fx_StickBone: 4)", {0, 1, 0}, {0, 1, 0}},
                 {R"(fx_StickMode: 1 fx_StickBone: 4)", hand + engine::Up, hand + engine::Up + engine::Right},
                 {R"(fx_StickMode: 2 fx_StickBone: 4)", hand + engine::Up, hand + engine::Up + engine::Right},
                 {R"(fx_StickMode: 4 fx_StickBone: 4)", hand + engine::Up, hand + engine::Up}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.record);
        // The hand must hold still so that only the actor's move counts, and the actor returns to
        // the origin because the case before moved it.
        m_actor->PauseAnimation(true);
        m_actor->GetTransform().SetPosition(Vector3(0));
        const std::int32_t id =
            Add(std::string(R"(fx_RepeatMode: 1 is_static: true fx_StickOffestPos: "[0,1,0]" )") + one.record);
        ASSERT_EQ(Shown().size(), 1u);
        const Vector3 bone = m_actor->GetBoneByName("Hand")->Position() - hand;
        EXPECT_TRUE(engine::AreEqual(Shown()[0]->GetTransform().Position(), one.before) || bone != Vector3(0));
        m_actor->GetTransform().SetPosition(engine::Right);
        Pass(0.05);
        EXPECT_TRUE(engine::AreEqual(Shown()[0]->GetTransform().Position(), one.after));
        m_effects.DestoryAttachedFxEx(id, true);
        EXPECT_TRUE(Shown().empty());
    }
    const engine::LogCapture log;
    Add("fx_StickMode: 3 fx_StickBone: 25 is_static: true");
    EXPECT_TRUE(log.Contains("boneError : Back"));
}

// The record's fx_type decides the place and the listed type, over the EFx_User that Add passes.
// With the offset of 1, the interface effect stands at 7 + 1 = 8 and takes the root's layer, and
// the one at the camera stands at (9, 1, 0).
TEST_F(AttachedEffectTest, SomeStandInTheWorldTheInterfaceOrBeforeTheCamera) {
    constexpr int Interface = 5;
    const Ref<Object> root = Object::Create("3", &Object::Create("UI Root")->GetTransform());
    root->SetLayer(Interface);
    root->GetTransform().SetPosition({0, 7, 0});
    const Ref<Object> camera = Object::Create("Camera");
    camera->AddComponent<engine::Camera>();
    camera->SetTag("MainCamera");
    camera->GetTransform().SetPosition({9, 0, 0});
    const struct {
        int place;
        EFxType type;
        Vector3 position;
    } cases[] = {{1, EFx_Static, {0, 1, 0}}, {2, EFx_UI, {0, 8, 0}}, {3, EFx_Unknown, {9, 1, 0}}};
    for (const auto& one : cases) {
        Add(engine::Format(R"(fx_type: {0} fx_StickBone: 3 fx_StickOffestPos: "[0,1,0]" fx_RepeatMode: 1)", one.place));
        Pass(0.05);
        const auto shown = Fx().GetFxInstanceList(one.type);
        ASSERT_EQ(shown.size(), 1u) << one.place;
        EXPECT_EQ(shown[0]->GetTransform().Position(), one.position) << one.place;
        EXPECT_EQ(shown[0]->GetObject().Layer(), one.type == EFx_UI ? Interface : 0) << one.place;
    }
}

TEST_F(AttachedEffectTest, SomeKeepToWhereTheEntityIsByTheRules) {
    struct Entity : engine::Mortal, AnimatedEntity {
        std::int32_t EntityID() const override { return 0; }
        Vector3 LogicPosition() const override { return place; }
        engine::Quaternion Rotation() const override { return engine::NoRotation; }
        Ref<ActorInstance> Actor() const override { return {}; }
        void ShowWeaponEffects(bool isShown) override { areShown = isShown; }
        Vector3 place{0};
        bool areShown = true;
    } entities[2];
    struct Entities : AnimatedEntities {
        // operator[] adds an empty Ref for an unknown id, so a missing entity is found as null, as
        // for id 3 below.
        Ref<AnimatedEntity> Find(std::int32_t id) override { return known[id]; }
        std::map<std::int32_t, Ref<AnimatedEntity>> known;
    };
    AnimatedEntities::Install(std::make_unique<Entities>()).known = {{1, entities[0]}, {2, entities[1]}};
    m_actor->m_EntityID = 1;
    m_actor->m_JiFeiHeight = 2;
    Add(R"(fx_StickMode: 6 fx_RepeatMode: 1 fx_StickOffestPos: "[0,1,0]")");
    // The entity moves after the effect was added, and the effect must follow: height 5, less the
    // 2 of m_JiFeiHeight, plus the offset 1, gives 4.
    entities[0].place = {3, 5, 0};
    Pass(0.1);
    ASSERT_EQ(Shown().size(), 1u);
    EXPECT_EQ(Shown()[0]->GetTransform().Position(), Vector3(3, 4, 0)) << "on the ground below one who was knocked up";

    // The two are 30 apart on the ground and 5 in height, and only the 30 counts. A missing entity
    // and a zero third argument both give 0.
    entities[1].place = {3, 0, 30};
    EXPECT_EQ(ClientCommon::ComputeFlyTime(1, 2), 2) << "over the ground";
    EXPECT_EQ(ClientCommon::ComputeFlyTime(1, 3), 0);
    EXPECT_EQ(ClientCommon::ComputeFlyTime(1, 2, 0), 0);
    m_effects.ChangeEffectByLogicType(1, ESpecialEffectLogicType::None, false);
    EXPECT_TRUE(entities[0].areShown);
    m_effects.ChangeEffectByLogicType(1, ESpecialEffectLogicType::Weapon, false);
    EXPECT_FALSE(entities[0].areShown);
}

// The id only tells which look is meant: both sparks go at once, even the one with a deleteDelay,
// and smoke stays.
TEST_F(AttachedEffectTest, AllThatLookAlikeCanGoTogether) {
    const std::int32_t first = Add("fx_RepeatMode: 1");
    Add("fx_RepeatMode: 1 deleteDelay: 300");
    const Ref<FxInstance> smoke = Get(EFx_User, "smoke");
    Pass(0.05);
    EXPECT_EQ(Shown().size(), 3u);
    m_effects.DestoryAttachedFxByName(first);
    EXPECT_THAT(Shown(), ElementsAre(smoke));
}

// The two delays add up to 0.5 + 0.2 = 0.7 seconds, so nothing shows at 0.65 and one effect does
// at 0.8. It lasts 0.5 seconds, until about 1.2, and is gone at 1.4.
TEST_F(AttachedEffectTest, ItBeginsAndEndsInTime) {
    const std::int32_t id = Add("fx_PlayDelay: 200 fx_Duration: 500", 0.5f);
    EXPECT_GT(id, 1);
    Pass(0.65);
    EXPECT_TRUE(Shown().empty());
    Pass(0.15);
    EXPECT_EQ(Shown().size(), 1u);
    Pass(0.6);
    EXPECT_TRUE(Shown().empty());
    // One that repeats goes on until it is taken away, and stays a little longer then.
    const std::int32_t endless = Add("fx_RepeatMode: 1 deleteDelay: 300");
    Pass(10);
    // The 300 milliseconds of deleteDelay start here, so the effect is still listed after 0.2
    // seconds and gone after 0.5.
    m_effects.RemoveActorFxByRuntimeID(endless);
    Pass(0.2);
    EXPECT_EQ(Shown().size(), 1u);
    Pass(0.3);
    EXPECT_TRUE(Shown().empty());
    const std::int32_t hidden = Add("fx_RepeatMode: 1");
    m_effects.SetEfectActive(hidden, false);
    Pass(0.1);
    ASSERT_EQ(Shown().size(), 1u);
    EXPECT_FALSE(Shown()[0]->GetObject().IsActive());
}

// A new body takes the repeating effect away at once, but the one with a set duration lives out
// its time, no longer below the actor. That nothing is left after 4 seconds shows it was the 3000
// millisecond one that stayed.
TEST_F(AttachedEffectTest, OnlyWhatIsMadeForItOutlivesItsBody) {
    Add("fx_RepeatMode: 1 is_static: true fx_StickMode: 1 fx_StickBone: 4");
    Add("is_static: true fx_StickMode: 1 fx_StickBone: 4 fx_Duration: 3000");
    Pass(0.2);
    EXPECT_EQ(Shown().size(), 2u);
    m_actor->ChangeActorRes(m_world.Dressed("coat"));
    EXPECT_EQ(Shown().size(), 1u);
    m_world.Load(10);
    ASSERT_EQ(Shown().size(), 1u);
    EXPECT_TRUE(IsSeen(Shown()[0]));
    EXPECT_FALSE(Shown()[0]->GetTransform().IsBelow(m_actor->GetTransform()));
    Pass(4);
    EXPECT_TRUE(Shown().empty());
}

}
