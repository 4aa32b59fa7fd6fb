#pragma once

#include "client/ui/framework/widgets/text/SpriteAsset.h"
#include "engine/ui/Image.h"

namespace Ombrin {

// Shows sprites of an atlas by their names in the image on its object.
class RivexSprite : public engine::Component {
public:
    engine::Ref<SpriteAsset> m_SpriteAtlas;

    engine::Ref<engine::Image> GetImage() const { return GetComponent<engine::Image>(); }
    // Without a name, or one that the atlas knows, there is no sprite.
    void SetSprite(const std::string& spriteName);
    void SetGray(bool state);

    static void Fields(engine::FieldList& fields) { fields.Add("m_SpriteAtlas", &RivexSprite::m_SpriteAtlas); }
};

}
