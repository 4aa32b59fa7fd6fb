/*
 * Times frames in which 60 creatures carry bars with name and title while numbers rise from the
 * blows. Fight builds the cameras, the canvas, the configuration, the creatures with their bars
 * and a panel for the numbers. Each Step moves the camera, raises one hit as an event and runs a
 * frame. The arena flag picks both the panel that is added and the event that is raised, so the
 * two choices have to agree.
 */
#include <benchmark/benchmark.h>

#include "client/entities/kinds/NPCEntity.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/game/heads/HeadInfoUpdater.h"
#include "client/ui/game/heads/HeadRoot.h"
#include "client/ui/game/heads/HeadTypes.h"
#include "client/ui/game/heads/UIHeadNamePanel.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Interface.h"
#include "schema/config/head_info.pb.h"
#include "tests/support/entities/EntityWorld.h"

using namespace Ombrin;
using namespace Ombrin::Common::ClientEvent;
using namespace engine;

namespace {

// 60 creatures with a name, a title and a bar of hit points, on a plain that a camera flies over, and numbers over
// them.
class Fight {
public:
    static constexpr int Creatures = 60;

    explicit Fight(bool isArena) : m_isArena(isArena) {
        AddInterfaceTypes();
        AddHeadTypes();
        RecordingBackend::Use().KeepNothing();
        // Both clips get the same curves: within 0.9 seconds the number climbs by 90 and its
        // CanvasGroup fades from 1 to 0. The configuration below asks for "rise" by name.
        for (const char* const clip : {"rise", "battlefont_hit_target2"})
            ReplaceFile(Folders::BuiltIn() + "/Anim/" + clip + ".data",
                        R"({"type":"engine.AnimationClip","fields":{"curves":[
                        {"property":"localPosition.y","curve":[[0,0],[0.9,90]]},
                        {"component":"engine.CanvasGroup","property":"alpha","curve":[[0,1],[0.9,0]]}]}})");
        m_eye = AddCamera("Eye");
        m_eye->GetObject().SetTag("MainCamera");
        const Ref<Canvas> canvas = Object::CreateWith<RectTransform>("Canvas")->AddComponent<Canvas>();
        canvas->SetMode(CanvasMode::Camera);
        RivexCamera::uiCamera = AddCamera("uiCamera");
        canvas->SetCamera(RivexCamera::uiCamera);
        PanelCoreManager::GetInstance().OnInit();
        m_world.SetConfig<Common::Config::ConfEntityHeadInfoList>(
            "entity_headinfo", "common_info { hide_distance: 100 head_icon_factor: 0.058 }");
        m_world.SetConfig<Common::Config::ConfHeadInfoConfig>(
            "head_info", R"(headInfo { damage_type: 1 followUser: true anim: "rise" })");
        // Rows of ten, 2 apart, with 3 between the rows: creature 59 stands at x = 8, z = 15. None
        // is much more than 30 away from the camera, well within the hide_distance of 100. A
        // creature is announced before its bar is tied to its id.
        for (int i = 0; i < Creatures; ++i) {
            m_world.AnnounceWolf(FirstId + i)->SetPosition({i % 10 * 2 - 10, 0, i / 10 * 3});
            AddBar(FirstId + i);
        }
        AddNumbers();
        Step();
    }

    // The camera sways by 5 to each side and turns by up to 10 degrees, so the places of the bars
    // on the screen change from frame to frame. The hits go round the ids 100 to 159. With one hit
    // per 0.016 seconds and a life of 0.9, about 56 numbers are up at a time.
    void Step() {
        m_time += 0.016f;
        m_eye->GetTransform().SetPosition({5 * std::sin(m_time), 4, -12});
        m_eye->GetTransform().SetEulerAngles({10, 10 * std::cos(m_time), 0});
        // As many as there are room for: each lasts 0.9 seconds.
        Hit(FirstId + m_hits++ % Creatures);
        Frame::Step(0.016);
    }

private:
    static constexpr std::int32_t FirstId = 100;

    static Ref<Camera> AddCamera(std::string name) { return Object::Create(std::move(name))->AddComponent<Camera>(); }
    template <class T>
    static Ref<T> Add(const char* name, Transform& parent) {
        return Object::CreateWith<RectTransform>(name, &parent)->AddComponent<T>();
    }
    static void AddText(const char* name, Transform& parent, const char* text) {
        const Ref<Text> words = Add<Text>(name, parent);
        words->SetText(text);
        words->AddComponent<Xj::UI::Outline>();
    }

    // Builds the bar below HeadRoot: Life with Left inside it, then the two texts. The updater
    // comes after them, so that its parts are there when Init ties it to the creature.
    static void AddBar(std::int32_t entityId) {
        const Ref<Object> bar = Object::CreateWith<RectTransform>("bar", &HeadRoot::Get());
        Add<Image>("Left", Add<Image>("Life", bar->GetTransform())->GetTransform());
        AddText("Name", bar->GetTransform(), "Stone boar");
        AddText("Title", bar->GetTransform(), "of the hills");
        bar->AddComponent<HeadInfoUpdater>()->Init(entityId);
    }

    // Builds the nested objects from the panel down to Mid and sets the cameras before it adds the
    // component that shows the numbers, so that this one starts with both in place.
    void AddNumbers() {
        const Ref<Object> panel = Object::CreateWith<RectTransform>(
            "numbers", PanelCoreManager::GetInstance().GetUICanvas(LayerRoots::LAYER_SPECIAL).Get());
        const Ref<Object> window = Object::CreateWith<RectTransform>("Window", &panel->GetTransform());
        const Ref<Object> original = Object::CreateWith<RectTransform>("DynamicTemplate", &window->GetTransform());
        AddText("Mid", original->GetTransform(), "");
        // The clips change the alpha of a CanvasGroup, so the text that they move needs one.
        original->GetTransform().Child(0).AddComponent<CanvasGroup>();
        MiniGameDamageHUD::s_Cameras = SceneCameras::OfWorld();
        if (m_isArena)
            panel->AddComponent<MiniGameDamageHUD>();
        else
            panel->AddComponent<UIHeadNamePanel>();
    }

    // In the arena a hit carries a place instead of an id, here the origin, so the numbers there
    // all start from one point and entityId plays no part.
    void Hit(std::int32_t entityId) const {
        if (m_isArena)
            ClientEventManager::Raise(MiniGame_Damage_HUD,
                                      {Vector3(0), 1, 1, 3, std::string("1024"), std::string(), Colour(), false});
        else
            ClientEventManager::Raise(CE_AddHeadDynamicInfo, {entityId, 1, 1, 3, std::string("1024"), std::string()});
    }

    // Declared first, so it outlives the camera reference below.
    EntityWorld m_world;
    Ref<Camera> m_eye;
    bool m_isArena;
    float m_time = 0;
    int m_hits = 0;
};

// The frame with all that is handed to the renderer.
void HeadsInAFight(benchmark::State& state) {
    Fight fight(state.range(0) != 0);
    // 60 frames are 0.96 seconds, longer than a number lasts, so the amount of numbers is steady
    // when the measurement starts.
    for (int i = 0; i < 60; ++i)
        fight.Step();
    for (auto _ : state)
        fight.Step();
    state.SetLabel("target: 400 us, with the main window");
}
// Runs twice: 0 for the panel over the heads, 1 for the arena.
BENCHMARK(HeadsInAFight)->ArgName("arena")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}
