#pragma once

#include "client/arena/fight/Ability.h"
#include "client/characters/animation/GPUAnimationData.h"
#include "engine/audio/AudioClip.h"
#include "engine/object/Component.h"
#include "engine/render/Camera.h"

namespace Vortak {

class CameraControl;
class Collectible;
class Collectible_DB;

struct LevelExp {
    int Level = 0, Exp = 0;
    static void Fields(engine::FieldList& fields);
};
class AvatarLevelDB : public engine::Asset {
public:
    std::vector<LevelExp> levelExps;
    static void Fields(engine::FieldList& fields);
};

// From this power on the player's attack and hit points are multiplied by these.
struct PowerAttack {
    int Power = 0;
    float AttackMul = 1, HPMul = 1;
    static void Fields(engine::FieldList& fields);
};
class AvatarPowerDB : public engine::Asset {
public:
    std::vector<PowerAttack> powerAttack;
    static void Fields(engine::FieldList& fields);
};

// The arena's clock, its pause, and all that the level's designer fills in. Once a frame it steps the units.
class ZarnSceneManager : public engine::Component {
public:
    // Sets the clock before anybody reads it.
    static constexpr int Order = -1;

    using Template = engine::Ref<engine::ObjectTemplate>;
    using Templates = std::vector<Template>;

    float DamageMax = std::numeric_limits<float>::max(), DamageMin = 0, DamgeMul = 1;
    float DamageFloatCeil = 0.1f, DamageFloatFloor = -0.1f;
    Templates Bullets, explodeEffect, bornEffect, sceneItems;
    engine::Ref<engine::Object> StaticTargetPos, StaticTargetPosParent, BossWalls;
    Template DieEffect, ImmuEffect, SpawnEffect;
    engine::Ref<Effect_DB> effetcts;
    engine::Ref<Collectible_DB> collects;
    engine::Ref<Ability_DB> skills;
    engine::Ref<AvatarLevelDB> levelExps;
    engine::Ref<AvatarPowerDB> powerAttack;
    engine::Ref<engine::Camera> cam;
    engine::Ref<CameraControl> CamControl;
    engine::Ref<engine::AudioClip> OnCollectAudio, OnHitAudio;
    std::vector<engine::Ref<engine::AudioClip>> SkillAudio;
    int MaxLevel = 0;
    std::vector<engine::Ref<engine::Transform>> FreeExpPoints;

    // Both stand still during a pause.
    float CurrTime = 0, DeltaTime = 0;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Started() override;
    void EachFrame() override;
    void LateInFrame() override;

    bool Pasused() const { return m_isPaused; }
    void SetPasused(bool isPaused);
    DamageLimits Limits() const { return {DamageMin, DamageMax, DamgeMul, DamageFloatFloor, DamageFloatCeil}; }

    // -1 from the highest level on, 0 for one that the table lacks.
    int GetLevelExp(int level) const;
    float GetAttackByPower(int power) const { return ByPower(power, &PowerAttack::AttackMul); }
    float GetHPMulByPower(int power) const { return ByPower(power, &PowerAttack::HPMul); }
    // None outside the list.
    static Template At(const Templates& templates, int index);
    int GetCollectIdxById(int id) const;
    // None outside the list.
    Template GetCollect(int position) const;

    // None until it is loaded.
    engine::Ref<Ombrin::Rendering::Optimize::GPUAnimationData> GetBatchChr(int avatarId) const;
    void LoadBatchChr(int /*avatarId*/) {}

    void PlayHitSound() {}
    void PlayCollectSound() {}
    void PlaySkillSound(int /*index*/) {}
    void PlayDieEffect(engine::Vector3 place) const;
    void PlaySpwanEffect(engine::Vector3 place) const;

private:
    float ByPower(int power, float PowerAttack::*factor) const;
    void PlayEffect(const Template& effect, engine::Vector3 place) const;

    bool m_isPaused = false;
    std::map<int, engine::Ref<Ombrin::Rendering::Optimize::GPUAnimationData>> m_batchAnimInfo;
};

}
