#pragma once

#include "client/resources/partial/AwaitedPackages.h"

namespace Ombrin {

class CharacterEntity;

// One side of what a character can do: move, ride, fight. A module lives as long as the character's object; what it
// knows of the present life is one record, which Clear replaces with a fresh one.
class BaseEntityModule : public engine::Mortal {
public:
    // The owner holds the module, and so outlives it.
    explicit BaseEntityModule(CharacterEntity& owner) : m_ownerEntity(owner) {}
    ~BaseEntityModule() override;

    // Once a frame.
    virtual void OnUpdate(float /*deltaTime*/) {}
    virtual void Clear();

protected:
    // Asks for packages that the installation lacks. True when there are some: OnMiniResUpdateComplete follows once
    // they are there, unless the life ends before.
    bool CheckNeedMiniResUpdate(const std::vector<std::string>& miniResList);
    virtual void OnMiniResUpdateComplete(bool /*isSuccess*/) {}

    CharacterEntity& m_ownerEntity;

private:
    AwaitedPackages m_missing;
};

}
