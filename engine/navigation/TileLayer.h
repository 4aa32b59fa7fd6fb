#pragma once

#include <recastnavigation/DetourTileCacheBuilder.h>

// The cells of one tile, packed as they lie in the file. Shared by the packer, which makes them, and the mesh.
namespace engine {

struct TileLayerDeleter {
    void operator()(dtTileCacheLayer* layer) const;
};
using TileLayer = std::unique_ptr<dtTileCacheLayer, TileLayerDeleter>;

// Throws when the bytes are damaged.
TileLayer UnpackTileLayer(std::string_view bytes);
const dtTileCacheLayerHeader& HeaderOf(std::string_view packedLayer);
// One number for each cell.
std::string PackTileLayer(dtTileCacheLayerHeader header, const unsigned char* heights, const unsigned char* areas,
                          const unsigned char* connections);

}
