/*
 * Keeps the client-only NPCs, at most one for a sheet, and decides which of them EntityManager
 * shows. Creation and scene changes settle whether an NPC is valid; OnUpdate passes over the
 * others, moves visible followers and then checks distances. An NPC coming into sight is added to
 * EntityManager under its own entity id, later movement goes to that shown entity, and leaving
 * sight removes it while the record here remains. Lua is told of creation, removal and scene
 * changes so that head information keeps up.
 */
#include "client/entities/manager/ClientEntityManager.h"

#include "client/core/utilities/Utils.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"

namespace Ombrin {

using engine::Vector3;

// Ids start at 1 and are not used again after a single removal; the count restarts in
// DestoryAllEntity.
std::int32_t ClientEntityManager::CreateNewEntityID() {
    if (++m_lastId >= ENTITY_ID_MAX)
        engine::LogWarning("client entity id beyond range!!!");
    return m_lastId;
}

// A second call for the same sheet changes nothing and tells Lua nothing. For a follower the given
// position gives way to one beside the player.
void ClientEntityManager::InitClientEntity(std::int32_t sheetID, bool isFollow, std::int32_t sceneID, Vector3 position,
                                           float angle) {
    ClientEntity* const entity = CreateClientEntity(sheetID, sceneID, position, angle);
    if (!entity)
        return;
    entity->isFollow = isFollow;
    if (isFollow) {
        entity->bornSceneID = m_sceneId;
        entity->SetFollowPosition();
    }
    CallLuaMethodManager::InitClientHeadInfo(sheetID, entity->entityID, entity->valid);
}

ClientEntity* ClientEntityManager::CreateClientEntity(std::int32_t sheetID, std::int32_t mapId, Vector3 position,
                                                      float angle) {
    if (IsExist(sheetID))
        return nullptr;
    // The list owns the object through a pointer, so the address returned here stays good while
    // the list grows, until the NPC is destroyed.
    auto& entity = m_clientEntityList.emplace_back(
        std::make_unique<ClientEntity>(CreateNewEntityID(), sheetID, mapId, position, angle));
    // isFollow is still false at this point, so this compares mapId with the present scene.
    entity->valid = entity->BelongsTo(m_sceneId);
    return entity.get();
}

void ClientEntityManager::UpdateEntity(std::int32_t sheetID, bool isFollow) {
    ClientEntity* const entity = GetClientEntity(sheetID);
    if (!entity)
        return;
    entity->isFollow = isFollow;
    // The scene where following began is kept as its home: once let go, BelongsTo goes by it
    // again.
    if (isFollow)
        entity->bornSceneID = m_sceneId;
    else
        entity->UpdateNoBlockPos();
}

void ClientEntityManager::ResetClientEntity(std::int32_t sheetID, std::int32_t sceneID, Vector3 position, float angle) {
    ClientEntity* const entity = GetClientEntity(sheetID);
    if (!entity)
        return;
    entity->bornSceneID = sceneID;
    entity->position = position;
    entity->angle = angle;
    // In the present scene a shown entity is sent to the new place; for another scene it is taken
    // out of sight at once.
    if (sceneID == m_sceneId)
        SendEntityUpdatePosition(*entity);
    else
        EntityManager::GetInstance().RemoveEntity(entity->entityID);
}

void ClientEntityManager::DestoryClientEntity(std::int32_t sheetID) {
    const auto entity =
        std::ranges::find_if(m_clientEntityList, [&](const auto& one) { return one->sheetID == sheetID; });
    if (entity == m_clientEntityList.end())
        return;
    // Copied first, because erasing frees the object. By the time EntityManager and Lua hear of
    // it, lookups here no longer find the NPC.
    const std::int32_t id = (*entity)->entityID;
    m_clientEntityList.erase(entity);
    EntityManager::GetInstance().RemoveEntity(id);
    CallLuaMethodManager::DestoryClientHeadInfo(id);
}

void ClientEntityManager::DestoryAllEntity() {
    // Each round removes one entry, as a sheet occurs once, so the loop ends. With the list empty
    // no id is in use and counting may start over.
    while (!m_clientEntityList.empty())
        DestoryClientEntity(m_clientEntityList.back()->sheetID);
    m_lastId = 0;
}

void ClientEntityManager::OnChangeSceneNotify(std::int32_t sceneID) {
    m_sceneId = sceneID;
    for (std::size_t i = 0; i < m_clientEntityList.size(); ++i) {
        ClientEntity& entity = *m_clientEntityList[i];
        entity.valid = entity.BelongsTo(sceneID);
        const bool isHere = entity.valid;
        const std::int32_t id = entity.entityID;
        // Shown at once without asking the distance; the next update takes away those beyond 25
        // unless they are always visible. Followers are put beside the player on the way.
        if (isHere)
            SendEntityInVision(entity);
        CallLuaMethodManager::ShieldClientEntityHeadInfo(id, isHere);
    }
}

ClientEntity* ClientEntityManager::GetClientEntity(std::int32_t sheetID) {
    const auto entity =
        std::ranges::find_if(m_clientEntityList, [&](const auto& one) { return one->sheetID == sheetID; });
    return entity == m_clientEntityList.end() ? nullptr : entity->get();
}

std::int32_t ClientEntityManager::GetSheetIdBuyEntityId(std::int32_t entityID) const {
    const auto entity =
        std::ranges::find_if(m_clientEntityList, [&](const auto& one) { return one->entityID == entityID; });
    return entity == m_clientEntityList.end() ? -1 : (*entity)->sheetID;
}

float ClientEntityManager::GetClientEntityDistance(std::int32_t sheetID) {
    const ClientEntity* const entity = GetClientEntity(sheetID);
    return entity ? GetEntityDistance(entity->position) : 0;
}

float ClientEntityManager::GetEntityDistance(Vector3 entityPos) {
    const Vector3 user = EntityManager::GetInstance().GetUserPosition();
    return Utils::fastApproxDistance(user.x, user.z, entityPos.x, entityPos.z);
}

std::optional<Vector3> ClientEntityManager::GetSimpleEntityPos(std::int32_t sheetID, bool autoTarget) {
    const ClientEntity* const entity = GetClientEntity(sheetID);
    if (!entity) {
        CallLuaMethodManager::ParseMsgCode(SCENE_NPC_NOT_EXIST);
        return {};
    }
    Vector3 place = entity->position;
    if (autoTarget)
        UserTargetMgr::GetInstance().SetTargetForUserEntity(entity->entityID);
    // The height is corrected on a copy, so the NPC itself stays where it was.
    place.y = Utils::ComputePosHeight(place);
    return place;
}

void ClientEntityManager::OnUpdate(float deltaTime) {
    if (!FindUser())
        return;
    int order = 0;
    for (std::size_t i = 0; i < m_clientEntityList.size(); ++i) {
        ClientEntity& entity = *m_clientEntityList[i];
        if (!entity.valid)
            continue;
        if (entity.isFollow && entity.visible) {
            // Only visible followers of this scene take a number, so gaps close: when the second
            // of three goes, the third gets order 1 and the distances 2.5, 5.5 and 7.5.
            entity.SetFollowOrder(order++);
            if (entity.UpdatePosition(deltaTime))
                SendEntityUpdatePosition(entity);
        }
        // Comes after following, so the distance is measured from the new position.
        UpdateVision(entity);
    }
}

// Between 12 and 25 nothing changes: at 18 a hidden NPC stays hidden and a shown one stays shown,
// which prevents flickering at a single border.
void ClientEntityManager::UpdateVision(ClientEntity& entity) {
    const float distance = GetEntityDistance(entity.position);
    if (!entity.visible && (entity.alwaysVisible || distance < IN_VISION_DISTANCE)) {
        SendEntityInVision(entity);
    } else if (entity.visible && !entity.alwaysVisible && distance > OUT_VISION_DISTANCE) {
        entity.visible = false;
        EntityManager::GetInstance().RemoveEntity(entity.entityID);
    }
}

void ClientEntityManager::SendEntityInVision(ClientEntity& entity) {
    entity.visible = true;
    EntityManager::GetInstance().AddEntity(entity.entityID, EEntityType::NPC, entity.GetPBEntityData());
}

void ClientEntityManager::SendEntityUpdatePosition(ClientEntity& entity) {
    // Somebody not shown is skipped without loss, since GetPBEntityData takes the position afresh
    // when it next comes into sight.
    if (BaseEntity* const shown = FindEntity(entity.entityID))
        shown->SetServerMoveData(entity.position, entity.angle, entity.curSpeed(), Vector3(0));
}

}
