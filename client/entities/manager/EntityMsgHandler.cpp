/*
 * Turns the server's scene messages into changes of the client's entities, its scene and its
 * scripts. Registration binds message ids to handlers; a handler checks the notice, finds the
 * entity it names and hands the data on, so a notice about an entity that is not here changes
 * nothing. Positions must be finite numbers before they reach an entity. A plain move and a forced
 * reset also end the way the player was walking by himself. Scene effects come as a type, an id
 * and a text, and wait for the end of loading while a scene is being loaded.
 */
#include "client/entities/manager/EntityMsgHandler.h"

#include "client/core/base/ClientEventManager.h"
#include "client/core/base/InterimTaskManager.h"
#include "client/core/neighbours/FightDisplay.h"
#include "client/core/utilities/PBPositionExtensions.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/BulletEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/ClientEntityManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/resources/typed/SceneResManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "client/world/scene/SceneMusic.h"
#include "client/world/scene/SwitchLineManager.h"
#include "client/world/ways/FlyManager.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using namespace PBProto;
using namespace Common::ClientEvent;
using Common::InterimTaskManager;
using engine::Vector3;

namespace {

// Why the player's own way ends.
constexpr int MovedByServer = 11, PutByServer = 12;

// The manager is asked for anew at each use, so no handler keeps a reference or a pointer between
// messages.
EntityManager& Entities() {
    return EntityManager::GetInstance();
}

// A place that is none would lose the entity for good.
template <class Position>
bool IsPlace(const Position& pos, float angle, float speed) {
    // isfinite refuses NaN and both infinities, and one bad component refuses the whole place.
    // Callers without an angle or a speed pass 0, which gets through.
    const auto isNumber = [](float value) { return std::isfinite(value); };
    return isNumber(pos.x()) && isNumber(pos.y()) && isNumber(pos.z()) && isNumber(angle) && isNumber(speed);
}

// Serves both the eyeshot notice and the change of scene. Each record goes along whole with its id
// and type, and an empty list adds nothing.
void AddAll(const google::protobuf::RepeatedPtrField<PBEntityData>& records) {
    for (const PBEntityData& record : records)
        Entities().AddEntity(record.entity_id(), static_cast<EEntityType>(record.entity_type()), record);
}

// The player goes where the server says, not where he was going.
void EndUsersWay(const BaseEntity& entity, int reason) {
    // The entity is compared with the user by address, so for others this does nothing, and nor
    // does it for a user without a controller.
    UserEntity* const user = Entities().userEntity();
    if (&entity != user || !user->aiController())
        return;
    // Stopping the track and calling into Lua run other code that may end the user's life, so life
    // is asked again before his controller is touched.
    const engine::Ref<BaseEntity> life = user;
    // A way that was being searched has two more parties to it, the task's track and the scripts.
    // Both are told before the controller stops; a user who is not finding a path only gets the
    // Stop below.
    if (user->aiController()->IsFindingPath()) {
        user->StopTaskAutoTrack();
        CallLuaMethodManager::OnCallLuaMethod(ECLM_OnStopFindingPath);
    }
    // The controller is fetched again here, because the calls above may have taken it away even if
    // the user is still there.
    if (life && user->aiController())
        user->aiController()->Stop(reason);
}

}

// Binds each id to one handler. The type of the notice comes from the handler's own signature, so
// the id and the method on a line must belong together.
void EntityMsgHandler::RegisterMsgHandler() {
    On<&EntityMsgHandler::OnSceneEntityInEyeshotNotify>(MSGID_SCENE_ENTITY_IN_EYESHOT_NOTIFY);
    On<&EntityMsgHandler::OnSceneEntityOutEyeshotNotify>(MSGID_SCENE_ENTITY_OUT_EYESHOT_NOTIFY);
    On<&EntityMsgHandler::OnEntitySwitchSceneNotify>(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY);
    On<&EntityMsgHandler::OnEntityPositionUpdate>(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY);
    On<&EntityMsgHandler::OnSceneCinemaPlayNotify>(MSGID_SCENE_CINEMA_PLAY_NOTIFY);
    // POSITION_SET is the server's answer to the user's own move. The one that puts an entity
    // somewhere by force is RESET_POSITION, further down; the two are easy to mix up.
    On<&EntityMsgHandler::OnUserMoveResponse>(MSGID_SCENE_ENTITY_POSITION_SET_NOTIFY);
    On<&EntityMsgHandler::OnBuffEffectNotify>(MSGID_SCENE_ENTITY_BUFFEFFECT_NOTIFY);
    On<&EntityMsgHandler::OnScenePreloadNotify>(MSGID_SCENE_PRELOAD_NOTIFY);
    On<&EntityMsgHandler::OnSceneEnterReadyResponse>(MSGID_SCENE_ENTER_READY_RESPONSE);
    On<&EntityMsgHandler::OnXPStatusNotice>(MSGID_SCENE_XP_STATUS_NOTIFY);
    On<&EntityMsgHandler::OnPathInvaidResponse>(MSGID_SCENE_HELP_FIND_PATH_RESPONSE);
    On<&EntityMsgHandler::OnBulletDestroyNotify>(MSGID_SCENE_BULLET_DESTROY_NOTIFY);
    On<&EntityMsgHandler::OnSceneEntityPosForceUpdateNotify>(MSGID_SCENE_RESET_POSITION_NOTIFY);
    On<&EntityMsgHandler::OnSceneEntitySameSceneTeleportNotify>(MSGID_SCENE_SAME_SCENE_TELEPORT_NOTIFY);
    On<&EntityMsgHandler::OnParadeEntityChangeNotify>(MSGID_PARADE_ENTITY_CHANGE_NOTIFY);
}

void EntityMsgHandler::OnSceneEntityInEyeshotNotify(const PBMsgSceneEntityInEyeshotNotify* notice) {
    if (notice)
        AddAll(notice->entity_list());
}

void EntityMsgHandler::OnSceneEntityOutEyeshotNotify(const PBMsgSceneEntityOutEyeshotNotify* notice) {
    if (!notice)
        return;
    // Only ids arrive here, and the removal is left to the manager one id at a time.
    for (const std::int32_t id : notice->entity_id())
        Entities().RemoveEntity(id);
}

// Moves the user first, then clears the old scene, starts loading the new one and adds its
// entities, and tells the listeners last. Without a user nothing of this happens.
void EntityMsgHandler::OnEntitySwitchSceneNotify(const PBMsgSceneSwitchSceneNotify* notice) {
    UserEntity* const user = Entities().userEntity();
    if (!notice || !user)
        return;
    // The old position has to be read before ForceSetPostion overwrites it, since LoadScene gets
    // both the new place and the last one.
    const Vector3 last = user->position(), place = PBPositionExtensions::ToVector3(notice->pos());
    // A notice without a usable position still changes the scene; the user is just not moved or
    // turned here. It has no speed to check, hence the 0.
    if (notice->has_pos() && IsPlace(notice->pos(), notice->angle(), 0)) {
        user->ForceSetPostion(place);
        user->SetForward(Utils::RadianToVector3(notice->angle()));
        user->moveModule().OnStand();
        user->MarkPosBeforeSceneLoad(place);
        user->stateManager().animator().ForceState(EAniStateType::ZhanLi);
        user->m_EnableManualOperation = true;
        if (user->aiController())
            user->aiController()->OnSceneStartChange(notice->scene_id());
    }
    // Must come before AddAll below: the other way round, the entities of the new scene would be
    // removed with those of the old one. The user is spared.
    Entities().RemoveAllEntityNoUser();
    TellScripts("Game", "OnChangeScene");
    GameSceneManager::GetInstance().LoadScene(notice->scene_id(), place, last);
    SwitchLineManager::GetInstance().SetCurrentLine(notice->line_id());
    FightDisplay::Get().ClearAttackCount();
    AddAll(notice->entity_list());
    ClientEntityManager::GetInstance().OnChangeSceneNotify(notice->scene_id());
    ClientEventManager::RaiseOnceLater(CE_Change_Scene);
}

void EntityMsgHandler::OnEntityPositionUpdate(const PBMsgSceneEntityPosUpdateNotify* notice) {
    BaseEntity* const entity = notice ? Entities().GetEntity(notice->entity_id()) : nullptr;
    // A pos that was not sent would read as the default message, usually the origin, and pass as a
    // place, so has_pos is asked first. A missing fly_dir may read as zeros, which is taken as no
    // direction to refuse.
    if (!entity || !notice->has_pos() || !IsPlace(notice->pos(), notice->angle(), notice->speed()) ||
        !IsPlace(notice->fly_dir(), 0, 0))
        return;
    // The entity is used once more after SetServerMoveData, so the Ref watches whether it lives
    // through that call.
    const engine::Ref<BaseEntity> life = entity;
    entity->SetServerMoveData(PBPositionExtensions::ToVector3(notice->pos()), notice->angle(), notice->speed(),
                              PBPositionExtensions::ToVector3(notice->fly_dir()));
    if (life)
        EndUsersWay(*entity, MovedByServer);
}

namespace {

// None, when the notice is for nobody or says no place.
template <class Notice>
engine::Ref<BaseEntity> PutEntity(const Notice* notice) {
    // A template because the reset and the teleport are different message types with the same
    // fields. The Ref is taken before the entity is moved, so a caller also gets none if the move
    // itself ended its life.
    BaseEntity* const entity = notice ? Entities().GetEntity(notice->entity_id()) : nullptr;
    if (!entity || !notice->has_position() || !IsPlace(notice->position(), notice->angle(), notice->speed()))
        return {};
    const engine::Ref<BaseEntity> life = entity;
    entity->SetServerForceMovingData(PBPositionExtensions::ToVector3(notice->position()), notice->angle(),
                                     notice->speed());
    return life;
}

}

// Ends the user's way with reason 12, where the ordinary update gives 11, so the controller can
// tell a forced place from a normal move.
void EntityMsgHandler::OnSceneEntityPosForceUpdateNotify(const PBMsgSceneEntityPositionResetNotify* notice) {
    if (const engine::Ref<BaseEntity> entity = PutEntity(notice))
        EndUsersWay(*entity, PutByServer);
}

// Raises the event for whichever entity was put, and only after it stands at the new place, so
// listeners read the new position.
void EntityMsgHandler::OnSceneEntitySameSceneTeleportNotify(const PBMsgSceneEntitySameSceneTeleportNotify* notice) {
    if (PutEntity(notice))
        ClientEventManager::Raise(CE_SameSceneTeleport);
}

// Acts only on a return code other than 0; with 0 the user stays where the client has him. No
// entity id is read, as the answer is about the user himself.
void EntityMsgHandler::OnUserMoveResponse(const PBMsgSceneEntityPositionSetNotify* notice) {
    UserEntity* const user = Entities().userEntity();
    if (!notice || notice->return_code() == 0 || !user || !notice->has_pos() || !IsPlace(notice->pos(), 0, 0))
        return;
    // The height stays the client's own: a user at y 12 who gets (5, 80, 9) ends at (5, 12, 9).
    // The y sent must still be finite, because IsPlace looks at it.
    user->ForceSetPostion({notice->pos().x(), user->position().y, notice->pos().z()});
    user->moveModule().OnStand();
}

void EntityMsgHandler::OnBuffEffectNotify(const PBMsgSceneEntityBuffEffectNotify* notice) {
    const auto* const entity = notice ? Entities().GetEntity<CharacterEntity>(notice->entity_id()) : nullptr;
    // A buff_effect that was sent but is empty goes on to the module as an empty list; only one
    // that was not sent is passed over.
    if (!entity || !notice->has_buff_effect())
        return;
    const auto& effects = notice->buff_effect().buff_effect();
    entity->buffModule().InitBuffEffects({effects.begin(), effects.end()});
}

void EntityMsgHandler::OnScenePreloadNotify(const PBMsgScenePreloadNotify* notice) {
    if (notice)
        PreloadResManager::GetInstance().OnAIPreloadRes(notice->pre_cinema(), notice->pre_fx());
}

void EntityMsgHandler::OnSceneEnterReadyResponse(const PBMsgSceneEnterReadyResponse* response) {
    // HandleReturnCode is not reached for a null response. A code it turns down raises neither
    // event, so native and Lua listeners hear of the entry together or not at all.
    if (!response || !NetManager::HandleReturnCode(response->return_code()))
        return;
    ClientEventManager::Raise(CE_SceneEnter_Ready);
    ClientEventManager::RaiseInLuaLater(CE_SceneEnter_Ready);
}

void EntityMsgHandler::OnXPStatusNotice(const PBMsgSceneXPStatusNotice* notice) {
    if (auto* const player = notice ? Entities().GetEntity<PlayerEntity>(notice->entity_id()) : nullptr)
        player->SetXpStatus(static_cast<EXPStatusType>(notice->xp_status()));
}

void EntityMsgHandler::OnPathInvaidResponse(const PBMsgSceneHelpFindPathResponse* response) {
    const UserEntity* const user = Entities().userEntity();
    // Worked out before the user is looked at, so the return code is handled even when there is no
    // user to walk.
    const bool isHelp =
        response && NetManager::HandleReturnCode(response->return_code()) && IsPlace(response->mark_position(), 0, 0);
    if (!user || !user->aiController())
        return;
    // The controller gets an answer either way. A null response, a refused code and a mark that is
    // no place all count as no help, so it is not left waiting for a point.
    if (isHelp)
        user->aiController()->ContinueFindingPath(PBPositionExtensions::ToVector3(response->mark_position()));
    else
        user->aiController()->ExpectNoHelp();
}

void EntityMsgHandler::OnBulletDestroyNotify(const PBMsgBulletDestroyNotify* notice) {
    if (auto* const bullet = notice ? Entities().GetEntity<BulletEntity>(notice->entity_id()) : nullptr)
        bullet->OnDestroy();
}

void EntityMsgHandler::OnParadeEntityChangeNotify(const PBMsgParadeEntityChangeNotify* notice) {
    // Writes into the entity's own record and calls nothing else on the player.
    if (auto* const player = notice ? Entities().GetEntity<PlayerEntity>(notice->entity_id()) : nullptr)
        player->pbEntityData()->set_parade(notice->parade());
}

void EntityMsgHandler::OnSceneCinemaPlayNotify(const PBMsgSceneCinemaPlayNotify* notice) {
    if (!notice)
        return;
    // The three fields are copied into the closure, text included, because it may run long after
    // the notice is gone.
    const auto play = [type = notice->cinema_type(), id = notice->cinema_id(), param = notice->param()] {
        PlayCinemaNotice(type, id, param);
    };
    // Outside of loading the effect plays at once. During loading it becomes a task for
    // CE_SceneLoadFinished bound to the user, and with no user it is dropped.
    if (!GameSceneManager::GetInstance().isLoadingState())
        play();
    // Whoever plays next has not been told.
    else if (UserEntity* const user = Entities().userEntity())
        InterimTaskManager::GetInstance().AddInterimTask(CE_SceneLoadFinished, engine::Bind(user, play));
}

namespace {

// An empty text means 0.1, "0.5" gives 0.5 and "0" is taken as 0. A negative number or a text such
// as "abc" is logged and falls back to 0.1.
float TimeScaleOf(const std::string& text) {
    constexpr float Slow = 0.1f;
    if (text.empty())
        return Slow;
    if (const std::optional<double> scale = engine::ParseNumber(text); scale && std::isfinite(*scale) && *scale >= 0)
        return static_cast<float>(*scale);
    engine::LogError("no speed of the game: \"{0}\"", text);
    return Slow;
}

}

// The meaning of cinema_id hangs on the type: an id for most, but a switch for 5 and 6, where 1 is
// on and any other number is off. Types without a case, 3 among them, do nothing.
void EntityMsgHandler::PlayCinemaNotice(int cinema_type, std::int32_t cinema_id, const std::string& param) {
    switch (cinema_type) {
    case 0:
        return Common::CinemaManager::GetInstance().PlayCinemaNotice(cinema_id, param);
    case 1:
        return CallLuaMethodManager::CreateBubbleTalk(cinema_id);
    case 2:
        return CallLuaMethodManager::ParseMsgCode(cinema_id);
    case 4:
        return ClientEventManager::Raise(CE_SceneTrigger, {cinema_id});
    case 5:
        return FlyManager::GetInstance().OnFlyDungeonStateChange(cinema_id == 1);
    case 6:
        if (!param.empty())
            CameraControl::Tell<&CameraControl::SetCameraState>(param, cinema_id == 1);
        return;
    case 7:
        return CallLuaMethodManager::PlayAside(cinema_id);
    case 8:
        return SceneMusic::Change(cinema_id);
    case 9:
    case 10:
        // One call for both types: 9 passes true and 10 passes false, each with param as the one
        // name in the list.
        return Common::Resource::SceneResManager::GetInstance().DisableObjs({param}, cinema_type == 9);
    case 11:
        // The scale stays until it is set again; type 12 below puts it back to 1.
        return engine::Clock::SetTimeScale(TimeScaleOf(param));
    case 12:
        return engine::Clock::SetTimeScale(1);
    default:
        return;
    }
}

// Only asks. Nothing changes on the client here, and the mode is sent as given.
void EntityMsgHandler::SendChangeFightModeRequest(int fightMode) {
    PBMsgSceneSwitchFightModeRequest message;
    message.set_fight_mode(fightMode);
    SendToServer(MSGID_SCENE_SWITCH_FIGHT_MODE_REQUEST, message);
}

}
