/*
 * Moves a client-only NPC after the player and turns it into the record from which a shown entity
 * is made. UpdatePosition lets Follow change position, angle, speed and state, gathers them in
 * m_now and compares them with m_told, what was last reported. Its answer tells the caller whether
 * to pass the change on. The follow distances should be set before that call, as Follow chooses
 * between running, standing and being put beside the player by them. Blocked places are exchanged
 * for free ones near the player.
 */
#include "client/entities/manager/ClientEntity.h"

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/PBPositionExtensions.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/world/navigation/NavMeshManager.h"
#include "engine/base/Text.h"
#include "schema/codec/Records.h"
#include "schema/config/creature.pb.h"
#include "schema/config/npc_behaviour.pb.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Vector3;

namespace {

constexpr Vector3 BesideThePlayer(2, 0, 2);

// A sheet without a row, or with an empty list, yields no scenes, and then IsInScene is false
// everywhere.
std::vector<std::int32_t> ScenesOf(std::int32_t sheetId) {
    std::vector<std::int32_t> scenes;
    const auto& rows = Common::Configuration<CfgNPCBehaviourConfig>("npc_behaviour_config").npc_info();
    const auto* const info = FindFirst(rows, &CfgNPCBehaviourInfo::npc_sheet_id, sheetId);
    if (!info || info->map_id_list().empty())
        return scenes;
    // A part that is no number becomes 0 and keeps its place: "101,x,205" gives 101, 0, 205.
    for (const std::string_view id : engine::Split(info->map_id_list(), ','))
        scenes.push_back(engine::ParseInteger32(id).value_or(0));
    return scenes;
}

// Behind the player, a little to one side or to the other; where he stands when both are blocked.
Vector3 FindNoBlockPos(Vector3 direction, Vector3 user) {
    constexpr float Distance = 2, Turn = 0.707f;
    for (const float side : {-Turn, Turn}) {
        // Turns the direction by 45 degrees, 0.707 being both sine and cosine. With direction (0,
        // 0, 1) and the player at (10, 0, 10), the first try is about (8.6, 0, 8.6) and the second
        // (11.4, 0, 8.6).
        const Vector3 turned(Turn * direction.x - side * direction.z, 0, Turn * direction.z + side * direction.x);
        const Vector3 place = user - Distance * turned;
        if (!NavMeshManager::IsBlock(place))
            return place;
    }
    return user;
}

}

ClientEntity::ClientEntity(std::int32_t id, std::int32_t sheetId, std::int32_t sceneId, Vector3 place, float facing)
    : entityID(id), sheetID(sheetId), bornSceneID(sceneId), position(place), angle(facing),
      m_sceneIDList(ScenesOf(sheetId)) {
    const auto* const sheet = Common::FindSheet<CfgCreatureSheet>(sheetId);
    alwaysVisible = !m_sceneIDList.empty() && sheet && sheet->client_info().always_show() > 0;
}

bool ClientEntity::IsInScene(std::int32_t sceneID) const {
    return Contains(m_sceneIDList, sceneID);
}

// One who does not follow belongs to bornSceneID alone, whatever scenes its list names.
bool ClientEntity::BelongsTo(std::int32_t sceneID) const {
    return isFollow ? IsInScene(sceneID) : sceneID == bornSceneID;
}

// Order 0 gives 1.5, 4.5 and 6.5, order 3 gives 4.5, 7.5 and 9.5, and order 4 is like 0 again. The
// order must not be negative, or the remainder would shrink the distances.
void ClientEntity::SetFollowOrder(int order) {
    const float behind = static_cast<float>(order % 4);
    m_minFollowDistance = behind + 1.5f;
    m_midFollowDistance = behind + 4.5f;
    m_maxFollowDistance = behind + 6.5f;
}

void ClientEntity::SetFollowPosition() {
    if (const UserEntity* const user = FindUser(); user && isFollow)
        position = user->position() + BesideThePlayer;
}

bool ClientEntity::UpdatePosition(float deltaTime) {
    const UserEntity* const user = FindUser();
    if (m_IsDebugMoving || !user)
        return false;
    Follow(*user, deltaTime);
    m_now.angle = angle;
    m_now.position = position;
    // Stores the new state and compares the old one with it. m_told is empty at first, so the
    // first update reports a change even if nobody moved.
    return std::exchange(m_told, m_now) != m_now;
}

void ClientEntity::Follow(const UserEntity& user, float deltaTime) {
    const Vector3 place = user.position();
    float distance = Utils::fastApproxDistance(place.x, place.z, position.x, position.z);
    if (distance > m_maxFollowDistance) {
        position = place + BesideThePlayer;
        // The old distance would start a run right after the jump. The new one, about 2.8, lets a
        // standing follower remain standing.
        distance = engine::Length(BesideThePlayer);
    }
    const Vector3 direction = engine::Normalized(place - position);
    angle = Utils::Vector3ToAngle(direction);
    const bool isRunning = m_told && m_told->speed > 0;
    // Two limits keep it from starting and stopping at every small step: with order 0 somebody
    // standing at 4 stays, but somebody running at 4 runs on until 1.5.
    if (distance > m_midFollowDistance || (isRunning && distance > m_minFollowDistance)) {
        m_now.state = EAniStateType::Pao;
        m_now.speed = user.moveModule().movingSpeed();
        position += direction * deltaTime * m_now.speed;
    } else if (m_now.state != EAniStateType::ZhanLi && NavMeshManager::IsBlock(position)) {
        // It would come to rest on a blocked place, so it is moved first. The state is not changed
        // here; standing waits for a later update that finds the place free.
        position = FindNoBlockPos(direction, place);
    } else {
        m_now.state = EAniStateType::ZhanLi;
        m_now.speed = 0;
    }
}

void ClientEntity::UpdateNoBlockPos() {
    const UserEntity* const user = FindUser();
    if (user && NavMeshManager::IsBlock(position))
        position = FindNoBlockPos(engine::Normalized(user->position() - position), user->position());
}

PBProto::PBEntityData ClientEntity::GetPBEntityData() {
    // Making the record moves a follower beside the player, so it reappears there and not where it
    // was last seen.
    SetFollowPosition();
    PBProto::PBEntityData record;
    record.set_entity_id(entityID);
    record.set_entity_type(static_cast<std::uint32_t>(EEntityType::NPC));
    record.set_sheet_id(static_cast<std::uint32_t>(sheetID));
    PBPositionExtensions::FromVector3(*record.mutable_pos(), position);
    record.set_angle(angle);
    record.set_state(PBProto::EEntityState_Normal);
    record.set_speed(m_now.speed);
    record.set_create(true);
    return record;
}

}
