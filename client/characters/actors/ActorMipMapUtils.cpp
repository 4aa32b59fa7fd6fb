#include "client/characters/actors/ActorMipMapUtils.h"

#include "engine/base/Service.h"
#include "engine/graphics/Texture.h"

namespace Ombrin {

namespace {

// All figures' textures have it. There is no list of them, which would keep those that nobody needs any more.
struct SharedBias {
    std::shared_ptr<float> value = std::make_shared<float>(0.0f);
};

}

void ActorMipMapUtils::SetActorMipMapInfo(float mipMapBias) {
    *engine::Service<SharedBias>::Get().value = mipMapBias;
}

void ActorMipMapUtils::ClearMipMapSetting() {
    SetActorMipMapInfo(0);
}

void ActorMipMapUtils::ProcessActorMipMap(const engine::Ref<engine::Material>& material) {
    if (const engine::Ref<engine::Texture> texture = material ? material->MainTexture() : nullptr)
        texture->SetMipMapBias(engine::Service<SharedBias>::Get().value);
}

}
