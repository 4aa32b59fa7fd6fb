#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/core/neighbours/Neighbour.h"

namespace Ombrin::Common {

struct RolePlace {
    engine::Vector3 position{0}, angles{0}, scale{0};
};

// What the role screens have around the model that they show.
class RoleStage : public Neighbour<RoleStage> {
public:
    // On the turntable of the selection.
    virtual void AttachObj(const engine::Ref<CharacterInstance>& /*role*/, const RolePlace&) {}
    // Fingers can turn it from now on.
    virtual void LetTurn(engine::Object& /*role*/) {}
};

}
