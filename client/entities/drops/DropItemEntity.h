#pragma once

#include "client/entities/base/BaseEntity.h"
#include "client/entities/drops/ItemFlights.h"

namespace Ombrin {

namespace Common::Config {
class CfgItemEntityConfig;
class CfgItemSheet;
}

class NPCEntity;
class PlayerEntity;

// An item that lies on the ground, or flies there, or to who picks it up. The player's character picks up by itself
// what it may and what is near.
class DropItemEntity : public BaseEntity {
public:
    EEntityType entityType() const override { return EEntityType::DropItem; }
    int layerMask() const override;

    void OnUpdate(double time, float deltaTime) override;
    void Clear() override;
    void SetPosition(engine::Vector3 pos) override;

    // Shows it: with `isPlayDrop` it flies from the dropper to its place, later the higher its index.
    void CreateDrop(engine::Vector3 popPosition, NPCEntity* dropper = nullptr, int index = 0);
    // Nothing lies under the ground, whatever its record says.
    void LieOnGround();
    // Who that is; none for somebody out of sight.
    void StartPick(PlayerEntity* picker);
    // The server's answer to the player's request.
    void OnPickRefused();
    // Who may have it, by his role; 0 for everybody.
    void ChangePicker(std::int32_t pickerID);

    bool IsUserCanPick() const;
    // Also while the player fights by himself.
    bool IsPickupInFight() const;
    // Sends the player there, once.
    void TryMove2PickUp();

    // The client's asking: from near, or for things that only he sees, from far away.
    static bool IsAskedFor(float distance, const Common::Config::CfgItemEntityConfig& config, bool canPickFar);

protected:
    bool BuildEntity() override;

private:
    enum class Pick { Free, Asked, Refused, Taken };
    struct Item {
        const Common::Config::CfgItemSheet* sheet = nullptr;
        engine::Ref<BaseEntity> dropper;
        engine::Vector3 place{0};
        std::int32_t lootRight = 0;
        bool canPickFar = false;
        bool canAutoPick = false;
        bool isWalkedTo = false;
        Pick pick = Pick::Free;
        // One of them, or none.
        std::optional<ItemFlights::Drop> drop;
        std::optional<ItemFlights::Pickup> pickup;
        engine::Ref<BaseEntity> picker;
        double flightStart = 0;
    };

    void Appear();
    void PlayDropPerformance();
    void CreateFinish();
    void CheckUserPick();
    bool PlayPickPerformance(const PlayerEntity& picker);
    void PickFinish();
    void Fly(double time);
    void AskForIt();
    bool IsForUser() const;

    Item m_item;
};

}
