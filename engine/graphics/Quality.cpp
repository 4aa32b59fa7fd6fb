/*
 * Keeps the current settings in one shared service object and passes two of them on to Graphics:
 * the level as a global mip map bias, the tier as shader keywords. SetLevel also sets the pixel
 * light count. ForDetail walks from a shader to simpler ones until one fits the detail limit.
 */
#include "engine/graphics/Quality.h"

#include <limits>

#include "engine/base/Format.h"
#include "engine/base/Service.h"
#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

struct LevelSettings {
    int pixelLights;
    // Added to that of each texture: smaller pictures are fetched faster.
    float mipMapBias;
};

constexpr LevelSettings Levels[Quality::Highest + 1] = {{0, 1}, {0, 0.5f}, {1, 0.5f}, {1, 0}, {1, 0}, {1, -0.5f}};

struct Settings {
    int level = 3;
    int pixelLights = 1;
    int shaderDetail = std::numeric_limits<int>::max();
    int tier = 3;
};

Settings& Now() {
    return Service<Settings>::Get();
}

}

int Quality::Level() {
    return Now().level;
}

void Quality::SetLevel(int level) {
    // Clamped so that it can index Levels: 9 becomes 5.
    Now().level = std::clamp(level, 0, Highest);
    const LevelSettings& settings = Levels[Now().level];
    // Replaces a count set by hand, so a caller's own count has to come after the level.
    SetPixelLights(settings.pixelLights);
    Graphics::Globals().Set("_MipMapBias", settings.mipMapBias);
}

int Quality::PixelLights() {
    return Now().pixelLights;
}

void Quality::SetPixelLights(int count) {
    Now().pixelLights = std::max(count, 0);
}

int Quality::ShaderDetail() {
    return Now().shaderDetail;
}

void Quality::SetShaderDetail(int most) {
    Now().shaderDetail = most;
}

const Shader& Quality::ForDetail(const Shader& shader) {
    const Shader* drawn = &shader;
    // Each step must lower the detail, which ends the walk even if shaders name each other in a
    // ring. With a limit of 200, 600 goes to 300, and if that names the 600 one again, 300 is
    // drawn.
    while (drawn->Detail() > ShaderDetail()) {
        const Ref<Shader> simpler = Shader::Find(drawn->Simpler());
        if (!simpler || simpler->Detail() >= drawn->Detail())
            break;
        drawn = simpler.Get();
    }
    return *drawn;
}

void Quality::SetTier(int tier) {
    Now().tier = std::clamp(tier, 1, 3);
    for (int i = 1; i <= 3; ++i)
        Graphics::SetKeyword(Format("TIER{0}", i), i == Now().tier);
}

}
