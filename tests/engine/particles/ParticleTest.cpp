/*
 * Steps particle systems through frames and checks how many particles live, where they are, and
 * when an effect counts as playing or alive. Tests create their systems with AddSystem, which
 * starts the given plan afresh, and read the particles after stepping, often through CountAfter.
 * The last test reads a system from JSON instead, to see that extreme numbers are dealt with while
 * it is loaded and copied.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectContent.h"
#include "engine/particles/ParticleRenderer.h"
#include "engine/particles/ParticleTypes.h"

using namespace engine;

namespace {

class ParticleTest : public testing::Test {
protected:
    // A fixed seed gives each run the same random numbers, so a failure can be repeated.
    ParticleTest() { Random::Seed(7); }
    ~ParticleTest() override { EndServices(); }

    static Ref<ParticleSystem> AddSystem(const ParticlePlan& plan, Transform* parent = nullptr) {
        const Ref<Object> object = Object::Create("effect", parent);
        const Ref<ParticleSystem> system = object->AddComponent<ParticleSystem>();
        // Stopped before the plan is replaced, so that Play begins with this plan and not with the
        // default one.
        system->Stop(false);
        system->plan = plan;
        system->Play();
        return system;
    }
    static std::size_t CountAfter(const Ref<ParticleSystem>& system, double seconds) {
        // Ten short frames instead of one long one, so that births and deaths fall into different
        // frames.
        for (int i = 0; i < 10; ++i)
            Frame::Step(seconds / 10);
        return system->Particles().size();
    }
};

}

TEST_F(ParticleTest, AnEffectSendsOutWhatItsPlanSaysOnce) {
    const auto spell =
        AddSystem({.duration = 1, .loops = false, .lifetime = 0.5f, .rate = 0, .bursts = {{0, 5}, {0.7f, 3}}});
    // Whoever switched it on may play it too.
    spell->Play();
    EXPECT_EQ(CountAfter(spell, 0.2), 5u);
    // At 0.8 seconds the five from the start have died at 0.5, and the three sent at 0.7 live
    // until 1.2. Nothing is left to send, so the effect no longer plays although it is still
    // alive.
    EXPECT_EQ(CountAfter(spell, 0.6), 3u);
    EXPECT_FALSE(spell->IsPlaying());
    EXPECT_TRUE(spell->IsAlive());
    EXPECT_EQ(CountAfter(spell, 1), 0u);
    EXPECT_FALSE(spell->IsAlive());
    spell->Play();
    EXPECT_EQ(CountAfter(spell, 0.1), 5u);

    const auto stream = AddSystem({.most = 15, .lifetime = 1, .rate = 20}, &spell->GetTransform());
    EXPECT_NEAR(static_cast<double>(CountAfter(stream, 0.5)), 10, 1);
    // After one second a rate of 20 would give 20 particles; the limit of 15 holds them back.
    EXPECT_EQ(CountAfter(stream, 0.5), 15u);
    stream->emits = false;
    EXPECT_EQ(CountAfter(stream, 1.1), 0u);
    stream->emits = true;
    stream->lifetimeFactor = 0.25f;
    // The factor shortens the life to 0.25 seconds, and 20 a second times 0.25 leaves about 5
    // alive.
    EXPECT_NEAR(static_cast<double>(CountAfter(stream, 1)), 5, 1);
    spell->Stop();
    EXPECT_GT(stream->Particles().size(), 0u);
    spell->Play();
    // The stream is a child of the spell and is stopped with it. Its newest particles would
    // outlast the next 0.2 seconds, so a count of 0 shows that they were removed and did not just
    // age.
    spell->Stop(true, Living::Vanishes);
    EXPECT_EQ(CountAfter(stream, 0.2), 0u);

    // What is taken from a pool shows nothing of its last use.
    spell->Play();
    EXPECT_GT(CountAfter(stream, 0.2), 0u);
    spell->GetObject().SetActive(false);
    EXPECT_FALSE(stream->IsAlive());
    spell->GetObject().SetActive(true);
    // Switching the object on again restarts the stream without a call of Play.
    EXPECT_GT(CountAfter(stream, 0.2), 0u);
}

TEST_F(ParticleTest, NothingLeavesItsReach) {
    using Kind = EmitterShape::Kind;
    const ParticlePlan plans[] = {
        {.lifetime = {1, 2}, .speed = {1, 4}, .size = {0.5f, 1}},
        {.lifetime = 2, .speed = 3, .shape = {.kind = Kind::Sphere, .radius = 2}, .gravity = 1},
        {.lifetime = 2, .speed = {-2, 3}, .shape = {.kind = Kind::HalfSphere, .depth = 0}, .gravity = -0.5f, .drag = 2},
        {.lifetime = 3, .speed = 2, .shape = {.kind = Kind::Circle, .radius = 3}, .drift = 0.6f},
        {.lifetime = 2, .speed = 1, .shape = {.kind = Kind::Box, .size = {4, 1, 2}, .depth = 0}, .gravity = 0.3f},
        {.lifetime = 2, .speed = 2, .shape = {.angle = 130}, .sizeOverLife = Curve::Line(0, 0, 1, 3)},
        {.beginsFull = true, .lifetime = 4, .speed = 2, .gravity = 0.2f},
    };
    for (const bool usesWorldSpace : {false, true}) {
        for (ParticlePlan plan : plans) {
            plan.usesWorldSpace = usesWorldSpace;
            plan.rate = 100;
            const Ref<ParticleSystem> system = AddSystem(plan);
            Transform& place = system->GetTransform();
            place.SetRotation(Euler(50, 20, 10));
            place.SetLocalScale(Vector3(2));
            // The system began before it was turned and scaled. Starting again without the old
            // particles lets a plan that begins full do so in the final pose.
            system->Stop(false, Living::Vanishes);
            system->Play();
            for (int frame = 0; frame < 60; ++frame) {
                place.SetPosition({0, 0, static_cast<float>(frame) / 10});
                // 60 frames of 0.07 make 4.2 seconds, longer than the longest lifetime of 4, so
                // whole lives are covered.
                Frame::Step(0.07);
                const Bounds reach = system->Reach();
                for (const Particle& particle : system->Particles())
                    ASSERT_TRUE(reach.Contains(usesWorldSpace ? particle.place : place.ToWorld(particle.place)))
                        << &plan - plans << " " << frame;
            }
            // Without particles the loop above would pass without checking anything.
            EXPECT_GT(system->Particles().size(), 50u);
            system->GetObject().DestroyNow();
        }
    }
}

TEST_F(ParticleTest, AMovingObjectLeavesAnEvenTrail) {
    const auto system =
        AddSystem({.lifetime = 9, .speed = 0, .rate = 100, .shape = {.radius = 0}, .usesWorldSpace = true});
    for (int i = 1; i <= 10; ++i) {
        system->GetTransform().SetPosition({static_cast<float>(i), 0, 0});
        // Each frame moves the object by 1 and sends out 10 particles. They have to be spread
        // along the way, 0.1 apart, and not heaped up where the frame ends.
        Frame::Step(0.1);
    }
    std::vector<float> places;
    for (const Particle& particle : system->Particles())
        places.push_back(particle.place.x);
    // Sorted, because the test does not rely on the order in which the system keeps its particles.
    std::sort(places.begin(), places.end());
    for (std::size_t i = 1; i < places.size(); ++i)
        EXPECT_NEAR(places[i] - places[i - 1], 0.1f, 0.02f);
    EXPECT_NEAR(static_cast<double>(places.size()), 100, 1);
}

TEST_F(ParticleTest, ContentWithoutMeasureHoldsNobodyUp) {
    // The types have to be known before the content that names them is read.
    AddParticleTypes();
    const LogCapture log;
    const auto content = Json::Parse(R"({"components": [{"type": "engine.ParticleSystem", "fields": {"plan": {
        "duration": 0, "beginsFull": true, "lifetime": 1e9, "bursts": [{"count": 1e9}]}}}]})");
    const Ref<ParticleSystem> system = ObjectContent::Read(*content, nullptr)->Copy()->GetComponent<ParticleSystem>();
    EXPECT_TRUE(system->IsPlaying());
    EXPECT_EQ(log.Count(LogLevel::Warning), 2u);
}
