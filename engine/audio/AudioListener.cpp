#include "engine/audio/AudioListener.h"

#include "engine/audio/Audio.h"

namespace engine {

void AudioListener::Enabled() {
    Audio::Add(*this);
}

void AudioListener::Disabled() {
    Audio::Remove(*this);
}

Hearing Hear(const Transform& listener, Vector3 place, float blend, float minDistance, float maxDistance) {
    const Vector3 way = place - listener.Position();
    const float distance = Length(way);
    float gain = 1;
    if (distance >= maxDistance)
        gain = 0;
    else if (distance > minDistance)
        // Half as loud at twice the distance, less what would be left at the end.
        gain = (minDistance / distance - minDistance / maxDistance) / (1 - minDistance / maxDistance);
    const Vector3 direction = Inverse(listener.Rotation()) * Normalized(way);
    // What is only partly there comes more from the front.
    return {.gain = Lerp(1, gain, blend), .direction = blend > 0 ? Lerp(Forward, direction, blend) : Vector3(0)};
}

}
