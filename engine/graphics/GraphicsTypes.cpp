#include "engine/graphics/GraphicsTypes.h"

#include "engine/assets/AssetTypes.h"
#include "engine/graphics/Texture.h"

namespace engine {

void AddGraphicsTypes() {
    for (const std::string_view ending : {".png", ".jpg", ".jpeg"}) {
        AssetTypes::Add(ending, [](std::string bytes) -> std::unique_ptr<Asset> {
            std::string error;
            std::optional<Picture> pixels = DecodePicture(bytes, &error);
            if (!pixels)
                throw std::runtime_error(error);
            return std::make_unique<Texture2D>(std::move(*pixels));
        });
    }
}

}
