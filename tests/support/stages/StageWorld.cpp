/*
 * Sets up scenes behind panels and a player who can stand in them. The constructor writes the
 * scene packages before it starts the world, then fills the configuration, and initializes the
 * scene manager last. After that a test plays the panel's side: Open asks for a scene, Ready
 * raises the event that ends the loading, and TakeTold picks out of the recorded Lua calls what
 * scripts were told.
 */
#include "tests/support/stages/StageWorld.h"

#include "client/core/base/ClientEventManager.h"
#include "client/ui/game/scenes/SceneTypes.h"
#include "engine/base/Text.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/model.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/player_template.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/wing.pb.h"
#include "tests/support/world/CameraRig.h"

using namespace Ombrin;
using namespace Ombrin::Common::Config;

StageWorld::StageWorld() : scenes(OmbrinUISceneManager::GetInstance()) {
    AddInterfaceSceneTypes();
    MakeCameraRig();
    // These three share one layout, a place called "instance" and a camera, so a test can change
    // from one to another without other differences.
    for (const char* const scene : {"hall", "garden", "lake"})
        WriteScene(scene, "Ombrin.UISceneBg", R"({"name": "instance"},
            {"name": "Camera", "components": [{"type": "engine.Camera"}]})");
    // The wardrobe has two roots with a camera in each. "scene_root" starts inactive, so at first
    // only the camera under "ui_root" is active.
    WriteScene("wardrobe", "Ombrin.UIWardrobeSceneBg", R"(
        {"name": "ui_root", "children": [{"name": "player", "position": [1, 0, 0]}, {"name": "pet"},
            {"name": "Camera", "components": [{"type": "engine.Camera"}]}]},
        {"name": "scene_root", "active": false, "children": [{"name": "playerlight"},
            {"name": "SceneCamera", "components": [{"type": "engine.Camera"}, {"type": "Ombrin.SimpleCamera"}]}]})");
    Start();
    SetConfig<CfgPlayerTempleteConfig>(
        "role_templete_cfg",
        R"(player_info { style: 1 default_weapon_occ: 1 gender_info { weapon_occu: 1 bone: "hero" animator: "hero" }
           ani_info { name: "stand" } })");
    // Fashions 10 and 11 take the same position and occupation and differ in the model alone: 10
    // leads to model 100 with the mesh "robe", 11 to model 101 with "coat". Changing between them
    // therefore swaps just the mesh.
    AddSheet<CfgFashionSheet>(
        R"(id: 10 base_info { fashion_pos: 1 } client_info { model_info { occupation: 1 model_id: 100 } })");
    AddSheet<CfgFashionSheet>(
        R"(id: 11 base_info { fashion_pos: 1 } client_info { model_info { occupation: 1 model_id: 101 } })");
    AddSheet<CfgModelSheet>(R"(id: 100 mesh: "robe" mesh_mid: "robe")");
    AddSheet<CfgModelSheet>(R"(id: 101 mesh: "coat" mesh_mid: "coat")");
    AddSheet<CfgShenbing>(R"(id: 5 occu: 1 client { prefab: "sword" })");
    AddSheet<CfgWingSheet>(R"(id: 1 client_info { prefab_name: "wolf" wing_stickbone: "Bip001 Pelvis" })");
    AddSheet<CfgMountSheet>(R"(id: 1 client_info { prefab_name: "wolf" control_info { height: 2 } })");
    AddSheet<CfgPetSheet>(R"(id: 3 pet_client { prefab_name: "wolf" scale: 2 })");
    scenes.OnInit();
}

// The members are whole JSON objects, separated by commas, that become the children of the root.
// The scene "hall" ends up as hall.object in prefab/ui/scenepanel/hall.bundle.
void StageWorld::WriteScene(const std::string& scene, const std::string& component, const std::string& members) {
    Write(
        "prefab/ui/scenepanel/" + scene + ".bundle",
        {{scene + ".object", R"({"components": [{"type": ")" + component + R"("}], "children": [)" + members + "]}"}});
}

void StageWorld::Open(const std::string& panel, const std::string& scene) {
    scenes.LoadUISceneBg(scene, panel);
}

void StageWorld::Ready(const std::string& panel, const std::string& scene) {
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_UIScenePanelLoad_End, {panel, scene});
}

std::vector<std::string> StageWorld::TakeTold() {
    std::vector<std::string> told;
    for (const std::string& call : lua().TakeCalls()) {
        // The panel is the text between the first two quotes: PushClientEvent(2007, "BagPanel")
        // yields BagPanel. A matching call without quotes makes at(1) throw.
        if (call.find("PushClientEvent(2007") != std::string::npos)
            told.push_back(std::string(engine::Split(call, '"').at(1)));
    }
    return told;
}

// The ids refer to the sheets of the constructor: occupation 1 has the template and may carry
// weapon 5, the sword, and fashion 10 is the robe.
UserEntity* StageWorld::AnnouncePlayer() {
    return Announce<UserEntity>(User, EEntityType::User,
                                "role_main_data { role_id: 7 occup_type: 1 shenbing_id: 5 } "
                                "fashion_view { show_data { id: 10 } }");
}
