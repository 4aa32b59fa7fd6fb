/*
 * Gives scripts control over the game scene and its cameras, and answers questions about the
 * player's path, blocked places and the device. Camera calls go through CameraControl, path
 * questions read the user's AIController, and device calls go to the platform's interfaces. The
 * path functions ask for the controller each time, because it can be absent, and then answer with
 * nothing, the None state or false. Several rows write their answer into a reference parameter
 * instead of returning it.
 */
#include "client/api/ApiTables.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/platform/android/PluginTool.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/resources/typed/SceneResManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/ways/AIController.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"

// The scene, its cameras and ways, and what of the device belongs to them.
namespace Ombrin {

namespace {

using engine::Vector3;

// Hiding names the script as the one who hides, while showing takes no argument, so the two calls
// are not mirror images.
void ShowWorld(LuaSwitch isShown) {
    if (isShown)
        CameraControl::Tell<&CameraControl::ShowWorld>();
    else
        CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Script, true);
}

std::tuple<int, int, int> GetNotchSize() {
    // The parts are views into this text, so it must stay a named local for as long as they are
    // read.
    const std::string text = ZkSDKInterface::Instance().getNotchSize();
    const std::vector<std::string_view> parts = engine::Split(text, '#');
    // Fewer than three parts count as no notch. Further parts beyond the third are ignored.
    if (parts.size() < 3)
        return {0, 0, 0};
    constexpr float Share = 0.65f;
    // A part that is no number is the calling script's error.
    const auto number = [&](std::size_t part) { return engine::ParseInteger32(parts[part]).value(); };
    // The first part comes last and is scaled to 65 percent, then rounded: "80#1#2" gives 1, 2 and
    // 52.
    return {number(1), number(2), static_cast<int>(std::nearbyint(static_cast<float>(number(0)) * Share))};
}

bool IsBlock(float x, float y, float z, bool isFlying) {
    // The flying area joins the walkable ones only for somebody who flies; otherwise -1 is passed
    // in its place.
    const engine::AreaMask flying = engine::AreaMask::Of(isFlying ? int(LayerUtils::AreaFly) : -1);
    return NavMeshManager::IsBlock({x, y, z}, NavMeshManager::GetCanWalkLayer() | flying);
}

std::optional<std::vector<Vector3>> GetPathList() {
    const AIController* const controller = AIControllerManager::UserController();
    // Points are given only while the state is Finding; in other states the answer is empty even
    // if the controller still holds a path.
    if (!controller || controller->GetPathStateType() != EPathStateType::EPathState_Finding)
        return {};
    return controller->GetAllPaths();
}

EPathStateType GetPathState() {
    const AIController* const controller = AIControllerManager::UserController();
    // Without a controller scripts get the None state, so they need no separate case for a missing
    // player.
    return controller ? controller->GetPathStateType() : EPathStateType::EPathState_None;
}

bool IsFindingPath() {
    const AIController* const controller = AIControllerManager::UserController();
    // Asks the controller's own test rather than comparing the state as GetPathList does, so the
    // two need not agree.
    return controller && controller->IsFindingPath();
}

}

void AddWorldToScripts(LuaModule& globals) {
    globals.Module("Voltis")
        .Module("CallCorvaneFromLua")
        .Add({
            {"IsShowSceneMiniDownloadUI",
             [](std::int32_t scene, LuaSwitch isUrgent, LuaSwitch& isShown) {
                 // The answer goes into the script's third argument, and the middle argument of
                 // the call is fixed to false, so scripts cannot choose it.
                 isShown = GameSceneManager::GetInstance().ShowMiniDownloadUI(scene, false, isUrgent);
             }},
            {"SetUILoadingDynamicBg", [](LuaSwitch isDynamic) { UILoadingPanel::s_isDynamic = isDynamic; }},
            {"ReloadScene", [] { Common::Resource::SceneResManager::GetInstance().ReloadScene({}); }},

            {"SetCameraCullingMask", &ShowWorld},
            {"SetCameraActive",
             [](LuaSwitch isOn) { CameraControl::Tell<&CameraControl::SetCameraActive>(bool(isOn)); }},
            {"SetDunmmyCameraActive",
             [](LuaSwitch isOn) { CameraControl::Tell<&CameraControl::SetDunmmyCameraActive>(bool(isOn)); }},
            {"SetShadowRenderEnabled", [](LuaSwitch isOn) { CameraControl::EnableShadows(isOn); }},
            {"SetCameraState",
             [](const std::string& state, bool isForceMove) {
                 CameraControl::Tell<&CameraControl::SetCameraState>(state, isForceMove);
             }},

            {"GetPathList", &GetPathList},
            {"GetPathState", &GetPathState},
            {"IsFindingPath", &IsFindingPath},
            {"IsBlock", &IsBlock},
            {"DebugPath", [](bool isShown) { NavMeshController::IsShowDebugPath = isShown; }},
            {"OnAIStartChangeScene", &AIControllerManager::OnStartChangeScene},

            {"GetNotchSize", WithOuts(&GetNotchSize)},
            {"IsOpenEditorLiuHaiPing", [](int& isOpen, int& orientation) { isOpen = orientation = 0; }},
            {"TriggerDefaultVibrate", &engine::Device::Vibrate},
            {"GetMobilePhoneMode", [](std::string& model) { model = PluginTool::instance().GetMobilePhoneMode(); }},
            {"IsServiceRunning",
             [](const std::string& package, bool isExact) {
                 // Only the package name and the exactness flag come from the script; the plugin
                 // is fetched when the call is made.
                 return PluginTool::instance().IsServiceRunning(package, isExact);
             }},
        });
}

}
