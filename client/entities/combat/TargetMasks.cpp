/*
 * Tests characters against 64-bit masks in which a set bit lets one relation, state or kind pass.
 * A check looks the id up with the entity manager and asks HasBit. The list functions that take a
 * mask run the matching check on each id through Passing, so that a single id and a list are
 * judged alike. Nothing is stored between calls; the answers follow the state of the entities at
 * that moment.
 */
#include "client/entities/combat/TargetMasks.h"

#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "schema/config/creature.pb.h"

namespace Ombrin::TargetMasks {

namespace {

constexpr int Enemy = 2;

// The entity kinds from 64 on fall on the first bits again: the player's own pet on that of a player.
bool HasBit(std::int64_t mask, int bit) {
    // A shift of 64 or more would be undefined in C++. 66 & 63 is 2, so kind 66 asks for the same
    // bit as kind 2.
    return (mask & static_cast<std::int64_t>(1ull << (bit & 63))) > 0;
}

bool IsPet(EEntityType type) {
    return type == EEntityType::Pet || type == EEntityType::UserPet;
}

const CharacterEntity* TargetOf(std::int32_t entityID) {
    return EntityManager::GetInstance().GetEntity<CharacterEntity>(entityID);
}

Ids Passing(const Ids& entities, auto passes) {
    Ids passing;
    // Keeps the order and any duplicates, and leaves the given list as it was.
    std::ranges::copy_if(entities, std::back_inserter(passing), passes);
    return passing;
}

}

bool CheckRelationMask(std::int64_t mask, std::int32_t entityID) {
    const CharacterEntity* const target = TargetOf(entityID);
    if (!target)
        return false;
    const int relation = EntityManager::GetInstance().GetRelationType(entityID);
    // An enemy must also be open to attack, both by its own flag and by its buffs; for other
    // relations this doesn't count. Mask 4 has only bit 2 set, so it passes just the enemies that
    // can be attacked.
    const bool canBeAttacked = target->can_attack() && target->buffModule().IsCanAttacked();
    return (relation != Enemy || canBeAttacked) && HasBit(mask, relation);
}

bool CheckStatusMask(std::int64_t mask, std::int32_t entityID) {
    const CharacterEntity* const target = TargetOf(entityID);
    // Mask 3 has both bits and takes the dead and the living.
    return target && HasBit(mask, target->IsDead() ? 0 : 1);
}

bool CheckEntityTypeMask(std::int64_t mask, std::int32_t entityID) {
    const CharacterEntity* const target = TargetOf(entityID);
    if (!target)
        return false;
    // Only Pet is swapped here. UserPet keeps its number and reaches the player's bit through the
    // & 63 in HasBit.
    const EEntityType type = target->entityType() == EEntityType::Pet ? EEntityType::Player : target->entityType();
    return HasBit(mask, static_cast<int>(type));
}

bool CheckCreatureTypeMask(std::int64_t mask, std::int32_t entityID) {
    const CharacterEntity* const target = TargetOf(entityID);
    if (!target)
        return false;
    const EEntityType type = target->entityType();
    // These pass with any mask, even 0, before a sheet is asked for. Anyone else without a sheet
    // fails.
    if (type == EEntityType::Player || type == EEntityType::User || IsPet(type))
        return true;
    const Common::Config::CfgCreatureSheet* const creature = target->cfgCreatureSheet();
    return creature && HasBit(mask, creature->creature_type());
}

Ids GetEntityByRelationMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckRelationMask(mask, id); });
}

Ids GetEntityByStatusMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckStatusMask(mask, id); });
}

Ids GetEntityByEntityTypeMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckEntityTypeMask(mask, id); });
}

Ids GetEntityByCreatureTypeMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckCreatureTypeMask(mask, id); });
}

Ids GetEntityByEntityType(const Ids& entities) {
    return Passing(entities, [](std::int32_t id) {
        const CharacterEntity* const target = TargetOf(id);
        return target && !IsPet(target->entityType());
    });
}

}
