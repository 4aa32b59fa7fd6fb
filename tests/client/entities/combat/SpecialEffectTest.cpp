/*
 * Plays skill effects written as text through SpecialEffectManager and checks what they change:
 * the clock, the camera, which entities are shown, the interface and the calls that reach Lua. A
 * text is a name, a '#' and numbers parted by colons. The tests push time forward frame by frame,
 * so what each one expects depends on how much time it has let pass since the effect was played.
 */
#include "client/characters/actors/ActorInstance.h"
#include "client/entities/combat/SpecialEffectManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/manager/EntitiesInWorld.h"
#include "client/world/camera/CameraShake.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Clock.h"
#include "tests/support/entities/FightWorld.h"
#include "tests/support/world/CameraRig.h"

namespace Ombrin {

using engine::Clock;

class SpecialEffectTest : public FightWorld {
protected:
    void Play(const std::string& text) { SpecialEffectManager::GetInstance().PlaySpecialEffect(0, text); }

    CameraControl& camera = MakeCameraRig();
};

TEST_F(SpecialEffectTest, TimeSlowsDownForSoMuchOfTheGame) {
    // The 2000 counts in game time: at a scale of 0.5, two game seconds last four real ones, and
    // the two clocks are compared below to tell these apart.
    Play("TIME_SCALE#0:2000:0.5");
    EXPECT_EQ(Clock::TimeScale(), 0.5f);
    const double start = Clock::Time(), realStart = Clock::UnscaledTime();
    // The limit of ten game seconds ends the loop if the scale never goes back to 1.
    while (Clock::TimeScale() != 1 && Clock::Time() < start + 10)
        world.Frame(0.1);
    EXPECT_NEAR(Clock::Time() - start, 2, 0.11);
    EXPECT_NEAR(Clock::UnscaledTime() - realStart, 4, 0.22);
}

TEST_F(SpecialEffectTest, EachAxisShakesByItsLastEntry) {
    // The first number is how far it shakes and the fifth picks the axis, 0 for x and 1 for y.
    // Entries 1 and 4 both name x and the last one wins, so x reaches 4 and not 1 or their sum.
    // Entry 2 is the one for y. Entry 5 names axis 3 and entry 3 names none, and neither may show
    // up in the result.
    Play("shake_camera#1:100:2:0:0,2:100:2:0:1:50,5:100:2:0:3,3:100:2,4:100:2:0:0");
    engine::Vector3 farthest(0);
    // The maximum starts at zero, so it keeps movement to the positive side; forty frames make 0.4
    // seconds.
    for (int i = 0; i < 40; ++i) {
        world.Frame(0.01);
        farthest = glm::max(farthest, camera.GetMainCameraShake()->GetTransform().LocalPosition());
    }
    EXPECT_NEAR(farthest.x, 4, 0.2f);
    EXPECT_NEAR(farthest.y, 2, 0.1f);
    EXPECT_EQ(farthest.z, 0);
}

TEST_F(SpecialEffectTest, ACameraComesAndGoes) {
    engine::ReplaceFile(engine::Folders::BuiltIn() + "/Camera/dragon.object", "{}");
    // Answers with the transform of one object of its own whatever body is asked for, so the
    // camera finds its hero without a real entity.
    struct WithBody : EntitiesInWorld {
        engine::Transform* BodyOf(Body) override { return &body->GetTransform(); }
        engine::Ref<engine::Object> body = engine::Object::Create("hero");
    };
    EntitiesForWorld::Install(std::make_unique<WithBody>());
    Play("camera_effect#100:200:dragon");
    // This text has no length and no camera. The pattern below allows a single gap, so it must not
    // switch the rig off a second time.
    Play("camera_effect#100");
    const engine::Object& rig = camera.GetObject();
    std::string whose;
    for (int i = 0; i < 8; ++i) {
        // The letter is noted before the frame, so the first one shows that the rig is still
        // active right after the effects were played.
        whose += rig.IsActive() ? "g" : "d";
        world.Frame(0.1);
    }
    EXPECT_THAT(whose, testing::MatchesRegex("g+d+g+"));
}

TEST_F(SpecialEffectTest, TheWorldMakesRoomForASkillAndComesBack) {
    world.AnnounceUser();
    const BaseEntity* const pet = world.Announce(8, EEntityType::Pet, "pet_main_data { owner_role_id: 7 }");
    const BaseEntity* const far = world.AnnounceWolf(5, "pos { x: 20 }");
    NPCEntity* const near = world.AnnounceWolf(6, "pos { x: 3 }");
    world.Pass(0.5);
    // A moving bone is needed for the second case: in a figure at rest the height would stay equal
    // without any effect.
    near->PlayAnimation({.body = "stand"}, {});
    const engine::Ref<engine::Transform> bone =
        near->entityDisplay().ActorInstance()->GetBoneByIndex(EBoneType::Default);
    const auto isHidden = [](const BaseEntity* entity) { return entity->entityShowState() == EEntityShowState::None; };
    const struct {
        const char* effect;
        std::function<bool()> isOn;
    } cases[] = {{"npc_option#100:200:false:true:10", [&] { return isHidden(far) && !isHidden(near); }},
                 {"npc_option#100:200:true",
                  [&] {
                      const float height = bone->Position().y;
                      world.Frame(0.01);
                      return bone->Position().y == height;
                  }},
                 {"close_ui#100:200", [&] { return display->isClosed; }},
                 {"hide_pet_magic#100:200", [&] { return isHidden(pet); }}};
    for (const auto& [effect, isOn] : cases) {
        Play(effect);
        // Seven frames of 0.025 are 0.175 seconds, so the looks fall at 0, 0.175 and 0.35, around
        // an effect that lasts from 0.1 to 0.3. The last seven frames bring it to 0.525, so the
        // next effect starts after this one is over.
        for (const bool isExpected : {false, true, false}) {
            EXPECT_EQ(isOn(), isExpected) << effect;
            for (int i = 0; i < 7; ++i)
                world.Frame(0.025);
        }
    }
    world.lua().TakeCalls();
    Play("msg_code#100:50053");
    world.Frame(0.05);
    // Only 0.05 of the 0.1 seconds have passed here; the next frame brings it to 0.15.
    EXPECT_FALSE(world.lua().Heard("CallMethodFromCS.ParseMsgCode(50053, {})"));
    world.Frame(0.1);
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.ParseMsgCode(50053, {})"));
}

TEST_F(SpecialEffectTest, WhatIsNoEffectPlaysNothing) {
    engine::LogCapture log;
    // Texts that are empty, lack their numbers, have a second '#', ask for a scale of 0 or hold a
    // letter for a number are dropped without an error. An unknown name does log one.
    for (const char* text : {"", "time_scale", "time_scale#0:1:0.5#1", "time_scale#0:1000:0", "time_scale#0:x:0.5"})
        Play(text);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0u);
    Play("earthquake#1");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    EXPECT_EQ(Clock::TimeScale(), 1);
}

}
