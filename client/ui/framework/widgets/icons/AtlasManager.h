#pragma once

#include "client/ui/framework/widgets/icons/AtlasSlots.h"
#include "engine/base/Setting.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTexture.h"

namespace Ombrin {

namespace Common::IconAtlas {

class RenderTextureAtlas;

// One user of an icon's place in an atlas.
class IconUse {
public:
    IconUse() = default;
    IconUse(RenderTextureAtlas& atlas, std::size_t slot) : m_atlas(atlas), m_slot(slot) {}
    IconUse(IconUse&& other) noexcept : m_atlas(std::exchange(other.m_atlas, {})), m_slot(other.m_slot) {}
    IconUse& operator=(IconUse&& other) noexcept {
        std::swap(m_atlas, other.m_atlas);
        std::swap(m_slot, other.m_slot);
        return *this;
    }
    ~IconUse();

    explicit operator bool() const { return static_cast<bool>(m_atlas); }
    // The part of the atlas that shows it; a clear point for none.
    engine::Rect Uv() const;

private:
    engine::Ref<RenderTextureAtlas> m_atlas;
    std::size_t m_slot = 0;
};

// A texture into which icons are drawn as somebody needs them, so that a panel full of them is drawn at once.
class RenderTextureAtlas : public engine::Mortal {
public:
    RenderTextureAtlas(int width, int height, int iconWidth, int iconHeight);

    // Shows any part of the atlas.
    const engine::Ref<engine::Material>& GetDefaultMaterial() const { return m_defMaterial; }
    // The icon is drawn when it is loaded. None without a name, and when all places are in use.
    IconUse GetIconRes(const std::string& iconPath);
    const AtlasSlots& Slots() const { return m_slots; }

    // Draws everything anew when the device has lost the texture.
    void CheckRenderTexture();

private:
    friend class IconUse;
    void LoadIcon(const std::string& iconPath);
    void BlitTexture(const std::string& iconPath, const engine::Texture& texture, bool isFinal);
    void Draw(const engine::Texture& texture, const engine::Rect& uv);
    engine::Rect UvOf(std::size_t slot) const;

    AtlasSlots m_slots;
    engine::Ref<engine::RenderTexture> m_renderTexture;
    engine::Material m_blitMat;
    engine::Ref<engine::Material> m_defMaterial;
};

}

// One atlas for each group of icons, as large as "atlas_group_config" says for the device.
class AtlasManager {
public:
    // Which rows of the configuration count.
    static inline engine::Setting<int> s_Level{0};

    // None for a group that has no row.
    static engine::Ref<Common::IconAtlas::RenderTextureAtlas> LoadRenderTextureAtlas(const std::string& group);
    static void ReleaseAllAtlas();
};

}
