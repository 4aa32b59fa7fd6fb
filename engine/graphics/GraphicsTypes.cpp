/*
 * Ties file endings to functions that turn the bytes of a package entry into an asset, and makes
 * materials known as a content type. A picture that cannot be decoded leaves its function as an
 * exception with the decoder's reason.
 */
#include "engine/graphics/GraphicsTypes.h"

#include <stdexcept>

#include "engine/assets/AssetTypes.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshFile.h"
#include "engine/object/TypeInfo.h"

namespace engine {

void AddGraphicsTypes() {
    const auto decodeTexture = [](std::string bytes) -> std::unique_ptr<Asset> {
        std::string error;
        std::optional<Picture> pixels = DecodePicture(bytes, &error);
        if (!pixels)
            throw std::runtime_error(error);
        auto texture = std::make_unique<Texture2D>(std::move(*pixels), MipMaps::All);
        // Trilinear filtering blends between neighbouring mip maps, which the line above asks for
        // in full.
        texture->SetFilter(TextureFilter::Trilinear);
        return texture;
    };
    for (const char* const ending : {".png", ".jpg", ".jpeg"})
        AssetTypes::Add(ending, decodeTexture);
    AssetTypes::Add(".mesh", [](std::string bytes) { return DecodeMesh(bytes); });
    AssetTypes::Add(".shader", [](std::string bytes) { return std::make_unique<Shader>(std::move(bytes)); });
    Types::Add<Material>();
}

}
