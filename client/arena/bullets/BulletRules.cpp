/*
 * Works out bounces, PingPong speeds and circle headings from its arguments alone.
 */
#include "client/arena/bullets/BulletRules.h"

namespace Vortak {

using engine::Vector3;

std::optional<Vector3> Bounce(Vector3 velocity, std::string_view wall) {
    static constexpr std::pair<std::string_view, Vector3> Walls[] = {
        {"l", {1, 0, 0}}, {"r", {-1, 0, 0}}, {"t", {0, 0, -1}}, {"b", {0, 0, 1}}};
    const auto found = std::ranges::find(Walls, wall, [](const auto& row) { return row.first; });
    if (found == std::end(Walls))
        return {};
    // Mirrors at the wall's inward normal: (-0.6, 0, 0.8) off "l" becomes (0.6, 0, 0.8).
    return Level(velocity - found->second * (2 * engine::Dot(velocity, found->second)));
}

float PingPongSpeed(float elapsed, float lifeTime) {
    // With lifeTime 4: -1 at 0 s, 0 at 1 s, 1 from 2 s on.
    return lifeTime > 0 ? std::clamp(4 * elapsed / lifeTime - 1, -1.0f, 1.0f) : 1;
}

float CircleHeading(float start, int number, int count) {
    // Whole-number division: 7 bullets stand 51 degrees apart. A count of 0 is taken as 1.
    return start + static_cast<float>(number * (360 / std::max(count, 1)));
}

}
