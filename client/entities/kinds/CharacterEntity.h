#pragma once

#include "client/characters/states/StateManager.h"
#include "client/entities/base/BaseEntity.h"
#include "client/resources/partial/AwaitedPackages.h"

namespace Ombrin {

namespace Common::Config {
class CfgCreatureArtSheet;
class CfgCreatureSheet;
class CfgSkillLogicSheet;
class ConfFlyAnimationFxSet;
}

class AIController;
class BuffModule;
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

// An entity with a body that moves, fights and dies: players, pets, creatures and bullets. What it can do stands in its
// modules. All characters have the first eight; a kind that can do more makes the others in its constructor.
class CharacterEntity : public BaseEntity {
public:
    CharacterEntity();
    ~CharacterEntity() override;

    MoveModule& moveModule() const { return *m_MoveModule; }
    LookModule& lookModule() const { return *m_LookModule; }
    MountModule& mountModule() const { return *m_MountModule; }
    SkillModule& skillModule() const { return *m_SkillModule; }
    SkillCDModule& skillCDModule() const { return *m_SkillCDModule; }
    BuffModule& buffModule() const { return *m_BuffModule; }
    PropertyModule& propertyModule() const { return *m_PropertyModule; }
    // None for kinds without.
    WingModule* wingModule() const { return m_WingModule.get(); }
    MagicWeaponModule* magicWeaponModule() const { return m_MagicWeaponModule.get(); }
    JianpoModule* jianpoModule() const { return m_JianpoModule.get(); }
    HuoyueduModule* huoyueduModule() const { return m_HuoyueduModule.get(); }
    UseSkillModule* useSkillModule() const { return m_UseSkillModule.get(); }
    SkillAutoUseModule* skillAutoUseModule() const { return m_SkillAutoUseModule.get(); }
    StateManager& stateManager() const { return *mStateManager; }

    // Its records; none where the configuration lacks them.
    virtual std::int32_t cfgCreatureSheetID() const;
    const Common::Config::CfgCreatureSheet* cfgCreatureSheet() const;
    const Common::Config::CfgCreatureArtSheet* cfgCreatureArtSheet() const;
    virtual std::int32_t avatarID() const;
    virtual float GetSpeedLimit() const;
    virtual std::int32_t GetDialogCameraID() const;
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
    virtual void OnLookChanged() { ResetZoneEffectModule(); }
    bool IsShow() const;
    void Show(EEntityShowState state) override;
    void OnShowEntityObj() override;
    void OnHideEntityObj() override;
    // The round one. Not the dead, nor who is out of sight.
    virtual bool IsCanShowShadow() const { return true; }

    // Life, death and revival.
    void SetEntityState(EEntityStateType state);
    virtual void SetDeathState(bool showDeadImmediately = false, std::int32_t killEntityId = 0);
    virtual void OnDeath(bool showDeadImmediately);
    virtual void SetReviveState();
    void SetKiller(std::int32_t killer) { m_fate.killer = killer; }
    void SetDeathTime(double time) { m_fate.deathTime = std::max(m_fate.deathTime, time); }
    void ClearDeathData();
    // Its death has been shown, too.
    bool LiesDead() const { return IsDead() && m_fate.isShown; }
    std::int32_t deathAttachFxID() const;
    std::int32_t deathReplaceAttachFxID() const;
    bool can_attack() const { return mCanAttack; }

    // Flying.
    EFlyStateType flyStatus() const { return m_FlyStatus; }
    bool isFlying() const { return m_FlyStatus != EFlyStateType::EFlyState_Normal; }
    bool isFlyingNormal() const;
    bool isFlyingSkill() const { return m_FlyStatus == EFlyStateType::EFlyState_Skill; }
    bool isDroping() const { return m_FlyStatus == EFlyStateType::EFlyState_Drop; }
    bool isGliding() const { return m_FlyStatus == EFlyStateType::EFlyState_Gliding; }
    virtual void SetFlyStatus(EFlyStateType status, bool markServer = true, bool change = true);
    // Animation states; -1 for none.
    int GetUpState() const;
    int GetDropState() const;
    int GetDropUpState() const;
    int GetGlidingState() const;

    // An action for two that scripts stage, "dongzuo": while it is controlled, the character follows the source.
    bool GetDongzuoControl() const { return m_dongzuo.isControlled; }
    void SetDongzuoControl(bool isControlled);
    void SetDongzuoData(std::int32_t dongzuoId, std::int32_t sourceId, std::int32_t targetId);
    void SetDongzuoFlyState(int flyUpState, int dropState, int dropUpState, int glidingState);
    void ClearDongzuoData();
    bool IsSpecialDongzuo() const;
    void SetStateMapID(std::int32_t mapId) { m_StateMapID = mapId; }
    std::int32_t StateMapID() const override { return m_StateMapID; }
    // Something else moves it: a controller, an action, the driver of a mount.
    bool isControlled() const;

    // Animation.
    void ResetState();
    // On the body, its mount and its wings. The cross-fade is in milliseconds.
    bool PlayAnimation(const std::string& animation, const std::string& mountAni = {},
                       const std::string& wingAnimation = {}, float crossFadeTime = 0, bool force = false,
                       float speed = 1, float beginTime = 0) override;
    bool IsAnimationPlaying(const std::string& animation, int loopTimes = 1) const override;
    void PauseAnimation(bool pause);
    virtual void PlayDieEffect(bool /*start*/, float /*elapsedTime*/) {}
    virtual void PlayHitBlinkEffect(engine::Colour /*color*/, float /*time*/) {}
    void PlayStaticFx(Common::EFxType type);
    void RemoveStaticFx();
    void ShowHeadInfo();

    // Turning.
    virtual void LookAtTarget(std::int32_t entityId);
    void LookAtPoint(engine::Vector3 target);
    virtual void UpdateAngle(float deltaTime);
    float GetRotationTime() const override;

    // Riding, also on somebody else's mount.
    bool isRiding() const;
    bool isRealRiding() const;
    void OnRideMount();
    void OnRestMount();
    void SetAttachBoneParam(const std::string& boneName, engine::Vector3 pos, engine::Vector3 rot,
                            engine::Vector3 scale);

    // Place and moves.
    engine::AreaMask pathLayer() const override;
    engine::Vector3 GetHeadPosition() override;
    void SetPosition(engine::Vector3 pos, bool markLogicPos = true) override;
    void ForceSetPostion(engine::Vector3 pos);
    virtual void ActionMoveTo();
    virtual void ForceActionMoveTo() { ActionMoveTo(); }
    virtual void OnPosChangBefore(engine::Vector3 /*pos*/, bool /*syncInstancePos*/ = false) {}
    virtual bool MoveToPosition(engine::Vector3 target, engine::Vector3 forward);
    // Gone since the last report.
    virtual float GetSumDistance() const { return 0; }
    virtual void ForceMove2Position(engine::Vector3 target, float forceTime, int moveType = 0, int easeType = 1);
    void InitEntity3DInfo(engine::Vector3 position, engine::Vector3 forward) override;
    void SetServerMoveData(engine::Vector3 position, float angle, float speed, engine::Vector3 flyDirection) override;
    void SetServerForceMovingData(engine::Vector3 position, float angle, float speed) override;
    void RefreshPosition();
    // Of the ground; with the tag of what lies there, where it is wanted.
    float GetPositionHeight(std::string* tag = nullptr) const;
    virtual void SendMoveReport(bool /*force*/ = false) {}
    virtual void SendStopMoveReport() {}
    virtual bool CanManualMove(bool /*hasPrompt*/ = false) { return true; }
    virtual void ResetHangupPos(bool /*isForce*/ = false) {}
    // Told whenever it comes to a stand; with true when the stand was asked for.
    engine::Delegate<void(bool)> m_StandHandler;

    // What it stands on decides its effects.
    void ChangeMoveZone(const std::string& zoneTag);
    void ResetZoneEffectModule();

    // The skill that it is casting.
    struct Cast {
        std::int32_t logicID = 0;
        double beginTime = 0;
        float duration = 0;
        const Common::Config::CfgSkillLogicSheet* logicSheet = nullptr;
        // Where the skill flies.
        const Common::Config::ConfFlyAnimationFxSet* fafsSheet = nullptr;
    };
    const Cast& cast() const { return m_cast; }
    void SetEntitySkillCast(std::int32_t logicId);
    void EntitySkill_Clear() { m_cast = {}; }
    bool NeedPreLoad(std::int32_t skillLogicId) const;
    virtual void TargetChangedNotify() {}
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
    // The game goes on at a fifth of its speed for so many seconds of its normal time, whatever becomes of the entity.
    static void SlowMotion(float seconds);
    virtual void InitAnimationSpeedInfo() {}
    virtual void DoInputProcess(double /*time*/, float /*deltaTime*/) {}
    virtual void UpdateHeight(float /*deltaTime*/) {}
    // Goes on by another record, or by its own again.
    void SetCreatureSheet(std::optional<const Common::Config::CfgCreatureSheet*> sheet) { m_CreatureSheet = sheet; }
    bool CheckNeedMiniResUpdate(const std::vector<std::string>& miniResList);
    virtual void OnMiniResUpdateComplete(bool /*isSuccess*/) {}

    std::unique_ptr<MoveModule> m_MoveModule;
    std::unique_ptr<LookModule> m_LookModule;
    std::unique_ptr<MountModule> m_MountModule;
    std::unique_ptr<SkillModule> m_SkillModule;
    std::unique_ptr<SkillCDModule> m_SkillCDModule;
    std::unique_ptr<BuffModule> m_BuffModule;
    std::unique_ptr<PropertyModule> m_PropertyModule;
    std::unique_ptr<ShadowModule> m_ShadowModule;
    std::unique_ptr<WingModule> m_WingModule;
    std::unique_ptr<MagicWeaponModule> m_MagicWeaponModule;
    std::unique_ptr<JianpoModule> m_JianpoModule;
    std::unique_ptr<HuoyueduModule> m_HuoyueduModule;
    std::unique_ptr<UseSkillModule> m_UseSkillModule;
    std::unique_ptr<SkillAutoUseModule> m_SkillAutoUseModule;
    std::unique_ptr<EntityZoneEffectModule> m_ZoneEffectModule;

    bool mCanAttack = true;

private:
    // Each of these is one matter of the present life, and Clear replaces it as a whole.
    struct Fate {
        std::int32_t killer = 0;
        // A death before this is shown only then.
        double deathTime = 0;
        bool isShown = false;
    };
    struct Dongzuo {
        bool isControlled = false;
        std::int32_t id = 0, source = 0, target = 0;
        // Animation states in place of those of the flying configuration; -1 for none.
        int flyUp = -1, drop = -1, dropUp = -1, gliding = -1;
    };

    void UpdateControl();
    void UpdateDeath(double time);
    void OnFlyStatusChange();

    std::unique_ptr<StateManager> mStateManager;
    EFlyStateType m_FlyStatus = EFlyStateType::EFlyState_Normal;
    std::int32_t m_StateMapID = 0;
    Fate m_fate;
    Dongzuo m_dongzuo;
    Cast m_cast;
    AwaitedPackages m_missing;
    mutable std::optional<const Common::Config::CfgCreatureSheet*> m_CreatureSheet;
};

}
