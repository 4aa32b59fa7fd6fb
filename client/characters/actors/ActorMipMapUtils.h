#pragma once

#include "engine/graphics/Material.h"

namespace Ombrin {

// While it is on, figures that are put together get sharper or softer main textures.
class ActorMipMapUtils {
public:
    static void SetActorMipMapInfo(float mipMapBias);
    // Off again; the textures are as they were.
    static void ClearMipMapSetting();
    static void ProcessActorMipMap(const engine::Ref<engine::Material>& material);
};

}
