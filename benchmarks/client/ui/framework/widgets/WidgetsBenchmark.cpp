/*
 * Times a chat list with 10,000 rows as it is opened and scrolled, and the filling of a single row
 * with links and pictures. Chat builds the window by hand: a canvas, the list with its scroll
 * view, the content that moves inside it and a hidden pattern for the rows. The list asks two
 * callbacks for the height and the text of a row by its index, so no row data is stored here.
 */
#include <benchmark/benchmark.h>

#include "client/ui/framework/widgets/lists/UIDynamicWarpContent.h"
#include "client/ui/framework/widgets/text/RivexRichText.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"

using namespace engine;
using namespace Ombrin;

namespace {

constexpr int RowCount = 10000;

// A chat of many rows, each with a text, in a window of twelve.
struct Chat {
    Ref<Canvas> canvas;
    Ref<UIDynamicWarpContent> list;

    Chat() {
        RecordingBackend::Use().KeepNothing();
        canvas = Object::CreateWith<RectTransform>("Canvas")->AddComponent<Canvas>();
        list = Add<UIDynamicWarpContent>(canvas->GetTransform(), {500, 400});
        const Ref<ScrollView> view = list->AddComponent<ScrollView>();
        RectTransform& content = Add<Image>(list->GetTransform(), {500, 400})->GetRectTransform();
        // Anchors and pivot share one corner, so the position that ScrollList sets is the plain
        // distance from it.
        content.SetAnchors({0, 1}, {0, 1});
        content.SetPivot({0, 1});
        view->SetContent(content);
        list->arrangement = WarpArrangement::Vertical;
        list->viewCount = 12;
        list->scrollRect = view;
        list->content = content;
        list->goItemPrefab = Add<RivexRichText>(content, {500, 40})->GetObject();
        // The pattern lies in the content itself and would otherwise show up as a row.
        list->goItemPrefab->SetActive(false);
        // Heights of 30, 45 and 60 in turn, so the list cannot reckon with one fixed height. The
        // 10,000 rows add up to 449,985.
        list->onGetItemSize =
            Delegate<float(int)>([](int index) { return 30.0f + static_cast<float>(index % 3) * 15; });
        list->onInitializeItem = Delegate<void(Object&, int)>(
            [](Object& go, int index) { go.GetComponent<RivexRichText>()->SetText("Row " + std::to_string(index)); });
        Frame::Step(0.016);
    }
    // Runs before the canvas and the list are released, as members go after the body of the
    // destructor.
    ~Chat() { EndServices(); }

    template <class T>
    static Ref<T> Add(Transform& parent, Vector2 size) {
        const Ref<Object> object = Object::CreateWith<RectTransform>("widget", &parent);
        static_cast<RectTransform&>(object->GetTransform()).SetSizeDelta(size);
        return object->AddComponent<T>();
    }
};

void OpenList(benchmark::State& state) {
    const Chat chat;
    for (auto _ : state) {
        chat.list->Init(RowCount);
        Interface::Update();
    }
    state.SetLabel("target: 10000 us");
}
BENCHMARK(OpenList)->Unit(benchmark::kMicrosecond);

void ScrollList(benchmark::State& state) {
    const Chat chat;
    chat.list->Init(RowCount);
    float offset = 0;
    for (auto _ : state) {
        // Moves 20 a frame and starts over once past 400,000, which is still inside the 449,985 of
        // the rows. With rows of 45 on average, a new one comes into view about every second or
        // third frame.
        offset = offset > 400000 ? 0 : offset + 20;
        chat.list->content->SetAnchoredPosition({0, offset});
        Frame::Step(0.016);
    }
    state.SetLabel("target: 100 us");
}
BENCHMARK(ScrollList)->Unit(benchmark::kMicrosecond);

void FillChatRow(benchmark::State& state) {
    const Chat chat;
    const Ref<RivexRichText> text = Chat::Add<RivexRichText>(chat.canvas->GetTransform(), {500, 100});
    const Ref<SpriteGraphic> sprites = Chat::Add<SpriteGraphic>(text->GetTransform(), Vector2(0));
    sprites->m_spriteAsset = MakeAsset<SpriteAsset>();
    // The name has to match the one in the quad tags below.
    const Ref<Sprite> smile = MakeAsset<Sprite>(Texture2D::White());
    smile->SetName("smile");
    sprites->m_spriteAsset->sprites = {smile};
    Frame::Step(0.016);
    int count = 0;
    for (auto _ : state) {
        // The count makes each text differ from the last, so that setting it cannot be skipped as
        // unchanged.
        text->SetText("Who comes to <a href=place:3>the lotus pond</a>? <quad name=smile size=24 width=1/> I have " +
                      std::to_string(++count) + " of <a href=item:7>[Moon Bow]</a> <quad name=smile size=24 width=1/>");
        text->RebuildNow();
    }
    state.SetLabel("target: 50 us");
}
BENCHMARK(FillChatRow)->Unit(benchmark::kMicrosecond);

}
