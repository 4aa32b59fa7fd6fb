#pragma once

#include <random>

#include "engine/base/Math.h"

namespace engine {

// The shared source of chance. Seed it, and a run repeats. Main thread only.
class Random {
public:
    static void Seed(std::uint32_t seed);
    // 0 to 1, both included.
    static float Value();
    static float Range(float from, float to);
    // `to` is not included; `from` when the range is empty.
    static int Range(int from, int to);
    // Of a list that isn't empty.
    template <class List>
    static const auto& OneOf(const List& list) {
        return list[static_cast<std::size_t>(Range(0, static_cast<int>(std::size(list))))];
    }
    static Vector3 InsideUnitSphere();

private:
    static std::mt19937& Source();
};

}
