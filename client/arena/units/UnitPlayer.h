#pragma once

#include "client/arena/units/Unit.h"

namespace Vortak {

// The player's figure. It moves as the stick says, seen from the camera, gathers experience and can be revived.
class UnitPlayer final : public Unit {
public:
    enum class _MovementMode { Rigid, FreeForm };

    // After a hit that hurt.
    float DamageCd = 2;
    engine::Ref<engine::SphereCollider> collectSphere;
    _MovementMode movementMode = _MovementMode::FreeForm;
    // Abilities that it begins with.
    int emitSkill = -1, emitPassiveSkill = -1;
    float collectRange = 1;
    float collectRangeSkill = 0;
    int currExp = 0;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Started() override { DoStart(); }
    void Disabled() override { collectRangeSkill = 0; }

    void DoStart() override;
    void DoUpdate() override;
    Damage CalDamage(const AttackInstance& attack) override;
    void Die() override;
    UnitPlayer* GetUnitPlayer() override { return this; }
    void Dash(float reach, float seconds) override;

    void Move(engine::Vector2 direction, bool boosting);
    // Of the last step, for the camera.
    float GetVelocity() const;
    int GetLevel() const { return level; }
    bool IsDashing() const { return m_dash.IsRunning(); }
    void GainExp(int value);
    // Lets pick-ups come from so far, for a moment.
    void PullPickUps(float reach);
    // Pick-ups come from within the larger of this and `collectRangeSkill`.
    float GetColletRange() const;
    // As before the first game: level, experience, abilities and effects.
    void StartOver();

private:
    void Walk(engine::Vector3 way);
    bool CheckObstacle(engine::Vector3 direction) const;
    engine::Task DashTo(engine::Vector3 goal, float seconds);
    engine::Task EndPull();

    engine::Vector3 m_velocity{0};
    float m_speed = 0;
    float m_damageCd = 0, m_restoreCd = 0;
    engine::TaskHandle m_dash;
};

}
