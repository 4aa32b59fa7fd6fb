#pragma once

#include "client/arena/fight/Ability.h"
#include "client/arena/stage/LevelTables.h"
#include "client/arena/stage/SoundSlots.h"
#include "engine/render/Camera.h"

namespace Vortak {

class CameraControl;
class Collectible_DB;

// The arena's clock, its pause, and all that the level's designer fills in. Once a frame it steps the units.
class ZarnSceneManager : public engine::Component {
public:
    using Template = engine::Ref<engine::ObjectTemplate>;
    using Templates = std::vector<Template>;

    // Everybody else sees the time and the places of this frame.
    static constexpr int Order = -10;

    float DamageMax = std::numeric_limits<float>::max(), DamageMin = 0, DamgeMul = 1;
    float DamageFloatCeil = 0.1f, DamageFloatFloor = -0.1f;
    Templates Bullets, explodeEffect, bornEffect, sceneItems;
    engine::Ref<engine::Object> BossWalls;
    // Where enemies run to who don't follow the player.
    Template StaticTargetPos;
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
    // Enemies keep apart by themselves; else places of a formation are lent to them.
    bool usePhysic = true;

    // Both stand still during a pause. The client may have run for days.
    double CurrTime = 0;
    float DeltaTime = 0;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Started() override;
    void EachFrame() override;
    void LateInFrame() override;

    bool Pasused() const { return m_isPaused; }
    void SetPasused(bool isPaused);
    // How often somebody has asked for a pause. Who was the last knows that nobody else waits behind it.
    int PauseCount() const { return m_pauseCount; }
    DamageLimits Limits() const { return {DamageMin, DamageMax, DamgeMul, DamageFloatFloor, DamageFloatCeil}; }

    // -1 from the highest level on, 0 for one that the table lacks.
    int GetLevelExp(int level) const;
    // What the player's figure is worth from now on.
    void OnPlayerPowerChanged(int power) const;
    // None outside the list.
    static Template At(const Templates& templates, int index);
    int GetCollectIdxById(int id) const;
    // None outside the list.
    Template GetCollect(int position) const;

    // The camera's resting distance.
    void CamZoom(float zoom) const;

    void PlayHitSound();
    void PlayCollectSound();
    void PlaySkillSound(int index);
    void PlayDieEffect(engine::Vector3 place) const;
    void PlaySpwanEffect(engine::Vector3 place) const;

private:
    bool m_isPaused = false;
    int m_pauseCount = 0;
    SoundSlots m_hitSounds{11}, m_collectSounds{6}, m_skillSounds;
};

}
