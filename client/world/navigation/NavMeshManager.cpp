/*
 * Answers where walkers can stand and go on the navigation mesh. Most of it rests on IsBlock,
 * which calls a place free when the nearest point of the mesh has the same x and z. The step
 * functions probe a straight line with it, MoveEdge and GetNearbyPassablePosition look for a way
 * around or out, and the path functions tidy a list of corners. Dynamic blocks are obstacle
 * components put on bodies. Nothing is kept here between calls.
 */
#include "client/world/navigation/NavMeshManager.h"

#include "client/config/SettingMgr.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "engine/navigation/NavigationObstacle.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

using engine::AreaMask;
using engine::Navigation;
using engine::Vector3;

namespace {

// Toward zero.
float ToOneDecimal(float value) {
    // Cuts rather than rounds: 1.29 becomes 1.2, and -1.29 becomes -1.2.
    return static_cast<float>(static_cast<int>(value * 10)) / 10;
}

Vector3 ToOneDecimal(Vector3 place) {
    return {ToOneDecimal(place.x), place.y, ToOneDecimal(place.z)};
}

// The first blocked distance along the way; none when all of it is free.
std::optional<float> FindBlock(Vector3 from, Vector3 direction, float length, float step) {
    constexpr float Tolerance = 0.01f;
    // Looks at each multiple of the step up to the first that reaches the length, which may lie
    // beyond it: length 1 and step 0.3 check 0.3, 0.6, 0.9 and 1.2. The tolerance keeps a rounding
    // error from adding one more when the step divides the length. The start itself is not
    // checked, and a step of 0 would never end.
    for (int i = 1; static_cast<float>(i) * step < length + step - Tolerance; ++i) {
        const float distance = static_cast<float>(i) * step;
        if (NavMeshManager::IsBlock(from + direction * distance))
            return distance;
    }
    return {};
}

}

AreaMask NavMeshManager::GetCanWalkLayer() {
    return AreaMask::Of(LayerUtils::AreaWalkable) | AreaMask::Of(LayerUtils::AreaCenterWalkable);
}

bool NavMeshManager::IsBlock(Vector3 pos, AreaMask mask) {
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    // Without new_block the place is first cut to tenths, so the answer is for the corner of a
    // small grid cell, not for the exact place.
    const Vector3 asked = settings.new_block() ? pos : ToOneDecimal(pos);
    const std::optional<Vector3> found = Navigation::Nearest(asked, settings.sample_dis(), mask);
    // Only x and z are compared. The mesh may lie higher or lower, as long as the search still
    // finds it.
    return !found || !Utils::IsXZEqual(*found, asked);
}

std::optional<Vector3> NavMeshManager::GetNearByPoint(Vector3 pos, float dis, AreaMask mask) {
    return Navigation::Nearest(ToOneDecimal(pos), dis, mask);
}

std::optional<Vector3> NavMeshManager::RayCast(Vector3 sourcePos, Vector3 targetPos, AreaMask mask) {
    const std::optional<engine::EdgeHit> hit = Navigation::CastRay(sourcePos, targetPos, mask);
    return hit ? std::optional(hit->place) : std::nullopt;
}

// Tries in turn: the mesh point nearest to the target, its neighbours a tenth away, and at last
// that point even if it counts as blocked. When the mesh has nothing within Reach of the target,
// the walker stays, or is led out if his own place is blocked.
Vector3 NavMeshManager::MoveEdge(Vector3 curPos, Vector3 targetPos, Vector3 forward, AreaMask mask) {
    constexpr float Reach = 0.5f, Grid = 0.1f;
    const std::optional<Vector3> nearest = Navigation::Nearest(targetPos, Reach, mask);
    // Somebody who stands in the way may have come to stand right here: then the way leads out.
    if (!nearest)
        return IsBlock(curPos, mask) ? GetNearbyPassablePosition(curPos, mask).value_or(curPos) : curPos;
    // Even a point of the mesh can count as blocked, because IsBlock may cut it to tenths and so
    // ask about a place beside it.
    if (!IsBlock(*nearest, mask))
        return *nearest;
    for (int i = -1; i <= 1; ++i) {
        for (int j = -1; j <= 1; ++j) {
            const Vector3 beside = Vector3(i, 0, j);
            // Neighbours that lead backwards are left out; those straight to the side are allowed.
            // The first free one wins, not the one that fits best: with forward (0, 0, 1) the
            // first one tried is (-0.1, 0, 0).
            if (forward.x * beside.x + forward.z * beside.z >= 0 && !IsBlock(*nearest + beside * Grid, mask))
                return *nearest + beside * Grid;
        }
    }
    return *nearest;
}

std::optional<Vector3> NavMeshManager::GetNearbyPassablePosition(Vector3 curPosition, AreaMask mask) {
    if (!IsBlock(curPosition, mask))
        return curPosition;
    // The circle grows, so a near place is found before a wide search is needed. What is found is
    // not put to IsBlock again.
    for (const float radius : {1.0f, 1.5f, 2.0f, 2.5f, 3.0f}) {
        if (const std::optional<Vector3> found = Navigation::Nearest(curPosition, radius, mask))
            return found;
    }
    return {};
}

Vector3 NavMeshManager::GetFinalPos(Vector3 currPos, Vector3 dir, float length, float step) {
    constexpr float SmallestStep = 0.01f;
    if (length < step)
        return currPos;
    const Vector3 direction = engine::Normalized(dir);
    // A step of 0 would keep FindBlock at the start forever.
    const float probe = std::max(step, SmallestStep);
    const std::optional<float> block = FindBlock(currPos, direction, length, probe);
    // Goes back one probe from the block, to the last place found free. With steps of 0.3 and a
    // block at 0.9 one stops at 0.6; a block at the first step leaves one at the start.
    return currPos + direction * (block ? *block - probe : length);
}

bool NavMeshManager::GetFinalPosGround(Vector3 tarPos, Vector3 dir, Vector3& res_pos, float length, float step) {
    constexpr float SmallestStep = 0.01f, UsualStep = 0.1f;
    res_pos = tarPos;
    // Too short a way counts as stopped, with res_pos at the start.
    if (length < step)
        return true;
    const Vector3 direction = engine::Normalized(dir);
    // Differs from GetFinalPos: a step below 0.01 is replaced by 0.1, not by 0.01.
    const float probe = step < SmallestStep ? UsualStep : step;
    const std::optional<float> block = FindBlock(tarPos, direction, length, probe);
    res_pos = tarPos + direction * (block ? *block - probe : length);
    return block.has_value();
}

std::vector<Vector3> NavMeshManager::RemoveSamePoint(std::vector<Vector3> pathPos) {
    // Removes only neighbours that are equal. A path that returns to an earlier place keeps it.
    pathPos.erase(std::unique(pathPos.begin(), pathPos.end(), &Utils::IsEqualEx), pathPos.end());
    return pathPos;
}

std::vector<Vector3> NavMeshManager::ComputePath(std::vector<Vector3> pathPos, float radius) {
    // The first and last places stay as they are, and a radius of 0 changes nothing. Writing i + 1
    // < size rather than subtracting keeps an empty path from wrapping around.
    for (std::size_t i = 1; radius != 0 && i + 1 < pathPos.size(); ++i) {
        const std::optional<engine::EdgeHit> edge = Navigation::ClosestEdge(pathPos[i], GetCanWalkLayer());
        if (edge && edge->distance < radius)
            pathPos[i] = edge->place + edge->normal * radius;
    }
    return pathPos;
}

void NavMeshManager::AddDynamicBlock(engine::Object& body, const Common::Config::CfgDynamicBlockInfo& info) {
    enum BlockType { None, Capsule, Box };
    if (info.block_type() == None)
        return;
    // An obstacle that is already there is used again, so a second call changes it rather than
    // adding another.
    const engine::Ref<engine::NavigationObstacle> obstacle = body.GetOrAddComponent<engine::NavigationObstacle>();
    obstacle->moveThreshold = 1;
    obstacle->secondsToStand = 0.5f;
    // One is added to each number of the record. The numbers 2, 1, 3 become 3, 2, 4: a box of (3,
    // 4, 2), whose height is the third number, or a capsule of (6, 2, 6), whose first is a radius
    // and whose height is the second.
    const Vector3 size = Vector3(info.param1(), info.param2(), info.param3()) + Vector3(1);
    if (info.block_type() == Box) {
        obstacle->shape = engine::ObstacleShape::Box;
        obstacle->size = {size.x, size.z, size.y};
    } else if (info.block_type() == Capsule) {
        obstacle->shape = engine::ObstacleShape::Capsule;
        obstacle->size = {2 * size.x, size.y, 2 * size.x};
    }
}

void NavMeshManager::DelDynamicBlock(engine::Object& body) {
    // Bodies without an obstacle are passed over, such as those whose record had no block type.
    if (const auto obstacle = body.GetComponent<engine::NavigationObstacle>())
        obstacle->Destroy();
}

}
