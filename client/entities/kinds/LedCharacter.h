/*
 * Puts a character behind the Walker interface, so that those who lead it need not know the entity
 * class, which is only declared here.
 */
#pragma once

#include "client/world/base/Walker.h"
#include "engine/life/Ref.h"

namespace Ombrin {

class CharacterEntity;

// A character as those see it who lead it along its ways.
class LedCharacter : public Walker, public engine::Mortal {
public:
    explicit LedCharacter(CharacterEntity& entity) : m_entity(entity) {}

    bool IsPlayersOwn() const override;
    Vector3 Place() const override;
    Vector3 Facing() const override;
    engine::AreaMask WalkableAreas() const override;
    float WalkingSpeed() const override;
    bool MayWalk() const override;
    bool StepTo(Vector3 place, Vector3 direction) override;
    void Stand() override;
    PBProto::EFlyStateType FlyState() const override;
    void TakeOff() override;
    void UseFlySkill() override;
    void EndFlySkill() override;
    void Ride() override;
    void Land() override;
    void CastSkill(std::int32_t skillId) override;

private:
    // A plain reference, which cannot tell when the character is gone, so the character has to
    // outlive this object. UserPetEntity sees to that by giving its LedCharacter to a controller
    // that it owns.
    CharacterEntity& m_entity;
};

}
