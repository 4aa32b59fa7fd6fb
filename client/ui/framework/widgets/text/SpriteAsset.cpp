/*
 * Draws sprites with the texture of their atlas, taken from its first sprite; without an atlas the
 * base class chooses, and an atlas that yields no texture gives plain white.
 */
#include "client/ui/framework/widgets/text/SpriteAsset.h"

namespace Ombrin {

using engine::Ref;
using engine::Texture;

Ref<Texture> SpriteAsset::SourceTex() const {
    return !sprites.empty() && sprites.front() ? sprites.front()->GetTexture() : Ref<Texture>();
}

void SpriteGraphic::Fields(engine::FieldList& fields) {
    MeshGraphic::Fields(fields);
    fields.Add("m_spriteAsset", &SpriteGraphic::m_spriteAsset);
}

Ref<Texture> SpriteGraphic::MainTexture() const {
    if (!m_spriteAsset)
        return MeshGraphic::MainTexture();
    const Ref<Texture> atlas = m_spriteAsset->SourceTex();
    return atlas ? atlas : Ref<Texture>(engine::Texture2D::White());
}

}
