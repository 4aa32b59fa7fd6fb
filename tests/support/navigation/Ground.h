/*
 * Builds a small landscape as a mesh, bakes it into a navigation plan and gives each test a
 * surface that uses it. Model lays rectangles with Add, closes each group with Finish and takes
 * the mesh with Done; Plan bakes that with one area name for each group. NavigationTest puts the
 * plan on a surface and ends the services afterwards.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Layers.h"
#include "tools/packer/NavigationBake.h"

using namespace engine;

// Seen from above, with the heights in it:
//
//      z 20  +---------+
//            | hill 30°|         rises from 0 to 5.77
//        10  +---------+----+----+
//            |  +---+  |    |    |
//            |  |   |  | 0.3| 1.3|     the first strip is a step up and a CenterWalkable; the second is too high
//            |  +---+  |    |    |     the hole reaches from -2 to 2
//       -10  +---------+----+----+
//          x -10      10   14   18
//
// A plane to fly on lies 30 above the square.
class Ground {
public:
    // A rise over a length of 10 at 30 degrees: 10 times 0.57735.
    static constexpr float Hill = 5.7735f;

    static Mesh Model() {
        // Four pieces leave the hole open: one of 20 by 8 in front, two of 8 by 4 beside it and
        // one of 20 by 8 behind. The side pieces end at x = -2 and begin again at x = 2.
        Ground ground;
        for (const auto& [x, z, width, length] :
             {Rect{-10, -10, 20, 8}, Rect{-10, -2, 8, 4}, Rect{2, -2, 8, 4}, Rect{-10, 2, 20, 8}})
            ground.Add({x, 0, z}, {width, 0, 0}, {0, 0, length});
        ground.Add({-10, 0, 10}, {20, 0, 0}, {0, Hill, 10});
        ground.Add({14, 1.3f, -10}, {4, 0, 0}, {0, 0, 20});
        ground.Finish(0);
        ground.Add({10, 0.3f, -10}, {4, 0, 0}, {0, 0, 20});
        ground.Finish(1);
        ground.Add({-10, 30, -10}, {20, 0, 0}, {0, 0, 20});
        ground.Finish(2);
        return ground.Done();
    }

    static NavigationPlan Plan() {
        NavigationAreas::SetNames({{"Walkable", 0}, {"CenterWalkable", 3}, {"Fly", 4}});
        // The names follow the parts of the mesh: part 0 is Walkable, 1 CenterWalkable, 2 Fly. The
        // area numbers 0, 3 and 4 are another matter and are set before the bake.
        return BakeNavigation(Model(), {"Walkable", "CenterWalkable", "Fly"});
    }

    // It looks up; with right and forward exchanged, down.
    void Add(Vector3 corner, Vector3 right, Vector3 forward) {
        // Indices count through the points of all parts, so a new rectangle starts at the number
        // of points so far.
        const auto first = static_cast<std::uint32_t>(m_points.size());
        for (const Vector3 point : {corner, corner + forward, corner + right, corner + forward + right})
            m_points.push_back(point);
        // Two triangles share the edge between points 1 and 2. Their winding decides which side is
        // up.
        for (const std::uint32_t index : {0u, 1u, 2u, 2u, 1u, 3u})
            m_indices.push_back(first + index);
    }
    void Finish(int part) {
        m_mesh.SetIndices(part, m_indices);
        // Only the indices start afresh for the next part; the points stay, as all parts share
        // them.
        m_indices.clear();
    }

    Mesh Done() {
        m_mesh.SetPositions(m_points);
        // The mesh is moved out, so this comes last and once.
        return std::move(m_mesh);
    }

private:
    Mesh m_mesh;
    std::vector<Vector3> m_points;
    std::vector<std::uint32_t> m_indices;
};

class NavigationTest : public testing::Test {
protected:
    // The surface is a member and so already exists here.
    NavigationTest() { surface->mesh = MakeAsset<NavigationMesh>(Ground::Plan()); }
    ~NavigationTest() override { EndServices(); }

    static void Step(double seconds) {
        // Time is rounded up to whole steps: 0.12 seconds run three frames, 0.15 in all.
        for (double time = 0; time < seconds; time += 0.05)
            Frame::Step(0.05);
    }

    const Ref<NavigationSurface> surface = Object::Create("ground")->AddComponent<NavigationSurface>();
    // The areas to walk on, without 4, the one for flying.
    const AreaMask ground = AreaMask::Of(0) | AreaMask::Of(3);
    const AreaMask everything = AreaMask::All();
};
