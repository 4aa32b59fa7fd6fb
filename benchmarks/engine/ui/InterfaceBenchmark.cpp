/*
 * Measures what a frame of a full interface costs when nothing changes, when the mouse moves, when
 * one text changes, and when a long list is laid out anew. Each benchmark builds its own
 * HeadUpDisplay, which creates canvas and widgets and steps two frames before the timing starts,
 * and calls EndServices when it goes. Loops around Interface::Update measure the interface alone;
 * the one around Frame::Step takes in the whole frame.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// 300 widgets, 100 of them texts, spread over the screen as a game's main window is.
struct HeadUpDisplay {
    Ref<Canvas> canvas;
    std::vector<Ref<Text>> texts;

    HeadUpDisplay() {
        RecordingBackend::Use().KeepNothing();
        Object::Create("Events")->AddComponent<EventSystem>();
        canvas = Object::CreateWith<RectTransform>("Canvas")->AddComponent<Canvas>();
        canvas->AddComponent<CanvasRaycaster>();
        const Ref<Texture> atlas = MakeAsset<Texture2D>(Picture(256, 256));
        const Ref<Sprite> icon = MakeAsset<Sprite>(atlas, Rect{0, 0, 64, 64});
        for (int i = 0; i < 100; ++i) {
            const Ref<Image> slot = Add<Image>(canvas->GetTransform());
            // Ten columns 120 apart and ten rows 70 apart, by integer division: i = 37 gives x = 7
            // * 120 - 560 = 280 and y = 3 * 70 - 320 = -110.
            slot->GetRectTransform().SetAnchoredPosition({i % 10 * 120 - 560, i / 10 * 70 - 320});
            Add<Image>(slot->GetTransform())->SetSprite(icon);
            texts.push_back(Add<Text>(slot->GetTransform()));
            texts.back()->SetText(i % 2 == 0 ? "攻击 Attack 1024" : "防御 Guard 512");
        }
        // What has to be built for the first time falls into these frames, and not into the timed
        // loops.
        Frame::Step(0.016);
        Frame::Step(0.016);
    }
    ~HeadUpDisplay() { EndServices(); }

    // The object is made with a RectTransform in place of the plain one, which is what makes the
    // static_cast below valid.
    template <class T>
    static Ref<T> Add(Transform& parent) {
        const Ref<Object> object = Object::CreateWith<RectTransform>("widget", &parent);
        static_cast<RectTransform&>(object->GetTransform()).SetSizeDelta({110, 60});
        return object->AddComponent<T>();
    }
};

void IdleHeadUpDisplay(benchmark::State& state) {
    const HeadUpDisplay display;
    for (auto _ : state)
        Interface::Update();
    state.counters["batches"] = display.canvas->BatchCount();
    state.SetLabel("target: 300 us, 30 batches");
}
BENCHMARK(IdleHeadUpDisplay)->Unit(benchmark::kMicrosecond);

// With the pointer events of a moving mouse and what is handed to the renderer.
void WholeFrameOfHeadUpDisplay(benchmark::State& state) {
    const HeadUpDisplay display;
    float x = 0;
    for (auto _ : state) {
        Input::Feed(MouseMove{{x += 1, 300}});
        Frame::Step(0.016);
    }
    state.SetLabel("target: 300 us");
}
BENCHMARK(WholeFrameOfHeadUpDisplay)->Unit(benchmark::kMicrosecond);

void OneTextChanges(benchmark::State& state) {
    const HeadUpDisplay display;
    int number = 0;
    for (auto _ : state) {
        // Counting up gives a different text in each iteration, so the change can't be passed over
        // as none.
        display.texts[50]->SetText(std::to_string(++number));
        Interface::Update();
    }
    state.SetLabel("target: 300 us");
}
BENCHMARK(OneTextChanges)->Unit(benchmark::kMicrosecond);

void LayOutThousandRows(benchmark::State& state) {
    const HeadUpDisplay display;
    const Ref<VerticalLayout> list = HeadUpDisplay::Add<VerticalLayout>(display.canvas->GetTransform());
    list->AddComponent<ContentFitter>()->SetFit(Axis::Vertical, Fit::PreferredSize);
    // Each row is an image with a text inside, so the list brings 2000 widgets on top of those of
    // the display.
    for (int i = 0; i < 1000; ++i)
        HeadUpDisplay::Add<Text>(HeadUpDisplay::Add<Image>(list->GetTransform())->GetTransform())->SetText("row");
    float width = 300;
    for (auto _ : state) {
        // The width goes 301, 300, 301 and the spacing with it 3, 2, 3. Both change before each
        // rebuild, so a result kept from the last one is of no use.
        width = width == 300 ? 301 : 300;
        list->GetRectTransform().SetSize(Axis::Horizontal, width);
        list->spacing = width - 298;
        Layout::RebuildNow(list->GetRectTransform());
    }
    state.SetLabel("target: 2000 us");
}
BENCHMARK(LayOutThousandRows)->Unit(benchmark::kMicrosecond);

}
