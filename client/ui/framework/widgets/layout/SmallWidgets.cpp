/*
 * Gathers small widgets that don't depend on one another. RivexRectFitter gives another rectangle
 * its own size plus an offset, one axis at a time, and refuses to target itself both when its
 * fields are read and when it lays out. CheckMaskVisible switches an object on while its own
 * position lies within a mask, testing at intervals.
 */
#include "client/ui/framework/widgets/layout/SmallWidgets.h"

#include "engine/frame/Clock.h"
#include "engine/ui/CanvasParts.h"

namespace Ombrin {

using engine::Axis;
using engine::Fit;
using engine::RectTransform;
using engine::Vector2;

namespace {

// One on another object than that which the field belongs to.
const engine::detail::ValueKind& OtherRect() {
    using Target = engine::Ref<RectTransform>;
    // A copy of the usual kind for such references in which only the reader is replaced. Being
    // static, it is built once and its address stays valid for the field lists that point to it.
    static const engine::detail::ValueKind kind = [] {
        engine::detail::ValueKind other = engine::detail::KindOf<Target>();
        other.read = [](void* to, const engine::Json& from, engine::ReferenceTable& references) {
            Target& target = *static_cast<Target*>(to);
            // The usual reader runs first, because the target must be resolved before it can be
            // compared with the field's own rectangle. A match is cleared and reported as not
            // read.
            const bool isRead = engine::detail::KindOf<Target>().read(to, from, references);
            const engine::Mortal* const own = references.FindComponent("./", &engine::detail::Value<Target>::IsMeant);
            const bool isOwn = target && target.Get() == own;
            if (isOwn)
                target = nullptr;
            return isRead && !isOwn;
        };
        return other;
    }();
    return kind;
}

}

void RivexRectFitter::Fields(engine::FieldList& fields) {
    fields.Add("m_TargetRect", &RivexRectFitter::m_TargetRect);
    // This changes whichever field was added last, so it has to follow the Add of m_TargetRect
    // directly.
    fields.fields.back().kind = &OtherRect();
    fields.Add("m_HorizontalFit", &RivexRectFitter::m_HorizontalFit, {"unconstrained", "preferredSize"});
    fields.Add("m_VerticalFit", &RivexRectFitter::m_VerticalFit, {"unconstrained", "preferredSize"});
    fields.Add("m_OffSetX", &RivexRectFitter::m_OffSetX);
    fields.Add("m_OffSetY", &RivexRectFitter::m_OffSetY);
    fields.Add("m_MinWidth", &RivexRectFitter::m_MinWidth);
    fields.Add("m_MinHeight", &RivexRectFitter::m_MinHeight);
}

void RivexRectFitter::SetHorizontalFit(Fit fit) {
    m_HorizontalFit = fit;
    ReFresh();
}

void RivexRectFitter::SetVerticalFit(Fit fit) {
    m_VerticalFit = fit;
    ReFresh();
}

void RivexRectFitter::ReFresh() {
    LayOut(Axis::Horizontal);
    LayOut(Axis::Vertical);
    // The target is marked even when neither axis is fitted.
    MarkTarget();
}

void RivexRectFitter::MarkTarget() const {
    if (m_TargetRect)
        engine::Layout::MarkDirty(*m_TargetRect);
}

void RivexRectFitter::LayOut(Axis axis) {
    const bool isWidth = axis == Axis::Horizontal;
    if (!m_TargetRect || (isWidth ? m_HorizontalFit : m_VerticalFit) != Fit::PreferredSize)
        return;
    // One that sized itself would never end, nor would some that size one another.
    if (m_TargetRect == &GetRectTransform() || std::exchange(m_isFitting, true))
        return;
    const float size =
        isWidth ? GetRectTransform().SizeDelta().x + m_OffSetX : GetRectTransform().SizeDelta().y + m_OffSetY;
    const float least = isWidth ? m_MinWidth : m_MinHeight;
    // With a size of 100, an offset of 20 and a least size of 150 the target gets 150. A least
    // size of 0 or below sets no limit.
    m_TargetRect->SetSize(axis, least > 0 ? std::max(size, least) : size);
    // Has to be reached once the flag is set, or this fitter would never size its target again.
    // The returns above come before that, or when an outer call still holds the flag.
    m_isFitting = false;
}

void CheckMaskVisible::Fields(engine::FieldList& fields) {
    fields.Add("m_Horizontal", &CheckMaskVisible::m_Horizontal);
    fields.Add("m_Vertical", &CheckMaskVisible::m_Vertical);
    fields.Add("m_CheckInterval", &CheckMaskVisible::m_CheckInterval);
    fields.Add("m_MaskTrans", &CheckMaskVisible::m_MaskTrans);
    fields.Add("m_TargetObj", &CheckMaskVisible::m_TargetObj);
}

void CheckMaskVisible::Created() {
    InterfaceComponent::Created();
    // A mask set in the fields wins over one found among the parents.
    if (m_MaskTrans)
        return;
    if (const auto mask = GetObject().GetComponentInParents<engine::RectMask>(engine::Search::WithInactive))
        m_MaskTrans = mask->GetRectTransform();
}

void CheckMaskVisible::Enabled() {
    // Hidden until a check finds it inside. m_checkTime is not reset here, so what is left of the
    // interval passes first.
    if (m_TargetObj)
        m_TargetObj->SetActive(false);
}

void CheckMaskVisible::EachFrame() {
    if (!m_TargetObj || !m_MaskTrans)
        return;
    m_checkTime -= engine::Clock::FrameTime();
    if (m_checkTime > 0)
        return;
    // Starts a full interval again, whatever the last frame overshot. With an interval of 0 the
    // check runs each frame.
    m_checkTime = m_CheckInterval;
    m_TargetObj->SetActive(IsInside());
}

bool CheckMaskVisible::IsInside() const {
    // Only the position is tested, not the extent, so an object that sticks out of the mask still
    // counts as inside while its position is. The edges belong to the mask.
    const Vector2 place(m_MaskTrans->ToLocal(GetTransform().Position()));
    const engine::Rect mask = m_MaskTrans->GetRect();
    const bool fitsAcross = place.x >= mask.x && place.x <= mask.Right();
    const bool fitsUp = place.y >= mask.y && place.y <= mask.Top();
    // A direction that is switched off counts as fitting; with both off the target is shown at
    // each check.
    return (!m_Horizontal || fitsAcross) && (!m_Vertical || fitsUp);
}

void UIBrowser::Navigate(const std::string&) {
    engine::LogError("no UIBrowser");
}

void ClickObject::OnPointerClick(engine::PointerEvent&) {
    engine::LogInfo("OnClick!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!");
}

}
