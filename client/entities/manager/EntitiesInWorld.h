#pragma once

#include "client/entities/base/EntityTypes.h"
#include "client/world/base/EntitiesForWorld.h"

namespace Ombrin {

// What scenes, ways and cameras ask of the entities.
class EntitiesInWorld : public EntitiesForWorld {
    using Vector3 = engine::Vector3;

public:
    engine::Ref<Walker> User() override;
    void ForgetFight() override;
    void ApplyMarkedPosition() override;
    void SetEnableAutoTaskTrack(bool active) override;
    void StopTaskAutoTrack() override;
    bool IsAutoFight() override;
    void StartAutoFight() override;
    void StopAutoFight() override;
    void ResetHangupPosition() override;
    bool AttacksPlayersFirst() override;
    void SetAttacksPlayersFirst(bool first) override;
    void ChooseStateMachine() override;
    void ClearFightBack(int code, bool hasCooldown) override;
    void StopSkill() override;
    void ReportPosition() override;
    void Push(Vector3 direction) override;
    void EndPush() override;
    void SetFlyState(EFlyStateType state) override;
    void SetTarget(std::int32_t entityId) override;
    std::optional<Quarry> Find(std::int32_t entityId) override;
    std::optional<Quarry> FindBySheet(std::int32_t sheetId) override;
    std::optional<std::pair<Quarry, std::int32_t>> FindGatherable(std::int32_t entityId) override;
    bool HasClientEntity(std::int32_t sheetId) override;
    std::optional<Vector3> ClientEntityPlace(std::int32_t sheetId, bool autoTarget) override;
    float FightHeight() override;
    void ResolveTouch(const std::vector<std::int32_t>& entityIds) override;
    engine::Transform* BodyOf(Body body) override;
    void SetWatchesCutscene(bool watches) override;
    void ShowShadows(bool show) override;
    PlayerCopy CopyOfUser(bool showsWeapon) override;
    PlayerCopy CopyOfPlayer(std::int32_t roleId, bool showsWeapon) override;
};

}
