/*
 * Keeps the packed cell layers of a mesh and builds Detour's polygons from them, tile by tile. Dig
 * and Fill only record holes and mark the tiles they touch; the polygons change when Step rebuilds
 * those tiles. Build unpacks a layer, takes all holes out of its cells, traces the rest into
 * polygons and swaps the tile in the mesh. Nearest and the filters prepare what path searches and
 * rays need.
 */
#include "engine/navigation/NavigationTiles.h"

#include <bit>
#include <cmath>
#include <limits>
#include <stdexcept>

#include <recastnavigation/DetourNavMeshBuilder.h>

#include "engine/navigation/TileLayer.h"
#include "engine/object/Layers.h"

namespace engine {

namespace {

// How far the mesh may stand off from the cells' edge, in cells.
constexpr float EdgeTolerance = 1.1f;
// 0.4 / 0.1 = 4 cells.
constexpr int StepInCells = static_cast<int>(Walker::Step / Walker::CellHeight);
// A search that looks at more polygons gives up.
constexpr int SearchLimit = 16384;
// A tile takes some 50 µs.
constexpr int TilesInStep = 8;
// The search runs in zigzags from tile to tile, which seem longer than they are. Without this it would look everywhere
// before it believes that the straight way is the shortest.
constexpr float Eagerness = 0.9f;
// The mesh may be so far off the ground.
constexpr float HeightTolerance = 1;

// The allocator stands first because the other two are allocated from it as the members are made,
// and they are freed through it before it goes.
struct Contours {
    dtTileCacheAlloc memory;
    dtTileCacheContourSet* const set = dtAllocTileCacheContourSet(&memory);
    dtTileCachePolyMesh* const mesh = dtAllocTileCachePolyMesh(&memory);

    ~Contours() {
        dtFreeTileCachePolyMesh(&memory, mesh);
        dtFreeTileCacheContourSet(&memory, set);
    }
    // Each stage works on the result of the one before, so the first failure ends the chain.
    bool Trace(dtTileCacheLayer& layer) {
        return dtStatusSucceed(dtBuildTileCacheRegions(&memory, layer, StepInCells)) &&
               dtStatusSucceed(dtBuildTileCacheContours(&memory, layer, StepInCells, EdgeTolerance, *set)) &&
               dtStatusSucceed(dtBuildTileCachePolyMesh(&memory, *set, *mesh));
    }
};

void TakeOut(const Hole& hole, dtTileCacheLayer& layer) {
    const dtTileCacheLayerHeader& header = *layer.header;
    const Vector3 corner{header.bmin[0], header.bmin[1], header.bmin[2]};
    const Vector3 low = (hole.Around().Min() - corner) / Walker::CellSize;
    const Vector3 high = (hole.Around().Max() - corner) / Walker::CellSize;
    // Holds cell numbers within the layer: of 35 cells, -3 gives 0 and 40 gives 35. A hole wholly
    // to one side therefore leaves an empty loop.
    const auto cellAt = [](float place, int cells) { return static_cast<int>(Clamp01(place / cells) * cells); };
    for (int z = cellAt(low.z, header.height); z < cellAt(high.z + 1, header.height); ++z) {
        for (int x = cellAt(low.x, header.width); x < cellAt(high.x + 1, header.width); ++x) {
            const int cell = z * header.width + x;
            // The middle of the cell at the height of its ground, so that a hole on a bridge
            // spares the road below.
            const Vector3 place = Vector3(x + 0.5f, 0, z + 0.5f) * Walker::CellSize +
                                  Up * Walker::CellHeight * static_cast<float>(layer.heights[cell]);
            if (hole.Covers(corner + place))
                layer.areas[cell] = DT_TILECACHE_NULL_AREA;
        }
    }
}

// Looks at all polygons in a box.
struct NearestSpot : dtPolyQuery {
    // The cost starts just above the squared radius: a spot exactly at the radius still counts,
    // and one further off does not.
    NearestSpot(const dtNavMeshQuery& asked, Vector3 near, float radius)
        : query(asked), point(near), leastCost(radius * radius + 1e-6f) {}

    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
        for (int i = 0; i < count; ++i) {
            Vector3 place(0);
            bool isAbove = false;
            if (dtStatusFailed(query.closestPointOnPoly(polygons[i], &point.x, &place.x, &isAbove)))
                continue;
            const Vector3 offset = place - point;
            const float height = std::abs(offset.y);
            // Up to 1 of height is free, and only the rest counts: 3 above the mesh costs (3 - 1)²
            // = 4, too much for a radius of 1.
            const float tooHigh = std::max(height - HeightTolerance, 0.0f);
            const float cost = offset.x * offset.x + offset.z * offset.z + tooHigh * tooHigh;
            // Height decides between equal costs. Of two floors straight below, at 0.3 and 0.9,
            // both cost 0 and the nearer one wins.
            if (std::pair(cost, height) < std::pair(leastCost, leastHeight)) {
                std::tie(leastCost, leastHeight) = std::pair(cost, height);
                best = {place, polygons[i]};
            }
        }
    }

    const dtNavMeshQuery& query;
    const Vector3 point;
    float leastCost, leastHeight = std::numeric_limits<float>::max();
    NavigationTiles::Spot best;
};

}

bool Hole::Covers(Vector3 point) const {
    // Brings the offset into the hole's own axes, where the reach can be compared side by side.
    const Vector3 offset = turn * (point - centre);
    if (std::abs(offset.y) > reach.y)
        return false;
    if (isRound)
        return Length(Vector2(offset.x, offset.z)) <= reach.x;
    return std::abs(offset.x) <= reach.x && std::abs(offset.z) <= reach.z;
}

Bounds Hole::Around() const {
    // A box may be turned any way, so its diagonal is taken: a reach of 3 by 4 gives 5.
    const float width = isRound ? reach.x : Length(Vector2(reach.x, reach.z));
    return {centre, {width, reach.y, width}};
}

struct NavigationTiles::Layer {
    dtTileCacheLayerHeader header;
    std::string bytes;
};

NavigationTiles::NavigationTiles(const NavigationPlan& plan)
    : m_origin(plan.origin), m_areas(plan.areas), m_mesh(dtAllocNavMesh()), m_query(dtAllocNavMeshQuery()) {
    for (const std::string& bytes : plan.layers) {
        m_layers.push_back({HeaderOf(bytes), bytes});
        const dtTileCacheLayerHeader& header = m_layers.back().header;
        m_layerNumbers.emplace(std::pair(header.tx, header.ty), m_layers.size() - 1);
    }

    dtNavMeshParams params{};
    std::copy_n(&m_origin.x, 3, params.orig);
    params.tileWidth = params.tileHeight = Walker::TileSize;
    // Shares the bits of a polygon's number between tiles and the polygons in a tile. 100 layers
    // take 7 bits, which is room for 128 tiles, and the polygons get the rest.
    const int tileBits = std::bit_width(std::max<std::size_t>(m_layers.size(), 1));
    params.maxTiles = 1 << tileBits;
    params.maxPolys = 1 << std::max(NumberBits - tileBits, 0);
    if (dtStatusFailed(m_mesh->init(&params)) || dtStatusFailed(m_query->init(m_mesh.get(), SearchLimit)))
        throw std::runtime_error("the navigation mesh is too large");
    // All tiles are built at once here, so the mesh is whole when the constructor returns.
    for (const Layer& layer : m_layers)
        Build(layer);
}

NavigationTiles::~NavigationTiles() = default;

template <class IsWanted>
dtQueryFilter NavigationTiles::FilterBy(IsWanted isWanted) const {
    unsigned short flags = 0;
    for (std::size_t i = 0; i < m_areas.size(); ++i) {
        // The bit is the place in this mesh's own list, as Build sets it: the third name is area 3
        // and flag 1 << 2 = 4. When no name is wanted, no polygon passes.
        if (isWanted(m_areas[i]))
            flags = static_cast<unsigned short>(flags | 1 << i);
    }
    dtQueryFilter filter;
    filter.setIncludeFlags(flags);
    for (int area = 0; area < DT_MAX_AREAS; ++area)
        filter.setAreaCost(area, Eagerness);
    return filter;
}

dtQueryFilter NavigationTiles::FilterOf(AreaMask areas) const {
    // The mask counts by NavigationAreas and the flags by this mesh's list; the name links the
    // two.
    return FilterBy([areas](const std::string& name) { return areas.Has(NavigationAreas::Number(name)); });
}

dtQueryFilter NavigationTiles::FilterOf(std::string_view area) const {
    return FilterBy([area](const std::string& name) { return name == area; });
}

std::optional<NavigationTiles::Spot> NavigationTiles::Nearest(Vector3 point, float radius,
                                                              const dtQueryFilter& filter) const {
    NearestSpot nearest(*m_query, point, radius);
    // Taller than wide, as the free height must not use up the radius: a radius of 1 looks 2 up
    // and down.
    const Vector3 reach{radius, radius + HeightTolerance, radius};
    m_query->queryPolygons(&point.x, &reach.x, &filter, &nearest);
    return nearest.best.polygon ? std::optional(nearest.best) : std::nullopt;
}

int NavigationTiles::Dig(const Hole& hole) {
    m_holes.emplace(++m_lastHole, hole);
    MarkChanged(hole);
    return m_lastHole;
}

void NavigationTiles::Fill(int hole) {
    if (const auto found = m_holes.find(hole); found != m_holes.end()) {
        // Before the erasing, which ends the hole that is being read.
        MarkChanged(found->second);
        m_holes.erase(found);
    }
}

void NavigationTiles::Step() {
    // The rest waits for later calls: 20 marked tiles take three.
    for (int i = 0; i < TilesInStep && !m_changed.empty(); ++i)
        Build(m_layers[m_changed.extract(m_changed.begin()).value()]);
}

void NavigationTiles::MarkChanged(const Hole& hole) {
    // Rounds down, not towards zero. Tiles are 7 wide, so -0.5 belongs to tile -1 and must not
    // touch tile 0.
    const auto tileAt = [](float place) { return static_cast<int>(std::floor(place / Walker::TileSize)); };
    const Vector3 low = hole.Around().Min() - m_origin, high = hole.Around().Max() - m_origin;
    for (int x = tileAt(low.x); x <= tileAt(high.x); ++x) {
        // Keys are sorted by x and then z, so for one x the wanted tiles lie in one run.
        const auto end = m_layerNumbers.upper_bound({x, tileAt(high.z)});
        for (auto layer = m_layerNumbers.lower_bound({x, tileAt(low.z)}); layer != end; ++layer)
            m_changed.insert(layer->second);
    }
}

void NavigationTiles::Build(const Layer& packed) {
    // Unpacked anew each time: holes are cut into this copy only, and ground comes back once its
    // hole is filled.
    const TileLayer layer = UnpackTileLayer(packed.bytes);
    const dtTileCacheLayerHeader& header = packed.header;
    for (const auto& [number, hole] : m_holes)
        TakeOut(hole, *layer);
    Contours contours;
    if (!contours.Trace(*layer))
        throw std::runtime_error("a tile of the navigation mesh has no sense");
    // The old tile has to go before another can take its place. This comes before the return
    // below, so a tile that is dug away entirely disappears.
    m_mesh->removeTile(m_mesh->getTileRefAt(header.tx, header.ty, header.tlayer), nullptr, nullptr);
    const dtTileCachePolyMesh& mesh = *contours.mesh;
    if (mesh.npolys == 0)
        return;
    // Area numbers begin at 1, flags at bit 0.
    for (int i = 0; i < mesh.npolys; ++i)
        mesh.flags[i] = static_cast<unsigned short>(1 << (mesh.areas[i] - 1));

    dtNavMeshCreateParams params{};
    params.verts = mesh.verts;
    params.vertCount = mesh.nverts;
    params.polys = mesh.polys;
    params.polyAreas = mesh.areas;
    params.polyFlags = mesh.flags;
    params.polyCount = mesh.npolys;
    params.nvp = mesh.nvp;
    params.walkableHeight = Walker::Height;
    params.walkableRadius = Walker::Radius;
    params.walkableClimb = Walker::Step;
    params.tileX = header.tx;
    params.tileY = header.ty;
    params.tileLayer = header.tlayer;
    params.cs = Walker::CellSize;
    params.ch = Walker::CellHeight;
    std::copy_n(header.bmin, 3, params.bmin);
    std::copy_n(header.bmax, 3, params.bmax);
    unsigned char* data = nullptr;
    int size = 0;
    // With DT_TILE_FREE_DATA the mesh owns the data once the tile is added; if adding fails, it
    // must be freed here.
    if (dtCreateNavMeshData(&params, &data, &size) &&
        dtStatusFailed(m_mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr)))
        dtFree(data);
}

}
