/*
 * Times three pieces of the world code: the route through the gates of a hundred scenes, the
 * search for a flight to a place out of reach, and the camera's share of a frame. World borrows
 * the set-up of a test fixture without running a test. Each benchmark builds its surroundings
 * first; the two with boxes run one frame before the loop, so that the colliders are taken in.
 */
#include <benchmark/benchmark.h>

#include "client/core/utilities/LayerUtils.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/navigation/PortalManager.h"
#include "client/world/ways/FlyRoute.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"
#include "tests/support/navigation/Ground.h"
#include "tests/support/world/CameraRig.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

namespace {

using engine::Object;
using engine::Vector3;

// The test's own world, without a test.
struct World : WorldFixture {
    World() { engine::Layers::SetNames({{"Default", 0}, {"Terrain", 13}, {"Building", 14}, {"Fly", 19}}); }
    // The base class leaves this abstract, so without it no World could be made.
    void TestBody() override {}
    using WorldFixture::Configure;
};

// Ten rows of ten scenes, each with gates to its neighbours.
std::string HundredScenes() {
    std::string portals;
    // Scenes count from 0 here and from 1 in the text: scene 0 gets gates to ids 2 and 11. A
    // neighbour beyond the edge, such as -1, is worked out but not written. The weight lies
    // between 1 and 7 and is the same in both directions: between scenes 11 and 12 it is 1 + 132 %
    // 7 = 7.
    for (int scene = 0; scene < 100; ++scene) {
        portals += engine::Format("scene {{ scene_id: {0} ", scene + 1);
        for (const auto& [isThere, to] : {std::pair(scene % 10 < 9, scene + 1), std::pair(scene % 10 > 0, scene - 1),
                                          std::pair(scene < 90, scene + 10), std::pair(scene >= 10, scene - 10)}) {
            if (isThere)
                portals += engine::Format("portal {{ scene_id: {0} weight: {1} }} ", to + 1, 1 + scene * to % 7);
        }
        portals += "}";
    }
    return portals;
}

// A plain of 200 x 200 with a plane above it, and an islet that no plane reaches, behind a wall.
engine::NavigationPlan Plain() {
    ::Ground plain;
    plain.Add({-100, 0, -100}, {200, 0, 0}, {0, 0, 200});
    // The islet spans x from 130 to 140, while the plain and the plane above it end at 100.
    plain.Add({130, 0, -5}, {10, 0, 0}, {0, 0, 10});
    plain.Finish(0);
    plain.Add({-100, 30, -100}, {200, 0, 0}, {0, 0, 200});
    plain.Finish(1);
    engine::NavigationAreas::SetNames({{"Walkable", 0}, {"Fly", 4}});
    return BakeNavigation(plain.Done(), {"Walkable", "Fly"});
}

void AddBox(Vector3 place, Vector3 size, int layer) {
    const engine::Ref<Object> box = Object::Create("box");
    box->SetLayer(layer);
    box->GetTransform().SetPosition(place);
    box->AddComponent<engine::BoxCollider>()->SetSize(size);
}

}

static void RouteThroughAHundredScenes(benchmark::State& state) {
    state.SetLabel("target: 200 us");
    World world;
    const std::string portals = HundredScenes();
    World::Configure({}, {{"CfgScenePortalConfig", "scene_portal_config", portals.c_str()}});
    for (auto _ : state) {
        // From one corner of the grid to the opposite one, which takes at least 18 gates.
        if (!Portal::PortalManager::GetInstance().GetProtalPath(1, 100))
            state.SkipWithError("no route");
    }
}
BENCHMARK(RouteThroughAHundredScenes)->Unit(benchmark::kMicrosecond);

static void FlightToWhereNoneLeads(benchmark::State& state) {
    state.SetLabel("target: 5 ms");
    World world;
    const auto surface = Object::Create("plain")->AddComponent<engine::NavigationSurface>();
    surface->mesh = engine::MakeAsset<engine::NavigationMesh>(Plain());
    // A height of 1 around -0.5 puts the top at 0, level with the plain of the mesh.
    AddBox({0, -0.5f, 0}, {200, 1, 200}, LayerUtils::TerrainLayer);
    AddBox({0, 30, 0}, {200, 0.1f, 200}, LayerUtils::FlyLayer);
    // Stands at x = 115, between the plain and the islet, and rises to 100, far above the plane at
    // 30.
    AddBox({115, 0, 0}, {1, 200, 300}, LayerUtils::BuildingLayer);
    engine::Frame::Step(0.02);
    // The goal lies in the middle of the islet. As no way exists, Find has to run through its
    // possibilities before it gives up, which is the dear case.
    const FlyRoutes routes({{-90, 5, 0}, {1, 0, 0}, engine::AreaMask::All()}, {135, 0, 0}, {});
    for (auto _ : state) {
        if (routes.Find())
            state.SkipWithError("there is a way");
    }
}
BENCHMARK(FlightToWhereNoneLeads)->Unit(benchmark::kMicrosecond);

static void FrameOfTheCamera(benchmark::State& state) {
    state.SetLabel("target: 100 us");
    World world;
    CameraControl& camera = MakeCameraRig();
    const engine::Ref<Object> target = Object::Create("target");
    camera.SetTarget(engine::Ref<engine::Transform>(&target->GetTransform()));
    AddBox({0, -0.5f, 0}, {200, 1, 200}, LayerUtils::TerrainLayer);
    engine::Frame::Step(0.02);
    float way = 0;
    for (auto _ : state) {
        target->GetTransform().SetPosition({way += 0.1f, 0, 0});
        // Called directly instead of through a frame, so that nothing but the camera is measured.
        // The target has moved by 0.1 before, which gives it something to follow.
        camera.LateInFrame();
    }
}
BENCHMARK(FrameOfTheCamera)->Unit(benchmark::kMicrosecond);

}
