/*
 * Times one EachFrame of a playing timeline with a hundred actions on child objects; each action
 * only stores the seconds it is handed, so nearly all of the cost is the timeline's own.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Service.h"
#include "engine/timeline/Timeline.h"

using namespace engine;

namespace {

class Item : public TimelineAction {
public:
    float at = 0;

    void At(float seconds) override { at = seconds; }
};

}

// A hundred items that all go on.
static void TimelineFrame(benchmark::State& state) {
    const Ref<Timeline> timeline = Object::Create("cutscene")->AddComponent<Timeline>();
    // At 1e9 seconds long, no item comes to its end during the run.
    for (int i = 0; i < 100; ++i)
        Object::Create("item", &timeline->GetTransform())->AddComponent<Item>()->length = 1e9f;
    timeline->Play();
    for (auto _ : state)
        timeline->EachFrame();
    EndServices();
}
BENCHMARK(TimelineFrame)->Unit(benchmark::kMicrosecond);
