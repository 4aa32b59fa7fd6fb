/*
 * Turns each request about scenes into one protocol message and sends it through NetManager. The
 * methods keep no state and return nothing, so a caller learns nothing here about the outcome.
 * Those that take the player elsewhere go through SendAndWait, which also stops the skill and
 * opens the waiting panel; the others leave the player free to go on.
 */
#include "client/world/scene/SceneRequests.h"

#include "client/config/SettingMgr.h"
#include "client/core/neighbours/PanelConst.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/net/manager/NetManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "schema/protocol/dungeon.pb.h"
#include "schema/protocol/message_ids.pb.h"
#include "schema/protocol/scene.pb.h"
#include "schema/protocol/task.pb.h"

namespace Ombrin {

namespace {

void Send(std::int32_t id, const google::protobuf::Message& message) {
    NetManager::GetInstance().Send(id, message);
}

void Set(PBProto::PBPosition& to, engine::Vector3 from) {
    to.set_x(from.x);
    to.set_y(from.y);
    to.set_z(from.z);
}

// The panel is only opened here; closing it is left to whoever handles the answer.
void SendAndWait(std::int32_t id, const google::protobuf::Message& message) {
    Send(id, message);
    EntitiesForWorld::Get().StopSkill();
    PanelServices::Get().ShowUIPanel(PanelConst::WaitChangeScene, true);
}

}

void SceneRequests::EnterReady() {
    // The limits are read at the moment of the call, so a setting changed later is not sent until
    // this is called again.
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    PBProto::PBMsgSceneEnterReadyRequest request;
    request.set_vision_num_limit(settings.limit_player());
    request.set_msg_num_limit(settings.limit_msg());
    Send(PBProto::MSGID_SCENE_ENTER_READY_REQUEST, request);
}

void SceneRequests::StayAt(std::int32_t sceneId, std::int32_t line, Vector3 position) {
    PBProto::PBMsgSceneTeleportLastPositionReport report;
    report.set_last_scene_id(sceneId);
    report.set_last_line_id(line);
    // Asking for the mutable part creates it, so the position counts as set even when all three
    // numbers are 0.
    Set(*report.mutable_last_pos(), position);
    // The caller gives no direction, so the angle is a fixed 0, as in SwitchScene.
    report.set_last_angle(0);
    Send(PBProto::MSGID_SCENE_TELEPORT_LAST_POSTION_REPORT, report);
}

void SceneRequests::SwitchScene(std::int32_t sceneId, std::int32_t line) {
    PBProto::PBMsgSceneSwitchSceneReqReport report;
    report.set_scene_id(sceneId);
    report.set_line_id(line);
    report.set_angle(0);
    SendAndWait(PBProto::MSGID_SCENE_SWITCH_SCENE_REQ_REPORT, report);
}

// Names only the line, not the scene, so it can't be used to go to a line of another scene.
void SceneRequests::SwitchLine(std::int32_t line) {
    PBProto::PBMsgSceneSwitchLineRequest request;
    request.set_line_id(line);
    SendAndWait(PBProto::MSGID_SCENE_SWITCH_LINE_REQUEST, request);
}

void SceneRequests::EnterDungeon(std::int32_t sceneId) {
    PBProto::PBMsgDungeonEnterRequest request;
    request.set_scene_id(sceneId);
    SendAndWait(PBProto::MSGID_DUNGEON_ENTER_REQUEST, request);
}

void SceneRequests::HelpFindPath(Vector3 destination) {
    PBProto::PBMsgSceneHelpFindPathRequest request;
    Set(*request.mutable_mark_position(), destination);
    Send(PBProto::MSGID_SCENE_HELP_FIND_PATH_REQUEST, request);
}

// Travels as a task exception report that carries nothing but the task's id. Unlike EnterDungeon
// it opens no waiting panel, and it doesn't check the id.
void SceneRequests::BeginTaskDungeon(std::int32_t taskId) {
    PBProto::PBMsgTaskExceptionReport report;
    report.set_task_id(taskId);
    Send(PBProto::MSGID_TASK_EXCEPTION_REPORT, report);
}

void SceneRequests::FinishCinema(std::int32_t cinemaId) {
    PBProto::PBMsgSceneCinemaPlayFinishNotify message;
    message.set_cinema_id(cinemaId);
    Send(PBProto::MSGID_SCENE_CINEMA_PLAY_FINISH_NOTIFY, message);
}

}
