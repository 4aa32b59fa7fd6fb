#pragma once

#include "engine/audio/AudioOutput.h"
#include "engine/object/Object.h"

namespace engine {

// The ears, usually the camera's. Of several working ones the newest hears; without any, sounds come from everywhere.
class AudioListener final : public Component {
public:
    void Enabled() override;
    void Disabled() override;
};

// How something at a place of the world is heard. `blend` 0 is everywhere, 1 is all there. It is at its loudest up to
// the nearer distance, and silent from the farther one on.
Hearing Hear(const Transform& listener, Vector3 place, float blend, float minDistance, float maxDistance);

}
