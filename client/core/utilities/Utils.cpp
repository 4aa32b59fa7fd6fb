/*
 * Offers approximate and exact distances, tolerant comparisons, angles, and ground heights found
 * by casting rays. The height functions share a pattern: choose a set of layers, look straight
 * down with LookDown or FindGround, and let HeightOf turn the hit into a height or fall back to
 * the place's own. The layer sets build on each other, from flat ground through buildings to
 * water. RandomInt keeps its position in the table between calls.
 */
#include "client/core/utilities/Utils.h"

#include <cmath>

#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/TypeParser.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"

namespace Ombrin {

using engine::LayerMask;
using engine::RayHit;
using engine::Vector3;
namespace TypeParser = Common::Config::TypeParser;

namespace {

// clang-format off
constexpr float RandomTable[] = {
    0.06f, 0.83f, 0.74f, 0.15f, 0.33f, 0.91f, 0.21f, 0.67f, 0.95f, 0.13f, 0.58f, 0.26f, 0.37f, 0.40f, 0.73f,
    0.01f, 0.79f, 0.48f, 0.52f, 0.20f, 0.35f, 0.56f, 0.41f, 0.86f, 0.02f, 0.54f, 0.07f, 0.51f, 0.53f, 0.47f,
    0.28f, 0.90f, 0.97f, 0.12f, 0.30f, 0.17f, 0.23f, 0.27f, 0.19f, 0.42f, 0.66f, 0.60f, 0.85f, 0.93f, 0.29f,
    0.92f, 0.99f, 0.96f, 0.78f, 0.57f, 0.98f, 0.87f, 0.71f, 0.43f, 0.94f, 0.32f, 0.24f, 0.80f, 0.44f, 0.03f,
    0.70f, 0.82f, 0.31f, 0.65f, 0.72f, 0.04f, 0.46f, 0.69f, 0.49f, 0.18f, 0.75f, 0.45f, 0.61f, 0.89f, 0.63f,
    0.84f, 0.38f, 0.10f, 0.62f, 0.64f, 0.14f, 0.05f, 0.34f, 0.76f, 0.09f, 0.88f, 0.55f, 0.16f, 0.81f, 0.11f,
    0.08f, 0.59f, 0.25f, 0.50f, 0.20f, 0.63f, 0.54f, 0.06f, 0.86f, 0.10f, 0.98f, 0.72f, 0.74f, 0.41f, 0.44f,
    0.89f, 0.45f, 0.77f, 0.64f, 0.75f, 0.59f, 0.09f, 0.12f, 0.35f, 0.61f, 0.68f, 0.77f, 0.36f, 0.22f, 0.39f,
};
// clang-format on

constexpr float AboveGround = 0.01f;
// With the ray length of 2000 in LookDown, a cast from here covers heights from 1000 down to
// -1000.
constexpr float HighAbove = 1000;

// Only x and z of `pos` count; the ray starts at height `from`. Trigger colliders are hit as well.
std::optional<RayHit> LookDown(Vector3 pos, float from, LayerMask layers) {
    return engine::Physics::CastRay({{pos.x, from, pos.z}, {0, -1, 0}}, 2000, layers, engine::Triggers::Include);
}

LayerMask FlatGround() {
    return LayerMask::Of(LayerUtils::PointToObjectLayer) | LayerMask::Of(LayerUtils::Ref_PointToObjectLayer) |
           LayerMask::Of(LayerUtils::TerrainLayer);
}

LayerMask Ground() {
    return FlatGround() | LayerMask::Of(LayerUtils::BuildingLayer);
}

LayerMask FlyingGround() {
    return Ground() | LayerMask::Of(LayerUtils::WatersLayer);
}

// Below the place, or from high above when it lies under the ground.
std::optional<RayHit> FindGround(Vector3 pos) {
    // Starting 2 above the place finds a floor the place has sunk into slightly, yet stays below
    // higher roofs. Only when nothing is hit does the second cast start from the top, where it
    // meets the highest surface first.
    const auto hit = LookDown(pos, pos.y + 2, Ground());
    return hit ? hit : LookDown(pos, HighAbove, Ground());
}

// The margin is added only to a hit; on a miss the place's height comes back unchanged.
float HeightOf(const std::optional<RayHit>& hit, Vector3 pos, float above = AboveGround) {
    return hit ? hit->point.y + above : pos.y;
}

}

int MathfUtils::RandomInt(int range) {
    // Runs on the first call only. The clock picks the starting place, and all callers then
    // advance the same sequence.
    static std::size_t next = static_cast<std::size_t>(engine::Clock::UnixMilliseconds()) % std::size(RandomTable);
    next = (next + 1) % std::size(RandomTable);
    // The largest table value is 0.99, so for a positive range the result stays below it: 0.83
    // with a range of 10 gives 8. The values have two decimals, so a range well above 100 leaves
    // some numbers out.
    return static_cast<int>(RandomTable[next] * static_cast<float>(range));
}

float MathfUtils::fastApproxDistance(float p1x, float p1y, float p2x, float p2y) {
    return fastApproxDeltaDistance(p1x - p2x, p1y - p2y);
}

float MathfUtils::fastApproxDeltaDistance(float deltax, float deltay) {
    // Differences of 3 and 4 give 4 + 0.42 * 3 = 5.26, where the exact distance is 5. No square
    // root is needed.
    const auto [smaller, larger] = std::minmax({std::abs(deltax), std::abs(deltay)});
    return larger + 0.42f * smaller;
}

float MathfUtils::GetDistanceEx(Vector3 pos1, Vector3 pos2) {
    return std::max(std::abs(pos1.x - pos2.x), std::abs(pos1.z - pos2.z));
}

float MathfUtils::GetDistance(Vector3 pos1, Vector3 pos2) {
    return std::hypot(pos1.x - pos2.x, pos1.z - pos2.z);
}

bool MathfUtils::Approximately(float a, float b) {
    return std::abs(a - b) < EPSILON;
}

bool MathfUtils::IsXZEqual(Vector3 pos1, Vector3 pos2) {
    // When the larger difference is under the limit, the smaller one is too, so one test covers
    // both axes.
    return GetDistanceEx(pos1, pos2) < C_FLOAT_MIN_VALUE;
}

bool MathfUtils::IsEqualEx(Vector3 pos1, Vector3 pos2) {
    return GetDistanceEx(pos1, pos2) <= C_FLOAT_MIN_VALUE && std::abs(pos1.y - pos2.y) <= C_FLOAT_MIN_VALUE;
}

bool Utils::Vector3Equal(Vector3 src, Vector3 dest) {
    // The limit is ten times that of IsEqualEx: heights 0.0005 apart are equal here but not there.
    return Vector3EqualRejectY(src, dest) && std::abs(src.y - dest.y) <= 0.001f;
}

bool Utils::Vector3EqualRejectY(Vector3 src, Vector3 dest) {
    return GetDistanceEx(src, dest) <= 0.001f;
}

bool Utils::floatEqual(float src, float dest) {
    return std::abs(src - dest) <= C_FLOAT_MIN_VALUE;
}

Vector3 Utils::RadianToVector3(float radian) {
    // Angle 0 points along x and a quarter turn along z; the result has length 1.
    return {std::cos(radian), 0, std::sin(radian)};
}

float Utils::Vector3ToAngle(Vector3 v) {
    // A tiny angle below the circle's end would be lost in the sum.
    const float angle = std::atan2(v.z, v.x), last = std::nextafter(TWO_PI, 0.0f);
    // For z below 0 atan2 gives a negative angle, which a full turn brings into range: (0, 0, -1)
    // goes from -pi/2 to 3 pi/2, about 4.712.
    return v.z < 0 ? std::min(angle + TWO_PI, last) : angle;
}

Vector3 Utils::Str2Vec3(std::string_view message) {
    // A caller cannot tell a failed parse from a real "[0,0,0]".
    return TypeParser::ParseVector3(message).value_or(Vector3(0));
}

engine::Colour8 Utils::str2Color(std::string_view message) {
    return message.empty() ? engine::Colour8() : TypeParser::ParseColor(message).value_or(engine::Colour8{0, 0, 0, 0});
}

float Utils::ComputePosHeight(Vector3 pos) {
    // The margin is 0.001 here, while the overloads with a tag use AboveGround, 0.01.
    return HeightOf(FindGround(pos), pos, 0.001f);
}

float Utils::ComputePosHeight(Vector3 pos, std::string& tag) {
    // One hit serves both results, so tag and height belong to the same object.
    const auto hit = FindGround(pos);
    tag = hit ? hit->object->Tag() : std::string();
    return HeightOf(hit, pos);
}

float Utils::ComputePosHeight(Vector3 pos, float deltaHeight, std::string& tag) {
    const float height = ComputePosHeight(pos, tag);
    // Takes the margin off again to compare the bare ground. With the place at 10 and a
    // `deltaHeight` of 3, ground at 6 gives 9 < 10 and so 10, while ground at 8 gives 8.01.
    // Without ground both branches return the place's height.
    return height - AboveGround + deltaHeight < pos.y ? pos.y : height;
}

float Utils::ComputeSpecialNPCPosHeight(Vector3 pos) {
    // Leaving out the building layer is what lets the cast start high up without stopping at a
    // roof.
    return HeightOf(LookDown(pos, HighAbove, FlatGround()), pos);
}

float Utils::ComputeFlyGroundHeight(Vector3 pos) {
    // There is no second cast from above: ground that starts more than 2 above the place is not
    // found.
    return HeightOf(LookDown(pos, pos.y + 2, FlyingGround()), pos);
}

float Utils::GetRayCastPoint2Fly(Vector3 pos) {
    // The ray starts 1 above the place and goes up 1000, so a ceiling less than 1 above the place
    // is missed.
    const auto hit = engine::Physics::CastRay({pos + Vector3(0, 1, 0), {0, 1, 0}}, 1000,
                                              LayerMask::Of(LayerUtils::FlyLayer), engine::Triggers::Include);
    return hit ? hit->point.y : 0;
}

float MathGUtils::ComputePosHeight(engine::Vector3 pos) {
    return HeightOf(FindGround(pos), pos);
}

float MathGUtils::ComputeFlyGroundHeight(engine::Vector3 pos, int& layer) {
    // Starts only 0.1 above the place, so a surface higher than that is passed over, unlike in the
    // Utils version with its 2.
    const auto hit = LookDown(pos, pos.y + 0.1f, FlyingGround());
    // Written on a miss as well, so the caller need not set `layer` beforehand.
    layer = hit ? hit->object->Layer() : int(LayerUtils::TerrainLayer);
    return HeightOf(hit, pos);
}

}
