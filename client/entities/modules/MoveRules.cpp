/*
 * Works out steps and heights from plain numbers and vectors, and keeps no state between calls.
 */
#include "client/entities/modules/MoveRules.h"

namespace Ombrin::MoveRules {

using engine::Dot;
using engine::Length;
using engine::Normalized;

std::vector<Piece> CutStep(float length, float limit) {
    // Length 5 with limit 1 gives 1 and 2.19 with a report and 1.81 without. A negative limit
    // gives a first piece of 0, so a report is due before the entity moves on.
    limit = std::max(limit, 0.0f);
    if (limit > length)
        return {{length, false}};
    std::vector<Piece> pieces{{limit, true}};
    float left = length - limit;
    for (; left >= C_SERVER_CHECK_MOVE_DIS; left -= C_SERVER_CHECK_MOVE_DIS)
        pieces.push_back({C_SERVER_CHECK_MOVE_DIS, true});
    if (left > 0)
        pieces.push_back({left, false});
    return pieces;
}

Pursuit CatchUp(Vector3 next, Vector3 target, Vector3 direction, float step) {
    constexpr float Reached = 1e-4f;
    const Vector3 gap = target - next;
    const float distance = Length(gap);
    if (distance < Reached || distance <= step)
        return {next, false};
    // The follower gains one more step towards the target, even backwards; when the target is not
    // ahead of it, the chase ends with this step.
    return {next + gap * (step / distance), Dot(gap, direction) > 0};
}

Vector3 FlyTowards(Vector3 position, Vector3 next, Vector3 target) {
    const Vector3 way = next - position, wanted = target - position;
    const float distance = Length(wanted);
    if (distance <= Length(way))
        return target;
    if (engine::AreEqual(Normalized(way), Normalized(wanted)))
        return next;
    return position + wanted * (Length(way) / distance);
}

bool IsPassed(Vector3 position, Vector3 target, Vector3 direction) {
    return Dot(target - position, direction) <= 0;
}

Arc Arc::From(float knockedUp, float seconds, float peak) {
    constexpr float HighEnough = 0.4f;
    if (knockedUp > HighEnough)
        return {.start = knockedUp, .speed = -knockedUp / seconds};
    const float speed = 4 * peak / seconds;
    // With a peak of 0.5 and 1 second, the speed is 2 and the deceleration 4: 0.5 high after half
    // the time, 0 at the end.
    return {.speed = speed, .deceleration = 2 * speed / seconds};
}

float Arc::HeightAt(float seconds) const {
    return std::max(start + speed * seconds - deceleration * seconds * seconds / 2, 0.0f);
}

float FollowGround(float height, float ground, float frameTime, float unseen) {
    constexpr float Pace = 15, MostLeft = 0.7f;
    if (std::abs(ground - height) <= unseen)
        return ground;
    // The last value is the share of the gap that stays: 0.4 after a frame of 0.04 seconds, and at
    // most 0.7.
    return engine::Lerp(ground, height, std::min(1 - Pace * frameTime, MostLeft));
}

float ClampFlyHeight(float height, float minimum, float maximum, float floor) {
    constexpr float NoMinimum = -1;
    if (height > maximum)
        height = maximum;
    else if (height < minimum && minimum != NoMinimum)
        height = minimum;
    // The floor comes last and so wins even over the maximum.
    return std::max(height, floor);
}

}
