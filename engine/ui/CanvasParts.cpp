/*
 * Settings that act on a canvas or on a whole part of its tree: fading, use and hits for groups,
 * and the scale of the canvas. A change of alpha or hits marks the canvas structure dirty. A
 * change of interactivity is instead told down the tree, and widgets can ask up the tree with
 * AllowUse.
 */
#include "engine/ui/CanvasParts.h"

#include <cmath>

#include "engine/ui/Canvas.h"

namespace engine {

namespace {

// Goes depth first and passes through plain transforms, since widgets may lie below them.
void TellUseChanged(const Transform& at) {
    const RectTransform* const rect = RectTransform::Of(&at);
    for (std::size_t i = 0; rect && i < rect->Parts().all.size(); ++i)
        rect->Parts().all[i]->UseChanged();
    for (int i = 0; i < at.ChildCount(); ++i)
        TellUseChanged(at.Child(i));
}

}

void CanvasGroup::Fields(FieldList& fields) {
    fields.Add("alpha", &CanvasGroup::m_alpha);
    fields.Add("interactive", &CanvasGroup::m_isInteractive);
    fields.Add("takesHits", &CanvasGroup::m_takesHits);
}

void CanvasGroup::SetAlpha(float alpha) {
    alpha = Clamp01(alpha);
    // Compares after clamping, so 1.5 set on a group at 1 marks nothing dirty.
    if (std::exchange(m_alpha, alpha) != alpha)
        FieldsChanged();
}

void CanvasGroup::FieldsChanged() {
    if (Canvas* const canvas = FindCanvas())
        canvas->MarkStructureDirty();
}

void CanvasGroup::SetInteractive(bool isInteractive) {
    // The new value is stored before the tree is told, so a widget that asks AllowUse in
    // UseChanged gets the new answer.
    if (std::exchange(m_isInteractive, isInteractive) != isInteractive)
        TellUseChanged(GetTransform());
}

void CanvasGroup::SetTakesHits(bool takesHits) {
    m_takesHits = takesHits;
    FieldsChanged();
}

// Begins at the rectangle itself, so a group on the widget counts too. One group that forbids use
// is enough; an inner group cannot allow it again.
bool CanvasGroup::AllowUse(const RectTransform& rect) {
    for (const Transform* at = &rect; at; at = at->Parent()) {
        const RectTransform* const outer = RectTransform::Of(at);
        if (outer && outer->Parts().group && !outer->Parts().group->m_isInteractive)
            return false;
    }
    return true;
}

void CanvasScaler::Fields(FieldList& fields) {
    fields.Add("mode", &CanvasScaler::mode, {"constantPixelSize", "scaleWithScreenSize"});
    fields.Add("scaleFactor", &CanvasScaler::scaleFactor);
    fields.Add("referenceResolution", &CanvasScaler::referenceResolution);
    fields.Add("matchWidthOrHeight", &CanvasScaler::matchWidthOrHeight);
}

float CanvasScaler::ScaleFor(Vector2 screen) const {
    if (mode == ScaleMode::ConstantPixelSize)
        return std::max(scaleFactor, 0.01f);
    // With a reference of 1280 x 720, a screen of 2560 x 720 gives the ratios 2 and 1. Matching
    // 0.5 then takes half of log2(2), and the scale is about 1.41. The lower bound of 1 keeps the
    // division away from zero.
    const Vector2 ratio = screen / glm::max(referenceResolution, Vector2(1));
    // Half way between twice and half as large is the same size.
    const float power = Lerp(std::log2(ratio.x), std::log2(ratio.y), matchWidthOrHeight);
    return std::max(std::exp2(power), 0.01f);
}

}
