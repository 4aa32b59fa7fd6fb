/*
 * Fades a panel through the alpha of its canvas group, which Created fetches and Fade relies on.
 */
#include "client/arena/ui/FadingPanel.h"

#include "engine/tween/Tween.h"

namespace Vortak_UI {

void FadingPanel::Created() {
    InterfaceComponent::Created();
    m_group = GetObject().GetOrAddComponent<engine::CanvasGroup>();
    GetRectTransform().SetAnchoredPosition({0, 0});
    if (!m_isShown)
        GetObject().SetActive(false);
}

void FadingPanel::Show() {
    m_isShown = true;
    GetObject().SetActive(true);
    Fade(0, 1);
}

void FadingPanel::Hide() {
    if (std::exchange(m_isShown, false))
        Fade(1, 0);
}

void FadingPanel::Put(bool isShown) {
    m_isShown = isShown;
    // There is no group before Created; the flag set above then decides whether Created hides the
    // object.
    if (m_group) {
        engine::Tween::KillAllOf(*m_group);
        m_group->SetAlpha(1);
    }
    GetObject().SetActive(isShown);
}

void FadingPanel::Fade(float from, float to) {
    constexpr float Seconds = 0.25f;
    engine::CanvasGroup& group = *m_group;
    group.SetAlpha(from);
    engine::TweenPlan plan;
    plan.ease = engine::Ease::Linear;
    plan.ignoresTimeScale = true;
    // Alpha ends at 0 only after hiding, so the same step leaves a shown panel active.
    plan.completed = engine::Bind(&group, [&group] { group.GetObject().SetActive(group.Alpha() > 0); });
    // An older fade still running would keep writing its own alpha against the new one.
    engine::Tween::KillAllOf(group);
    engine::Tween::Value(group, from, to, Seconds, engine::Bind<&engine::CanvasGroup::SetAlpha>(&group), plan);
}

}
