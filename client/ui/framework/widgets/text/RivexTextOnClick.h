#pragma once

#include "client/ui/framework/widgets/text/RivexRichText.h"

namespace Ombrin {

// Follows the links of the rich text on its object: web pages open in the browser, all others are for the scripts.
class RivexTextOnClick : public engine::Component {
public:
    void Created() override;
    void Enabled() override;
    void Disabled() override { m_clicks.End(); }

private:
    void OnHrefClick(const std::string& hrefName);

    engine::Ref<RivexRichText> richText;
    engine::Subscription m_clicks;
};

// Keeps the colours that a text names as transparent as the text itself, while that fades.
class RivexRichTextAlphaUpdater : public engine::Component {
public:
    void Created() override;
    void Enabled() override;
    void Disabled() override { m_changes.End(); }
    static void Fields(engine::FieldList& fields);

private:
    void OnVertDirty();

    engine::Ref<engine::Text> m_Text;
    engine::Subscription m_changes;
};

}
