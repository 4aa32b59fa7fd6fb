#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// On a camera that takes the place of the game camera: when it goes, for whatever reason, that shows the world again.
class SpecialCamera : public engine::Component {
public:
    void Destroyed() override;
};

}
