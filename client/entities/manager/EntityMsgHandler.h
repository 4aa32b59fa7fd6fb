/*
 * Declares the receiving end of the scene protocol. The private handlers are reached through the
 * ids that RegisterMsgHandler binds, while the two static functions need no handler object and can
 * be called from elsewhere.
 */
#pragma once

#include "client/net/manager/MsgHandlerBase.h"
#include "schema/protocol/entity.pb.h"
#include "schema/protocol/scene.pb.h"

namespace Ombrin {

// The server's word on who is in sight and where. What the client asks of the scene is in SceneRequests.
class EntityMsgHandler : public MsgHandle::MsgHandlerBase {
public:
    // Until this has run, no message reaches the handlers below.
    void RegisterMsgHandler() override;

    static void SendChangeFightModeRequest(int fightMode);
    // Plays at once, even while a scene is loading; the waiting is done by OnSceneCinemaPlayNotify
    // before it comes here.
    static void PlayCinemaNotice(int cinema_type, std::int32_t cinema_id, const std::string& param);

private:
    // The handlers take pointers that may be null, and each one tests its own before reading from
    // it. A new handler has to do the same.
    void OnSceneEntityInEyeshotNotify(const PBProto::PBMsgSceneEntityInEyeshotNotify* notice);
    void OnSceneEntityOutEyeshotNotify(const PBProto::PBMsgSceneEntityOutEyeshotNotify* notice);
    void OnEntitySwitchSceneNotify(const PBProto::PBMsgSceneSwitchSceneNotify* notice);
    void OnEntityPositionUpdate(const PBProto::PBMsgSceneEntityPosUpdateNotify* notice);
    void OnSceneEntityPosForceUpdateNotify(const PBProto::PBMsgSceneEntityPositionResetNotify* notice);
    void OnSceneEntitySameSceneTeleportNotify(const PBProto::PBMsgSceneEntitySameSceneTeleportNotify* notice);
    void OnUserMoveResponse(const PBProto::PBMsgSceneEntityPositionSetNotify* notice);
    void OnSceneCinemaPlayNotify(const PBProto::PBMsgSceneCinemaPlayNotify* notice);
    void OnBuffEffectNotify(const PBProto::PBMsgSceneEntityBuffEffectNotify* notice);
    void OnScenePreloadNotify(const PBProto::PBMsgScenePreloadNotify* notice);
    void OnSceneEnterReadyResponse(const PBProto::PBMsgSceneEnterReadyResponse* response);
    void OnXPStatusNotice(const PBProto::PBMsgSceneXPStatusNotice* notice);
    void OnPathInvaidResponse(const PBProto::PBMsgSceneHelpFindPathResponse* response);
    void OnBulletDestroyNotify(const PBProto::PBMsgBulletDestroyNotify* notice);
    void OnParadeEntityChangeNotify(const PBProto::PBMsgParadeEntityChangeNotify* notice);
};

}
