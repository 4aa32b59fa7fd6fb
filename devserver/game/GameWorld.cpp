#include "devserver/game/GameWorld.h"

#include <cmath>
#include <ctime>
#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/digest/Digest.h"
#include "schema/codec/Records.h"

using namespace PBProto;
using Ombrin::FindFirst;

namespace {

constexpr std::int32_t WrongPassword = -1, NoSuchRole = -2, NoSuchSession = -3, OtherServer = -4, NameTaken = -408;
constexpr std::int32_t DeletionDelay = 86400;
// Clients number those who live on them alone from 1 to 0xFFFFFF.
constexpr std::int32_t FirstPlayer = 0x2000000;

std::int32_t Now() {
    return static_cast<std::int32_t>(std::time(nullptr));
}

// Clients send a digest; robots, and accounts of a channel, whatever they have.
bool IsPassword(const DevServer::Account& account, const std::string& given) {
    return given == account.password() ||
           given == engine::ToUpper(engine::Md5Of(account.name() + " " + account.password()));
}

PBAccRole4Login* RoleOf(DevServer::Account* account, std::int32_t roleId) {
    if (!account)
        return nullptr;
    auto& roles = *account->mutable_role();
    const auto found = std::ranges::find(roles, roleId, &PBAccRole4Login::role_id);
    return found == roles.end() ? nullptr : &*found;
}

// What a player sees of its line, himself left out.
google::protobuf::RepeatedPtrField<PBEntityData> EntitiesAround(const Guest& guest) {
    google::protobuf::RepeatedPtrField<PBEntityData> entities;
    for (const Creature& creature : guest.line->creatures) {
        if (guest.line->IsDead(creature.entity.entity_id()))
            continue;
        PBEntityData& entity = *entities.Add() = creature.entity;
        if (creature.rest > 0)
            entity.set_speed(0);
    }
    for (const Guest* other : guest.line->players) {
        if (other != &guest)
            *entities.Add() = other->entity;
    }
    return entities;
}

PBEntityData MakePlayer(const PBAccRole4Login& role) {
    PBEntityData player;
    player.set_entity_id(FirstPlayer + role.role_id());
    player.set_entity_type(1);
    player.set_speed(5);
    PBViewProp& life = *player.add_view_prop();
    life.set_prop_type(EViewProp_MaxHp);
    life.set_prop_value(100);
    *player.mutable_fashion_view() = role.fashion_view();
    PBRoleMainData& facts = *player.mutable_role_main_data();
    facts.set_role_id(role.role_id());
    facts.set_role_name(role.role_name());
    facts.set_role_lv(role.role_lv());
    facts.set_gender_type(role.gender_id());
    facts.set_occup_type(role.occup_id());
    facts.set_style(role.style());
    return player;
}

}

GameWorld::GameWorld(DevServer::World world, Skills skills) : m_world(std::move(world)), m_skills(std::move(skills)) {
    if (m_world.scene().empty())
        throw std::invalid_argument("the world has no scene");
}

template <class Request>
bool GameWorld::IsMeant(const Request& request) const {
    const auto& own = m_world.gateway_id();
    return own.empty() || !request.has_gateway_id() ||
           std::ranges::find(own, static_cast<std::int32_t>(request.gateway_id())) != own.end();
}

DevServer::Account& GameWorld::AccountOf(const PBMsgLoginDataRequest& request) {
    auto& accounts = *m_world.mutable_account();
    const auto found = std::ranges::find(accounts, request.user_name(), &DevServer::Account::name);
    if (found != accounts.end())
        return *found;
    DevServer::Account& made = *accounts.Add();
    made.set_name(request.user_name());
    made.set_password(request.password());
    return made;
}

PBMsgLoginDataResponse GameWorld::OnLogin(Guest& guest, const PBMsgLoginDataRequest& request) {
    PBMsgLoginDataResponse reply;
    if (!IsMeant(request)) {
        reply.set_return_code(OtherServer);
        return reply;
    }
    DevServer::Account& account = AccountOf(request);
    if (!IsPassword(account, request.password())) {
        reply.set_return_code(WrongPassword);
        return reply;
    }
    guest.account = &account;
    reply.set_user_name(account.name());
    reply.set_acc_id(1);
    reply.set_game_id(1);
    *reply.mutable_acc_role_list()->mutable_acc_role() = account.role();
    return reply;
}

PBMsgNewRoleResponse GameWorld::OnNewRole(Guest& guest, const PBMsgNewRoleRequest& request) {
    PBMsgNewRoleResponse reply;
    const bool isTaken = std::ranges::any_of(m_world.account(), [&](const DevServer::Account& account) {
        return FindFirst(account.role(), &PBAccRole4Login::role_name, request.role_name()) != nullptr;
    });
    if (isTaken || !guest.account) {
        reply.set_return_code(NameTaken);
        return reply;
    }
    PBAccRole4Login& role = *guest.account->add_role();
    role.set_role_id(++m_lastId);
    role.set_role_name(request.role_name());
    role.set_role_lv(1);
    role.set_gender_id(request.gender_id());
    role.set_occup_id(request.occup_id());
    role.set_style(request.style());
    role.set_create_sec(Now());
    *role.mutable_fashion_view() = request.fashion_view();
    *reply.mutable_acc_role_list()->mutable_acc_role() = guest.account->role();
    return reply;
}

PBMsgRemoveRoleResponse GameWorld::OnRemoveRole(Guest& guest, const PBMsgRemoveRoleRequest& request) {
    PBMsgRemoveRoleResponse reply;
    reply.set_role_id(request.role_id());
    reply.set_time_before_delete(DeletionDelay);
    if (PBAccRole4Login* const role = RoleOf(guest.account, request.role_id()))
        role->set_time_before_delete(DeletionDelay);
    else
        reply.set_return_code(NoSuchRole);
    return reply;
}

PBMsgRecoverRoleResponse GameWorld::OnRecoverRole(Guest& guest, const PBMsgRecoverRoleRequest& request) {
    PBMsgRecoverRoleResponse reply;
    reply.set_role_id(request.role_id());
    if (PBAccRole4Login* const role = RoleOf(guest.account, request.role_id()))
        role->set_time_before_delete(0);
    else
        reply.set_return_code(NoSuchRole);
    return reply;
}

PBMsgRoleRandomNameResponse GameWorld::OnRandomName(Guest&, const PBMsgRoleRandomNameRequest&) {
    PBMsgRoleRandomNameResponse reply;
    *reply.mutable_male_name() = m_world.male_name();
    *reply.mutable_female_name() = m_world.female_name();
    return reply;
}

std::int32_t GameWorld::OpenSession(DevServer::Account* account, std::int32_t roleId) {
    m_sessions[++m_lastId] = {account, roleId};
    return m_lastId;
}

PBMsgAddInGameResponse GameWorld::OnJoin(Guest& guest, const PBMsgAddInGameRequest& request) {
    PBMsgAddInGameResponse reply;
    PBAccRole4Login* const role = RoleOf(guest.account, request.role_id());
    if (!role) {
        reply.set_return_code(NoSuchRole);
        return reply;
    }
    role->set_last_login_sec(Now());
    reply.set_scene_listen_ip("127.0.0.1");
    reply.set_scene_listen_port(scenePort);
    reply.set_scene_session_id(OpenSession(guest.account, role->role_id()));
    reply.set_role_id(role->role_id());
    reply.set_acc_id(1);
    // The channel's addresses name its port.
    reply.set_charge_server_ip("127.0.0.1");
    return reply;
}

PBMsgEnterGameSceneResponse GameWorld::OnEnter(Guest& guest, const PBMsgEnterGameSceneRequest& request) {
    PBMsgEnterGameSceneResponse reply;
    if (!IsMeant(request)) {
        reply.set_return_code(OtherServer);
        return reply;
    }
    const Session session = m_sessions[request.scene_session_id()];
    const PBAccRole4Login* const role = RoleOf(session.account, session.roleId);
    if (!role || role->role_id() != request.role_id()) {
        reply.set_return_code(NoSuchSession);
        return reply;
    }
    guest.account = session.account;
    guest.entity = MakePlayer(*role);
    EnterScene(guest, m_world.scene(0));

    reply.set_acc_id(request.acc_id());
    reply.set_role_id(role->role_id());
    reply.set_gateway_id(request.gateway_id());
    reply.set_scene_id(guest.line->scene->id());
    reply.set_role_create_sec(role->create_sec());
    reply.set_server_time(Now());
    reply.set_user_cmd(1);
    reply.mutable_num_data()->set_yuanbao(100);
    *reply.mutable_front_data() = m_frontData[role->role_id()];
    *reply.mutable_user_entity() = guest.entity;
    *reply.mutable_entity_list() = EntitiesAround(guest);
    guest.tell(MSGID_FIGHT_SKILLLIST_NOTIFY, KnownSkills());
    TellScene(guest);
    guest.tell(MSGID_CORE_ENTERED_GAMESCENE_NOTIFY, PBMsgEnterGameSceneNotify());
    return reply;
}

PBMsgHeartbeatResponse GameWorld::OnHeartbeat(Guest&, const PBMsgHeartbeatRequest& request) {
    PBMsgHeartbeatResponse reply;
    reply.set_key(request.key());
    return reply;
}

PBMsgSceneEnterReadyResponse GameWorld::OnReady(Guest&, const PBMsgSceneEnterReadyRequest&) {
    return {};
}

void GameWorld::OnFrontData(Guest& guest, const PBMsgFrontDataReport& report) {
    if (guest.line)
        m_frontData[guest.entity.role_main_data().role_id()] = report.front_data();
}

void GameWorld::OnMove(Guest& guest, const PBMsgSceneEntityMoveReport& report) {
    *guest.entity.mutable_pos() = report.pos();
    guest.entity.set_angle(report.angle());
    PBMsgSceneEntityPosUpdateNotify notice;
    notice.set_entity_id(guest.entity.entity_id());
    *notice.mutable_pos() = report.pos();
    notice.set_angle(report.angle());
    notice.set_speed(report.speed());
    TellOthers(guest, MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, notice);
}

void GameWorld::OnSwitchScene(Guest& guest, const PBMsgSceneSwitchSceneReqReport& report) {
    const auto* const scene = FindFirst(m_world.scene(), &DevServer::Scene::id, report.scene_id());
    if (!scene || !guest.line)
        return;
    EnterScene(guest, *scene);
    TellScene(guest);
}

void GameWorld::TellScene(const Guest& guest) {
    PBMsgSceneSwitchSceneNotify notice;
    notice.set_scene_id(guest.line->scene->id());
    *notice.mutable_pos() = guest.entity.pos();
    *notice.mutable_entity_list() = EntitiesAround(guest);
    guest.tell(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY, notice);
}

void GameWorld::EnterScene(Guest& guest, const DevServer::Scene& scene) {
    Leave(guest);
    std::erase_if(m_lines, [](const auto& line) { return line.expired(); });
    for (const auto& known : m_lines) {
        const auto line = known.lock();
        if (line->scene == &scene && std::ssize(line->players) < scene.players_a_line())
            guest.line = line;
    }
    if (!guest.line) {
        guest.line = std::make_shared<Line>(Line{&scene, {}});
        for (const PBEntityData& entity : scene.entity())
            guest.line->creatures.push_back({entity, entity.pos(), entity.pos()});
        m_lines.push_back(guest.line);
    }
    guest.line->players.push_back(&guest);
    *guest.entity.mutable_pos() = scene.start();
    PBMsgSceneEntityInEyeshotNotify notice;
    *notice.add_entity_list() = guest.entity;
    TellOthers(guest, MSGID_SCENE_ENTITY_IN_EYESHOT_NOTIFY, notice);
}

void GameWorld::MoveCreatures(double seconds) {
    for (const auto& known : m_lines) {
        if (const auto line = known.lock()) {
            for (Creature& creature : line->creatures) {
                if (!line->IsDead(creature.entity.entity_id()))
                    Stroll(*line, creature, seconds);
            }
        }
    }
}

void GameWorld::Stroll(const Line& line, Creature& creature, double seconds) {
    constexpr float Range = 4;
    constexpr double ShortestRest = 2, LongestRest = 5;
    PBEntityData& entity = creature.entity;
    PBPosition& pos = *entity.mutable_pos();
    const float speed = entity.speed();
    if (speed <= 0)
        return;
    const bool isResting = creature.rest > 0;
    if (isResting) {
        creature.rest -= seconds;
        if (creature.rest > 0)
            return;
        std::uniform_real_distribution<float> step(-Range, Range);
        creature.goal.set_x(creature.home.x() + step(m_chance));
        creature.goal.set_z(creature.home.z() + step(m_chance));
    }
    const float dx = creature.goal.x() - pos.x(), dz = creature.goal.z() - pos.z();
    const float distance = std::hypot(dx, dz), step = speed * static_cast<float>(seconds);
    const bool isThere = distance <= step;
    const float part = isThere ? 1 : step / distance;
    pos.set_x(pos.x() + dx * part);
    pos.set_z(pos.z() + dz * part);
    if (isThere)
        creature.rest = std::uniform_real_distribution<double>(ShortestRest, LongestRest)(m_chance);
    else
        entity.set_angle(std::atan2(dz, dx));

    // Clients go on by themselves between two notices.
    PBMsgSceneEntityPosUpdateNotify notice;
    notice.set_entity_id(entity.entity_id());
    *notice.mutable_pos() = pos;
    notice.set_angle(entity.angle());
    notice.set_speed(isThere ? 0 : speed);
    for (const Guest* player : line.players)
        player->tell(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, notice);
}

void GameWorld::Leave(Guest& guest) {
    if (!guest.line)
        return;
    PBMsgSceneEntityOutEyeshotNotify notice;
    notice.add_entity_id(guest.entity.entity_id());
    TellOthers(guest, MSGID_SCENE_ENTITY_OUT_EYESHOT_NOTIFY, notice);
    std::erase(guest.line->players, &guest);
    guest.line.reset();
}

void GameWorld::SwitchServer(Guest& guest) {
    if (!guest.line)
        return;
    PBMsgSwitchServerNotify notice;
    notice.set_service_listen_ip("127.0.0.1");
    notice.set_service_listen_port(scenePort);
    notice.set_session_id(OpenSession(guest.account, guest.entity.role_main_data().role_id()));
    guest.tell(MSGID_CORE_SWITCH_SERVER_NOTIFY, notice);
}

void GameWorld::TellOthers(const Guest& guest, std::int32_t messageId, const google::protobuf::Message& notice) {
    if (!guest.line)
        return;
    for (const Guest* other : guest.line->players) {
        if (other != &guest)
            other->tell(messageId, notice);
    }
}
