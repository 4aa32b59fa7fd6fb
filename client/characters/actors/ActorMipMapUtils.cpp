#include "client/characters/actors/ActorMipMapUtils.h"

#include "engine/base/Service.h"
#include "engine/graphics/Texture.h"

namespace Ombrin {

namespace {

struct Biased {
    std::optional<float> bias;
    std::vector<engine::Ref<engine::Texture>> textures;
};

Biased& Now() {
    return engine::Service<Biased>::Get();
}

}

void ActorMipMapUtils::SetActorMipMapInfo(float mipMapBias) {
    Now().bias = mipMapBias;
    for (const engine::Ref<engine::Texture>& texture : Now().textures) {
        if (texture)
            texture->SetMipMapBias(mipMapBias);
    }
}

void ActorMipMapUtils::ClearMipMapSetting() {
    for (const engine::Ref<engine::Texture>& texture : std::exchange(Now(), {}).textures) {
        if (texture)
            texture->SetMipMapBias(0);
    }
}

void ActorMipMapUtils::ProcessActorMipMap(const engine::Ref<engine::Material>& material) {
    const engine::Ref<engine::Texture> texture = material ? material->MainTexture() : nullptr;
    if (!Now().bias || !texture)
        return;
    texture->SetMipMapBias(*Now().bias);
    std::vector<engine::Ref<engine::Texture>>& textures = Now().textures;
    std::erase(textures, nullptr);
    if (std::ranges::find(textures, texture) == textures.end())
        textures.push_back(texture);
}

}
