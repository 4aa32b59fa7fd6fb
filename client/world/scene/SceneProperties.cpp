/*
 * Answers questions about the current scene from m_CurSceneSheet, with a fixed answer when there
 * is no sheet, and carries out changes of its music, fog, camera, swimming and fighting back. Most
 * plain getters come from the two macros and the included list. Music requests are compared with
 * m_CurBgMusicID when their files arrive, and m_PreCameraStateName carries the camera's state from
 * entering a trigger to leaving it.
 */
#include "client/config/SheetCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/PlatformServices.h"
#include "client/core/utilities/Utils.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/platform/media/SoundManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/scene/GameSceneManager.h"
#include "engine/render/Environment.h"
#include "schema/config/effect.pb.h"

namespace Ombrin {

// Defines a getter for a field of the sheet itself; without is what it returns while there is no
// sheet.
#define PROPERTY(type, name, field, without)                                                                           \
    type GameSceneManager::name() const {                                                                              \
        return m_CurSceneSheet ? m_CurSceneSheet->field() : without;                                                   \
    }
// The same for a field of the sheet's client part, where a sheet that lacks this part also gives
// without.
#define CLIENT_PROPERTY(type, name, field, without)                                                                    \
    type GameSceneManager::name() const {                                                                              \
        return m_CurSceneSheet && m_CurSceneSheet->has_client() ? m_CurSceneSheet->client().field() : without;         \
    }
#include "client/world/scene/SceneProperties.inc"
#undef CLIENT_PROPERTY
#undef PROPERTY

// A missing sheet or client part counts as forbidden here, so the joystick stays locked until both
// are there.
bool GameSceneManager::is_forbid_joystick_move() const {
    return !m_CurSceneSheet || !m_CurSceneSheet->has_client() || m_CurSceneSheet->is_forbid_joystick_move();
}

// Needs no has_client check: protobuf gives a default message for an unset part, whose camera name
// is empty, so the answer is false.
bool GameSceneManager::lock_camera() const {
    return m_CurSceneSheet && !m_CurSceneSheet->client().camera_name().empty();
}

// False only for a name in the scene's list. An empty name, or no sheet to look in, gives true.
bool GameSceneManager::EnableSceneFxVisiable(const std::string& fx_name) const {
    if (fx_name.empty() || !m_CurSceneSheet)
        return true;
    const auto& always = m_CurSceneSheet->client().disable_fx_visiable();
    return std::find(always.begin(), always.end(), fx_name) == always.end();
}

void GameSceneManager::SetFightBack(bool enable) {
    m_EnableFightBack = enable;
    EntitiesForWorld::Get().ClearFightBack(0, false);
}

void GameSceneManager::SetSwim(bool swim) {
    // Setting the same value again neither chooses a state machine nor raises the event.
    if (std::exchange(mIsSwim, swim) == swim)
        return;
    // Comes before the event, so that listeners run after the choice.
    EntitiesForWorld::Get().ChooseStateMachine();
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_Swim_Change);
}

// Looks for a living entity first and then for the birth place in the scene's sheet. Only a living
// one can become the target, so auto_target has no effect on a place from the sheet. An empty
// result means that neither was found.
std::optional<engine::Vector3> GameSceneManager::GetTrackPosition(std::int32_t sceneId, std::int32_t npcId,
                                                                  bool auto_target) {
    const bool isHere = sceneId == GetInstance().scene_id();
    EntitiesForWorld& entities = EntitiesForWorld::Get();
    if (const std::optional<Quarry> near = isHere ? entities.FindBySheet(npcId) : std::nullopt) {
        if (auto_target)
            entities.SetTarget(near->entityId);
        return near->place;
    }
    const auto* const scene = Common::FindSheet<CfgSceneSheet>(sceneId);
    if (!scene) {
        CallLuaMethodManager::ParseMsgCode(SCENE_CONFIG_NOT_EXIST, {sceneId});
        return {};
    }
    // Ends without a message, unlike a scene or a creature that can't be found.
    if (!scene->has_creatures())
        return {};
    // If a creature is listed more than once, the first entry decides.
    for (const Common::Config::CfgCreatureInfo& creature : scene->creatures().creature()) {
        if (creature.sheet_id() != npcId)
            continue;
        const Common::Config::CfgBornPosition& born = creature.born_pos();
        Vector3 place(born.x(), born.y(), born.z());
        // Only a creature that walks in the current scene gets its height computed anew; one that
        // flies, or is in another scene, keeps y from the sheet.
        if (isHere && !creature.fly())
            place.y = Utils::ComputePosHeight(place);
        return place;
    }
    CallLuaMethodManager::ParseMsgCode(SCENE_NPC_NOT_EXIST);
    return {};
}

void GameSceneManager::PlayCurSceneBgMusic() {
    if (m_CurSceneSheet && m_CurSceneSheet->has_client())
        ChangeSceneBgMusic(m_CurSceneSheet->client().music_id());
}

void GameSceneManager::ChangeSceneBgMusic(std::int32_t audio_id) {
    // Stored before the check, since the callback registered there compares its own id with this
    // one.
    m_CurBgMusicID = audio_id;
    if (CheckSceneMusicRes(audio_id))
        PlatformServices::Get().PlaySound(audio_id);
}

void GameSceneManager::StopSceneBgMusic() {
    m_CurBgMusicID = 0;
    SoundManager::GetInstance().StopSceneMusic();
}

// True means that the sound can be played now. False means that its files were asked for and that
// the callback will play it, so the caller must not.
bool GameSceneManager::CheckSceneMusicRes(std::int32_t soundID) {
    MiniClientManager& client = MiniClientManager::GetInstance();
    const auto* const sound = client.isMiniClient() ? Common::FindSheet<Common::Config::ConfAudio>(soundID) : nullptr;
    std::vector<std::string> missing;
    if (!sound || sound->audio_name().empty() ||
        client.CheckResExistByName(sound->audio_name(), EBundleType::EBundle_Audio, missing, false))
        return true;
    client.RaiseResPriority(missing);
    const auto arrived = [this, soundID](bool isSuccess, const engine::ValueList&) {
        // A sound that was replaced or stopped while its files were coming is not played.
        if (isSuccess && soundID == m_CurBgMusicID)
            PlatformServices::Get().PlaySound(soundID);
    };
    client.RegisterResUpdateDel(missing, engine::Bind(this, arrived));
    return false;
}

void GameSceneManager::ChangeFogSetting(engine::Vector2 range) const {
    engine::Fog& fog = engine::Environment::Now().fog;
    fog.mode = engine::FogMode::Linear;
    fog.start = range.x;
    fog.end = range.y;
}

void GameSceneManager::OnCameraTriggerEnter(const std::string& state) {
    // Only the first of several nested triggers stores the state. Coming from "far" into "near"
    // and then into "low" keeps "far", and the first exit goes back to it.
    if (const CameraControl* const camera = CameraControl::Instance(); camera && m_PreCameraStateName.empty())
        m_PreCameraStateName = camera->wantedStateName();
    ChangeCameraState(state);
}

void GameSceneManager::OnCameraTriggerExit() {
    // The stored state is emptied as it is used, so a second exit passes an empty name, which
    // ChangeCameraState ignores.
    ChangeCameraState(std::exchange(m_PreCameraStateName, {}));
}

void GameSceneManager::ChangeCameraState(const std::string& state) const {
    if (CameraControl* const camera = CameraControl::Instance(); camera && !state.empty())
        camera->ChangeCameraState(state, true);
}

}
