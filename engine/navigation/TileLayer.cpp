/*
 * Turns the cells of one tile into compressed bytes and back, with zlib doing the compression that
 * Detour leaves to its user. PackTileLayer and UnpackTileLayer each make a Deflate for the one
 * call and turn a failed status into an exception. HeaderOf reads the head of a packed layer
 * without unpacking the cells.
 */
#include "engine/navigation/TileLayer.h"

#include <stdexcept>

#include <zlib.h>

namespace engine {

namespace {

struct Deflate : dtTileCacheCompressor {
    int maxCompressedSize(int size) override { return static_cast<int>(compressBound(static_cast<uLong>(size))); }
    dtStatus compress(const unsigned char* from, int fromSize, unsigned char* to, int most, int* toSize) override {
        // zlib reads the room at `to` from this variable and writes back how much it filled. With
        // too little room it reports an error, which becomes DT_FAILURE.
        uLongf size = static_cast<uLongf>(most);
        const int result = compress2(to, &size, from, static_cast<uLong>(fromSize), Z_BEST_COMPRESSION);
        *toSize = static_cast<int>(size);
        return result == Z_OK ? DT_SUCCESS : DT_FAILURE;
    }
    dtStatus decompress(const unsigned char* from, int fromSize, unsigned char* to, int most, int* toSize) override {
        uLongf size = static_cast<uLongf>(most);
        const int result = uncompress(to, &size, from, static_cast<uLong>(fromSize));
        *toSize = static_cast<int>(size);
        return result == Z_OK ? DT_SUCCESS : DT_FAILURE;
    }
};

// A layer has to go back to the allocator that it came from, so UnpackTileLayer and
// TileLayerDeleter share this one.
dtTileCacheAlloc& Memory() {
    static dtTileCacheAlloc memory;
    return memory;
}

}

void TileLayerDeleter::operator()(dtTileCacheLayer* layer) const {
    dtFreeTileCacheLayer(&Memory(), layer);
}

// The result points into the given bytes and holds only as long as they do. Only their length is
// checked here.
const dtTileCacheLayerHeader& HeaderOf(std::string_view packedLayer) {
    if (packedLayer.size() < sizeof(dtTileCacheLayerHeader))
        throw std::runtime_error("a tile of the navigation mesh is cut off");
    return *reinterpret_cast<const dtTileCacheLayerHeader*>(packedLayer.data());
}

TileLayer UnpackTileLayer(std::string_view bytes) {
    Deflate deflate;
    dtTileCacheLayer* layer = nullptr;
    // It only reads them.
    auto* const data = reinterpret_cast<unsigned char*>(const_cast<char*>(bytes.data()));
    if (dtStatusFailed(dtDecompressTileCacheLayer(&Memory(), &deflate, data, static_cast<int>(bytes.size()), &layer)))
        throw std::runtime_error("a tile of the navigation mesh is damaged");
    return TileLayer(layer);
}

std::string PackTileLayer(dtTileCacheLayerHeader header, const unsigned char* heights, const unsigned char* areas,
                          const unsigned char* connections) {
    Deflate deflate;
    unsigned char* bytes = nullptr;
    int size = 0;
    if (dtStatusFailed(dtBuildTileCacheLayer(&deflate, &header, heights, areas, connections, &bytes, &size)))
        throw std::runtime_error("a tile of the navigation mesh can't be packed");
    std::string packed(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(size));
    // Detour allocated the bytes, so they go back through dtFree once the string has its copy.
    dtFree(bytes);
    return packed;
}

}
