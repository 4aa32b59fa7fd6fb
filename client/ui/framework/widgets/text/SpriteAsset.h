#pragma once

#include "client/resources/typed/SpriteAtlas.h"
#include "engine/ui/Graphic.h"

namespace Ombrin {

// The sprites that texts and images show by name. All are parts of one texture.
class SpriteAsset : public Common::Resource::SpriteAtlas {
public:
    // None when the first sprite is missing.
    engine::Ref<engine::Texture> SourceTex() const;
};

// Shows sprites of an atlas in a mesh that its owner builds.
class SpriteGraphic : public engine::MeshGraphic {
public:
    engine::Ref<SpriteAsset> m_spriteAsset;

    engine::Ref<engine::Texture> MainTexture() const override;
    static void Fields(engine::FieldList& fields);
};

}
