#pragma once

#include "client/entities/base/BaseEntity.h"

namespace Ombrin {

class NPCEntity;

// An item that lies on the ground.
class DropItemEntity : public BaseEntity {
public:
    EEntityType entityType() const override { return EEntityType::DropItem; }
    int layerMask() const override;

    // Shows it: with `isPlayDrop` it flies from the dropper to its place, later the higher its index.
    void CreateDrop(engine::Vector3 /*popPosition*/, NPCEntity* /*dropper*/, int /*index*/, bool /*isPlayDrop*/) {}
    bool IsUserCanPick() const { return false; }
    bool IsPickupInFight() const { return false; }

protected:
    bool BuildEntity() override { return true; }
};

}
