/*
 * Times how long a player's figure takes to appear in the interface, once with nothing loaded and
 * then with another figure already open. Content packs the configuration into the persistent
 * folder and has the two managers read it from there. Show then creates an avatar and lets frames
 * pass until its parts are there, so a timed pass includes those frames.
 */
#include <benchmark/benchmark.h>

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/ui/game/avatars/OmbrinUIAvatar.h"
#include "engine/files/Folders.h"
#include "engine/render/Renderer.h"
#include "engine/ui/RectTransform.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/content/ContentWorld.h"
#include "tests/support/folders/Folders.h"
#include "tools/config/ConfigPacker.h"

using namespace Ombrin;
using engine::Object;
using engine::Ref;

namespace {

// The figures and the configuration of content/.
class Content {
public:
    Content() {
        const std::string data = engine::Folders::Persistent();
        // Has to come before both OnInit calls, which read what is packed here.
        Tools::PackConfiguration(SourceFolder() + "/content/config/manifest.xml", data);
        Common::SheetCfgManager::GetInstance().OnInit(data);
        Common::XmlCfgManager::GetInstance().OnInit(data);
    }

    // Until body, weapon and wings can be drawn.
    static Ref<OmbrinUIAvatar> Show() {
        const Ref<Object> object = Object::Create("Avatar");
        Object::CreateWith<engine::RectTransform>("RenderTexture", &object->GetTransform());
        const Ref<OmbrinUIAvatar> avatar = object->AddComponent<OmbrinUIAvatar>();
        avatar->ShowPlayerAvatarEx(1, 4001, 1, 1);
        // Gives up after 200 frames with an empty reference, which the callers test. Three
        // renderers mean that body, weapon and wings are all there.
        for (int frame = 0; frame < 200; ++frame) {
            const Object& figure = avatar->actorInstance()->GetObject();
            if (figure.GetComponentsInChildren<engine::Renderer>().size() == 3)
                return avatar;
            FigureWorld::Frame(0.06);
        }
        return {};
    }

private:
    ContentWorld m_world;
};

// Processor time of the main thread. Nothing of the figure is loaded before.
void OpenTheFirstAvatar(benchmark::State& state) {
    state.SetLabel("target: 3 ms without drawing");
    const Content content;
    for (auto _ : state) {
        if (!Content::Show())
            state.SkipWithError("there is no figure");
    }
}
// One pass is all there can be, as a second would find the figure's data loaded.
BENCHMARK(OpenTheFirstAvatar)->Unit(benchmark::kMillisecond)->Iterations(1);

void OpenAnotherAvatar(benchmark::State& state) {
    state.SetLabel("target: 3 ms without drawing");
    const Content content;
    // Stays open during the loop, so that what the figures share remains in use.
    const Ref<OmbrinUIAvatar> first = Content::Show();
    for (auto _ : state) {
        const Ref<OmbrinUIAvatar> avatar = Content::Show();
        state.PauseTiming();
        if (!avatar)
            return state.SkipWithError("there is no figure");
        // Done while the clock stands, so that neither the removal is measured nor old figures
        // gather.
        avatar->GetObject().Destroy();
        FigureWorld::Load(3);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenAnotherAvatar)->Unit(benchmark::kMillisecond);

}
