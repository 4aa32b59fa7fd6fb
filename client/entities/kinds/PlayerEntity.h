#pragma once

#include "client/characters/models/PlayerWeaponData.h"
#include "client/config/ConfFSMUtils.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "schema/protocol/fight.pb.h"

namespace Ombrin {

namespace Common {
struct PlayerInstanceOtherData;
namespace Config {
class CfgPlayerGenderInfo;
class CfgPlayerTemplete;
}
}

using PBProto::EXPStatusType;

// A player, or a robot that plays one. What it wears is in PlayerAppearance.cpp.
class PlayerEntity : public CharacterEntity {
public:
    PlayerEntity();
    ~PlayerEntity() override;

    EEntityType entityType() const override { return EEntityType::Player; }
    int layerMask() const override;
    int fightType() const override { return static_cast<int>(EEntityFightType::Player); }
    std::int32_t avatarID() const override;
    float GetSpeedLimit() const override { return 0; }
    std::int32_t GetDialogCameraID() const override;
    std::int32_t zoneEffectID() const override;
    int audioOccupation() const override;

    // From the role data of its record.
    const PBProto::PBRoleMainData* pbRoleMainData() const;
    std::int32_t roleID() const;
    std::string roleName() const;
    std::int32_t roleLevel() const;
    std::int32_t roleVipLevel() const;
    std::int32_t gateWayID() const;
    std::int32_t GodWeaponId() const;
    std::int32_t Style() const;
    std::int32_t Occupation() const;
    // Of the weapon that it carries.
    int weapon_occu() const;

    // None where the configuration lacks them.
    const Common::Config::CfgPlayerTemplete* cfgPlayerInfo() const;
    const Common::Config::CfgPlayerGenderInfo* cfgPlayerGenderInfo() const;

    EXPStatusType xp_status() const { return m_look.xpStatus; }
    void SetXpStatus(EXPStatusType status);
    virtual void RefreshXpStatus() { ChangeXpMode(); }
    // Puts on what belongs to its XP status.
    void ChangeXpMode() override;

    // The table of its states.
    std::int32_t GetFsmID() const;
    void SetFsm(std::int32_t fsm_id);
    void ChangeFsm();
    std::string GetCurStand() const;

    // What it wears.
    virtual void InitActorInstance(bool use_fake, int layer);
    const PBProto::PBRoleFashionShow& playerFashionShow() const;
    void ChangeFashion(const PBProto::PBRoleFashionShow& view);
    void ChangeFashion(std::int32_t fashionWeaponId, std::int32_t fashionDressId);
    void ChangeFashionDisable();
    void ChangeWeapon(std::int32_t weaponId);
    void ShowWeaponEffects(bool isShown) override { m_weaponData.ShowEffects(isShown); }
    // Another body like its own, which belongs to nobody.
    engine::Ref<Common::CharacterInstance> GetCloneEntityInstance(Common::PlayerInstanceOtherData options) const;
    // Others that only this client knows: one who looks like it now, and one in other clothes.
    BaseEntity* CloneDialogEntity() const;
    BaseEntity* CloneFakeEntity(EEntityType type, std::int32_t shenbingID, std::int32_t fashionID) const;
    BaseEntity* CloneFakeEntityByOcc(EEntityType type, std::int32_t shenbingID, std::int32_t fashionID,
                                     std::int32_t occ) const;
    engine::Ref<Common::ActorInstance> dressedBody() const override;
    bool Transform2Npc(std::int32_t npc_id, std::int32_t effect_id) override;
    bool RevertTransform() override;
    bool IsTransform() const { return m_look.transformNpcId != 0; }

    // What it holds is shown like it.
    void ChangeHoldEntityState(bool disable);
    // After so many seconds of the game.
    void DelayShowWing(float time);
    void UpdateDelayShowWing();

    void OnUpdate(double time, float deltaTime) override;
    void Clear() override;
    void OnShowEntityObj() override;
    void OnHideEntityObj() override;
    void SetFlyStatus(EFlyStateType status, FlyManner manner = {}) override;
    void OnDeath(bool showDeadImmediately) override;
    bool PlayAnimation(const Common::StateAnimations& animations, const Common::Playing& playing) override;

protected:
    bool BuildEntity() override;
    bool BuildEntityEnd() override;
    void OnMiniResUpdateComplete(bool isSuccess) override;

    // One life's looks. Clear replaces it as a whole.
    struct Look {
        EXPStatusType xpStatus = EXPStatusType::EXPStatus_Normal;
        std::optional<const Common::Config::CfgPlayerTemplete*> playerInfo;
        std::optional<const Common::Config::CfgPlayerGenderInfo*> genderInfo;
        Common::StateMachinePtr fsm;
        // Worn where fashion is switched off.
        PBProto::PBRoleFashionShow defaultFashion;
        bool isShowWeapon = true;
        // When the wings appear after a take-off.
        std::optional<double> showWingTime;

        // As a creature: which, its effects, and the player's own body meanwhile.
        std::int32_t transformNpcId = 0;
        std::int32_t npcFxId = 0, npcTranEffectId = 0;
        engine::Ref<Common::CharacterInstance> playerInstance;
    };
    mutable Look m_look;
    Common::PlayerWeaponData m_weaponData;

private:
    Common::PlayerInstanceOtherData BodyOptions();
    engine::Ref<Common::CharacterInstance> OwnBody() const;
    void Dress(const PBProto::PBRoleFashionShow& view, bool showsWeapon = true);
    void TakeCreatureForm(const Common::Config::CfgCreatureSheet& creature,
                          const Common::Config::CfgCreatureArtSheet& art);
    void ShowChange();
};

}
