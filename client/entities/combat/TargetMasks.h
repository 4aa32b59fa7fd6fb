#pragma once

#include <cstdint>
#include <vector>

// Which targets the masks of a skill's configuration let pass. None lets an id pass that names no character.
namespace Ombrin::TargetMasks {

using Ids = std::vector<std::int32_t>;

// The bit of the target's ERelationType.
bool CheckRelationMask(std::int64_t mask, std::int32_t entityID);
// Bit 0 for the dead and bit 1 for the living.
bool CheckStatusMask(std::int64_t mask, std::int32_t entityID);
// The bit of its EEntityType. Pets count as players.
bool CheckEntityTypeMask(std::int64_t mask, std::int32_t entityID);
// The bit of its ECreatureType, which players and pets need not have.
bool CheckCreatureTypeMask(std::int64_t mask, std::int32_t entityID);

// Those that pass, in their order.
Ids GetEntityByRelationMask(std::int64_t mask, const Ids& entities);
Ids GetEntityByStatusMask(std::int64_t mask, const Ids& entities);
Ids GetEntityByEntityTypeMask(std::int64_t mask, const Ids& entities);
Ids GetEntityByCreatureTypeMask(std::int64_t mask, const Ids& entities);
// All characters but the pets.
Ids GetEntityByEntityType(const Ids& entities);

}
