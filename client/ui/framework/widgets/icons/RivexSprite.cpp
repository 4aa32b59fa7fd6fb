/*
 * Puts a named sprite from m_SpriteAtlas into the image on the same object and leaves greying to
 * SetGraphicGray; without an image both do nothing.
 */
#include "client/ui/framework/widgets/icons/RivexSprite.h"

#include "client/ui/framework/widgets/icons/GraphicGray.h"

namespace Ombrin {

void RivexSprite::SetSprite(const std::string& spriteName) {
    const engine::Ref<engine::Image> image = GetImage();
    if (!image)
        return;
    if (spriteName.empty())
        return image->SetSprite({});
    // A sprite already shown under this name is not looked up again.
    const bool isShown = image->GetSprite() && image->GetSprite()->Name() == spriteName;
    if (!isShown && m_SpriteAtlas)
        image->SetSprite(m_SpriteAtlas->GetSprite(spriteName));
}

void RivexSprite::SetGray(bool state) {
    if (const engine::Ref<engine::Image> image = GetImage())
        SetGraphicGray(*image, state);
}

}
