#include "client/ui/game/hud/AutoTextBg.h"

#include "client/core/utilities/ObjectCommonUtils.h"

namespace Ombrin {

using engine::Fit;

void AutoTextBg::Fields(engine::FieldList& fields) {
    fields.Add("MaxWidth", &AutoTextBg::MaxWidth);
    fields.Add("text", &AutoTextBg::text);
    fields.Add("sizeFitter", &AutoTextBg::sizeFitter);
}

void AutoTextBg::Enabled() {
    text = ObjectCommonUtils::GetChildComponent<engine::Text>(GetObject(), "content");
    sizeFitter = GetComponent<engine::ContentFitter>();
}

void AutoTextBg::UpdateTextBg() {
    if (!text || text->GetText().empty())
        return;
    const float width = text->PreferredWidth();
    const auto largest = static_cast<float>(MaxWidth);
    if (width > largest && !isOverMax) {
        isOverMax = isDownMax = true;
        text->GetRectTransform().SetSize(engine::Axis::Horizontal, largest);
        SetFit(Fit::Unconstrained, Fit::PreferredSize);
    } else if (!isUnderMax || (width < largest && isDownMax)) {
        isUnderMax = true;
        isDownMax = isOverMax = false;
        SetFit(Fit::PreferredSize, Fit::Unconstrained);
    }
}

void AutoTextBg::SetFit(Fit horizontal, Fit vertical) const {
    if (sizeFitter) {
        sizeFitter->SetFit(engine::Axis::Horizontal, horizontal);
        sizeFitter->SetFit(engine::Axis::Vertical, vertical);
    }
}

}
