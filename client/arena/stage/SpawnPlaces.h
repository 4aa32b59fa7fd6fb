#pragma once

#include "engine/base/Math.h"

// How waves are laid out, apart from any scene.
namespace Vortak::SpawnPlaces {

// One of `count` around the player, from his place.
inline engine::Vector3 OnCircle(int number, int count) {
    constexpr float Radius = 40;
    const float angle = 360.0f / static_cast<float>(count) * static_cast<float>(number) * engine::DegreesToRadians;
    return engine::Vector3(std::cos(angle), 0, std::sin(angle)) * Radius;
}

// One of a flying block, six wide.
inline engine::Vector3 InBlock(int number) {
    return {static_cast<float>(2 * (number % 6)), 4, static_cast<float>(2 * (number / 6))};
}

// How long somebody lives who runs past the player; 0 and less mean for ever.
inline float TimeToPass(float distance, float speed) {
    return distance / speed - 10;
}

}
