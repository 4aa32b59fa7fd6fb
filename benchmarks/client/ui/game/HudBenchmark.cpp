/*
 * Times whole frames of the main window while a player fights. The constructor of Fight registers
 * the types, opens the content, sets up camera and canvas, teaches the user his skills and opens
 * four panels, in that order. Each Step then derives the finger's place, the cooldowns and the
 * bars from one frame counter and lets the world pass a frame. The load therefore repeats in the
 * same pattern on each run.
 */
#include <benchmark/benchmark.h>

#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/framework/widgets/bars/RivexSlider.h"
#include "client/ui/game/GameInterface.h"
#include "client/ui/game/hud/SkillSlots.h"
#include "engine/assets/PackageStore.h"
#include "engine/files/File.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/input/Input.h"
#include "engine/motion/MotionTypes.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Raycaster.h"
#include "schema/config/panel.pb.h"
#include "schema/config/skill.pb.h"
#include "tests/support/content/ContentWorld.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/folders/Folders.h"

using namespace Ombrin;
using namespace engine;

namespace {

constexpr const char* Panels[] = {"MainWindowPanel", "MainInterfacePanel", "OperationActivityPanel",
                                  "ScreenEffectPanel"};

// A player in the midst of a fight: a finger leads him, he has to wait for all of his skills, and his life and that of
// his enemy change with every blow.
class Fight {
public:
    Fight() {
        // The types are registered before any content is opened, since packages name the
        // components of their objects by type.
        AddInterfaceTypes();
        AddMotionTypes();
        AddWidgetTypes();
        AddGameInterfaceTypes();
        InstallGameInterface();
        RecordingBackend::Use().KeepNothing();
        Screen::SetSize(1280, 720);
        OpenContent();
        // The faces of the chat line.
        m_faces = PackageStore::Open(ResourcePath::persistentBundlePath() + "/prefab/ui/panel/chatpanel.bundle");

        RivexCamera::uiCamera = Object::Create("uiCamera")->AddComponent<Camera>();
        const Ref<Canvas> canvas = Object::CreateWith<RectTransform>("Canvas")->AddComponent<Canvas>();
        canvas->SetMode(CanvasMode::Camera);
        canvas->SetCamera(RivexCamera::uiCamera);
        canvas->AddComponent<CanvasRaycaster>();
        canvas->AddComponent<EventSystem>();
        PanelCoreManager::GetInstance().OnInit();
        LearnSkills();
        OpenPanels();
        // Step sends nothing but moves for finger 1, so its touch has to begin here.
        Input::Feed(TouchChange{1, TouchPhase::Began, Stick});
    }

    void Step() {
        ++m_frame;
        const float angle = static_cast<float>(m_frame) / 20;
        // The finger circles the stick at a radius of 70. A round takes 2 * pi * 20, about 126
        // frames; at frame 31 the finger is near (181, 234).
        Input::Feed(TouchChange{1, TouchPhase::Moved, Stick + Vector2(std::cos(angle), std::sin(angle)) * 70.0f});
        // The counter is raised first, so this holds on the very first step. The next round comes
        // after 200 frames of 0.016, which is 3.2 seconds, and so before the 5 seconds have run
        // out.
        if (m_frame % 200 == 1) {
            for (const int skill : Skills)
                m_user->skillCDModule().SetSkillCD(skill, 5000);
        }
        if (m_frame % 20 == 0) {
            // The division is a whole one: frame 60 gives 0.3, frame 180 gives 0.9 and frame 200
            // begins again at 0.
            for (const Ref<RivexSlider>& bar : m_bars)
                bar->SetValue(static_cast<float>(m_frame / 20 % 10) / 10);
        }
        m_world.Pass(0.016, 0.016);
    }

private:
    static constexpr Vector2 Stick{180, 164};
    static constexpr int Skills[] = {11, 12, 13, 14, 15};

    void LearnSkills() {
        m_user = m_world.AnnounceUser();
        PBProto::PBSkillInfoList known;
        // Writes the two sheets of a skill and its entry in the list of known ones. Each skill has
        // its own id as cooldown id, so none of them makes another wait.
        const auto learn = [&](int id, int slot) {
            m_world.AddSheet<Common::Config::CfgSkillSheet>(
                Format("id: {0} skill_stage: {0} ui_info {{ icon: 'spark' }}", id));
            m_world.AddSheet<Common::Config::CfgSkillLogicSheet>(
                Format("id: {0} skill_id: {0} cd_info {{ need_cdinfo {{ self_cd_id: {0} }} "
                       "trigger_cdinfo {{ self_cd_id: {0} self_cd_ms: 5000 }} }}",
                       id));
            PBProto::PBUserSkillInfo& skill = *known.add_skillinfo_list();
            skill.set_skill_id(id);
            skill.set_skill_slot(slot);
        };
        // Skill 10 takes slot 0 and is not among Skills, so Step never makes it wait. Skills 11 to
        // 14 take slots 1 to 4, and 15 takes the slot for rolling.
        learn(10, 0);
        for (int slot = 1; slot <= 4; ++slot)
            learn(Skills[slot - 1], slot);
        learn(Skills[4], HudSkills::Roll);
        SkillSlotMgr::GetInstance().InitConfig(known);
    }

    void OpenPanels() {
        const std::string config = SourceFolder() + "/content/config/xml_config/panel_config.txt";
        m_world.SetConfig<Common::Config::CfgUIPanelConfig>("panel_config", ReadFile(config).value_or(""));
        for (const char* const panel : Panels)
            PanelCoreManager::GetInstance().ShowUIPanel(panel, true);
        // Gives the panels a second to open, because their bars are looked up by path right after.
        m_world.Pass(1);
        for (const char* const bar : {"Player/Life", "Target/Life", "Growth"}) {
            const Ref<Object> found =
                PanelCoreManager::GetInstance().GetUIObjByPath(std::string("MainInterfacePanel/") + bar);
            // A bar under an inactive parent would not be drawn, and its changes would cost
            // nothing.
            found->GetTransform().Parent()->GetObject().SetActive(true);
            m_bars.push_back(found->GetComponent<RivexSlider>());
        }
    }
    // Declared first and so destroyed last, after the references into it are gone.
    EntityWorld m_world;
    Ref<Package> m_faces;
    Ref<UserEntity> m_user;
    std::vector<Ref<RivexSlider>> m_bars;
    int m_frame = 0;
};

// The frame with all that is handed to the renderer.
void HudInAFight(benchmark::State& state) {
    Fight fight;
    for (int i = 0; i < 100; ++i)
        fight.Step();
    for (auto _ : state)
        fight.Step();
    state.SetLabel("target: 400 us with the heads");
}
// The fixed number covers 50 rounds of cooldowns and 500 changes of the bars, so these rarer
// frames weigh the same in each run.
BENCHMARK(HudInAFight)->Unit(benchmark::kMicrosecond)->Iterations(10000);

}
