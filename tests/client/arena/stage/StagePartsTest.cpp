/*
 * Builds the components that levels put on their stage, lets time pass in a test arena and checks
 * what they did to lines, pictures, zones, formations and the camera. A test adds a part, sets its
 * fields, steps frames through ArenaWorld::Pass and reads the state. Range does the stepping
 * itself, so calling it also lets a second go by. The engine's time scale and the manager's pause
 * are two separate halts: the blur goes on under the first, the camera's shake waits under the
 * second.
 */
#include "client/arena/stage/CameraControl.h"
#include "client/arena/stage/SpawnerPoints.h"
#include "client/arena/stage/Trigger.h"
#include "client/arena/stage/VisualScripts.h"
#include "engine/frame/Clock.h"
#include "engine/render/MeshRenderer.h"
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using engine::Object;
using engine::Ref;
using engine::Vector3;

namespace {

class StagePartsTest : public testing::Test {
protected:
    // Makes a new object at each call, so parts that work on one another are added through the
    // AddComponent of the part returned here.
    template <class T>
    static Ref<T> Add() {
        return Object::Create("part")->AddComponent<T>();
    }
    // The least and the most of something within a second.
    template <class Look>
    std::pair<float, float> Range(Look look) {
        // Starts inside out, so that the first look replaces both ends; this holds for values
        // between -1000 and 1000.
        std::pair<float, float> range{1000, -1000};
        for (int frame = 0; frame < 50; ++frame) {
            world.Pass(0.02);
            range = {std::min(range.first, look()), std::max(range.second, look())};
        }
        return range;
    }

    ArenaWorld world;
};

}

TEST_F(StagePartsTest, EffectsBeginAnewEachTimeTheyAreShown) {
    const auto beam = Add<engine::LineRenderer>(), muzzle = Add<engine::LineRenderer>();
    const auto smoke = Add<engine::ParticleSystem>();
    beam->AddComponent<FadeOutBeam>();
    muzzle->AddComponent<GunShotMuzzle>();
    smoke->AddComponent<DelayStopParticle>();
    const auto show = [&](bool isShown) {
        for (Object* const effect : {&beam->GetObject(), &muzzle->GetObject(), &smoke->GetObject()})
            effect->SetActive(isShown);
    };
    for (int time = 0; time < 2; ++time) {
        // The second round starts from what the first one left, an end width of 0 and smoke that
        // has stopped. Being shown must bring the beginning back before a frame has passed.
        show(false);
        show(true);
        EXPECT_EQ(beam->look.startWidth, 0.5f);
        EXPECT_TRUE(smoke->emits);
        const auto flickers = Range([&] { return static_cast<float>(muzzle->IsEnabled()); });
        EXPECT_EQ(flickers, std::pair(0.0f, 1.0f));
        EXPECT_EQ(beam->look.endWidth, 0);
        EXPECT_FALSE(smoke->emits);
    }
}

TEST_F(StagePartsTest, PicturesPulseAndTexturesFlow) {
    const auto glow = Add<engine::Image>(), lamp = Add<engine::Image>();
    glow->AddComponent<UI_OscImageAlpha>();
    lamp->AddComponent<OscillateImageColor>();
    const auto floor = Add<engine::MeshRenderer>();
    floor->SetMaterials({engine::MakeAsset<engine::Material>()});
    floor->GetTransform().SetLocalScale({8, 4, 1});
    floor->AddComponent<AutoAdjustGrid>();
    floor->AddComponent<TextureScroll>();

    const auto [dim, bright] = Range([&] { return lamp->GetColour().g; });
    EXPECT_NEAR(dim, 0.5f, 0.1f);
    EXPECT_NEAR(bright, 1, 0.1f);
    EXPECT_EQ(floor->OwnMaterial()->TextureScale(), engine::Vector2(4, 2));
    // Measured after the one second that Range has just let pass.
    EXPECT_NEAR(floor->OwnMaterial()->TextureOffset().x, 0.05, 0.005);
    // With the time scale at 0, the alpha must still swing between 0 and 0.5.
    engine::Clock::SetTimeScale(0);
    const auto [faint, clear] = Range([&] { return glow->GetColour().a; });
    EXPECT_NEAR(faint, 0, 0.05f);
    EXPECT_NEAR(clear, 0.5f, 0.05f);
}

TEST_F(StagePartsTest, AZoneShowsItsEffectAndGoes) {
    const auto zone = Add<Trigger>();
    zone->triggerEffObj = ArenaWorld::Template(R"({"name": "sparks"})");
    zone->GetTransform().SetPosition({7, 0, 0});
    // Off and on again, so that the zone is enabled anew with its effect and its position already
    // set.
    zone->GetObject().SetActive(false);
    zone->GetObject().SetActive(true);
    EXPECT_TRUE(zone->GetComponent<engine::BoxCollider>()->IsTrigger());
    EXPECT_EQ(zone->GetObject().Layer(), ArenaLayer::Trigger);
    zone->Triggered();
    world.Pass(0.02);
    EXPECT_FALSE(zone);
    const Ref<Object> sparks = Object::Find("sparks(Clone)");
    ASSERT_TRUE(sparks);
    EXPECT_EQ(sparks->GetTransform().Position(), Vector3(7, 0, 0));
    world.Pass(2);
    EXPECT_FALSE(sparks->IsActive());
}

TEST_F(StagePartsTest, PlacesOfAFormationAreLentOnce) {
    const auto formation = Add<MoveSpawnerPoints>();
    formation->MaxPoint = 10;
    world.Pass(0.02);
    EXPECT_FALSE(formation->GetNearestPoint()) << "here they keep apart by themselves";
    world.manager->usePhysic = false;
    const auto place = [](const Ref<engine::Transform>& point) { return point ? point->GetObject().Name() : "none"; };
    const Ref<engine::Transform> middle = formation->GetNearestPoint();
    EXPECT_EQ(place(middle), "0");
    EXPECT_EQ(place(formation->GetNearestPoint({-1, 0, 0})), "2");
    const Ref<engine::Transform> outer = formation->GetNearestPoint({1, 0, 0.1f});
    EXPECT_EQ(place(outer), "1");
    // Place 1 is lent, so 4 at (2, 0, 0) comes next, at a distance of 1; places 3 and 5 are about
    // 1.73 away.
    const Ref<engine::Transform> outermost = formation->GetNearestPoint({1, 0, 0});
    EXPECT_EQ(place(outermost), "4");
    // Asked on behalf of one who already holds place 4. Other places are free but farther from (1,
    // 0, 0), so nothing is offered until 1 has been given back.
    EXPECT_EQ(place(formation->GetNearestPoint(outermost, {1, 0, 0})), "none") << "nobody has left";
    formation->FreeNearestPoint(outer);
    EXPECT_EQ(place(formation->GetNearestPoint(outermost, {1, 0, 0})), "1");
}

TEST_F(StagePartsTest, TheCameraFollowsShakesAndBlurs) {
    const Ref<Object> rig = Object::Create("rig");
    const auto eye = Object::Create("eye", &rig->GetTransform())->AddComponent<engine::Camera>();
    const auto blur = eye->AddComponent<engine::Blur>();
    eye->GetTransform().SetLocalPosition({0, 0, -10});
    const auto camera = rig->AddComponent<CameraControl>();
    camera->trackSpeed = 5;
    camera->enableLimit = true;
    world.player->GetTransform().SetPosition({50, 0, 10});
    world.Pass(3);
    // The player stands at x = 50 but the limit keeps the rig at 30, while z is followed all the
    // way to 10.
    EXPECT_LT(engine::Distance(rig->GetTransform().Position(), {30, 0, 10}), 0.1f);

    const auto aside = [&] { return std::abs(eye->GetTransform().LocalPosition().x); };
    world.arena.events.onCameraShake.Raise(4);
    world.manager->SetPasused(true);
    // Read from the eye's place within the rig, so that following does not count as shaking. The
    // shake was raised before the pause: it must not move the eye meanwhile, nor be lost.
    EXPECT_EQ(Range(aside).second, 0);
    world.manager->SetPasused(false);
    const float most = Range(aside).second;
    EXPECT_GT(most, 0.1f);
    EXPECT_LE(most, 1);
    world.Pass(2);
    EXPECT_LT(aside(), 0.01f);

    engine::Clock::SetTimeScale(0);
    camera->TurnBlurOn();
    world.Pass(0.3);
    EXPECT_TRUE(blur->IsEnabled());
    EXPECT_EQ(blur->size, 2);
    camera->TurnBlurOff();
    world.Pass(0.3);
    EXPECT_FALSE(blur->IsEnabled());
}
