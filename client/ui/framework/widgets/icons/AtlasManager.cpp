/*
 * Draws icons into shared textures, one atlas for each group, with sizes from the config.
 * AtlasManager makes an atlas when it is first asked for; GetIconRes then takes a slot in it and
 * returns an IconUse, which holds the slot until it is destroyed. The picture arrives through
 * LoadIcon and is drawn into the slot by BlitTexture. A step in each Results phase looks whether
 * the textures still exist and fills a lost one again.
 */
#include "client/ui/framework/widgets/icons/AtlasManager.h"

#include "client/config/XmlCfgManager.h"
#include "client/resources/typed/UIResManager.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "schema/config/ui_style.pb.h"

namespace Ombrin {

using engine::Rect;
using engine::Ref;
using engine::Texture;

namespace Common::IconAtlas {

namespace {

// Pixels between two icons, so that none shows at the edge of another.
constexpr int Gap = 1;

}

IconUse::~IconUse() {
    if (m_atlas)
        m_atlas->m_slots.Release(m_slot);
}

Rect IconUse::Uv() const {
    return m_atlas ? m_atlas->UvOf(m_slot) : Rect{0, 0, 0, 0};
}

RenderTextureAtlas::RenderTextureAtlas(int width, int height, int iconWidth, int iconHeight)
    : m_slots(width, height, iconWidth, iconHeight, Gap),
      m_renderTexture(engine::MakeAsset<engine::RenderTexture>(engine::TargetShape{width, height})),
      m_blitMat(engine::Shader::Find("RenderTexture/IconRender")),
      m_defMaterial(engine::MakeAsset<engine::Material>(engine::Shader::Find("UI/Unlit/Transparent"))) {
    m_renderTexture->SetName("RenderTextureAtlas");
    m_defMaterial->SetMainTexture(m_renderTexture);
    CheckRenderTexture();
}

// Turns pixels into parts of the texture: a slot at (128, 64) of 64 x 64 in an atlas of 512 x 256
// gives x 0.25, y 0.25, width 0.125 and height 0.25.
Rect RenderTextureAtlas::UvOf(std::size_t slot) const {
    const Rect& place = m_slots.All()[slot].place;
    const auto width = static_cast<float>(m_renderTexture->Width()),
               height = static_cast<float>(m_renderTexture->Height());
    return {place.x / width, place.y / height, place.width / width, place.height / height};
}

void RenderTextureAtlas::Draw(const Texture& texture, const Rect& uv) {
    m_blitMat.Set("_DrawRect", engine::Vector4(uv.x, uv.y, uv.Right(), uv.Top()));
    engine::Graphics::Copy(texture, *m_renderTexture, &m_blitMat);
}

// Goes on only when the texture was missing and could be created. It is then painted over as a
// whole, and the icons in use are loaded again; the others wait until someone takes them.
void RenderTextureAtlas::CheckRenderTexture() {
    if (m_renderTexture->Exists() || !m_renderTexture->Create())
        return;
    // Has to come before the loading, since BlitTexture turns away a slot whose isImageSet is
    // still true.
    m_slots.Forget();
    Draw(engine::Texture2D(engine::Picture(1, 1)), {0, 0, 1, 1});
    for (const AtlasSlots::Slot& slot : m_slots.All()) {
        if (slot.users > 0)
            LoadIcon(slot.path);
    }
}

IconUse RenderTextureAtlas::GetIconRes(const std::string& iconPath) {
    const std::optional<std::size_t> slot = iconPath.empty() ? std::nullopt : m_slots.Take(iconPath);
    if (!slot)
        return {};
    IconUse use(*this, *slot);
    // Only the first user starts a load. A second one that comes while it runs finds users at 2
    // and shares the result, and a slot that still has its final picture needs none.
    if (m_slots[*slot].users == 1 && !m_slots[*slot].isImageSet) {
        // Wipes what an earlier icon left in the slot, so it doesn't show until the new one
        // arrives.
        Draw(engine::Texture2D(engine::Picture(1, 1)), UvOf(*slot));
        LoadIcon(iconPath);
    }
    return use;
}

void RenderTextureAtlas::LoadIcon(const std::string& iconPath) {
    // The path is copied into the callback, which may run after the caller's string is gone.
    const auto draw = [this, iconPath](const Ref<Texture>& texture, bool isFinal) {
        if (!texture)
            return;
        // The edge of an icon must not take anything from the other side.
        texture->SetWrap(engine::TextureWrap::Clamp);
        BlitTexture(iconPath, *texture, isFinal);
    };
    Resource::UIResManager::GetInstance().LoadIcon(iconPath, engine::Bind(this, draw));
}

// Its place may belong to another icon by now.
void RenderTextureAtlas::BlitTexture(const std::string& iconPath, const Texture& texture, bool isFinal) {
    const std::optional<std::size_t> slot = m_slots.Find(iconPath);
    if (!slot || m_slots[*slot].isImageSet)
        return;
    Draw(texture, UvOf(*slot));
    // A picture that isn't final is drawn but leaves the slot open, so the next one can replace
    // it. After the final one, later arrivals are dropped.
    m_slots[*slot].isImageSet = isFinal;
}

}

using Common::IconAtlas::RenderTextureAtlas;

namespace {

struct Atlases {
    std::map<std::string, std::unique_ptr<RenderTextureAtlas>> byGroup;
    // Declared after the map and so destroyed before it: the step is gone by the time the atlases
    // go.
    engine::PhaseStep step{engine::Phase::Results, [this] {
                               for (const auto& [group, atlas] : byGroup)
                                   atlas->CheckRenderTexture();
                           }};
};

// Finds the row for this group and for the level in s_Level; null when the config or such a row is
// missing.
const Common::Config::CfgAtlasLevel* GetAtlasLevel(const std::string& group) {
    const auto* const config =
        Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::CfgAtlasGroupConfig>(
            "atlas_group_config");
    if (!config)
        return nullptr;
    for (const auto& each : config->atlas_group()) {
        for (const auto& level : each.level()) {
            if (each.key() == group && level.value() == AtlasManager::s_Level)
                return &level;
        }
    }
    return nullptr;
}

}

Ref<RenderTextureAtlas> AtlasManager::LoadRenderTextureAtlas(const std::string& group) {
    auto& atlases = engine::Service<Atlases>::Get().byGroup;
    if (const auto found = atlases.find(group); found != atlases.end())
        return *found->second;
    const auto* const level = GetAtlasLevel(group);
    // Tested before the map is touched, so an unknown group leaves no empty entry behind that a
    // later call would find and dereference.
    if (!level)
        return {};
    auto& atlas = atlases[group];
    atlas = std::make_unique<RenderTextureAtlas>(level->atlas_width(), level->atlas_height(), level->icon_width(),
                                                 level->icon_height());
    return *atlas;
}

// The map owns the atlases, so this destroys them; the next request for a group builds a new one.
void AtlasManager::ReleaseAllAtlas() {
    engine::Service<Atlases>::Get().byGroup.clear();
}

}
