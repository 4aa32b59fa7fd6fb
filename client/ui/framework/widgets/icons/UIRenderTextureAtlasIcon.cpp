#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"

#include "client/resources/partial/MiniClientManager.h"

using engine::Colour;

namespace Ombrin {

void UIRenderTextureAtlasIcon::Fields(engine::FieldList& fields) {
    fields.Add("m_AtlasGroup", &UIRenderTextureAtlasIcon::m_AtlasGroup);
    fields.Add("m_LastIcon", &UIRenderTextureAtlasIcon::m_LastIcon);
}

void UIRenderTextureAtlasIcon::Enabled() {
    if (!m_LastIcon.empty())
        Show();
}

void UIRenderTextureAtlasIcon::Disabled() {
    StopWaiting();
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
    if (!atlas)
        return;
    MiniClientManager& packages = MiniClientManager::GetInstance();
    MiniClientManager::Paths missing;
    const bool isHere = m_LastIcon.empty() ||
                        packages.CheckResExistByName("icon/" + m_LastIcon, EBundleType::EBundle_UIIcon, missing, false);
    if (!isHere) {
        packages.RaiseResPriority(missing);
        m_uMiniResRegisterID =
            packages.RegisterResUpdateDel(missing, engine::Bind<&UIRenderTextureAtlasIcon::OnDownloaded>(this));
    }
    if (isHere)
        m_use = atlas->GetIconRes(m_LastIcon);
    ShowPart(m_use.Uv());
}

void UIRenderTextureAtlasIcon::ShowPart(const engine::Rect& uv) const {
    const auto image = Image();
    if (!image)
        return;
    if (const auto atlas = AtlasManager::LoadRenderTextureAtlas(m_AtlasGroup))
        image->SetMaterial(atlas->GetDefaultMaterial());
    image->SetUvRect(uv);
}

void UIRenderTextureAtlasIcon::OnDownloaded(bool isSuccess, const engine::ValueList&) {
    m_uMiniResRegisterID = -1;
    if (isSuccess && IsWorking())
        Show();
}

void UIRenderTextureAtlasIcon::StopWaiting() {
    MiniClientManager::GetInstance().UnRegisterResUpdateDel(std::exchange(m_uMiniResRegisterID, -1));
}

void UIRenderTextureAtlasIcon::ClearIcon() {
    StopWaiting();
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
