#pragma once

#include "engine/graphics/Material.h"

namespace Ombrin {

// While it is on, figures have sharper or softer main textures: those that are there, and all that come.
class ActorMipMapUtils {
public:
    static void SetActorMipMapInfo(float mipMapBias);
    // Off again; the textures are as they were.
    static void ClearMipMapSetting();
    static void ProcessActorMipMap(const engine::Ref<engine::Material>& material);
};

}
