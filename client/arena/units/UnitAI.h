#pragma once

#include "client/arena/units/Unit.h"
#include "client/characters/animation/GPUAnimationData.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/skin/SkinnedRenderer.h"

namespace Vortak {

// An enemy. It goes for its target, shoots, hurts the player by touch or explodes. Whoever makes one fills in its
// settings and calls `DoStart`.
class UnitAI final : public Unit {
public:
    // Every one of them attacks; content tells them apart.
    enum class _Behaviour { StandGuard, Aggressive, Aggressive_Trigger, Passive };

    _Behaviour behaviour = _Behaviour::Aggressive;
    // 0: it does not explode.
    int explodeDamage = 0;
    float antiBeatBack = 0;
    bool randFirstAttackDelay = true;
    float firstAttackDelay = 0;
    // Seconds to live; 0 or less: for ever.
    float liftTime = -1;
    float bodyScale = 1;
    // Goes over the ground and round others. Else it flies past.
    bool colliderMove = true;

    static void Fields(engine::FieldList& fields);

    void Enabled() override;
    void DoStart() override;
    void DoUpdate() override;
    void DoPostUpdate() override;
    void PlayAnimtion(const std::string& name, bool loop) override;
    void DoDestroy() override;
    UnitAI* GetUnitAI() override { return this; }

    void TriggerEntered(engine::Collider& other) override;
    void TriggerStayed(engine::Collider& other) override;
    void TriggerLeft(engine::Collider& other) override;

    // Hurts the player when it dies beside him.
    void Explode();

private:
    void EngageHostile();
    void MoveToPoint(engine::Vector3 point);
    bool CheckObstacle(engine::Vector3 direction) const;
    void TouchPlayer(Unit& player);
    void HurtPlayer(Unit& player);
    void ShowFlash(bool isOn);
    void TickAnim(float seconds);
    engine::Ref<engine::Object> WearEffect(const Template& effect);
    engine::Task DelayDestroy();
    void Remove();

    engine::Ref<engine::NavigationAgent> m_agent;
    engine::Ref<engine::SkinnedRenderer> m_skin;
    // The player touches it, and has felt it.
    bool m_isTouching = false;

    // Of one that is drawn with all others of its kind.
    std::string m_animName;
    std::optional<Ombrin::Rendering::Optimize::AnimationTickerClip> m_anim;
    float m_animTime = 0;
};

}
