/*
 * Connects two helpers to a text by subscriptions that last while they are enabled. One answers
 * clicks on links: web addresses are opened by the system, other names go to the scripts with the
 * place of the text on the screen. The other rewrites the opacity in the colour marks when the
 * vertices of the text are marked dirty.
 */
#include "client/ui/framework/widgets/text/RivexTextOnClick.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"

namespace Ombrin {

using engine::Bind;

void RivexTextOnClick::Created() {
    richText = GetComponent<RivexRichText>();
    if (!richText)
        return;
    richText->SetTakesHits(true);
    EventTriggerListener::Get(GetObject());
}

void RivexTextOnClick::Enabled() {
    if (richText)
        m_clicks = richText->onHrefClick.Subscribe(Bind<&RivexTextOnClick::OnHrefClick>(this));
}

void RivexTextOnClick::OnHrefClick(const std::string& hrefName) {
    if (!richText)
        return;
    if (hrefName.starts_with("http://") || hrefName.starts_with("https://")) {
        engine::Application::OpenAddress(hrefName);
        return;
    }
    const engine::Vector3 place = richText->GetRectTransform().Position();
    const engine::Ref<engine::Camera>& camera = RivexCamera::uiCamera;
    CallLuaMethodManager::OnClickTextEvent(hrefName, camera ? camera->WorldToScreen(place) : place);
}

void RivexRichTextAlphaUpdater::Fields(engine::FieldList& fields) {
    fields.Add("m_Text", &RivexRichTextAlphaUpdater::m_Text);
}

void RivexRichTextAlphaUpdater::Created() {
    if (!m_Text)
        m_Text = GetComponent<engine::Text>();
}

void RivexRichTextAlphaUpdater::Enabled() {
    if (m_Text)
        m_changes = m_Text->verticesDirtied.Subscribe(Bind<&RivexRichTextAlphaUpdater::OnVertDirty>(this));
}

void RivexRichTextAlphaUpdater::OnVertDirty() {
    constexpr std::string_view Start = "<color=#", Digits = "0123456789abcdef";
    constexpr std::size_t Length = 8;
    // Cut down, not rounded: an opacity of 0.5 gives 127, which the next line writes as 7f.
    const auto alpha = static_cast<std::size_t>(engine::Clamp01(m_Text->GetColour().a) * 255);
    const char hexAlpha[] = {Digits[alpha / 16], Digits[alpha % 16]};
    const std::string& text = m_Text->GetText();
    for (std::size_t at = text.find('<'); at != std::string::npos; at = text.find('<', at + 1)) {
        // Only a mark with exactly eight hex digits and the closing bracket right behind them
        // fits, 17 characters in all. A colour of six digits stays as it is.
        const std::string_view mark = std::string_view(text).substr(at, Start.size() + Length + 1);
        if (mark.size() == Start.size() + Length + 1 && mark.back() == '>' &&
            engine::EqualsIgnoringCase(mark.substr(0, Start.size()), Start) &&
            mark.substr(Start.size(), Length).find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos)
            m_Text->ReplaceQuietly(at + Start.size() + Length - 2, {hexAlpha, 2});
    }
}

}
