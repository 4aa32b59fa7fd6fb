#pragma once

#include "engine/base/Math.h"

// The geometry of moves, apart from who makes them.
namespace Ombrin::MoveRules {

using engine::Vector3;

// From here on an entity is put to the server's place rather than moved there.
inline constexpr float C_FORCE_RESET_DIS = 4;
// So far the player's character goes between two reports.
inline constexpr float C_SERVER_CHECK_MOVE_DIS = 2.19f;

// A long step is cut into pieces, so that the server never sees a jump: after each but the last comes a report. `limit`
// is what may still be gone without one.
struct Piece {
    float length;
    bool isReported;

    friend bool operator==(const Piece&, const Piece&) = default;
};
std::vector<Piece> CutStep(float length, float limit);

// One step after a place that goes on in a direction. `next` is where the follower has got by its own step in that
// taken it; who lags behind gains one step more.
struct Pursuit {
    Vector3 position;
    // Not there yet.
    bool goesOn;
};
Pursuit CatchUp(Vector3 next, Vector3 target, Vector3 direction, float step);
// From `position` to `next`, on the line to the target and not beyond it.
Vector3 FlyTowards(Vector3 position, Vector3 next, Vector3 target);
// Gone past the target by the direction in which it was approached.
bool IsPassed(Vector3 position, Vector3 target, Vector3 direction);

// The height of a way through the air, over the ground. It rises to 0.5 and comes down again, or only comes down for
// who was knocked up already.
struct Arc {
    static Arc From(float knockedUp, float seconds, float peak = 0.5f);
    float HeightAt(float seconds) const;

    float start = 0, speed = 0, deceleration = 0;
};

// The player's character, his pet and all riders glide over steps in the ground: a part of the gap closes in each
// frame.
float FollowGround(float height, float ground, float frameTime, float unseen = 0.02f);

// Within the scene's limits for flying, where a minimum of -1 is none, and never below the floor.
float ClampFlyHeight(float height, float minimum, float maximum, float floor);

}
