#pragma once

#include "engine/base/Math.h"

namespace engine {

// How a film fills a target of another shape. The numbers are fixed: scripts pass them.
enum class AspectMode {
    // Pixel by pixel.
    NoScaling,
    FitVertically,
    FitHorizontally,
    // All of the film is seen, or all of the target is filled.
    FitInside,
    FitOutside,
    Stretch,
};

// The sides of the shown film as parts of the target's, in whose middle it lies.
inline Vector2 ShownSize(AspectMode mode, Vector2 film, Vector2 target) {
    const float vertically = film.x / film.y * target.y / target.x, horizontally = 1 / vertically;
    const bool isWide = vertically > 1;
    switch (mode) {
    case AspectMode::NoScaling:
        return film / target;
    case AspectMode::FitVertically:
        return {vertically, 1};
    case AspectMode::FitHorizontally:
        return {1, horizontally};
    case AspectMode::FitInside:
        return isWide ? Vector2(1, horizontally) : Vector2(vertically, 1);
    case AspectMode::FitOutside:
        return isWide ? Vector2(vertically, 1) : Vector2(1, horizontally);
    default:
        return {1, 1};
    }
}

}
