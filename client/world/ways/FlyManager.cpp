/*
 * Holds the player's flying and swimming state and drives the run in which he is pushed forward.
 * While the run is on, OnUpdate pushes him and raises sceneMoved, on which each
 * FlyDungeonMoveHandler may leap ahead. A finished scene load ends the run, so it has to be
 * switched on afterwards. FlyMsgHandler exchanges the flying state with the server.
 */
#include "client/world/ways/FlyManager.h"

#include "client/config/CurrentScene.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/camera/CameraControl.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using Common::Config::CfgFlyConfig;

const CfgFlyConfig& FlyManager::FlyConfig() const {
    return Common::Configuration<CfgFlyConfig>("fly_config");
}

bool FlyManager::HasConfig() {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgFlyConfig>("fly_config") != nullptr;
}

int FlyManager::swim_fsm_id() const {
    // Tells a missing configuration apart from whatever number an empty one would give.
    constexpr int None = -1;
    return HasConfig() ? FlyConfig().swim_special_fsm() : None;
}

const Common::Config::CfgFlyHudConfig& FlyManager::GetFlyIconConf() const {
    return m_isSwimming ? FlyConfig().swim_icon_cfg() : FlyConfig().fly_icon_cfg();
}

void FlyManager::OnInit() {
    const auto loaded = [this](const Common::ClientEvent::ClientEvent&) { OnSceneLoadEnd(); };
    ClientEventManager::GetInstance().RegisterEvent(Common::ClientEvent::CE_SceneLoadFinished,
                                                    engine::Bind(this, loaded));
}

void FlyManager::SetOpen(bool isOpen) {
    // The new value is stored before the event is raised, so listeners read the new state; setting
    // the same value again raises nothing.
    if (std::exchange(m_isOpen, isOpen) != isOpen)
        ClientEventManager::Raise(Common::ClientEvent::CE_FlyOpenStatus_Change);
}

void FlyManager::SetSwim(bool swims) {
    if (std::exchange(m_isSwimming, swims) != swims)
        ClientEventManager::Raise(Common::ClientEvent::CE_Swim_Change);
}

void FlyManager::OnFlyDungeonStateChange(bool state) {
    if (std::exchange(m_flyDungeonState, state) == state)
        return;
    // A new run starts straight ahead, without the steering of the last one.
    if (state)
        m_flyDungeonDir = engine::Forward;
    else
        EntitiesForWorld::Get().EndPush();
}

// Built from Forward each time, so steering doesn't add up. With a rate of 0.5, a dir of (1, 0, 0)
// adds (0.5, 0, 0).
void FlyManager::OnFlyDungeonDirChange(Vector3 dir) {
    m_flyDungeonDir = engine::Forward + dir * FlyDungeonDirRate();
}

void FlyManager::OnUpdate(float) {
    if (!m_flyDungeonState || CurrentScene().client().map_type() != Common::Config::EMap_FlyDungeon ||
        !EntitiesForWorld::Get().User())
        return;
    // The push comes before the event.
    EntitiesForWorld::Get().Push(m_flyDungeonDir);
    sceneMoved.Raise();
}

void FlyManager::OnSceneLoadEnd() {
    OnFlyDungeonStateChange(false);
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetCameraFarClipPlane(CurrentScene().client().camera_far_clip_plane());
}

// Unlike the setters, it raises no events.
void FlyManager::Clear() {
    m_isOpen = m_isSwimming = m_flyDungeonState = false;
}

void FlyDungeonMoveHandler::Created() {
    m_curPos = GetTransform().Position();
    FlyManager::GetInstance().sceneMoved.Add(engine::Bind<&FlyDungeonMoveHandler::MoveHandler>(this));
}

// With the default values the piece stays while he is at z 50 or less. Beyond that it moves by 100
// and waits until he passes 150. It leaps once per event, so a long jump is caught up over several
// frames.
void FlyDungeonMoveHandler::MoveHandler() {
    const engine::Ref<Walker> user = EntitiesForWorld::Get().User();
    if (!user || user->Place().z - m_anchorZ <= m_selfLength)
        return;
    m_anchorZ += m_moveLength;
    m_curPos.z += m_moveLength;
    GetTransform().SetPosition(m_curPos);
}

void FlyDungeonMoveHandler::Fields(engine::FieldList& fields) {
    fields.Add("leap", &FlyDungeonMoveHandler::m_moveLength);
    fields.Add("length", &FlyDungeonMoveHandler::m_selfLength);
}

void FlyMsgHandler::RegisterMsgHandler() {
    On<&FlyMsgHandler::OnChangeFlyStateResponse>(PBProto::MSGID_FLY_CHANGE_STATE_RESPONSE);
}

void FlyMsgHandler::SendChangeFlyStateRequest(PBProto::EFlyStateType state) {
    PBProto::PBMsgFlyChangeStateRequest request;
    request.set_fly_state(state);
    SendToServer(PBProto::MSGID_FLY_CHANGE_STATE_REQUEST, request);
}

// After a refusal the state is the one named in the reply, not one remembered here.
void FlyMsgHandler::OnChangeFlyStateResponse(const PBProto::PBMsgFlyChangeStateResponse* response) {
    // The player's character flies since it asked. Only a refusal brings it back.
    if (response && !NetManager::HandleReturnCode(response->return_code()))
        EntitiesForWorld::Get().SetFlyState(static_cast<PBProto::EFlyStateType>(response->fly_state()));
}

}
