/*
 * Remembers the wanted icon in m_LastIcon and shows it while the component is working. Show gives
 * up the old place, then either takes one in the group's atlas or waits for missing packages,
 * after which OnDownloaded runs Show again. Disabled drops both the wait and the place but keeps
 * the name, from which Enabled restores the icon.
 */
#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"

#include "client/resources/partial/MiniClientManager.h"

namespace Ombrin {

using engine::Colour;

void UIRenderTextureAtlasIcon::Fields(engine::FieldList& fields) {
    fields.Add("m_AtlasGroup", &UIRenderTextureAtlasIcon::m_AtlasGroup);
    fields.Add("m_LastIcon", &UIRenderTextureAtlasIcon::m_LastIcon);
}

void UIRenderTextureAtlasIcon::Enabled() {
    if (!m_LastIcon.empty())
        Show();
}

void UIRenderTextureAtlasIcon::Disabled() {
    m_missing.Forget();
    m_use = {};
}

void UIRenderTextureAtlasIcon::SetIcon(const std::string& iconStr) {
    if (const auto image = Image())
        image->SetTexture({});
    m_LastIcon = iconStr;
    if (IsWorking())
        Show();
}

void UIRenderTextureAtlasIcon::SetAtlasGroup(const std::string& group) {
    if (std::exchange(m_AtlasGroup, group) != group && IsWorking())
        Show();
}

void UIRenderTextureAtlasIcon::Show() {
    ClearIcon();
    // In a full atlas the new icon takes the place of the old one.
    m_use = {};
    const auto atlas = AtlasManager::LoadRenderTextureAtlas(m_AtlasGroup);
    // Without an atlas the image stays clear, as ClearIcon left it.
    if (!atlas)
        return;
    MiniClientManager::Paths missing;
    // An empty name skips the check and goes to GetIconRes, which gives no use for it.
    if (m_LastIcon.empty() || MiniClientManager::GetInstance().CheckResExistByName(
                                  "icon/" + m_LastIcon, EBundleType::EBundle_UIIcon, missing))
        m_use = atlas->GetIconRes(m_LastIcon);
    else
        m_missing.Await(missing, engine::Bind<&UIRenderTextureAtlasIcon::OnDownloaded>(this));
    // While packages are awaited m_use is empty, so this shows the clear point.
    ShowPart(m_use.Uv());
}

void UIRenderTextureAtlasIcon::ShowPart(const engine::Rect& uv) const {
    const auto image = Image();
    if (!image)
        return;
    // Set each time, since the group, and with it the atlas, may have changed since the last call.
    if (const auto atlas = AtlasManager::LoadRenderTextureAtlas(m_AtlasGroup))
        image->SetMaterial(atlas->GetDefaultMaterial());
    image->SetUvRect(uv);
}

void UIRenderTextureAtlasIcon::OnDownloaded(bool isSuccess) {
    if (isSuccess && IsWorking())
        Show();
}

void UIRenderTextureAtlasIcon::ClearIcon() {
    // The wait ends as well, or a finished download would bring the icon back. m_use is kept, so
    // the place stays taken until the next Show or Disabled.
    m_missing.Forget();
    ShowPart({});
}

int UIRenderTextureAtlasIcon::GetDepth() const {
    const auto image = Image();
    return image ? image->Depth() : 0;
}

// The atlas's shader takes a colour without red for grey.
void UIRenderTextureAtlasIcon::SetGray(bool isGray) {
    if (const auto image = Image())
        image->SetColour(isGray ? Colour{0, 1, 0, 1} : Colour{1, 1, 1, 1});
}

void UIRenderTextureAtlasIcon::SetRaycastTarget(bool takesHits) {
    if (const auto image = Image())
        image->SetTakesHits(takesHits);
}

}
