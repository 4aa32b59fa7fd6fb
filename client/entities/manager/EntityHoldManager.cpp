/*
 * Keeps the ids of the holders under each owner's id, in the order they were added; an owner whose
 * last holder goes loses his entry.
 */
#include "client/entities/manager/EntityHoldManager.h"

namespace Ombrin {

void EntityHoldManager::AddEntityOwner(std::int32_t ownerId, std::int32_t holderId) {
    if (ownerId != 0)
        m_holders[ownerId].push_back(holderId);
}

void EntityHoldManager::RemoveEntityOwner(std::int32_t ownerId, std::int32_t holderId) {
    const auto held = m_holders.find(ownerId);
    if (held == m_holders.end())
        return;
    // One entry goes per call: if 7 was added twice, [7, 7] becomes [7] and the owner stays.
    const auto holder = std::ranges::find(held->second, holderId);
    if (holder != held->second.end())
        held->second.erase(holder);
    if (held->second.empty())
        m_holders.erase(held);
}

std::vector<std::int32_t> EntityHoldManager::Holders(std::int32_t ownerId) const {
    const auto held = m_holders.find(ownerId);
    return held == m_holders.end() ? std::vector<std::int32_t>() : held->second;
}

}
