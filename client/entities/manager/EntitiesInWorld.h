#pragma once

#include "client/entities/base/EntityTypes.h"
#include "client/world/base/EntitiesForWorld.h"

namespace Ombrin {

// What ways, cameras and cutscenes ask of the entities.
class EntitiesInWorld : public EntitiesForWorld {
    using Vector3 = engine::Vector3;

public:
    // Where a creature stands, in whatever scene. The player hears when it is nowhere. With `auto_target` a creature
    // that is here becomes his target.
    static std::optional<Vector3> GetTrackPosition(std::int32_t sceneId, std::int32_t npcId, bool auto_target = false);

    engine::Ref<Walker> User() override;
    void StopTaskAutoTrack() override;
    void FightHere(std::int32_t sheetId) override;
    void StopSkill() override;
    void ReportPosition() override;
    void Push(Vector3 direction) override;
    void EndPush() override;
    void SetFlyState(EFlyStateType state) override;
    void SetTarget(std::int32_t entityId) override;
    std::optional<Quarry> Find(std::int32_t entityId) override;
    std::optional<std::pair<Quarry, std::int32_t>> FindGatherable(std::int32_t entityId) override;
    bool HasClientEntity(std::int32_t sheetId) override;
    std::optional<Vector3> PlaceOf(std::int32_t sceneId, std::int32_t sheetId, bool autoTarget) override;
    float FightHeight() override;
    void ResolveTouch(const std::vector<std::int32_t>& entityIds) override;
    engine::Transform* BodyOf(Body body) override;
    void SetWatchesCutscene(bool watches) override;
    void ShowShadows(bool show) override;
    PlayerCopy CopyOfUser(bool showsWeapon) override;
    PlayerCopy CopyOfPlayer(std::int32_t roleId, bool showsWeapon) override;
};

}
