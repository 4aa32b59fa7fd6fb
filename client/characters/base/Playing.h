#pragma once

namespace Ombrin::Common {

// How an animation is played.
struct Playing {
    // Milliseconds.
    float crossFadeTime = 0;
    float speed = 1;
    // From the start, also while the same animation runs.
    bool restart = false;
    // A part of the clip.
    float beginTime = 0;
};

}
