/*
 * Draws every number from one generator, which starts from the random device until Seed is called.
 */
#include "engine/base/Random.h"

namespace engine {

std::mt19937& Random::Source() {
    static std::mt19937 source(std::random_device{}());
    return source;
}

void Random::Seed(std::uint32_t seed) {
    Source().seed(seed);
}

float Random::Value() {
    return static_cast<float>(Source()()) / static_cast<float>(std::mt19937::max());
}

float Random::Range(float from, float to) {
    return from + (to - from) * Value();
}

int Random::Range(int from, int to) {
    // The distribution includes both of its ends, hence to - 1.
    return to <= from ? from : std::uniform_int_distribution<int>(from, to - 1)(Source());
}

Vector3 Random::InsideUnitSphere() {
    for (;;) {
        const Vector3 point(Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f));
        // Points in the cube's corners are drawn again, which keeps the rest evenly spread.
        if (SquaredLength(point) <= 1)
            return point;
    }
}

}
