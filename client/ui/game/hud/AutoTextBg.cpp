/*
 * Lets the ground of a text grow in width up to MaxWidth and in height beyond it, by switching the
 * fitter when the text crosses that limit.
 */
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
    const auto largest = static_cast<float>(MaxWidth);
    const bool isWide = text->PreferredWidth() > largest;
    // The first text that isn't empty passes, as nothing is known before it. With a limit of 500,
    // the widths 480, 490 and 520 act at 480 and 520.
    if (std::exchange(isOverMax, isWide) == isWide)
        return;
    if (isWide)
        text->GetRectTransform().SetSize(engine::Axis::Horizontal, largest);
    if (sizeFitter) {
        sizeFitter->SetFit(engine::Axis::Horizontal, isWide ? Fit::Unconstrained : Fit::PreferredSize);
        sizeFitter->SetFit(engine::Axis::Vertical, isWide ? Fit::PreferredSize : Fit::Unconstrained);
    }
}

}
