#include <benchmark/benchmark.h>

#include "client/characters/actors/CharacterTypes.h"
#include "client/characters/models/FigureTypes.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/ui/game/avatars/OmbrinUIAvatar.h"
#include "engine/animation/AnimationTypes.h"
#include "engine/files/Folders.h"
#include "engine/particles/ParticleTypes.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "engine/skin/SkinTypes.h"
#include "engine/ui/RectTransform.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/folders/Folders.h"
#include "tools/config/ConfigPacker.h"
#include "tools/packer/Packer.h"

using namespace Ombrin;
using engine::Object;
using engine::Ref;

namespace {

// The figures and the configuration of content/, packed and loaded as the client does it.
class Content {
public:
    Content() {
        engine::AddRenderTypes();
        engine::AddAnimationTypes();
        engine::AddSkinTypes();
        engine::AddParticleTypes();
        AddCharacterTypes();
        AddFigureTypes();
        AddResourceTypes();
        const std::string content = SourceFolder() + "/content", data = engine::Folders::Persistent();
        Packer(content).Pack(ResourcePath::persistentBundlePath(), engine::Folders::BuiltIn());
        Tools::PackConfiguration(content + "/config/manifest.xml", data);
        Common::SheetCfgManager::GetInstance().OnInit(data);
        Common::XmlCfgManager::GetInstance().OnInit(data);
        Common::Resource::ResourceProcessor::GetInstance().InitResources(engine::Delegate<void(bool)>([](bool) {}));
        PackageWorld::Step(20);
    }

    // Until body, weapon and wings can be drawn.
    static Ref<OmbrinUIAvatar> Show() {
        const Ref<Object> object = Object::Create("Avatar");
        Object::CreateWith<engine::RectTransform>("RenderTexture", &object->GetTransform());
        const Ref<OmbrinUIAvatar> avatar = object->AddComponent<OmbrinUIAvatar>();
        avatar->ShowPlayerAvatarEx(1, 4001, 1, 1);
        for (int frame = 0; frame < 200; ++frame) {
            const Object& figure = avatar->actorInstance()->GetObject();
            if (figure.GetComponentsInChildren<engine::Renderer>().size() == 3)
                return avatar;
            FigureWorld::Frame(0.06);
        }
        return {};
    }

private:
    PackageWorld m_world;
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
BENCHMARK(OpenTheFirstAvatar)->Unit(benchmark::kMillisecond)->Iterations(1);

void OpenAnotherAvatar(benchmark::State& state) {
    state.SetLabel("target: 3 ms without drawing");
    const Content content;
    const Ref<OmbrinUIAvatar> first = Content::Show();
    for (auto _ : state) {
        const Ref<OmbrinUIAvatar> avatar = Content::Show();
        state.PauseTiming();
        if (!avatar)
            return state.SkipWithError("there is no figure");
        avatar->GetObject().Destroy();
        FigureWorld::Load(3);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenAnotherAvatar)->Unit(benchmark::kMillisecond);

}
