/*
 * Builds entity objects by type and, if the pool is switched on, uses old ones again. CreateEntity
 * first makes an NPC's type more exact by its creature sheet, then takes the object of that type
 * that has waited longest or makes a new one. CacheEntity clears an object and lays it aside, and
 * TakeBack later moves it into the pool or lets it be destroyed. The type stamped on an object
 * when it is made picks the queue it returns to.
 */
#include "client/entities/manager/EntityPoolManager.h"

#include "client/config/SheetCfgManager.h"
#include "client/entities/drops/DropItemEntity.h"
#include "client/entities/kinds/BulletEntity.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/PlayerCopies.h"
#include "client/entities/kinds/SceneObjects.h"
#include "client/entities/kinds/UserEntity.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

namespace {

// Gives the classes one common function signature for the table below. The objects are destroyed
// through BaseEntity, which therefore needs a virtual destructor.
template <class T>
std::unique_ptr<BaseEntity> Make() {
    return std::make_unique<T>();
}

struct Kind {
    EEntityType type;
    std::unique_ptr<BaseEntity> (*make)();
};
// A type without a row cannot be made. Robots share a class with players but not a queue, since
// the pool goes by type.
constexpr Kind Kinds[] = {
    {EEntityType::User, &Make<UserEntity>},
    {EEntityType::Player, &Make<PlayerEntity>},
    {EEntityType::NPC, &Make<NPCEntity>},
    {EEntityType::Pet, &Make<PetEntity>},
    {EEntityType::Robot, &Make<PlayerEntity>},
    {EEntityType::RobotPet, &Make<PetEntity>},
    {EEntityType::Bullet, &Make<BulletEntity>},
    {EEntityType::DropItem, &Make<DropItemEntity>},
    {EEntityType::PlayerNPC, &Make<PlayerNPCEntity>},
    {EEntityType::UserPet, &Make<UserPetEntity>},
    {EEntityType::Teleport_Npc, &Make<TeleportEntity>},
    {EEntityType::Operation_Npc, &Make<OperationEntity>},
    {EEntityType::Dialog_Player, &Make<DialogPlayerEntity>},
    {EEntityType::Wardrobe_Player, &Make<WardrobePlayerEntity>},
    {EEntityType::MiniGame_Player, &Make<MiniGamePlayerEntity>},
};

// An id without a sheet counts as creature type 0 instead of failing.
EEntityType KindOfCreature(std::int32_t sheetId) {
    using Common::Config::CfgCreatureSheet;
    const auto* const sheet = Common::FindSheet<CfgCreatureSheet>(sheetId);
    switch (static_cast<ECreatureType>(sheet ? sheet->creature_type() : 0)) {
    case ECreatureType::Teleport:
        return EEntityType::Teleport_Npc;
    case ECreatureType::Operation:
        return EEntityType::Operation_Npc;
    default:
        return EEntityType::NPC;
    }
}

}

std::unique_ptr<BaseEntity> EntityPoolManager::CreateEntity(EEntityType type, std::int32_t sheetId) {
    // The new type also picks the queue and the stamp: an NPC whose sheet says Teleport is kept as
    // Teleport_Npc from here on. For other types sheetId is not read.
    if (type == EEntityType::NPC)
        type = KindOfCreature(sheetId);
    auto& waiting = m_entityPool[type];
    if (waiting.empty())
        return CreateNewEntity(type);
    std::unique_ptr<BaseEntity> entity = std::move(waiting.front());
    waiting.pop_front();
    return entity;
}

std::unique_ptr<BaseEntity> EntityPoolManager::CreateNewEntity(EEntityType type) {
    const auto kind = std::ranges::find(Kinds, type, &Kind::type);
    if (kind == std::end(Kinds))
        return nullptr;
    std::unique_ptr<BaseEntity> entity = kind->make();
    entity->m_createEntityType = type;
    return entity;
}

void EntityPoolManager::CacheEntity(std::unique_ptr<BaseEntity> entity) {
    if (!entity)
        return;
    entity->Clear();
    m_leaving.push_back(std::move(entity));
}

void EntityPoolManager::TakeBack() {
    // The list is emptied before the loop, so whatever is cached meanwhile waits for the next
    // round. With the pool off the objects stay in the temporary list and die with it.
    for (std::unique_ptr<BaseEntity>& entity : std::exchange(m_leaving, {})) {
        if (s_UsePool)
            m_entityPool[entity->m_createEntityType].push_back(std::move(entity));
    }
}

void EntityPoolManager::ShrinkEntityPool() {
    for (const auto& [type, limit] : m_EntityPoolLimitDict) {
        auto& waiting = m_entityPool[type];
        // A limit of 0 means no limit, not an empty queue. With a limit of 2 and five waiting, the
        // three oldest go.
        while (limit > 0 && waiting.size() > limit)
            waiting.pop_front();
    }
}

}
