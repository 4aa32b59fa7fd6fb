#pragma once

#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/modules/MoveReport.h"
#include "client/world/ways/AIController.h"

namespace Ombrin {

namespace Common::Config {
class CfgPetSheet;
}

// A pet that follows its player.
class PetEntity : public CharacterEntity {
public:
    EEntityType entityType() const override { return EEntityType::Pet; }
    int layerMask() const override;
    std::int32_t cfgCreatureSheetID() const override { return 0; }

    // Its player, while he is in view.
    CharacterEntity* petOwner() const;
    // Gives it another look.
    void BuildPet(std::int32_t sheetId);
    // The player's settings may hide it.
    bool IsSysSettingShow() const;

    void OnUpdate(double time, float deltaTime) override;
    bool IsWanted() const override;
    void Clear() override;

protected:
    bool BuildEntity() override;
    bool BuildEntityEnd() override;
    void OnMiniResUpdateComplete(bool isSuccess) override;
    // Its body is another one.
    virtual void SyncActiveSkill() {}
    const Common::Config::CfgPetSheet* cfgPetSheet() const { return m_cfgPetSheet; }

private:
    bool ChangeSheet(std::int32_t sheetId);
    void CreatePet();
    void FlyWithOwner(float deltaTime);

    const Common::Config::CfgPetSheet* m_cfgPetSheet = nullptr;
};

// The player's own. This client moves it, and the server hears of it.
class UserPetEntity : public PetEntity {
    using Vector3 = engine::Vector3;

public:
    UserPetEntity();
    ~UserPetEntity() override;

    EEntityType entityType() const override { return EEntityType::UserPet; }
    AIController* aiController() const override { return m_aiController.get(); }

    // Whom it fights; 0 for nobody.
    std::int32_t GetAttackTargetID() const;
    // 0 for none. It belongs to its step, which counts from 1.
    std::int32_t ActiveSkill() const { return m_activeSkill; }
    void SetActiveSkill(int jie);
    // Shows what it can for so many seconds, and then goes on.
    void PlayPartnerAction(int state, float seconds);

    void OnUpdate(double time, float deltaTime) override;
    void Clear() override;
    bool MoveToPosition(Vector3 target, Vector3 forward) override;
    void ForceMove2Position(Vector3 target, float forceTime, int moveType = 0, int easeType = 1) override;
    bool CanManualMove() override;
    void OnPosChangBefore(Vector3 pos) override;
    float GetSumDistance() const override { return m_report.distance(); }
    void SendMoveReport(ReportWhen when = ReportWhen::Due) override;

protected:
    bool BuildEntity() override;
    void SyncActiveSkill() override;

private:
    struct Show {
        float secondsLeft;
        // Where it went.
        Vector3 target, forward;
    };
    void EndShow();

    std::unique_ptr<AIController> m_aiController;
    std::int32_t m_activeSkill = 0;
    MoveReport m_report;
    Vector3 m_target{0}, m_forward{0};
    std::optional<Show> m_show;
};

}
