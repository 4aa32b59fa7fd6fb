#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin::Common {

class CharacterInstance;

// A few animations that a figure without an entity goes through by itself, with their sounds and effects. It ends when
// this goes.
class SimpleAnimation {
public:
    virtual ~SimpleAnimation() = default;
    virtual void OnUpdate() = 0;
};

class SimpleAnimations : public Neighbour<SimpleAnimations> {
public:
    // `recording` is the motion-capture file that some of them may play, or empty. None for an unknown id.
    virtual std::unique_ptr<SimpleAnimation> Start(CharacterInstance& /*figure*/, std::int32_t /*id*/,
                                                   const std::string& /*recording*/) {
        return {};
    }
};

}
