#pragma once

#include <deque>

#include "client/core/base/SingleManager.h"
#include "client/entities/base/BaseEntity.h"
#include "engine/base/Setting.h"
#include "engine/frame/Frame.h"

namespace Ombrin {

// Makes the objects of entities, and keeps those of entities that are gone for the next ones of their kind.
class EntityPoolManager : public BaseSingle<EntityPoolManager> {
public:
    static inline engine::Setting<bool> s_UsePool{false};

    void OnInit() override { isInited = true; }

    // Creatures that are portals or can be operated have kinds of their own. None for an unknown kind.
    std::unique_ptr<BaseEntity> CreateEntity(EEntityType type, std::int32_t sheetId);
    static std::unique_ptr<BaseEntity> CreateNewEntity(EEntityType type);
    // Ends the entity's life. The object itself, which may be in the middle of a call, is free at the end of the frame.
    void CacheEntity(std::unique_ptr<BaseEntity> entity);
    // Down to the limits, for kinds that have one.
    void ShrinkEntityPool();

    std::map<EEntityType, std::size_t> m_EntityPoolLimitDict;

private:
    void TakeBack();

    std::vector<std::unique_ptr<BaseEntity>> m_leaving;
    std::map<EEntityType, std::deque<std::unique_ptr<BaseEntity>>> m_entityPool;
    engine::PhaseStep m_takeBack{engine::Phase::Destruction, [this] { TakeBack(); }};
};

}
