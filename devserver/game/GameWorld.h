#pragma once

#include <random>

#include "schema/config/skill.pb.h"
#include "schema/devserver/world.pb.h"
#include "schema/protocol/message_ids.pb.h"
#include "schema/protocol/scene.pb.h"

#include <chrono>

struct Line;

// Somebody who is connected.
struct Guest {
    std::function<void(std::int32_t messageId, const google::protobuf::Message& notice)> tell;
    DevServer::Account* account = nullptr;
    // In a scene: the player's entity, and whom it meets.
    PBProto::PBEntityData entity{};
    std::shared_ptr<Line> line{};
};

// A creature, and where it is going. It strolls around the place where the scene has put it.
struct Creature {
    PBProto::PBEntityData entity;
    PBProto::PBPosition home{}, goal{};
    // Seconds until it sets out again.
    double rest = 0;
};

// A part of a scene whose players see one another.
struct Line {
    const DevServer::Scene* scene;
    std::vector<Guest*> players;
    // Those that have been hurt, by their entities.
    struct Wounds {
        int life;
        // When a dead one comes again.
        std::chrono::steady_clock::time_point back{};
    };
    std::map<std::int32_t, Wounds> wounds{};
    bool IsDead(std::int32_t entityId) const {
        const auto found = wounds.find(entityId);
        return found != wounds.end() && found->second.life <= 0;
    }
    std::vector<Creature> creatures{};
};

// The rules of the game, as far as a client needs somebody to play against.
class GameWorld {
public:
    // The stages of all skills, as the client's configuration has them. Who knows a skill has its first stage's place.
    using Skills = std::vector<Ombrin::Common::Config::CfgSkillLogicSheet>;

    // Throws for a world without a scene.
    explicit GameWorld(DevServer::World world, Skills skills = {});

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
    // Fights.cpp: who is hit, how hard, and what becomes of him.
    PBProto::PBMsgUseSkillResponse OnUseSkill(Guest& guest, const PBProto::PBMsgUseSkillRequest& request);
    // And these take reports.
    void OnFrontData(Guest& guest, const PBProto::PBMsgFrontDataReport& report);
    void OnMove(Guest& guest, const PBProto::PBMsgSceneEntityMoveReport& report);
    void OnSwitchScene(Guest& guest, const PBProto::PBMsgSceneSwitchSceneReqReport& report);

    // Dead creatures come again.
    void Pass();
    // Creatures that have a speed stroll about.
    void MoveCreatures(double seconds);

    void Leave(Guest& guest);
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
    std::int32_t OpenSession(DevServer::Account* account, std::int32_t roleId);
    // Whether the client chose this server. Robots don't say.
    template <class Request>
    bool IsMeant(const Request& request) const;
    void EnterScene(Guest& guest, const DevServer::Scene& scene);
    static void TellScene(const Guest& guest);
    static void TellAll(const Line& line, std::int32_t messageId, const google::protobuf::Message& notice);
    // For the bar.
    PBProto::PBSkillInfoList KnownSkills() const;
    static void TellOthers(const Guest& guest, std::int32_t messageId, const google::protobuf::Message& notice);
    void Stroll(const Line& line, Creature& creature, double seconds);

    DevServer::World m_world;
    Skills m_skills;
    std::map<std::int32_t, Session> m_sessions;
    // What the server keeps for the clients, by role.
    std::map<std::int32_t, PBProto::PBFrontData> m_frontData;
    std::vector<std::weak_ptr<Line>> m_lines;
    std::int32_t m_lastId = 100'000;
    std::mt19937 m_chance;
};
