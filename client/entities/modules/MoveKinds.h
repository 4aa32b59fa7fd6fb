#pragma once

#include "client/entities/modules/MoveRules.h"
#include "engine/base/Setting.h"
#include "engine/tween/Tween.h"

namespace Ombrin {

class CharacterEntity;
class MoveModule;

// One way to get from place to place. A movement has one at a time, and begins it anew with each request.
class BaseMove : public engine::Mortal {
protected:
    using Vector3 = engine::Vector3;

public:
    BaseMove(CharacterEntity& owner, MoveModule& movement) : m_ownerEntity(owner), m_movement(movement) {}

    bool isMoveEnd() const { return m_isMoveEnd; }
    void ExecuteMove();
    virtual void Update(float /*deltaTime*/) {}
    // Ends it, and nobody hears of it.
    virtual void Stop() { m_isMoveEnd = true; }

protected:
    virtual void Begin() = 0;
    // Ends it, and the owner hears that it stands.
    void MoveAbort();
    void Place(Vector3 position);
    void Arrive(Vector3 position);

    CharacterEntity& m_ownerEntity;
    MoveModule& m_movement;

private:
    bool m_isMoveEnd = true;
};

// To where the player wants his character, or his pet.
class ManualMove final : public BaseMove {
public:
    using BaseMove::BaseMove;
    void Update(float deltaTime) override;

private:
    void Begin() override;
    // A flyer's height counts.
    float DistanceTo(Vector3 position) const;

    Vector3 m_moveDir{0};
};

// After an entity that goes on, by what the server told last.
class OtherEntityMove final : public BaseMove {
public:
    using BaseMove::BaseMove;
    void Update(float deltaTime) override;

private:
    void Begin() override;
    void Chase(Vector3 next, float step);

    bool m_moveWithTarget = false;
    float m_moveSpeed = 0;
    Vector3 m_curTargetPos{0}, m_curTargetDir{0};
};

// Quickly to where the server says that it stopped.
class OtherEntityMoveThenStop final : public BaseMove {
public:
    using BaseMove::BaseMove;
    void Update(float deltaTime) override;

private:
    void Begin() override;

    Vector3 m_targetPos{0}, m_targetDir{0};
    float m_moveSpeed = 0;
};

// Somebody else moves it: a charge, a blink, a knock-back.
class PassiveMove final : public BaseMove {
public:
    // How high a way through the air rises.
    static inline engine::Setting<float> s_Height{0.5f};

    using BaseMove::BaseMove;
    void Stop() override;

private:
    void Begin() override;
    void Step(float ratio);
    void Complete();

    Vector3 m_startPos{0}, m_targetPos{0};
    std::optional<MoveRules::Arc> m_arc;
    double m_beginTime = 0;
    engine::Tween m_tweener;
};

}
