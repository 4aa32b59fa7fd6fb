#include <gmock/gmock.h>

#include "client/world/nature/Animals.h"
#include "client/world/nature/Flock.h"
#include "client/world/nature/SceneTriggers.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

// The small lives of a scene.
class NatureTest : public WorldFixture {
protected:
    NatureTest() { engine::AddPhysicsTypes(); }
    static void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.04)
            FigureWorld::Frame(0.04);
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
    for (const Vector3 goal : {Vector3(40, 0, 0), Vector3(-40, 0, 6)}) {
        leader->SetLocalPosition(goal);
        Pass(40);
        EXPECT_LT(engine::Distance(flock->GetFlockCenter(), goal), 20);
        const float speed = engine::Length(flock->GetBoids().front()->Velocity());
        EXPECT_GE(speed, 1.9f);
        EXPECT_LE(speed, 5.1f);
    }
}

TEST_F(NatureTest, AShoalsLeaderSwimsToAndFro) {
    // The second one's places lie so close together that he is always there.
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"far","components":[{"type":"engine.RigidBody","fields":{"gravity":false}},{"type":"Ombrin.FishLeaderScript",
            "fields":{"home":[0,0,0],"halfway":[20,0,0],"away":[40,0,0],"speed":10}}]},
        {"name":"near","components":[{"type":"Ombrin.FishLeaderScript"}]}]})");
    const Ref<engine::Transform> leader = scene->GetTransform().Find("far");
    float farthest = 0;
    for (int i = 0; i < 30; ++i) {
        Pass(0.2);
        farthest = std::max(farthest, leader->Position().x);
    }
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
    const auto bend = [&] { return grass->MainMaterial()->Get<float>("_Wight"); };
    const float rest = bend();
    for (int touch = 0; touch < 2; ++touch) {
        scene->GetComponent<GrassAnimation>()->TriggerEntered(*scene->GetComponent<engine::Collider>());
        Pass(0.24);
        EXPECT_GT(std::abs(bend() - rest), 0.01f);
        EXPECT_EQ(shared->Get<float>("_Wight"), rest) << "the other patches stand still";
    }
    Pass(3.2);
    EXPECT_EQ(grass->MainMaterial(), shared);
}

}
