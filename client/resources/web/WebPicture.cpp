/*
 * Decodes picture bytes on a worker and builds the texture in the step that follows, so that only
 * the second step creates an engine object.
 */
#include "client/resources/web/WebPicture.h"

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/frame/Workers.h"

namespace Ombrin {

constexpr int LongestSide = 2048;

void DecodeWebPicture(std::string bytes, std::string name,
                      std::function<void(const engine::Ref<engine::Texture2D>&)> done) {
    struct Decoded {
        std::optional<engine::Picture> pixels;
        std::string error;
    };
    // Both lambdas share this, because the function returns before they have run: the first fills
    // it, the second reads it.
    const auto decoded = std::make_shared<Decoded>();
    const auto decode = [decoded, bytes = std::move(bytes)] {
        decoded->pixels = engine::DecodePicture(bytes, &decoded->error, LongestSide);
    };
    engine::Workers::Run(decode, [decoded, name = std::move(name), done = std::move(done)] {
        engine::Ref<engine::Texture2D> texture;
        if (decoded->pixels) {
            texture = engine::MakeAsset<engine::Texture2D>(std::move(*decoded->pixels));
            texture->SetName(name);
        } else {
            engine::LogWarning("The picture {0}: {1}", engine::WithoutSecrets(name), decoded->error);
        }
        // Called after a failure too, then with a null texture, so the caller gets its answer
        // either way.
        done(texture);
    });
}

}
