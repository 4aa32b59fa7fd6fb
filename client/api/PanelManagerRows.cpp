/*
 * Puts together the script class Voltis.PanelManager and gives scripts the way to its object,
 * GetPanelManager in Voltis.LuaHelper. The class starts with its service rows, then takes the
 * functions of each entry in AllPanelFunctions, and last the three tables built here: mixed
 * services, the guide and the streamers' rooms. Rows that depend on an object of the scene look
 * for it at each call and have an answer ready for when it is absent.
 */
#include "client/api/ApiTables.h"
#include "client/api/Facades.h"
#include "client/api/panels/PanelFunctions.h"
#include "client/core/storage/FileRWHelp.h"
#include "client/net/robot/RobotClient.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/ui/game/guide/GuideManager.h"
#include "client/ui/game/heads/HeadRoot.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/scene/SceneRequests.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

using Text = const std::string&;
using Any = LuaPlace;

// What scripts look for among the functions of panels, though no panel has to do with it.
LuaRows PanelServiceRows() {
    return {
        {"Print64Numb", [](std::int64_t number) { engine::LogInfo("number{0}", number); }},
        {"SendCinemaPlayFinishRequest",
         [](std::int32_t cinemaID) {
             // The time scale ends at exactly 1, whatever it was before the cutscene, and is set
             // right after the request is made.
             SceneRequests::FinishCinema(cinemaID);
             // Cutscenes slow the game down.
             engine::Clock::SetTimeScale(1);
         }},
        {"GetCurCameraView",
         [] {
             // Without a camera the answer is 0, so a script should not take 0 for a real
             // distance.
             const CameraControl* const camera = CameraControl::Instance();
             return camera ? camera->viewDis : 0.0f;
         }},
        {"SetCurCameraView",
         [](float distance) {
             // Without a camera the distance is dropped, not kept for one that appears later.
             if (CameraControl* const camera = CameraControl::Instance())
                 camera->viewDis = distance;
         }},
        {"IsRobotRecord",
         [] {
             // A scene without a RobotClient counts as not recording.
             const engine::Ref<RobotClient> robots = engine::Object::FindComponent<RobotClient>();
             return robots && robots->IsRecordMode();
         }},
        {"HeadRoot", LuaProperty([] { return engine::Ref(HeadRoot::Get()); })},
        {"OpenUrlBySDK", [](Text url) { ZkSDKInterface::Instance().OpenCustomer(url, "", ""); }},

        // What was said to other roles, by their ids.
        {"SaveChatLog", &FileRWHelp::SaveChat},
        {"ReadChatLog", [](Text roleId, std::string& lines) { lines = FileRWHelp::ReadChat(roleId); }},
        {"ClearChatLog", &FileRWHelp::ClearChatInfo},
        {"DeleteFile", &FileRWHelp::DeleteFile},
    };
}

// Shows the player one control after another. What only begins or ends answers 1. From the first call on the scripts
// also hear when he can use his great skill.
LuaRows GuideRows() {
    // This is the address of GetInstance, not the manager, so building the table does not touch
    // the manager. Being constexpr, it can be used in the lambdas below without a capture, as can
    // Done.
    constexpr auto guide = &GuideManager::GetInstance;
    constexpr int Done = 1;
    return {
        {"ShowGuide",
         [](Text target, int layer, bool checkIsClone, bool force, int touchType) {
             // The values after the lambda line up with its last three parameters. A script that
             // gives only a target and layer 2 gets checkIsClone true, force false and touchType
             // 1.
             guide().ShowTarget(target, layer, checkIsClone, force, touchType);
             return Done;
         },
         {true, false, 1}},
        {"CloseGuide",
         [] {
             guide().CancelTargetObj();
             return Done;
         }},
        {"CheckGuidePath", [](Text name, int layer) -> LuaSwitch { return guide().CheckGuidePath(name, layer); }},
        {"CountGuideTargetIsInView",
         [](Text name, int layer) { return guide().CountGuideTargetIsInView(name, layer); }},
        {"GetGuideTargetPosition", [] { return guide().GetGuideTargetPosition(); }},
        {"GetGuideTargetSize", [] { return guide().GetGuideTargetSize(); }},
        {"PlayBgCyc", [] { guide().PlayBgCyc(); }},
    };
}

// This edition of the client has no rooms of streamers.
LuaRows StreamerRows() {
    // The names stay registered so that a script calling one finds a function and not nil, which
    // Lua would treat as an error. GetMicrophoneMute is the only one here with an answer, and it
    // is false every time.
    return {
        {"SetPlatformConfig", &DoNothing<Any, Any, Any, Any>},
        {"ListenerJoinAnchorRoom", &DoNothing<Any>},
        {"AnchorJoinAnchorRoom", &DoNothing<Any>},
        {"JoinCommandRoom", &DoNothing<Any, Any>},
        {"LevelAllRoom", &DoNothing<>},
        {"RequestAnchorData", &DoNothing<Any, Any, Any>},
        {"SetMicToggle", &DoNothing<Any>},
        {"GetMicrophoneMute", [] { return false; }},
        {"SetSpeakerVolume", &DoNothing<Any>},
        {"onSpeakerToggle", &DoNothing<Any>},
        {"SendTextMessageToAnchorChannel", &DoNothing<Any, Any, Any, Any>},
        {"SendGiftToAnchorChannel", &DoNothing<Any, Any, Any, Any, Any, Any, Any, Any, Any>},
        {"SetUserInfoToAnchor", &DoNothing<Any, Any, Any, Any, Any>},
    };
}

}

void AddPanelsToScripts(LuaModule& globals) {
    LuaModule voltis = globals.Module("Voltis");
    voltis.Module("LuaHelper").Add({{"GetPanelManager", &Voltis::PanelManager::GetInstance}});
    LuaModule panels = voltis.Class<Voltis::PanelManager>("PanelManager", ServiceRows<Voltis::PanelManager>());
    // Each entry is a function that returns rows, so the tables are built here, one at a time.
    for (const auto functions : AllPanelFunctions)
        panels.Add(functions());
    panels.Add(PanelServiceRows());
    panels.Add(GuideRows());
    panels.Add(StreamerRows());
}

}
