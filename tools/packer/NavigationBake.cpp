/*
 * Bakes the layers of a navigation mesh, tile by tile, from the triangles of a mesh. Baker's
 * constructor numbers the areas and sorts the triangles into tiles; Bake then lets threads take
 * strips of tiles. In each tile the triangles become a heightfield that is filtered, eroded by the
 * walker's radius and cut into packed layers. Meanwhile the threads only read the shared
 * triangles, and each strip is written by the one thread that took it. Bake moves the plan out, so
 * a Baker is good for one call.
 */
#include "tools/packer/NavigationBake.h"

#include <atomic>
#include <cmath>
#include <stdexcept>
#include <thread>

#include <recastnavigation/Recast.h>

#include "engine/base/Format.h"
#include "engine/navigation/TileLayer.h"
#include "engine/object/Layers.h"

using namespace engine;

namespace {

constexpr std::string_view NotWalkable = "Not Walkable";
// Its surfaces until the tile is cut. Where two surfaces lie close together the higher number counts.
constexpr unsigned char Blocked = RC_WALKABLE_AREA;

constexpr int HeightInCells = static_cast<int>(Walker::Height / Walker::CellHeight);
constexpr int StepInCells = static_cast<int>(Walker::Step / Walker::CellHeight);
constexpr int RadiusInCells = static_cast<int>(Walker::Radius / Walker::CellSize);
// So much of the neighbours a tile has to know.
constexpr int Border = RadiusInCells + 3;
// The erosion also eats into the field from its rim. As the border is wider than the radius, that
// loss stays outside the tile itself.
constexpr float BorderSize = Border * Walker::CellSize;
constexpr int CellsAcross = Walker::CellsInTile + 2 * Border;

struct Triangle {
    std::array<Vector3, 3> corners;
    unsigned char area = 0;

    // In degrees from straight up, by the winding of the corners: 0 is a floor, 90 a wall, 180 a
    // ceiling. Swapping two corners turns a floor into a ceiling.
    float Slope() const { return AngleBetween(Cross(corners[1] - corners[0], corners[2] - corners[0]), Up); }
};

class Baker {
public:
    // There has to be a name for each sub-mesh, in the same order, or at() throws. FindExtent
    // starts from the first triangle, so the check for none comes before it.
    Baker(const Mesh& mesh, const std::vector<std::string>& areas) {
        for (int part = 0; part < mesh.SubMeshCount(); ++part)
            Add(mesh, part, NumberOf(areas.at(static_cast<std::size_t>(part))));
        if (m_triangles.empty())
            throw std::runtime_error("the model has no triangles");
        FindExtent();
    }

    NavigationPlan Bake() {
        // The tiles of each strip; strips don't touch one another's.
        std::vector<std::vector<std::string>> strips(static_cast<std::size_t>(m_tilesAlongZ));
        std::atomic<int> next = 0;
        const auto work = [&] {
            for (int z = next++; z < m_tilesAlongZ; z = next++)
                BakeStrip(z, strips[static_cast<std::size_t>(z)]);
        };
        std::vector<std::jthread> threads;
        // The calling thread works as well, so the count starts at 1. Where the number of cores is
        // unknown, 0, it bakes alone.
        for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i)
            threads.emplace_back(work);
        work();
        // Destroying a jthread joins it; only then are the strips complete. They are put together
        // in the order of z, so the result doesn't depend on which thread was faster.
        threads.clear();
        for (std::vector<std::string>& strip : strips)
            std::move(strip.begin(), strip.end(), std::back_inserter(m_plan.layers));
        if (m_plan.layers.empty())
            throw std::runtime_error("nobody can walk here; models have y up");
        return std::move(m_plan);
    }

private:
    unsigned char NumberOf(const std::string& area) {
        if (area == NotWalkable)
            return Blocked;
        if (NavigationAreas::Number(area) < 0)
            throw std::runtime_error(Format("the material \"{0}\" is no navigation area", area));
        const auto known = std::find(m_plan.areas.begin(), m_plan.areas.end(), area);
        // Numbers start at 1, as 0 is RC_NULL_AREA: Grass, Road, Grass gives 1, 2, 1. This has to
        // be worked out before push_back, which can make the iterators invalid.
        const auto number = known - m_plan.areas.begin() + 1;
        if (known == m_plan.areas.end())
            m_plan.areas.push_back(area);
        return static_cast<unsigned char>(number);
    }

    void Add(const Mesh& mesh, int part, unsigned char area) {
        const auto& indices = mesh.Part(part).indices;
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            Triangle triangle{{}, area};
            for (std::size_t corner = 0; corner < 3; ++corner)
                triangle.corners[corner] = mesh.Positions()[indices[i + corner]];
            // Steep ground stays in the list without an area, so that it still stands in the way.
            // Blocked keeps its number at any slope, as FillBodies needs its undersides.
            if (area != Blocked && triangle.Slope() > Walker::SteepestSlope)
                triangle.area = RC_NULL_AREA;
            m_triangles.push_back(triangle);
        }
    }

    void FindExtent() {
        m_low = m_high = m_triangles.front().corners[0];
        for (const Triangle& triangle : m_triangles) {
            for (const Vector3 corner : triangle.corners) {
                m_low = glm::min(m_low, corner);
                m_high = glm::max(m_high, corner);
            }
        }
        m_plan.origin = m_low;
        // One more than the whole tiles that fit: a length of 2.5 tiles gives 3, and 0 still gives
        // 1. Exactly 2 gives 3, so the far edge has a tile too.
        const auto tilesAlong = [](float length) { return static_cast<int>(length / Walker::TileSize) + 1; };
        m_tilesAlongX = tilesAlong(m_high.x - m_low.x);
        m_tilesAlongZ = tilesAlong(m_high.z - m_low.z);

        m_trianglesIn.resize(static_cast<std::size_t>(m_tilesAlongX * m_tilesAlongZ));
        for (std::size_t i = 0; i < m_triangles.size(); ++i) {
            const auto& [a, b, c] = m_triangles[i].corners;
            // Grown by the border, as a tile also rasterizes the rim of its neighbours; a triangle
            // near an edge is thus listed in several tiles.
            const Vector3 low = glm::min(a, glm::min(b, c)) - m_low - BorderSize;
            const Vector3 high = glm::max(a, glm::max(b, c)) - m_low + BorderSize;
            const auto tileAt = [](float place, int tiles) {
                return std::clamp(static_cast<int>(std::floor(place / Walker::TileSize)), 0, tiles - 1);
            };
            for (int z = tileAt(low.z, m_tilesAlongZ); z <= tileAt(high.z, m_tilesAlongZ); ++z) {
                for (int x = tileAt(low.x, m_tilesAlongX); x <= tileAt(high.x, m_tilesAlongX); ++x)
                    TrianglesIn(x, z).push_back(i);
            }
        }
    }

    std::vector<std::size_t>& TrianglesIn(int x, int z) {
        return m_trianglesIn[static_cast<std::size_t>(z * m_tilesAlongX + x)];
    }

    void BakeStrip(int z, std::vector<std::string>& to) {
        for (int x = 0; x < m_tilesAlongX; ++x)
            BakeTile(x, z, to);
    }

    // areaOf chooses: a negative number leaves the triangle out, while 0, RC_NULL_AREA, still
    // draws it as something solid that nobody walks on.
    void Rasterize(int x, int z, rcHeightfield& field, const std::function<int(const Triangle&)>& areaOf) {
        for (const std::size_t index : TrianglesIn(x, z)) {
            const Triangle& triangle = m_triangles[index];
            if (const int area = areaOf(triangle); area >= 0) {
                const auto number = static_cast<unsigned char>(area);
                // Recast reads nine floats from here, so the three corners have to lie without
                // gaps.
                rcRasterizeTriangles(&m_context, &triangle.corners[0].x, &number, 1, field, StepInCells);
            }
        }
    }

    struct Field : rcHeightfield {
        Field(rcContext& context, Vector3 low, Vector3 high) {
            if (!rcCreateHeightfield(&context, *this, CellsAcross, CellsAcross, &low.x, &high.x, Walker::CellSize,
                                     Walker::CellHeight))
                throw std::bad_alloc();
        }
    };

    // Between the underside and the top of a closed body there is no room.
    void FillBodies(int x, int z, Field& field, Vector3 low, Vector3 high) {
        // Only Blocked triangles count; the others pass as walls, 90, which neither side takes.
        // The gap from 89 to 91 keeps upright faces out of both fields.
        const auto facing = [](bool isUp) {
            return [isUp](const Triangle& triangle) {
                const float slope = triangle.area == Blocked ? triangle.Slope() : 90;
                return (isUp ? slope < 89 : slope > 91) ? Blocked : -1;
            };
        };
        Field undersides(m_context, low, high), tops(m_context, low, high);
        Rasterize(x, z, undersides, facing(false));
        Rasterize(x, z, tops, facing(true));
        for (int cell = 0; cell < CellsAcross * CellsAcross; ++cell) {
            const rcSpan* top = tops.spans[cell];
            // Both lists go upwards, so top never has to step back. Tops that end at or below the
            // underside belong to something lower. With an underside that starts at 10 and tops
            // that end at 6 and 30, the cells from 10 to 30 are filled. An underside with no top
            // above it adds nothing.
            for (const rcSpan* under = undersides.spans[cell]; under; under = under->next) {
                while (top && top->smax <= under->smin)
                    top = top->next;
                if (top)
                    rcAddSpan(&m_context, field, cell % CellsAcross, cell / CellsAcross,
                              static_cast<unsigned short>(under->smin), static_cast<unsigned short>(top->smax), Blocked,
                              StepInCells);
            }
        }
    }

    void BakeTile(int x, int z, std::vector<std::string>& to) {
        const auto& inside = TrianglesIn(x, z);
        const auto hasArea = [&](auto isMeant) {
            return std::any_of(inside.begin(), inside.end(),
                               [&](std::size_t index) { return isMeant(m_triangles[index].area); });
        };
        if (!hasArea([](unsigned char area) { return area != RC_NULL_AREA && area != Blocked; }))
            return;
        const Vector3 corner = m_low + Vector3(static_cast<float>(x), 0, static_cast<float>(z)) * Walker::TileSize;
        const Vector3 low = corner - Vector3(BorderSize, 0, BorderSize);
        const Vector3 high{corner.x + Walker::TileSize + BorderSize, m_high.y + Walker::Height,
                           corner.z + Walker::TileSize + BorderSize};
        Field field(m_context, low, high);
        Rasterize(x, z, field, [](const Triangle& triangle) { return triangle.area; });
        if (hasArea([](unsigned char area) { return area == Blocked; }))
            FillBodies(x, z, field, low, high);
        // The order counts. The first filter gives solid spans a low step above walkable ground
        // the area of that ground; the other two then take away ledges and places with too little
        // room above. Blocked still passes for walkable here, so the first doesn't turn it into
        // ground.
        rcFilterLowHangingWalkableObstacles(&m_context, StepInCells, field);
        rcFilterLedgeSpans(&m_context, HeightInCells, StepInCells, field);
        rcFilterWalkableLowHeightSpans(&m_context, HeightInCells, field);

        rcCompactHeightfield ground;
        rcHeightfieldLayerSet layers;
        rcBuildCompactHeightfield(&m_context, HeightInCells, StepInCells, field, ground);
        // Now the obstacles lose their number. It has to happen before the erosion, which keeps
        // the walker's radius away from what has no area.
        std::replace(ground.areas, ground.areas + ground.spanCount, Blocked, RC_NULL_AREA);
        if (!rcErodeWalkableArea(&m_context, RadiusInCells, ground) ||
            !rcBuildHeightfieldLayers(&m_context, ground, Border, HeightInCells, layers))
            throw std::runtime_error(Format("the ground near ({0}, {1}) is too intricate", corner.x, corner.z));
        for (int i = 0; i < layers.nlayers; ++i)
            to.push_back(Pack(x, z, i, layers.layers[i]));
    }

    static std::string Pack(int x, int z, int number, const rcHeightfieldLayer& layer) {
        dtTileCacheLayerHeader header{};
        header.magic = DT_TILECACHE_MAGIC;
        header.version = DT_TILECACHE_VERSION;
        header.tx = x;
        // The tile cache calls the second direction y; here it is z.
        header.ty = z;
        header.tlayer = number;
        std::copy_n(layer.bmin, 3, header.bmin);
        std::copy_n(layer.bmax, 3, header.bmax);
        // One byte each, so a tile can be at most 255 cells across. The border is no longer part
        // of the layer.
        header.width = static_cast<unsigned char>(layer.width);
        header.height = static_cast<unsigned char>(layer.height);
        header.minx = static_cast<unsigned char>(layer.minx);
        header.maxx = static_cast<unsigned char>(layer.maxx);
        header.miny = static_cast<unsigned char>(layer.miny);
        header.maxy = static_cast<unsigned char>(layer.maxy);
        header.hmin = static_cast<unsigned short>(layer.hmin);
        header.hmax = static_cast<unsigned short>(layer.hmax);
        return PackTileLayer(header, layer.heights, layer.areas, layer.cons);
    }

    NavigationPlan m_plan;
    std::vector<Triangle> m_triangles;
    Vector3 m_low{0}, m_high{0};
    int m_tilesAlongX = 0, m_tilesAlongZ = 0;
    std::vector<std::vector<std::size_t>> m_trianglesIn;
    // Without log and timers it has no state.
    rcContext m_context{false};
};

}

NavigationPlan BakeNavigation(const Mesh& mesh, const std::vector<std::string>& areas) {
    return Baker(mesh, areas).Bake();
}
