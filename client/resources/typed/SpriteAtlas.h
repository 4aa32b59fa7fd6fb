/*
 * Holds a list of sprites that content fills through Fields, and finds one by its name.
 */
#pragma once

#include "engine/object/Fields.h"
#include "engine/ui/Sprite.h"

namespace Ombrin::Common::Resource {

// Sprites that share a texture, by name.
class SpriteAtlas : public engine::Asset {
public:
    std::vector<engine::Ref<engine::Sprite>> sprites;

    // Searches from the front: empty entries are passed over, the first of two equal names wins,
    // and an unknown name gives null.
    engine::Ref<engine::Sprite> GetSprite(std::string_view name) const {
        const auto found =
            std::ranges::find_if(sprites, [name](const auto& sprite) { return sprite && sprite->Name() == name; });
        return found == sprites.end() ? nullptr : *found;
    }
    static void Fields(engine::FieldList& fields) { fields.Add("sprites", &SpriteAtlas::sprites); }
};

}
