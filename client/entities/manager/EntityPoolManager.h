#pragma once

#include "client/core/base/SingleManager.h"
#include "client/entities/base/BaseEntity.h"

#include <deque>

namespace Ombrin {

// Makes the objects of entities, and keeps those of entities that are gone for the next ones of their kind.
class EntityPoolManager : public BaseSingle<EntityPoolManager> {
public:
    static inline bool s_UsePool = false;

    void OnInit() override { isInited = true; }

    // Creatures that are portals or can be operated have kinds of their own. None for an unknown kind.
    BaseEntity* CreateEntity(EEntityType type, std::int32_t sheetId);
    std::unique_ptr<BaseEntity> CreateNewEntity(EEntityType type) const;
    // Ends the entity's life. Its object is kept, or goes at the end of the frame.
    void CacheEntity(BaseEntity& entity);
    // Down to the limits, for kinds that have one.
    void ShrinkEntityPool();

    std::map<EEntityType, int> m_EntityPoolLimitDict;

private:
    std::map<EEntityType, std::deque<std::unique_ptr<BaseEntity>>> m_EntityPool;
    std::unordered_map<const BaseEntity*, std::unique_ptr<BaseEntity>> m_inUse;
};

}
