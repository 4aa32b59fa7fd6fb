// What others ask the entities' manager.

#include "client/core/utilities/Utils.h"
#include "client/entities/drops/DropItemEntity.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/manager/UserPetManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

using Common::EFxType;
using Common::Config::CfgCreatureSheet;
using engine::Vector3;

namespace {

// Height does not count: only x and z are passed on, so (3, 0, 4) and (3, 90, 4) are the same
// spot.
float FastDistance(Vector3 a, Vector3 b) {
    return Utils::fastApproxDistance(a.x, a.z, b.x, b.z);
}

// Sorts by the distance stored in each entity, which must be up to date beforehand. Entities
// equally far away keep their order.
void SortByUserDistance(std::vector<BaseEntity*>& entities) {
    std::ranges::stable_sort(
        entities, [](const BaseEntity* a, const BaseEntity* b) { return a->userDistance() < b->userDistance(); });
}

std::vector<std::int32_t> Ids(const std::vector<BaseEntity*>& entities) {
    std::vector<std::int32_t> ids;
    for (const BaseEntity* const entity : entities)
        ids.push_back(entity->entityID());
    return ids;
}

// Takes null, since dynamic_cast of null is null, so callers can pass the result of GetEntity
// straight in. An entity that is no NPCEntity gives none as well.
const CfgCreatureSheet* CreatureSheet(const BaseEntity* entity) {
    const auto* const creature = dynamic_cast<const NPCEntity*>(entity);
    return creature ? creature->cfgCreatureSheet() : nullptr;
}

}

PlayerEntity* EntityManager::GetPlayerEntityByRoleID(std::int32_t roleId) const {
    PlayerEntity* found = nullptr;
    ForEach<PlayerEntity>([&](PlayerEntity& player) {
        // Role id 0 matches nobody. The walk goes on after a hit, and the test of found keeps the
        // first one.
        if (!found && roleId != 0 && player.IsRealPlayerOrUser() && player.roleID() == roleId)
            found = &player;
    });
    return found;
}

// To the player; of two that are equally near the first.
template <class Wanted>
BaseEntity* EntityManager::Nearest(Wanted isWanted) const {
    BaseEntity* nearest = nullptr;
    // Starts above every usual distance so that the first wanted entity wins, and the strict
    // comparison below keeps it when another is just as near.
    float least = std::numeric_limits<float>::max();
    const Vector3 user = GetUserPosition();
    ForEach([&](BaseEntity& entity) {
        if (!isWanted(entity))
            return;
        const float distance = FastDistance(user, entity.position());
        if (distance < least) {
            least = distance;
            nearest = &entity;
        }
    });
    return nearest;
}

BaseEntity* EntityManager::GetEntityBySheetID(std::int32_t sheetId) const {
    return Nearest([&](const BaseEntity& entity) { return entity.GetSheetID() == sheetId; });
}

std::int32_t EntityManager::GetNeaybyNpcEntityID() const {
    const UserEntity* const user = userEntity();
    if (!user)
        return 0;
    // Each NPC is held to the limits of its own sheet before the nearest is chosen. One at
    // distance 2 that talks up to 1 loses to one at distance 3 that talks up to 4.
    const BaseEntity* const npc = Nearest([&](const BaseEntity& entity) {
        const EEntityLogicType logic = entity.entityLogicType();
        const bool talks =
            logic == EEntityLogicType::EEntityLogic_Npc || logic == EEntityLogicType::EEntityLogic_ClientNpc;
        const CfgCreatureSheet* const sheet = talks ? CreatureSheet(&entity) : nullptr;
        // Height has its own limit because FastDistance leaves it out; without it an NPC on the
        // floor above would count as near.
        return sheet && std::abs(entity.position().y - user->position().y) <= sheet->interview_height() &&
               FastDistance(entity.position(), user->position()) <= sheet->interview_distance();
    });
    return npc ? npc->entityID() : 0;
}

std::vector<PlayerEntity*> EntityManager::GetNearbyPlayerEntities() const {
    std::vector<PlayerEntity*> players;
    ForEach<PlayerEntity>([&](PlayerEntity& player) {
        // No distance is measured: the real players among the manager's entities are returned in
        // its order.
        if (player.IsRealPlayer())
            players.push_back(&player);
    });
    return players;
}

std::vector<DropItemEntity*> EntityManager::GetDropItemEntityList(Vector3 pos, float radius, bool isFight) const {
    std::vector<DropItemEntity*> items;
    ForEach<DropItemEntity>([&](DropItemEntity& item) {
        if (engine::Distance(item.position(), pos) <= radius && item.IsUserCanPick() &&
            (!isFight || item.IsPickupInFight()))
            items.push_back(&item);
    });
    // Nearest first, measured in all three dimensions from pos and not from the user. During a
    // fight only items that can be picked up in one are left by now.
    std::ranges::stable_sort(items, [&](const DropItemEntity* a, const DropItemEntity* b) {
        return engine::Distance(a->position(), pos) < engine::Distance(b->position(), pos);
    });
    return items;
}

std::vector<std::int32_t> EntityManager::GetAliveEntitiesInRange(std::int32_t entityId, float radius,
                                                                 std::int32_t sheetId) const {
    std::vector<std::int32_t> ids;
    const BaseEntity* const centre = GetEntity(entityId);
    if (!centre)
        return ids;
    ForEach<CharacterEntity>([&](const CharacterEntity& entity) {
        // A sheetId of 0 or less stands for any creature. The centre is at distance 0 from itself,
        // so it is in the result too if it is a living character that fits.
        if (!entity.IsDead() && (sheetId <= 0 || entity.cfgCreatureSheetID() == sheetId) &&
            engine::Distance(entity.position(), centre->position()) <= radius)
            ids.push_back(entity.entityID());
    });
    return ids;
}

std::vector<std::int32_t> EntityManager::GetAliveEntitiesInRange(Vector3 pos, float radius) const {
    std::vector<std::int32_t> ids;
    ForEach<CharacterEntity>([&](const CharacterEntity& entity) {
        // Unlike the search around an entity, this one leaves out pets.
        if (!entity.IsDead() && !entity.IsPet() && engine::Distance(entity.position(), pos) <= radius)
            ids.push_back(entity.entityID());
    });
    return ids;
}

std::vector<std::int32_t> EntityManager::GetGatherEntityList(const std::vector<std::int32_t>& entityIds) const {
    std::vector<std::int32_t> ids;
    // The ids keep the order they came in, repeated ones included; those without an entity fall
    // out.
    std::ranges::copy_if(entityIds, std::back_inserter(ids), [&](std::int32_t id) {
        const BaseEntity* const entity = GetEntity(id);
        return entity && entity->entityLogicType() == EEntityLogicType::EEntityLogic_GatherNpc;
    });
    return ids;
}

std::vector<std::int32_t> EntityManager::UpdateUserEntityGatherNearby(float radius, float inradius) const {
    std::vector<BaseEntity*> found;
    if (userEntity()) {
        ForEach<CharacterEntity>([&](CharacterEntity& entity) {
            if (entity.entityLogicType() != EEntityLogicType::EEntityLogic_GatherNpc)
                return;
            // He may have come this near since the last round of visibility.
            entity.UpdateEntityDistance();
            // Both ends belong to the ring: with 2 and 10, entities at 2 and at 10 count and one
            // at 1.9 does not.
            if (entity.userDistance() >= inradius && entity.userDistance() <= radius)
                found.push_back(&entity);
        });
    }
    SortByUserDistance(found);
    return Ids(found);
}

float EntityManager::GetEntityDistance(std::int32_t sourceId, std::int32_t targetId) const {
    const CharacterEntity* const source = GetEntity<CharacterEntity>(sourceId);
    const CharacterEntity* const target = GetEntity<CharacterEntity>(targetId);
    // 0 is also the answer when either entity is missing or no character, so it does not prove
    // that the two stand together.
    return source && target ? Utils::GetDistance(source->position(), target->position()) : 0;
}

Vector3 EntityManager::GetUserPosition() const {
    // Without a user the callers still get a place to measure from, so Nearest can find an entity
    // even then.
    constexpr Vector3 Nowhere(-1000, 0, -1000);
    const UserEntity* const user = userEntity();
    return user ? user->position() : Nowhere;
}

bool EntityManager::IsUserEntity(std::int32_t entityId) const {
    return userEntity() && userEntity()->entityID() == entityId;
}

bool EntityManager::IsUserOrUserPet(std::int32_t entityId) const {
    // Compares ids alone and does not need the user's entity to exist, as IsUserEntity does.
    return entityId == m_userEntityID || entityId == UserPetManager::GetInstance().m_UserPetEntityID;
}

bool EntityManager::IsUserTotem(std::int32_t entityId) const {
    const BaseEntity* const entity = GetEntity(entityId);
    const CfgCreatureSheet* const sheet = CreatureSheet(entity);
    // A sheet can only come from an entity that was found, so the test of sheet also covers the
    // use of entity after it.
    return sheet && sheet->creature_type() == static_cast<int>(ECreatureType::Totem) &&
           entity->ownerID() == m_userEntityID;
}

bool EntityManager::IsShowDamageText(std::int32_t entityId) const {
    const CfgCreatureSheet* const sheet = CreatureSheet(GetEntity(entityId));
    return sheet && sheet->client_info().show_fight_damage().is_show();
}

int EntityManager::GetShowDamageTextType(std::int32_t entityId) const {
    constexpr int Usual = 3;
    const CfgCreatureSheet* const sheet = CreatureSheet(GetEntity(entityId));
    // Asks whether the setting was sent at all, because an unset message would give its default
    // type instead of the usual 3.
    return sheet && sheet->client_info().has_show_fight_damage() ? sheet->client_info().show_fight_damage().type()
                                                                 : Usual;
}

int EntityManager::GetRelationType(std::int32_t entityId) const {
    // The relation is decided in Lua; nothing is stored here, so each question is a new call.
    return CallLuaMethodManager::GetUserRelationType(entityId);
}

bool EntityManager::IsInBossRange(Vector3 pos) const {
    return CallLuaMethodManager::IsInBossRange(pos.x, pos.y, pos.z);
}

}
