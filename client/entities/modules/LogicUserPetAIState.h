#pragma once

#include "client/characters/states/StateManager.h"
#include "engine/base/Math.h"

namespace Ombrin {

class CharacterEntity;
class UserPetEntity;

// What the player's pet does by itself: it keeps to its player, fights beside him, and strolls around him.
class LogicUserPetAIState final : public LogicState {
    using Vector3 = engine::Vector3;

public:
    enum class ePetAIState { Idle = 1, Follow, Fight, Patrol };

    // The pet holds it, and so outlives it.
    explicit LogicUserPetAIState(UserPetEntity& pet) : m_pet(pet) {}

    void OnUpdate() override;
    void Clear() override { m_curState = ePetAIState::Idle; }

    // Somewhere around the player, and never too near.
    static Vector3 PatrolPoint(Vector3 owner, Vector3 inUnitSphere, float radius);

private:
    void ChooseState(const CharacterEntity& owner);
    void ChangeState(ePetAIState state, const CharacterEntity& owner);
    void Follow(const CharacterEntity& owner);
    void Fight(const CharacterEntity& owner);
    void Patrol(const CharacterEntity& owner);
    // At an edge it stands: whoever follows its reports would see it go on for ever.
    void Step(Vector3 place, Vector3 direction);
    bool IsCanFighting(const CharacterEntity& owner) const;
    float DistanceTo(const CharacterEntity& owner) const;
    void DrawPatrolTime();

    UserPetEntity& m_pet;
    ePetAIState m_curState = ePetAIState::Idle;
    // When it strolls on, by the clock of the game.
    double m_patrolTime = 0;
    Vector3 m_partrolRealPos{0};
    float m_skillTimer = 0;
};

}
