/*
 * Measures testing a reference, the frame hook of 100,000 components, a frame with as many waiting
 * tasks, and copying a tree of objects. FillScene gives FrameHook and EmptyVirtualCall the same
 * scene, so that the difference between their counters is what the engine adds to a bare call.
 * Each benchmark ends the services, so that its objects do not slow the next.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"

using namespace engine;

namespace {

class Counter : public Component {
public:
    int frames = 0;
    // CopyTemplate chains the components through this, so that a copied tree has references to
    // carry over.
    Ref<Counter> next;
    float speed = 1;

    void EachFrame() override { ++frames; }
    static void Fields(FieldList& fields) {
        fields.Add("next", &Counter::next);
        fields.Add("speed", &Counter::speed);
    }
};

class Idle : public Component {
public:
    Task Sleep(double seconds) { co_await Seconds(seconds); }
};

constexpr int ManyComponents = 100'000;

void FillScene() {
    for (int i = 0; i < ManyComponents / 10; ++i) {
        const Ref<Object> object = Object::Create("object");
        for (int k = 0; k < 10; ++k)
            object->AddComponent<Counter>();
    }
    // Whatever the first frame does for new components stays out of the measurement.
    Frame::Step(0.001);
}

}

static void TestRef(benchmark::State& state) {
    state.SetLabel("target: 2 ns");
    const Ref<Object> ref = Object::Create("object");
    for (auto _ : state)
        benchmark::DoNotOptimize(static_cast<bool>(ref));
    EndServices();
}
BENCHMARK(TestRef);

static void EmptyVirtualCall(benchmark::State& state) {
    state.SetLabel("what a hook is measured against");
    FillScene();
    const auto components = Object::FindComponents<Counter>();
    // Bare pointers are taken before the loop, so that reading a Ref is not part of the call that
    // is measured.
    std::vector<Component*> pointers;
    for (const auto& component : components)
        pointers.push_back(component.Get());
    for (auto _ : state) {
        // Counter overrides EachFrame but not LateInFrame, so the base class's own hook runs here.
        for (Component* const component : pointers)
            component->LateInFrame();
    }
    state.counters["each"] =
        benchmark::Counter(ManyComponents, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
    EndServices();
}
BENCHMARK(EmptyVirtualCall);

static void FrameHook(benchmark::State& state) {
    state.SetLabel("target: 20 ns each, above the empty call");
    FillScene();
    for (auto _ : state)
        Frame::Step(0.001);
    // 20 ns for each of 100,000 hooks allow a frame 2 ms above the empty calls.
    state.counters["each"] =
        benchmark::Counter(ManyComponents, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
    EndServices();
}
BENCHMARK(FrameHook);

static void FrameWithWaitingTasks(benchmark::State& state) {
    state.SetLabel("target: 5 us with 100,000 tasks");
    const Ref<Idle> idle = Object::Create("object")->AddComponent<Idle>();
    // The shortest wait is 1e9 seconds and a frame passes 0.001, so no task wakes during the
    // measurement. The waits differ by a second each, so that no two end together.
    for (int i = 0; i < 100'000; ++i)
        idle->StartTask(idle->Sleep(1e9 + i));
    for (auto _ : state)
        Frame::Step(0.001);
    EndServices();
}
BENCHMARK(FrameWithWaitingTasks);

static void CopyTemplate(benchmark::State& state) {
    state.SetLabel("target: 100 us for 50 objects with 150 components");
    const Ref<Object> root = Object::Create("root");
    Ref<Counter> last;
    for (int i = 0; i < 50; ++i) {
        const Ref<Object> object = i == 0 ? root : Object::Create("part", &root->GetTransform());
        for (int k = 0; k < 3; ++k) {
            const Ref<Counter> counter = object->AddComponent<Counter>();
            // Each component refers to the one made before it, also across objects. The first
            // refers to nothing.
            counter->next = last;
            last = counter;
        }
    }
    root->SetActive(false);
    std::vector<Ref<Object>> copies;
    for (auto _ : state) {
        copies.push_back(root->Copy());
        // Copies are destroyed a hundred at a time with the timer stopped, so that their end does
        // not count and the scene stays bounded. std::exchange empties the list, so the count
        // starts anew. A rest of fewer than 100 is left to EndServices.
        if (copies.size() == 100) {
            state.PauseTiming();
            for (const auto& copy : std::exchange(copies, {}))
                copy->DestroyNow();
            Frame::Step(0.001);
            state.ResumeTiming();
        }
    }
    EndServices();
}
BENCHMARK(CopyTemplate);
