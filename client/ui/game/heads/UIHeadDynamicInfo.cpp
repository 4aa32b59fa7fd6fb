#include "client/ui/game/heads/UIHeadDynamicInfo.h"

#include "client/core/base/ClientEventManager.h"
#include "engine/base/Random.h"

using engine::Random;
using engine::Ref;
using engine::Vector3;

namespace Ombrin {

void UIHeadDynamicInfo::Created() {
    m_Mid = GetTransform().Find("Mid");
    if (m_Mid) {
        m_Text = m_Mid->GetComponent<engine::Text>();
        m_Gradient = m_Mid->GetComponent<RivexGradient>();
        m_Outline = m_Mid->GetComponent<Xj::UI::Outline>();
        m_MidRestPos = m_Mid->LocalPosition();
    }
    m_Sprite = GetObject().GetComponentInChildren<RivexSprite>(engine::Search::WithInactive);
}

void UIHeadDynamicInfo::Show(const HeadBarInfo& style, const Ref<engine::Font>& font, FlyingText text,
                             const SceneCameras& cameras) {
    m_entity = text.entity;
    m_point = text.point;
    m_scatter = {Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f)};
    m_isFollowing = m_entity && style.m_IsFollowUser;
    if (m_Text) {
        m_Text->SetText(std::move(text.text));
        if (font)
            m_Text->SetFont(font);
        if (style.m_StyleInfo && style.m_StyleInfo->size() > 0)
            m_Text->SetFontSize(style.m_StyleInfo->size());
        m_Text->SetColour(text.colour         ? *text.colour
                          : style.m_StyleInfo ? style.m_StyleInfo->color()
                                              : engine::Colour());
    }
    if (!text.colour)
        SetLooks(style);
    Place(cameras);
    GetTransform().SetRotation(engine::NoRotation);
    PlayClip(text.clip.empty() ? style.m_AnimClipName : text.clip);
    if (!text.screenEffect.empty()) {
        using namespace Common::ClientEvent;
        constexpr bool IsQueued = false, AsksSettings = false, IsAbsolute = true;
        const Vector3 place = GetTransform().Position();
        ClientEventManager::Raise(CE_ScreenUIEffect, {std::move(text.screenEffect), IsQueued, AsksSettings, place.x,
                                                      place.y, 0.0f, IsAbsolute});
    }
}

void UIHeadDynamicInfo::SetLooks(const HeadBarInfo& style) {
    if (m_Text && style.m_StyleInfo) {
        SetGradient(*style.m_StyleInfo);
        SetOutline(*style.m_StyleInfo);
    }
    if (m_Sprite)
        SetIcon(style);
}

void UIHeadDynamicInfo::SetGradient(const StyleInfo& style) {
    if (!m_Gradient)
        return;
    m_Gradient->m_TopColor = style.upColor();
    m_Gradient->m_BottomColor = style.downColor();
    m_Gradient->SetEnabled(style.isOpenGradient());
    m_Gradient->MarkDirty();
}

void UIHeadDynamicInfo::SetOutline(const StyleInfo& style) {
    if (!m_Outline)
        return;
    m_Outline->SetEnabled(style.isOutLine());
    m_Text->SetMaterial(style.isOutLine() ? Xj::UI::Outline::GetMaterial(m_Outline->OutlineWidth, style.outLineColor())
                                          : nullptr);
}

void UIHeadDynamicInfo::SetIcon(const HeadBarInfo& style) {
    m_Sprite->GetTransform().SetLocalScale(Vector3(style.m_SpriteName.empty() ? 0.0f : 1.0f));
    if (style.m_SpriteName.empty())
        return;
    m_Sprite->SetSprite(style.m_SpriteName);
    if (engine::RectTransform* const rect = engine::RectTransform::Of(&m_Sprite->GetTransform())) {
        rect->SetAnchoredPosition({style.m_IconOffsetX, style.m_IconOffsetY});
        rect->SetSizeDelta({style.m_IconWidth, style.m_IconHeight});
    }
}

void UIHeadDynamicInfo::PlayClip(const std::string& clip) {
    if (!m_Mid || clip.empty())
        return;
    m_Mid->SetLocalScale(Vector3(1));
    m_ShowTextAnimController = m_Mid->GetObject().GetOrAddComponent<ShowTextAnimController>();
    m_ShowTextAnimController->SetAnimClip(clip);
    m_ShowTextAnimController->Play();
}

void UIHeadDynamicInfo::Follow(const SceneCameras& cameras) {
    if (m_isFollowing && m_entity)
        Place(cameras);
}

void UIHeadDynamicInfo::Place(const SceneCameras& cameras) {
    if (!cameras)
        return;
    const Vector3 hit = m_entity ? m_entity->entityDisplay().GetBonePosition(EBoneType::Xiong, 0) : m_point;
    if (const std::optional<Vector3> place = cameras.Project(hit + m_scatter))
        GetTransform().SetPosition({place->x, place->y, 0});
    else
        GetTransform().SetLocalPosition(s_InvalidPos);
}

void UIHeadDynamicInfo::Clear() {
    m_entity = nullptr;
    if (m_ShowTextAnimController)
        m_ShowTextAnimController->Clear();
    if (m_Text)
        m_Text->SetText({});
    if (m_Mid)
        m_Mid->SetLocalPosition(m_MidRestPos);
    GetTransform().SetLocalPosition(s_InvalidPos);
}

}
