/*
 * Measures baking and decoding a navigation mesh, searches for points, edges and paths on it, and
 * frames in which moved obstacles cut into it. Town builds the model, and TownFile bakes and
 * encodes it once for the process. The benchmarks after the bake decode that file, either directly
 * or through EnterTown, which puts it into the world as a surface. Searches draw their places from
 * the same height formula that shaped the ground. Those that enter the town end the services
 * afterwards, so that the next one does not find two towns.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Random.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Layers.h"
#include "tools/packer/NavigationBake.h"

using namespace engine;

namespace {

constexpr float HalfTown = 220;
constexpr int HousesAcross = 20;
constexpr int ObstacleCount = 50;

// Gentle hills, with a house of 10 x 10 on each of 400 plots, and a plane to fly on over all of it.
class Town {
public:
    static Mesh Model() {
        Town town;
        // 110 fields over 440 units are 4 units wide each, and need 111 x 111 corners.
        constexpr int Fields = 110;
        for (int z = 0; z <= Fields; ++z) {
            for (int x = 0; x <= Fields; ++x) {
                const Vector3 point = Vector3(x, 0, z) * (2 * HalfTown / Fields) - Vector3(HalfTown, 0, HalfTown);
                town.m_points.push_back({point.x, HeightAt(point.x, point.z), point.z});
                // Corners are numbered row by row, so the neighbour towards greater z is Fields +
                // 1 further on. The last row and column begin no field. A field may name corners
                // that the loop adds later.
                const auto corner = static_cast<std::uint32_t>(z * (Fields + 1) + x);
                if (x < Fields && z < Fields)
                    town.AddField(corner, corner + Fields + 1, corner + 1, corner + Fields + 2);
            }
        }
        town.Finish(0);
        // Plots are 440 / 20 = 22 units wide, so house 0 has its middle at 0.5 x 22 - 220 = -209
        // on both axes. i / HousesAcross divides integers on purpose: it picks the row.
        for (int i = 0; i < HousesAcross * HousesAcross; ++i)
            town.AddHouse((static_cast<float>(i % HousesAcross) + 0.5f) * 2 * HalfTown / HousesAcross - HalfTown,
                          (static_cast<float>(i / HousesAcross) + 0.5f) * 2 * HalfTown / HousesAcross - HalfTown);
        town.Finish(1);
        town.AddLevel(-HalfTown, -HalfTown, 2 * HalfTown, 40);
        town.Finish(2);
        // The parts share one list of points, so it is handed over after the last part has added
        // its own.
        town.m_mesh.SetPositions(town.m_points);
        return std::move(town.m_mesh);
    }

    static float HeightAt(float x, float z) { return 3 * std::sin(x / 30) * std::cos(z / 40); }

private:
    // Two triangles that share the side from b to c and turn the same way round. Callers must keep
    // to this order of corners, or the two would overlap or face apart.
    void AddField(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
        m_indices.insert(m_indices.end(), {a, b, c, c, b, d});
    }
    // Corner 1 lies towards greater z, 2 towards greater x and 3 towards both, which is the order
    // AddField takes.
    std::uint32_t AddLevel(float x, float z, float width, float height) {
        const auto first = static_cast<std::uint32_t>(m_points.size());
        for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)})
            m_points.push_back({x + corner.x * width, height, z + corner.y * width});
        AddField(first, first + 1, first + 2, first + 3);
        return first;
    }
    void AddHouse(float x, float z) {
        const float ground = HeightAt(x, z);
        const std::uint32_t roof = AddLevel(x - 5, z - 5, 10, ground + 8);
        // The floor lies 3 below the ground at the middle of the house. The hills change by less
        // than 1 over the 5 units to each side, so the walls reach into the ground all round.
        const std::uint32_t floor = AddLevel(x - 5, z - 5, 10, ground - 3);
        // The floor was added last, so its six indices end the list, and nothing may be added
        // before these swaps. They turn a b c, c b d into a c b, c d b, so that the floor faces
        // the other way from the roof.
        std::swap(m_indices[m_indices.size() - 5], m_indices[m_indices.size() - 4]);
        std::swap(m_indices[m_indices.size() - 2], m_indices[m_indices.size() - 1]);
        // Goes round the square by corners 0, 1, 3, 2 and adds one wall between floor and roof for
        // each side.
        for (const auto& [a, b] : {std::pair(0u, 1u), std::pair(1u, 3u), std::pair(3u, 2u), std::pair(2u, 0u)})
            AddField(floor + a, roof + a, floor + b, roof + b);
    }
    // Hands the indices gathered so far to one part and empties the list for the next. The part's
    // number is its place in the list of area names given to BakeNavigation: 0 is the ground, 1
    // the houses, 2 the plane to fly on.
    void Finish(int part) {
        m_mesh.SetIndices(part, m_indices);
        m_indices.clear();
    }

    Mesh m_mesh;
    std::vector<Vector3> m_points;
    std::vector<std::uint32_t> m_indices;
};

const std::string& TownFile() {
    // Baked on the first call and kept, so that several benchmarks in one run pay for it once. The
    // area names are set before the bake, which refers to areas by name.
    static const std::string file = [] {
        NavigationAreas::SetNames({{"Walkable", 0}, {"Fly", 4}});
        return EncodeNavigation(BakeNavigation(Town::Model(), {"Walkable", "Not Walkable", "Fly"}));
    }();
    return file;
}

const AreaMask Ground = AreaMask::Of(0);

void EnterTown() {
    Object::Create("town")->AddComponent<NavigationSurface>()->mesh =
        MakeAsset<NavigationMesh>(DecodeNavigation(TownFile()));
}

// Takes no heed of houses: one covers 100 of the 484 square units of its plot, so about a fifth of
// the places lie inside a house.
Vector3 Somewhere() {
    const float x = Random::Range(-HalfTown, HalfTown), z = Random::Range(-HalfTown, HalfTown);
    return {x, Town::HeightAt(x, z), z};
}

}

static void BakeTown(benchmark::State& state) {
    state.SetLabel("target: 5 s");
    const Mesh model = Town::Model();
    // Set here too, since this benchmark does not go through TownFile.
    NavigationAreas::SetNames({{"Walkable", 0}, {"Fly", 4}});
    for (auto _ : state)
        benchmark::DoNotOptimize(BakeNavigation(model, {"Walkable", "Not Walkable", "Fly"}));
}
BENCHMARK(BakeTown)->Unit(benchmark::kMillisecond)->UseRealTime();

static void LoadTown(benchmark::State& state) {
    state.SetLabel("target: 120 ms, on a worker");
    const std::string& file = TownFile();
    for (auto _ : state)
        benchmark::DoNotOptimize(NavigationMesh(DecodeNavigation(file)));
    state.counters["file KB"] = static_cast<double>(file.size()) / 1024;
}
BENCHMARK(LoadTown)->Unit(benchmark::kMillisecond);

static void FindNearestPoint(benchmark::State& state) {
    state.SetLabel("target: 2 us");
    EnterTown();
    for (auto _ : state)
        benchmark::DoNotOptimize(Navigation::Nearest(Somewhere(), 1, Ground));
    EndServices();
}
BENCHMARK(FindNearestPoint);

static void FindNearestPointAndEdge(benchmark::State& state) {
    state.SetLabel("target: 5 us");
    EnterTown();
    for (auto _ : state) {
        // Nearest may find nothing, and such a round measures no search for an edge.
        if (const auto point = Navigation::Nearest(Somewhere(), 1, Ground))
            benchmark::DoNotOptimize(Navigation::ClosestEdge(*point, Ground));
    }
    EndServices();
}
BENCHMARK(FindNearestPointAndEdge);

static void FindPathAcrossTown(benchmark::State& state) {
    state.SetLabel("target: 300 us");
    EnterTown();
    // 218 lies in the free strip along the rim, as the outermost houses reach from 204 to 214. So
    // neither end of a path lies in a house.
    const float edge = HalfTown - 2;
    std::size_t incomplete = 0;
    for (auto _ : state) {
        const float start = Random::Range(-edge, edge), end = Random::Range(-edge, edge);
        incomplete += !Navigation::FindPath({start, Town::HeightAt(start, -edge), -edge},
                                            {end, Town::HeightAt(end, edge), edge}, Ground)
                           .isComplete;
    }
    // One incomplete path fails the run, since its time would not be that of a way across the
    // whole town.
    if (incomplete > 0)
        state.SkipWithError("no path");
    EndServices();
}
BENCHMARK(FindPathAcrossTown)->Unit(benchmark::kMicrosecond);

static void CarveObstacles(benchmark::State& state) {
    state.SetLabel("target: no frame above 1 ms with 50 obstacles that move at once");
    EnterTown();
    std::vector<Ref<NavigationObstacle>> obstacles;
    for (int i = 0; i < ObstacleCount; ++i) {
        obstacles.push_back(Object::Create("obstacle")->AddComponent<NavigationObstacle>());
        obstacles.back()->size = {3, 2, 3};
        obstacles.back()->secondsToStand = 0;
    }
    // The frame that first meets the new obstacles is not measured.
    Frame::Step(0.02);
    double longest = 0;
    for (auto _ : state) {
        state.PauseTiming();
        for (const auto& obstacle : obstacles)
            obstacle->GetTransform().SetPosition(Somewhere());
        state.ResumeTiming();
        // 60 frames of 0.02 give 1.2 seconds after each move. The longest frame is kept over all
        // rounds, because the target is about the worst one and a mean would hide it.
        for (int frame = 0; frame < 60; ++frame) {
            const auto start = std::chrono::steady_clock::now();
            Frame::Step(0.02);
            const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
            longest = std::max(longest, time.count());
        }
    }
    state.counters["longest frame, ms"] = longest;
    EndServices();
}
BENCHMARK(CarveObstacles)->Unit(benchmark::kMillisecond);
