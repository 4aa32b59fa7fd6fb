/*
 * Measures a physics step with 2,000 moving bodies among 200 triggers, and a ray cast right after
 * a body has moved. FillField makes the same kind of scene for both and returns the transforms of
 * the bodies, through which the benchmarks move them. Listeners on the triggers count what they
 * hear, and the sum is reported beside the time, to show that the step really had contacts to
 * handle.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Random.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

using namespace engine;

namespace {

constexpr int BodyCount = 2000;
constexpr int TriggerCount = 200;
constexpr float HalfField = 50;

class Listener : public Component {
public:
    // The three hooks share one count, so a body that stays inside a trigger goes on adding to it.
    int heard = 0;

    void TriggerEntered(Collider&) override { ++heard; }
    void TriggerStayed(Collider&) override { ++heard; }
    void TriggerLeft(Collider&) override { ++heard; }
};

Vector3 SomewhereOnTheField() {
    return {Random::Range(-HalfField, HalfField), 1, Random::Range(-HalfField, HalfField)};
}

// Makes fields x fields squares of two triangles each. 100 gives 101 x 101 = 10,201 points and
// 20,000 triangles, with squares 1 unit wide.
CollisionMesh MakeTerrain(int fields) {
    std::vector<Vector3> points;
    std::vector<int> triangles;
    for (int z = 0; z <= fields; ++z) {
        for (int x = 0; x <= fields; ++x) {
            points.push_back(Vector3(x, 0, z) * (2 * HalfField / static_cast<float>(fields)) -
                             Vector3(HalfField, 0, HalfField));
            // Points are numbered row by row, so the same column of the next row is fields + 1
            // further on.
            const int corner = z * (fields + 1) + x;
            if (x < fields && z < fields)
                triangles.insert(triangles.end(), {corner, corner + fields + 1, corner + 1, corner + 1,
                                                   corner + fields + 1, corner + fields + 2});
        }
    }
    return {std::move(points), std::move(triangles)};
}

std::vector<Transform*> FillField() {
    std::vector<Transform*> moved;
    for (int i = 0; i < BodyCount; ++i) {
        const Ref<Object> object = Object::Create("body");
        object->GetTransform().SetPosition(SomewhereOnTheField());
        const auto body = object->AddComponent<RigidBody>();
        // Without gravity and frozen on all axes, a body is moved by the benchmark through its
        // transform and not by the simulation.
        body->SetUsesGravity(false);
        body->Freeze(Axes::All(), Axes::All());
        object->AddComponent<CapsuleCollider>()->SetHeight(2);
        moved.push_back(&object->GetTransform());
    }
    for (int i = 0; i < TriggerCount; ++i) {
        const Ref<Object> object = Object::Create("trigger");
        object->GetTransform().SetPosition(SomewhereOnTheField());
        object->AddComponent<Listener>();
        const auto trigger = object->AddComponent<BoxCollider>();
        trigger->SetTrigger(true);
        trigger->SetSize({5, 3, 5});
    }
    return moved;
}

}

static void StepMovedBodiesAmongTriggers(benchmark::State& state) {
    state.SetLabel("target: 4 ms with 2,000 bodies and 200 triggers");
    const std::vector<Transform*> moved = FillField();
    std::vector<Vector3> ways(moved.size());
    // Scales a place of up to 50 on an axis down to a step of up to 0.1, and drops the height of 1
    // that SomewhereOnTheField gives.
    for (Vector3& way : ways)
        way = SomewhereOnTheField() * (0.1f / HalfField) * Vector3(1, 0, 1);
    for (auto _ : state) {
        for (std::size_t i = 0; i < moved.size(); ++i) {
            const Vector3 position = moved[i]->LocalPosition() + ways[i];
            moved[i]->SetLocalPosition(position);
            // Past the rim a body turns round on both axes and goes back the way it came: from
            // 49.95 by 0.1 to 50.05, then to 49.95 again.
            if (std::max(std::abs(position.x), std::abs(position.z)) > HalfField)
                ways[i] = -ways[i];
        }
        // The frame is as long as one fixed step, so that iterations do a like amount of physics.
        Frame::Step(Clock::FixedStep());
    }
    const auto listeners = Object::FindComponents<Listener>();
    double heard = 0;
    for (const auto& listener : listeners)
        heard += listener->heard;
    // kAvgIterations divides the sum by the iterations, which gives the calls heard in one step.
    state.counters["contacts"] = benchmark::Counter(heard, benchmark::Counter::kAvgIterations);
    EndServices();
}
BENCHMARK(StepMovedBodiesAmongTriggers)->Unit(benchmark::kMillisecond);

static void FindGroundBelowAMovedBody(benchmark::State& state) {
    state.SetLabel("a ray of 2,000 units down to 20,000 triangles");
    const std::vector<Transform*> moved = FillField();
    // The collider below gets the address of this local, which lives until after EndServices.
    const CollisionMesh terrain = MakeTerrain(100);
    const Ref<Object> ground = Object::Create("ground");
    // The ray asks for this layer alone, so the bodies and triggers, which are not put on it, do
    // not stop it.
    ground->SetLayer(13);
    ground->AddComponent<MeshCollider>()->SetMesh(const_cast<CollisionMesh*>(&terrain));
    std::size_t i = 0;
    for (auto _ : state) {
        Transform& transform = *moved[++i % moved.size()];
        // A tiny move before each ray, so that the physics is asked while a body has a new place.
        // The bodies take turns, and the remainder starts them over.
        transform.SetLocalPosition(transform.LocalPosition() + Vector3(0, 0, 0.001f));
        benchmark::DoNotOptimize(Physics::CastRay({transform.Position() + Up * 2.0f, -Up}, 2000, LayerMask::Of(13)));
    }
    EndServices();
}
BENCHMARK(FindGroundBelowAMovedBody);
