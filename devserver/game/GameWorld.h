#pragma once

#include "devserver/game/Guest.h"
#include "devserver/game/Line.h"
#include "schema/protocol/chat.pb.h"
#include "schema/protocol/dungeon.pb.h"
#include "schema/protocol/fashion.pb.h"
#include "schema/protocol/fly.pb.h"
#include "schema/protocol/message_ids.pb.h"

// The rules of the game, as far as a client needs somebody to play against.
class GameWorld {
public:
    // Throws for a world without a scene.
    explicit GameWorld(DevServer::World world, Rulebook book = {});

    DevServer::Players Players();
    void Recall(const DevServer::Players& players);

    // Each answers a request.
    PBProto::PBMsgLoginDataResponse OnLogin(Guest& guest, const PBProto::PBMsgLoginDataRequest& request);
    PBProto::PBMsgNewRoleResponse OnNewRole(Guest& guest, const PBProto::PBMsgNewRoleRequest& request);
    PBProto::PBMsgRemoveRoleResponse OnRemoveRole(Guest& guest, const PBProto::PBMsgRemoveRoleRequest& request);
    PBProto::PBMsgRecoverRoleResponse OnRecoverRole(Guest& guest, const PBProto::PBMsgRecoverRoleRequest& request);
    PBProto::PBMsgRoleRandomNameResponse OnRandomName(Guest& guest, const PBProto::PBMsgRoleRandomNameRequest& request);
    PBProto::PBMsgAddInGameResponse OnJoin(Guest& guest, const PBProto::PBMsgAddInGameRequest& request);
    PBProto::PBMsgEnterGameSceneResponse OnEnter(Guest& guest, const PBProto::PBMsgEnterGameSceneRequest& request);
    PBProto::PBMsgHeartbeatResponse OnHeartbeat(Guest& guest, const PBProto::PBMsgHeartbeatRequest& request);
    PBProto::PBMsgSceneEnterReadyResponse OnReady(Guest& guest, const PBProto::PBMsgSceneEnterReadyRequest& request);
    // PlayerActions.cpp: what a player does in a scene.
    PBProto::PBMsgUseSkillResponse OnUseSkill(Guest& guest, const PBProto::PBMsgUseSkillRequest& request);
    PBProto::PBMsgScenePickItemResponse OnPickUp(Guest& guest, const PBProto::PBMsgScenePickItemRequest& request);
    PBProto::PBMsgSceneReviveResponse OnRevive(Guest& guest, const PBProto::PBMsgSceneReviveRequest& request);
    PBProto::PBMsgFlyChangeStateResponse OnFly(Guest& guest, const PBProto::PBMsgFlyChangeStateRequest& request);
    PBProto::PBMsgSceneSwitchFightModeResponse OnFightMode(Guest& guest,
                                                           const PBProto::PBMsgSceneSwitchFightModeRequest& request);
    PBProto::PBMsgFashionDressResponse OnDress(Guest& guest, const PBProto::PBMsgFashionDressRequest& request);
    // Everybody hears it, or those on his line.
    PBProto::PBMsgChatResponse OnChat(Guest& guest, const PBProto::PBMsgChatRequest& request);
    // What a player may wish for himself: see the commands in GameServer.h. False when there is no such wish.
    bool OnWish(Guest& guest, std::string_view wish, std::int32_t number);
    // And these take reports.
    void OnFrontData(Guest& guest, const PBProto::PBMsgFrontDataReport& report);
    void OnMove(Guest& guest, const PBProto::PBMsgSceneEntityMoveReport& report);

    // Travel.cpp: how he gets to another place, scene or line.
    void OnSwitchScene(Guest& guest, const PBProto::PBMsgSceneSwitchSceneReqReport& report);
    // His client can't show the scene where he was sent.
    void OnStay(Guest& guest, const PBProto::PBMsgSceneTeleportLastPositionReport& report);
    PBProto::PBMsgSceneSwitchLineResponse OnSwitchLine(Guest& guest,
                                                       const PBProto::PBMsgSceneSwitchLineRequest& request);
    void OnEnterDungeon(Guest& guest, const PBProto::PBMsgDungeonEnterRequest& request);
    void OnLeaveDungeon(Guest& guest, const PBProto::PBMsgDungeonLeaveRequest& request);
    // For a way that his client does not find.
    PBProto::PBMsgSceneHelpFindPathResponse OnHelpFindPath(Guest& guest,
                                                           const PBProto::PBMsgSceneHelpFindPathRequest& request);
    static void Teleport(const Guest& guest, const PBProto::PBPosition& place);

    // Time passes in all scenes.
    void Pass(double seconds);

    // His connection is over. What he was at waits for him a while.
    void Leave(Guest& guest);
    // What a role has paid for. Its player hears of it at once if he is there, else when he comes.
    void GiveIngots(std::int32_t roleId, std::int32_t count, Guest* present);
    // Has a player enter anew, as if at another server.
    void SwitchServer(Guest& guest);

    // Where players find the scenes.
    int scenePort = 0;

private:
    struct Session {
        DevServer::Account* account = nullptr;
        std::int32_t roleId = 0;
    };

    // Made for whoever comes for the first time.
    DevServer::Account& AccountOf(const PBProto::PBMsgLoginDataRequest& request);
    bool IsTaken(const std::string& name) const;
    // A role plays once at a time: who came first has to go.
    void EndOlderSession(std::int32_t player);
    std::int32_t OpenSession(DevServer::Account* account, std::int32_t roleId);
    // Whether the client chose this server. Robots don't say.
    template <class Request>
    bool IsMeant(const Request& request) const;
    // At its start, unless a place is given, and on any line, unless that is.
    void EnterScene(Guest& guest, Being player, const DevServer::Scene& scene,
                    const PBProto::PBPosition* place = nullptr, std::int32_t line = 0);
    // None when the wanted one is full.
    std::shared_ptr<Line> FindLine(const DevServer::Scene& scene, std::int32_t number = 0);
    const DevServer::Scene* FindScene(std::int32_t id) const;
    void LeaveScene(Guest& guest);
    void Travel(Guest& guest, const DevServer::Scene& scene, const PBProto::PBPosition* place, std::int32_t line = 0);
    // Through the portal that he has walked into, if there is one.
    void UsePortal(Guest& guest);
    void GoThrough(Guest& guest, const Ombrin::Common::Config::CfgPortal& portal);
    // Tells a player where he is now.
    static void Arrive(const Guest& guest);
    // The player keeps the thing himself; here he pays for it.
    void Buy(Guest& guest, std::int32_t thing);
    // For the bar.
    PBProto::PBSkillInfoList KnownSkills() const;
    void Remember(const Being& player, const DevServer::Scene& scene);

    DevServer::World m_world;
    Rulebook m_book;
    std::map<std::int32_t, Session> m_sessions;
    // A line lasts as long as anybody is there, or is awaited.
    std::vector<std::weak_ptr<Line>> m_lines;
    struct Awaited {
        std::shared_ptr<Line> line;
        double until;
    };
    std::vector<Awaited> m_awaited;
    // By role.
    std::map<std::int32_t, DevServer::Progress> m_progress;
    std::int32_t m_lastId = 100'000;
};
