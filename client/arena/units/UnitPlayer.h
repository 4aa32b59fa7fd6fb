#pragma once

#include "client/arena/units/Unit.h"

namespace Vortak {

// The player's figure. It moves as the stick says, seen from the camera, gathers experience and can be revived.
class UnitPlayer : public Unit {
public:
    enum class _MovementMode { Rigid, FreeForm };

    float DamageCd = 2;
    engine::Ref<engine::SphereCollider> collectSphere;
    _MovementMode movementMode = _MovementMode::FreeForm;
    int emitSkill = -1, emitPassiveSkill = -1;
    float collectRange = 1;
    // Granted by an ability for one frame.
    float collectRangeSkill = 0;
    int currExp = 0;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Started() override { DoStart(); }

    void DoStart() override;
    void DoUpdate() override;
    int CalDamage(const AttackInstance& attack, bool& critical) override;
    void Die() override;
    UnitPlayer* GetUnitPlayer() override { return this; }
    void Dash(float range, float seconds) override;

    void Move(engine::Vector2 direction, bool boosting);
    // Of the last step, for the camera.
    float GetVelocity() const;
    int GetLevel() const { return level; }
    bool IsDashing() const;
    void GainExp(int value);
    float GetColletRange() const;
    // As before the first level: for the next game.
    void StartOver();

private:
    bool CheckObstacle(engine::Vector3 direction) const;
};

}
