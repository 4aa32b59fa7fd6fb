#pragma once

#include "engine/navigation/Navigation.h"
#include "engine/object/Object.h"

namespace Ombrin {

namespace Common::Config {
class CfgDynamicBlockInfo;
}

// What walkers ask of the scene's navigation mesh.
class NavMeshManager {
    using Vector3 = engine::Vector3;
    using AreaMask = engine::AreaMask;

public:
    // Where one can go on foot.
    static AreaMask GetCanWalkLayer();

    static bool IsBlock(Vector3 pos, AreaMask mask = GetCanWalkLayer());
    static std::optional<Vector3> GetNearByPoint(Vector3 pos, float dis, AreaMask mask);
    // Where a straight walk is stopped; none when it gets there.
    static std::optional<Vector3> RayCast(Vector3 sourcePos, Vector3 targetPos, AreaMask mask);
    // Where a step may lead that is blocked: along the edge. The place itself refuses it.
    static Vector3 MoveEdge(Vector3 curPos, Vector3 targetPos, Vector3 forward, AreaMask mask);
    // The place itself, or a free one up to 3 beside it.
    static std::optional<Vector3> GetNearbyPassablePosition(Vector3 curPosition, AreaMask mask);

    // The farthest free place along a direction, looked at step by step.
    static Vector3 GetFinalPos(Vector3 currPos, Vector3 dir, float length, float step);
    // The same, and whether something stopped it.
    static bool GetFinalPosGround(Vector3 tarPos, Vector3 dir, Vector3& res_pos, float length, float step);

    // Paths: without places that repeat the one before, and with their inner corners so far from the edges.
    static std::vector<Vector3> RemoveSamePoint(std::vector<Vector3> pathPos);
    static std::vector<Vector3> ComputePath(std::vector<Vector3> pathPos, float radius);

    // A body that stands in the others' way, as its record says.
    static void AddDynamicBlock(engine::Object& body, const Common::Config::CfgDynamicBlockInfo& info);
    static void DelDynamicBlock(engine::Object& body);
};

}
