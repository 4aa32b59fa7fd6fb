/*
 * Runs the animals, plants, water light and talkers of a scene through simulated time and checks
 * what can be seen of them. A test builds its objects from a JSON template, lets time go by with
 * Pass and then reads transforms, materials, clips or texts. Triggers are called directly with a
 * collider, so no test has to steer one body into another. Where something is random, the tests
 * look at ranges or at the set of things seen, or fix the seed.
 */
#include <gmock/gmock.h>

#include "client/world/nature/Animals.h"
#include "client/world/nature/AnimationTools.h"
#include "client/world/nature/Flock.h"
#include "client/world/nature/SceneTriggers.h"
#include "engine/base/Random.h"
#include "engine/graphics/Picture.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Projector.h"
#include "engine/ui/Text.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

// The small lives of a scene.
class NatureTest : public WorldFixture {
protected:
    NatureTest() { engine::AddPhysicsTypes(); }
    // Time passes in frames of 0.04 seconds, and a part of a frame counts as a whole one:
    // Pass(0.1) runs three frames, which is 0.12 seconds. The expectations leave room for that.
    static void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.04)
            FigureWorld::Frame(0.04);
    }
    // Carries its object's child "body" up, a metre a second.
    static Ref<engine::AnimationClip> Rise(float seconds) {
        const auto clip = engine::MakeAsset<engine::AnimationClip>();
        // The curve is a straight line from 0 at time 0 to the height "seconds" at the end, so the
        // height of "body" tells how long the clip has been playing.
        clip->SetCurve({"body", "localPosition.y", engine::Curve::Line(0, 0, seconds, seconds)});
        return clip;
    }
};

TEST_F(NatureTest, AFlockStaysWithItsLeader) {
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"flock","position":[0,20,0],"components":[
            {"type":"engine.BoxCollider","fields":{"size":[10,4,10],"trigger":true}},
            {"type":"Ombrin.Flock","fields":{"model":"wolf","count":5,"usesGravity":false,"leader":"flock/leader","reach":100,
                "looksAtLeader":false,"rules":{"slowest":2,"fastest":5,"wandering":2,"leading":2,"distance":2}}}],
         "children":[{"name":"leader"}]}]})");
    const Ref<Flock> flock = scene->GetComponentInChildren<Flock>();
    Pass(1);
    ASSERT_EQ(flock->GetBoids().size(), 5U);
    const Ref<engine::Transform> leader = scene->GetTransform().Find("flock/leader");
    // The second goal lies about 80 units from the first. Even at the slowest speed of 2 a boid
    // covers that in the 40 seconds it is given.
    for (const Vector3 goal : {Vector3(40, 0, 0), Vector3(-40, 0, 6)}) {
        // The goal is a local position below the flock object, which itself stands at height 20.
        // The flock's centre is compared with it as it is.
        leader->SetLocalPosition(goal);
        Pass(40);
        EXPECT_LT(engine::Distance(flock->GetFlockCenter(), goal), 20);
        const float speed = engine::Length(flock->GetBoids().front()->Velocity());
        // The rules allow speeds from 2 to 5, and a tenth on either side is left for rounding.
        EXPECT_GE(speed, 1.9f);
        EXPECT_LE(speed, 5.1f);
    }
}

TEST_F(NatureTest, AFlockOfLessThanNobodyIsEmpty) {
    const Ref<Object> scene = Make(R"({"components":[{"type":"engine.BoxCollider"},
        {"type":"Ombrin.Flock","fields":{"model":"wolf","count":-1,"reach":100}}]})");
    // The flock gets a few frames in which it could make its boids, so that an empty list means
    // something.
    Pass(0.2);
    EXPECT_TRUE(scene->GetComponent<Flock>()->GetBoids().empty());
}

TEST_F(NatureTest, WhatCrawlsComesDownToTheGround) {
    // Each has a place of its own: where two meet, one may stand on the other.
    engine::Random::Seed(1);
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"floor","components":[{"type":"engine.BoxCollider","fields":{"size":[50,0.01,50]}}]},
        {"name":"flock","position":[0,8,0],"components":[
            {"type":"engine.BoxCollider","fields":{"size":[10,4,10],"trigger":true}},
            {"type":"Ombrin.Flock","fields":{"model":"wolf","count":3,"kind":"ground","reach":100}}]},
        {"name":"watcher","position":[9,9,9],"components":[{"type":"Ombrin.FlockFollower","fields":{"flock":"flock"}}]}]})");
    const Ref<Flock> flock = scene->GetComponentInChildren<Flock>();
    Pass(3);
    ASSERT_EQ(flock->GetBoids().size(), 3u);
    for (const Ref<Boid>& boid : flock->GetBoids()) {
        const engine::Transform& body = boid->GetTransform();
        // A boid's position is its middle, so on the floor it is half its size above 0. The
        // floor's own upper side, at 0.005, disappears in the tolerance.
        EXPECT_NEAR(body.Position().y, 0.5f * body.LocalScale().x, 0.1f);
        // An upward axis of 0.99 allows a tilt of about 8 degrees.
        EXPECT_GT(body.Up().y, 0.99f) << "it stands on its feet";
    }
    std::vector<std::string> lines;
    for (const Ref<engine::Text>& line : Object::FindComponents<engine::Text>())
        lines.push_back(line->GetText());
    // The watcher's lines give the height 8, where the flock object stands, though the boids are
    // down on the floor by now.
    EXPECT_THAT(lines,
                testing::IsSupersetOf({"Flock Information", "Position: (0.0, 8.0, 0.0)", "Velocity: (0.0, 0.0, 0.0)"}));
}

TEST_F(NatureTest, AShoalsLeaderSwimsToAndFro) {
    // The second one's places lie so close together that he is always there.
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"far","components":[{"type":"engine.RigidBody","fields":{"gravity":false}},{"type":"Ombrin.FishLeaderScript",
            "fields":{"home":[0,0,0],"halfway":[20,0,0],"away":[40,0,0],"speed":10}}]},
        {"name":"near","components":[{"type":"Ombrin.FishLeaderScript"}]}]})");
    const Ref<engine::Transform> leader = scene->GetTransform().Find("far");
    float farthest = 0;
    // Thirty looks, 0.2 seconds apart, cover 6 seconds. At speed 10 he needs about 3 of them to
    // reach his farthest point, which leaves time to see him come back.
    for (int i = 0; i < 30; ++i) {
        Pass(0.2);
        farthest = std::max(farthest, leader->Position().x);
    }
    // Between two looks he can swim 2 units, so the farthest place seen may fall short of the real
    // one by that much. The tolerance of 3 covers it.
    EXPECT_NEAR(farthest, 31, 3) << "he turns before the place";
    EXPECT_LT(leader->Position().x, farthest - 5);
}

TEST_F(NatureTest, APlaceAnswersToThePlayerAlone) {
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"lamp","active":false},
        {"name":"door","components":[{"type":"Ombrin.SceneTrigger","fields":{"type":"activate","layer":29,"target":"lamp"}}]},
        {"name":"player","components":[{"type":"engine.SphereCollider"}]}]})");
    const Ref<SceneTrigger> door = scene->GetComponentInChildren<SceneTrigger>();
    const Ref<engine::Collider> visitor = scene->GetComponentInChildren<engine::Collider>();
    const Ref<Object> lamp = scene->GetTransform().Find("lamp")->GetObject();
    // Layer 8 is a stranger and must change nothing, while 29 is the layer the trigger was given.
    // Leaving has to put the lamp out again in both cases.
    for (const int layer : {8, 29}) {
        visitor->GetObject().SetLayer(layer);
        door->TriggerEntered(*visitor);
        EXPECT_EQ(lamp->IsActive(), layer == 29);
        door->TriggerLeft(*visitor);
        EXPECT_FALSE(lamp->IsActive());
    }
}

TEST_F(NatureTest, GrassBendsAndRises) {
    const Ref<Object> scene = Make(R"({"components":[{"type":"engine.MeshRenderer"},{"type":"Ombrin.GrassAnimation"},
        {"type":"engine.SphereCollider"}]})");
    const Ref<engine::Renderer> grass = scene->GetComponent<engine::Renderer>();
    const auto shared = engine::MakeAsset<engine::Material>(engine::Shader::Find("Scene/Grass"));
    grass->SetMainMaterial(shared);
    Pass(0.1);
    // The material is asked for anew each time, because a touched patch gets one of its own in
    // place of the shared one.
    const auto bend = [&] { return grass->MainMaterial()->Get<float>("_Wight"); };
    const float rest = bend();
    // The second touch comes 0.24 seconds after the first, while the grass is still moving. It
    // must neither write into the shared material nor keep the patch from finding back to it.
    for (int touch = 0; touch < 2; ++touch) {
        scene->GetComponent<GrassAnimation>()->TriggerEntered(*scene->GetComponent<engine::Collider>());
        Pass(0.24);
        EXPECT_GT(std::abs(bend() - rest), 0.01f);
        EXPECT_EQ(shared->Get<float>("_Wight"), rest) << "the other patches stand still";
    }
    Pass(3.2);
    // Once at rest the patch uses the shared material itself again, not a copy with equal values.
    EXPECT_EQ(grass->MainMaterial(), shared);
}

TEST_F(NatureTest, AnAnimalRestsInItsOwnWaysUntilSomebodyComes) {
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"crane","components":[{"type":"engine.ClipPlayer"},{"type":"Ombrin.AnimationTrigger",
            "fields":{"layers":512,"reactions":["flee"],"rests":["sleep","look","flee"]}}]},
        {"name":"visitor","components":[{"type":"engine.SphereCollider"}]}]})");
    const Ref<engine::ClipPlayer> crane = scene->GetComponentInChildren<engine::ClipPlayer>();
    for (const char* const clip : {"sleep", "look", "flee"}) {
        const Ref<engine::AnimationClip> way = Rise(0.5f);
        // A looping clip does not end by itself, so it is the trigger that has to bring "flee" to
        // an end later.
        way->loops = true;
        crane->AddClip(way, clip);
    }
    std::set<std::string> seen;
    for (int i = 0; i < 100; ++i) {
        Pass(0.3);
        for (const char* const clip : {"sleep", "look", "flee"}) {
            if (crane->IsPlaying(clip))
                seen.insert(clip);
        }
    }
    // "flee" is among the rests too, but it is also a reaction and so must not turn up in 30
    // seconds of resting. The set is sorted, which puts "look" first.
    EXPECT_THAT(seen, testing::ElementsAre("look", "sleep"));
    const Ref<engine::Collider> visitor = scene->GetComponentInChildren<engine::Collider>();
    // The mask 512 is 1 << 9, so a visitor on layer 9 startles the crane and one on layer 8 does
    // not.
    for (const int layer : {8, 9}) {
        visitor->GetObject().SetLayer(layer);
        scene->GetComponentInChildren<AnimationTrigger>()->TriggerEntered(*visitor);
        EXPECT_EQ(crane->IsPlaying("flee"), layer == 9);
    }
    // This is longer than the half second of "flee", after which the crane has to be back at one
    // of its rests.
    Pass(0.6);
    EXPECT_TRUE(crane->IsPlaying());
    EXPECT_FALSE(crane->IsPlaying("flee"));
}

TEST_F(NatureTest, AnAnimationBeginsLateEachTimeItIsSwitchedOn) {
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"clip","children":[{"name":"body"}],"components":[
            {"type":"engine.ClipPlayer","fields":{"playsOnCreation":false}},
            {"type":"Ombrin.AnimationPlayTools","fields":{"delay":1}}]},
        {"name":"state","children":[{"name":"body"}],"components":[{"type":"engine.Animator"}]},
        {"name":"clock","components":[{"type":"Ombrin.AnimatorPlayTools",
            "fields":{"animator":"state","delay":1,"hides":false,"state":"rise","from":0.5}}]},
        {"name":"effect","children":[{"name":"body"}],"components":[{"type":"engine.ClipPlayer"},
            {"type":"Ombrin.FxDelayTools","fields":{"delay":1,"duration":1}}]}]})");
    // Nine seconds are longer than the whole test, so no height is cut off by the end of a clip.
    for (const Ref<engine::ClipPlayer>& player : scene->GetComponentsInChildren<engine::ClipPlayer>())
        player->defaultClip = Rise(9);
    // The clip was given only after the object had been made, so this player is started by hand.
    // FxDelayTools must hold it back all the same.
    scene->GetTransform().Find("effect")->GetComponent<engine::ClipPlayer>()->Play();
    const auto controller = engine::MakeAsset<engine::AnimatorController>();
    controller->states = {{"rest", {}}, {"rise", Rise(9)}};
    scene->GetComponentInChildren<engine::Animator>()->SetController(controller);
    const auto heights = [&] {
        std::vector<float> found;
        for (const char* const name : {"clip/body", "state/body", "effect/body"})
            found.push_back(std::round(scene->GetTransform().Find(name)->LocalPosition().y * 10) / 10);
        return found;
    };
    const Ref<engine::Transform> hidden = scene->GetTransform().Find("clip");
    Pass(0.5);
    EXPECT_EQ(hidden->LocalScale(), Vector3(0));
    // The wait begins anew.
    scene->SetActive(false);
    EXPECT_EQ(hidden->LocalScale(), Vector3(1));
    scene->SetActive(true);
    Pass(0.8);
    // Since the first start 1.3 seconds have gone by, but only 0.8 since the second. A wait that
    // had not begun anew would be over by now.
    EXPECT_THAT(heights(), testing::ElementsAre(0, 0, 0));
    Pass(0.72);
    EXPECT_EQ(hidden->LocalScale(), Vector3(1));
    // About 1.5 seconds after the restart, a wait of 1 leaves half a second of playing and a
    // height of 0.5. The state begins at 0.5 seconds into its clip and so has reached 1.0.
    EXPECT_THAT(heights(), testing::Pointwise(testing::FloatNear(0.11f), {0.5f, 1.0f, 0.5f}));
    Pass(1);
    // Its wait of 1 and duration of 1 are over after 2 seconds, and about 2.5 have passed.
    EXPECT_FALSE(scene->GetTransform().Find("effect")->GetObject().IsActive());
}

TEST_F(NatureTest, LightUnderWaterMoves) {
    const std::string picture = engine::EncodePng(engine::Picture(1, 1));
    const auto package = engine::PackageStore::OpenBytes(engine::MakePackage(
        "water.bundle",
        {{"water.object", R"({"components":[{"type":"engine.Projector"},{"type":"Ombrin.CausticsProjector",
            "fields":{"delay":0.18,"images":[":one",":two"]}}]})"},
         {"one.png", picture},
         {"two.png", picture}}));
    const Ref<Object> scene = package->Load<engine::ObjectTemplate>("water")->Copy();
    const Ref<engine::Projector> light = scene->GetComponent<engine::Projector>();
    std::string shown;
    for (int i = 0; i < 6; ++i) {
        Pass(0.2);
        // The delay of 0.18 is a little shorter than the 0.2 between two looks, so each look finds
        // the next picture, and after the second the first one comes again.
        shown += light->material->Get<Ref<engine::Texture>>("_Caustic")->Name() + " ";
    }
    EXPECT_EQ(shown, "one two one two one two ");
}

TEST_F(NatureTest, SomebodyOfASceneTalksNowAndThen) {
    std::vector<std::int32_t> said;
    const auto hear = [&](std::int32_t talk, const Ref<engine::Transform>& above) {
        EXPECT_EQ(above->GetObject().Name(), "child");
        said.push_back(talk);
    };
    SceneTalkAI::ActionTalkHandler = engine::Delegate<void(std::int32_t, const Ref<engine::Transform>&)>(hear);
    // The first one is certain to talk, the second has no chance to, and the third has neither a
    // target nor talks. Only 7 may be heard.
    Make(R"({"children":[{"name":"child"}],"components":[
        {"type":"Ombrin.SceneTalkAI","fields":{"target":"child","talks":[7],"interval":10,"chance":1}},
        {"type":"Ombrin.SceneTalkAI","fields":{"target":"child","talks":[8],"chance":0}},
        {"type":"Ombrin.SceneTalkAI","fields":{"chance":1}}]})");
    Pass(4.8);
    EXPECT_THAT(said, testing::IsEmpty());
    Pass(20.4);
    EXPECT_THAT(said, testing::ElementsAre(7, 7, 7)) << "after 5, 15 and 25 seconds";
    // The handler is static and refers to the local list, so it must not outlive this test.
    SceneTalkAI::ActionTalkHandler = {};
}

}
