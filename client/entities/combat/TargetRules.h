#pragma once

#include "engine/base/Math.h"

// How targets are chosen, and which a skill reaches.
namespace Ombrin::TargetRules {

// What puts one target before another: whether it fights at all, then its weight in this scene, then how near it is.
struct Rank {
    int fightType = 0;
    int weight = 0;
    float distance = 0;
};
bool ComesBefore(const Rank& a, const Rank& b);

struct Reach {
    // To the middle of the target.
    float range = 0;
    // How much higher or lower it may be.
    float height = 0;
    // In the air the height is a part of the distance too.
    bool isFlying = false;
};
bool IsWithin(const Reach& reach, engine::Vector3 source, engine::Vector3 target);

}
