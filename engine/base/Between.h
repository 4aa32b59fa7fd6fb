#pragma once

#include "engine/base/Json.h"

namespace engine {

// Any number from one to the other. Written as [1, 2], or as one number when there is no choice.
struct Between {
    float from = 0, to = 0;

    constexpr Between() = default;
    constexpr Between(float value) : from(value), to(value) {}
    constexpr Between(float low, float high) : from(low), to(high) {}

    float At(float part) const { return from + (to - from) * part; }
    // The one that is farther from zero.
    float Farthest() const { return std::max(std::abs(from), std::abs(to)); }

    bool Read(const Json& json);
    Json Write() const;
    static std::string What() { return "a number, or [lowest, highest]"; }
};

}
