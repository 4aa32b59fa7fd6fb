/*
 * Turns the part of a motion's time into the part of its way. Each curve is written once, as it
 * speeds up; EasedPart mirrors it for slowing down and joins two halves for both. The flashes go
 * another way, since they return to their start.
 */
#include "engine/tween/Ease.h"

#include <cmath>

#include "engine/base/Math.h"

namespace engine {

namespace {

// Lets the Back curve dip to about -0.1 near 0.42 before it rises.
constexpr float Overshoot = 1.70158f;
constexpr float ElasticPeriod = 0.3f;
constexpr int Flashes = 2;

float Elastic(float t) {
    // The ends are given exactly; the formula alone would begin slightly off 0.
    if (t <= 0 || t >= 1)
        return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - ElasticPeriod / 4) * 2 * Pi / ElasticPeriod);
}

// A ball that falls and lands lower each time, seen backwards.
float Bounce(float t) {
    static constexpr struct {
        float until, middle, height;
    } jumps[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
    const float time = (1 - t) * 2.75f;
    // Each piece is a parabola that meets the next at 0: the second peaks at 1 - 0.75 = 0.25. The
    // last piece also takes a time of exactly 2.75, which is not below its limit.
    for (const auto& [until, middle, height] : jumps) {
        if (time < until || until == 2.75f)
            return 1 - ((time - middle) * (time - middle) + height);
    }
    return 0;
}

// The curves in the order of the numbers, each as it speeds up. The other two ways are made of it.
constexpr float (*Curves[])(float) = {
    [](float t) { return 1 - std::cos(t * Pi / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return t * t * t * t * t; },
    [](float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); },
    [](float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); },
    Elastic,
    [](float t) { return t * t * ((Overshoot + 1) * t - Overshoot); },
    Bounce,
};

// There and back several times; ends where it began.
float Flash(Ease ease, float t) {
    const float swing = PingPong(t * Flashes * 2, 1);
    switch (ease) {
    case Ease::InFlash:
        return swing * t;
    case Ease::OutFlash:
        return swing * (1 - t);
    case Ease::InOutFlash:
        return swing * PingPong(t * 2, 1);
    default:
        return swing;
    }
}

}

float EasedPart(Ease ease, float part) {
    if (ease == Ease::Linear)
        return part;
    if (ease < Ease::Linear || ease > Ease::InOutFlash)
        ease = Ease::OutQuad;
    if (ease >= Ease::Flash)
        return Flash(ease, part);
    // Three ways for each curve, so the order of Ease and Curves must agree: OutCubic gives 7,
    // thus curve 2 and way 1, and at 0.5 the result is 1 - 0.125 = 0.875.
    const int number = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const auto speedUp = Curves[number / 3];
    switch (number % 3) {
    case 0:
        return speedUp(part);
    case 1:
        return 1 - speedUp(1 - part);
    default:
        return part < 0.5f ? speedUp(part * 2) / 2 : 1 - speedUp(2 - part * 2) / 2;
    }
}

}
