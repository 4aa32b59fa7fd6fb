/*
 * Fills one flying text from a style and a request, puts it on the screen over a character's bone
 * or a fixed world point, and starts its clip. Show stores the target and a random scatter before
 * it calls Place, and Follow calls Place again with the same scatter, so a text keeps its shift
 * while the character moves. Clear drops the character, empties the letters and moves the widget
 * out of sight, so that the same object can take another text. The parts that Created looks for
 * may be missing, and the rest then works without them.
 */
#include "client/ui/game/heads/UIHeadDynamicInfo.h"

#include "client/core/base/ClientEventManager.h"
#include "engine/base/Random.h"

namespace Ombrin {

using engine::Random;
using engine::Ref;
using engine::Vector3;

void UIHeadDynamicInfo::Created() {
    m_mid = GetTransform().Find("Mid");
    if (m_mid) {
        m_Text = m_mid->GetComponent<engine::Text>();
        m_gradient = m_mid->GetComponent<RivexGradient>();
        m_outline = m_mid->GetComponent<Xj::UI::Outline>();
        // Clips move this child, so its place is kept from before the first one, for Clear to put
        // back.
        m_midRestPos = m_mid->LocalPosition();
    }
    m_sprite = GetObject().GetComponentInChildren<RivexSprite>(engine::Search::WithInactive);
}

void UIHeadDynamicInfo::Show(const HeadBarInfo& style, const Ref<engine::Font>& font, FlyingText text,
                             const SceneCameras& cameras) {
    m_entity = text.entity;
    m_point = text.point;
    // Up to half a unit on each axis, drawn once for each text. A draw in Place would make a
    // following text jitter.
    m_scatter = {Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f)};
    m_isFollowing = m_entity && style.m_IsFollowUser;
    if (m_Text) {
        m_Text->SetText(std::move(text.text));
        if (font)
            m_Text->SetFont(font);
        if (style.m_StyleInfo && style.m_StyleInfo->size() > 0)
            m_Text->SetFontSize(style.m_StyleInfo->size());
        // The request's own colour comes first, then the style's, then the default.
        m_Text->SetColour(text.colour         ? *text.colour
                          : style.m_StyleInfo ? style.m_StyleInfo->color()
                                              : engine::Colour());
    }
    if (!text.colour)
        SetLooks(style);
    // This has to come before the screen effect below, which reads the place back from the
    // transform.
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
    if (m_sprite)
        SetIcon(style);
}

void UIHeadDynamicInfo::SetGradient(const StyleInfo& style) {
    if (!m_gradient)
        return;
    m_gradient->m_TopColor = style.upColor();
    m_gradient->m_BottomColor = style.downColor();
    m_gradient->SetEnabled(style.isOpenGradient());
    m_gradient->MarkDirty();
}

void UIHeadDynamicInfo::SetOutline(const StyleInfo& style) {
    if (!m_outline)
        return;
    m_outline->SetEnabled(style.isOutLine());
    // The material carries the width and colour of the outline. Null replaces it when the style
    // has none, so a reused text does not keep the last one.
    m_Text->SetMaterial(style.isOutLine() ? Xj::UI::Outline::GetMaterial(m_outline->OutlineWidth, style.outLineColor())
                                          : nullptr);
}

void UIHeadDynamicInfo::SetIcon(const HeadBarInfo& style) {
    // Scale 0 hides the picture while its object stays active, and a later style with a sprite
    // name brings it back with scale 1.
    m_sprite->GetTransform().SetLocalScale(Vector3(style.m_SpriteName.empty() ? 0.0f : 1.0f));
    if (style.m_SpriteName.empty())
        return;
    m_sprite->SetSprite(style.m_SpriteName);
    if (engine::RectTransform* const rect = engine::RectTransform::Of(&m_sprite->GetTransform())) {
        rect->SetAnchoredPosition({style.m_IconOffsetX, style.m_IconOffsetY});
        rect->SetSizeDelta({style.m_IconWidth, style.m_IconHeight});
    }
}

void UIHeadDynamicInfo::PlayClip(const std::string& clip) {
    if (!m_mid || clip.empty())
        return;
    // A scale left over from an earlier clip must not carry into this one.
    m_mid->SetLocalScale(Vector3(1));
    m_showTextAnimController = m_mid->GetObject().GetOrAddComponent<ShowTextAnimController>();
    m_showTextAnimController->SetAnimClip(clip);
    m_showTextAnimController->Play();
}

void UIHeadDynamicInfo::Follow(const SceneCameras& cameras) {
    if (m_isFollowing && m_entity)
        Place(cameras);
}

void UIHeadDynamicInfo::Place(const SceneCameras& cameras) {
    if (!cameras)
        return;
    const Vector3 hit = m_entity ? m_entity->entityDisplay().GetBonePosition(EBoneType::Xiong, 0) : m_point;
    // A point that can't be projected sends the text out of sight instead of leaving it at its
    // last place. A later Follow can bring it back.
    if (const std::optional<Vector3> place = cameras.Project(hit + m_scatter))
        GetTransform().SetPosition({place->x, place->y, 0});
    else
        GetTransform().SetLocalPosition(s_InvalidPos);
}

void UIHeadDynamicInfo::Clear() {
    m_entity = nullptr;
    if (m_showTextAnimController)
        m_showTextAnimController->Clear();
    if (m_Text)
        m_Text->SetText({});
    if (m_mid)
        m_mid->SetLocalPosition(m_midRestPos);
    GetTransform().SetLocalPosition(s_InvalidPos);
}

}
