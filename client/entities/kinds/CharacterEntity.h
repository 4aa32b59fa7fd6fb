#pragma once

#include "client/characters/states/StateManager.h"
#include "client/entities/base/BaseEntity.h"
#include "client/resources/partial/AwaitedPackages.h"

namespace Ombrin {

namespace Common::Config {
class CfgCreatureArtSheet;
class CfgCreatureSheet;
}

class AIController;
class BuffModule;
class DeathModule;
class DongzuoModule;
class EntityZoneEffectModule;
class HuoyueduModule;
class JianpoModule;
class LookModule;
class MagicWeaponModule;
class MountModule;
class MoveModule;
class PropertyModule;
class ShadowModule;
class SkillAutoUseModule;
class SkillCDModule;
class SkillModule;
class UseSkillModule;
class WingModule;

// How a flight begins or ends.
struct FlyManner {
    // The server hears of it.
    bool markServer = true;
    // Whoever takes off climbs by himself.
    bool climbs = true;
};

enum class ReportWhen { Due, Now };

// An entity with a body that moves, fights and dies: players, pets, creatures and bullets. What it can do stands in its
// modules. All characters have the first ten; a kind that can do more makes the others in its constructor.
class CharacterEntity : public BaseEntity {
public:
    CharacterEntity();
    ~CharacterEntity() override;

    MoveModule& moveModule() const { return *m_moveModule; }
    LookModule& lookModule() const { return *m_lookModule; }
    MountModule& mountModule() const { return *m_mountModule; }
    SkillModule& skillModule() const { return *m_skillModule; }
    SkillCDModule& skillCDModule() const { return *m_skillCDModule; }
    BuffModule& buffModule() const { return *m_buffModule; }
    PropertyModule& propertyModule() const { return *m_propertyModule; }
    DeathModule& deathModule() const { return *m_deathModule; }
    DongzuoModule& dongzuoModule() const { return *m_dongzuoModule; }
    // None for kinds without.
    WingModule* wingModule() const { return m_wingModule.get(); }
    MagicWeaponModule* magicWeaponModule() const { return m_magicWeaponModule.get(); }
    JianpoModule* jianpoModule() const { return m_jianpoModule.get(); }
    HuoyueduModule* huoyueduModule() const { return m_huoyueduModule.get(); }
    UseSkillModule* useSkillModule() const { return m_useSkillModule.get(); }
    SkillAutoUseModule* skillAutoUseModule() const { return m_skillAutoUseModule.get(); }
    StateManager& stateManager() const { return *m_stateManager; }

    // Its records; none where the configuration lacks them.
    virtual std::int32_t cfgCreatureSheetID() const;
    const Common::Config::CfgCreatureSheet* cfgCreatureSheet() const;
    const Common::Config::CfgCreatureArtSheet* cfgCreatureArtSheet() const;
    virtual std::int32_t avatarID() const;
    virtual float GetSpeedLimit() const;
    virtual std::int32_t GetDialogCameraID() const;
    // Of its steps on the ground; 0 for none.
    virtual std::int32_t zoneEffectID() const;
    // Whose voice its skills have; 0 for anybody's.
    virtual int audioOccupation() const { return 0; }
    virtual int fightType() const { return 0; }
    virtual AIController* aiController() const { return nullptr; }

    void OnUpdate(double time, float deltaTime) override;
    void Clear() override;
    void UpdateEntityDistance();

    // What it moves: the body, or its mount. None while another character carries it.
    engine::Ref<Common::ActorInstance> curInstance() const;
    // What it is dressed in, also while it has another form.
    virtual engine::Ref<Common::ActorInstance> dressedBody() const { return entityDisplay().ActorInstance(); }
    // Another body, another model of it, or something else that carries it.
    virtual void OnLookChanged();
    bool IsShow() const;
    void Show(EEntityShowState state) override;
    void OnShowEntityObj() override;
    void OnHideEntityObj() override;
    // The round one. Not the dead, nor who is out of sight.
    virtual bool IsCanShowShadow() const { return true; }

    void SetEntityState(EEntityStateType state);
    // What there is to see when it falls.
    virtual void OnDeath(bool showDeadImmediately);
    bool can_attack() const { return m_canAttack; }

    // Flying.
    EFlyStateType flyStatus() const { return m_flyStatus; }
    bool isFlying() const { return m_flyStatus != EFlyStateType::EFlyState_Normal; }
    bool isFlyingNormal() const;
    bool isFlyingSkill() const { return m_flyStatus == EFlyStateType::EFlyState_Skill; }
    bool isDroping() const { return m_flyStatus == EFlyStateType::EFlyState_Drop; }
    bool isGliding() const { return m_flyStatus == EFlyStateType::EFlyState_Gliding; }
    virtual void SetFlyStatus(EFlyStateType status, FlyManner manner = {});

    void SetStateMapID(std::int32_t mapId) { m_stateMapID = mapId; }
    std::int32_t StateMapID() const override { return m_stateMapID; }
    // Something else moves it: a controller, an action, the driver of a mount.
    bool isControlled() const;

    // Animation.
    void ResetState();
    bool PlayAnimation(const Common::StateAnimations& animations, const Common::Playing& playing) override;
    bool IsAnimationPlaying(const std::string& animation, int loopTimes = 1) const override;
    void PauseAnimation(bool pause);
    virtual void PlayHitBlinkEffect(engine::Colour /*color*/, float /*time*/) {}
    void PlayStaticFx(Common::EFxType type);
    void RemoveStaticFx();
    void ShowHeadInfo();

    // Turning.
    void LookAtTarget(std::int32_t entityId);
    void LookAtPoint(engine::Vector3 target);
    float GetRotationTime() const override;

    // Riding, also on somebody else's mount.
    bool isRiding() const;
    bool isRealRiding() const;
    void OnRestMount();

    // Place and moves.
    engine::AreaMask pathLayer() const override;
    engine::Vector3 GetHeadPosition() override;
    void SetPosition(engine::Vector3 pos) override;
    // The logical place stays.
    void ShowAt(engine::Vector3 pos);
    void ForceSetPostion(engine::Vector3 pos);
    virtual void ActionMoveTo();
    virtual void OnPosChangBefore(engine::Vector3 /*pos*/) {}
    virtual bool MoveToPosition(engine::Vector3 target, engine::Vector3 forward);
    // Gone since the last report.
    virtual float GetSumDistance() const { return 0; }
    virtual void ForceMove2Position(engine::Vector3 target, float forceTime, int moveType = 0, int easeType = 1);
    void InitEntity3DInfo(engine::Vector3 position, engine::Vector3 forward) override;
    void SetServerMoveData(engine::Vector3 position, float angle, float speed, engine::Vector3 flyDirection) override;
    void SetServerForceMovingData(engine::Vector3 position, float angle, float speed) override;
    // Of the ground; with the tag of what lies there, where it is wanted.
    float GetPositionHeight(std::string* tag = nullptr) const;
    virtual void SendMoveReport(ReportWhen = ReportWhen::Due) {}
    virtual void SendStopMoveReport() {}
    // The player's hand moves it.
    virtual bool joyStickMoving() const { return false; }
    virtual bool CanManualMove() { return true; }
    // Where the player fights by himself is here from now on; forced, also while he is on his way.
    virtual void ResetHangupPos() {}
    virtual void ForceHangupPos() {}
    // Told whenever it comes to a stand; with true when the stand was asked for.
    engine::Delegate<void(bool)> m_StandHandler;

    // What it stands on decides its effects.
    void ChangeMoveZone(const std::string& zoneTag);
    void ResetZoneEffectModule();

    bool NeedPreLoad(std::int32_t skillLogicId) const;
    virtual void TargetChangedNotify() {}
    // Puts on what belongs to its XP status.
    virtual void ChangeXpMode() {}
    // As a creature, and back. False for kinds that have but one form.
    virtual bool Transform2Npc(std::int32_t /*npc_id*/, std::int32_t /*effect_id*/) { return false; }
    virtual bool RevertTransform() { return false; }
    virtual void UpdateFightMode(int fightMode);

    // For Common::AnimatedEntity.
    bool IsClientMoving() const override;
    Common::ERideState RideState() const override;
    int RideType() const override;
    void SetJiFeiHeight(float height) override;

protected:
    bool BuildEntity() override;
    bool BuildEntityEnd() override;
    // Its body is there: where the entity stands, on this layer and so large.
    void ShowBodyAs(Common::ActorInstance& body, int layer, float scale = 1);
    // Effects that hang on the body, also those of buffs, wait while it changes or is hidden.
    void PutEffectsAside();
    void ShowEffectsAgain();
    virtual void DoInputProcess(float /*deltaTime*/) {}
    // Goes on by another record, or by its own again.
    void SetCreatureSheet(std::optional<const Common::Config::CfgCreatureSheet*> sheet) { m_creatureSheet = sheet; }
    bool CheckNeedMiniResUpdate(const std::vector<std::string>& miniResList);
    virtual void OnMiniResUpdateComplete(bool /*isSuccess*/) {}

    std::unique_ptr<MoveModule> m_moveModule;
    std::unique_ptr<LookModule> m_lookModule;
    std::unique_ptr<MountModule> m_mountModule;
    std::unique_ptr<SkillModule> m_skillModule;
    std::unique_ptr<SkillCDModule> m_skillCDModule;
    std::unique_ptr<BuffModule> m_buffModule;
    std::unique_ptr<PropertyModule> m_propertyModule;
    std::unique_ptr<DeathModule> m_deathModule;
    std::unique_ptr<DongzuoModule> m_dongzuoModule;
    std::unique_ptr<ShadowModule> m_shadowModule;
    std::unique_ptr<WingModule> m_wingModule;
    std::unique_ptr<MagicWeaponModule> m_magicWeaponModule;
    std::unique_ptr<JianpoModule> m_jianpoModule;
    std::unique_ptr<HuoyueduModule> m_huoyueduModule;
    std::unique_ptr<UseSkillModule> m_useSkillModule;
    std::unique_ptr<SkillAutoUseModule> m_skillAutoUseModule;
    std::unique_ptr<EntityZoneEffectModule> m_zoneEffectModule;

    bool m_canAttack = true;

private:
    template <auto Module>
    static void UpdateModule(CharacterEntity& entity, float deltaTime);
    void UpdateControl();
    void UpdateAngle();
    void ShowDeath();
    void OnFlyStatusChange();

    std::unique_ptr<StateManager> m_stateManager;
    EFlyStateType m_flyStatus = EFlyStateType::EFlyState_Normal;
    std::int32_t m_stateMapID = 0;
    AwaitedPackages m_missing;
    mutable std::optional<const Common::Config::CfgCreatureSheet*> m_creatureSheet;
};

}
