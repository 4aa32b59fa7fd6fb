#pragma once

#include "client/core/base/SingleManager.h"

namespace Ombrin {

// Who owns which entities: pets may come into view before their owner.
class EntityHoldManager : public BaseSingle<EntityHoldManager> {
public:
    void OnInit() override { isInited = true; }
    void Clear() override { m_holders.clear(); }

    void AddEntityOwner(std::int32_t ownerId, std::int32_t holderId);
    void RemoveEntityOwner(std::int32_t ownerId, std::int32_t holderId);
    // In the order of their coming.
    std::vector<std::int32_t> Holders(std::int32_t ownerId) const;

private:
    std::unordered_map<std::int32_t, std::vector<std::int32_t>> m_holders;
};

}
