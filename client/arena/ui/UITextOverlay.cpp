/*
 * Lays texts over points of the scene that rise and fade. Show scatters the point, takes a hidden
 * label from the pool or clones one, and starts two tasks on it: Rise keeps it at its point and
 * hides it at the end, which frees it, while Pop swells it and lets it shrink back. It has to lie
 * below a UIMainControl, which maps the points and can switch the texts off.
 */
#include "client/arena/ui/UITextOverlay.h"

#include "client/arena/ui/UI.h"
#include "client/arena/ui/UIMainControl.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/tween/Tween.h"

namespace Vortak_UI {

using engine::Ref;
using engine::Text;
using engine::Vector3;

void UITextOverlay::Created() {
    InterfaceComponent::Created();
    if (label)
        label->GetObject().SetActive(false);
}

void UITextOverlay::Disabled() {
    for (const Ref<Text>& text : m_labels) {
        // Hiding is enough: an inactive label is one that FreeLabel may hand out again.
        if (text)
            text->GetObject().SetActive(false);
    }
}

Ref<Text> UITextOverlay::FreeLabel() {
    const auto free =
        std::ranges::find_if(m_labels, [](const Ref<Text>& text) { return !text->GetObject().IsActive(); });
    if (free != m_labels.end())
        return *free;
    const std::string name = "Text " + std::to_string(m_labels.size());
    return m_labels.emplace_back(UI::Clone(label->GetObject(), name)->GetComponent<Text>());
}

void UITextOverlay::Show(Vector3 place, const std::string& text, float scale, std::optional<engine::Colour> colour) {
    constexpr float Scatter = 0.75f;
    const auto control = GetObject().GetComponentInParents<UIMainControl>();
    if (!label || !control || !control->enableTextOverlay)
        return;
    // The place is a copy, so the caller's point stays as it was. Up to 0.75 either way on each
    // axis spreads texts that are shown at the same spot.
    for (float* const part : {&place.x, &place.y, &place.z})
        *part += engine::Random::Range(-Scatter, Scatter);
    const Ref<Text> shown = FreeLabel();
    shown->SetText(text);
    // Set on each use, because Rise leaves a label faded.
    shown->SetColour(colour.value_or(label->GetColour()));
    // Rounded to a whole size: 20 at a scale of 1.33 is 26.6 and becomes 27.
    shown->SetFontSize(static_cast<int>(std::nearbyint(static_cast<float>(label->FontSize()) * scale)));
    shown->GetObject().SetActive(true);
    StartTask(Rise(shown, place));
    StartTask(Pop(shown->GetTransform()));
}

engine::Task UITextOverlay::Rise(Ref<Text> text, Vector3 place) {
    constexpr float Speed = 7.5f;
    const float alpha = text->GetColour().a;
    const auto control = GetObject().GetComponentInParents<UIMainControl>();
    for (float time = 0; time < textDuration; time += engine::Clock::FrameTime()) {
        // Projected anew each frame, so the text stays with its point when the camera moves. That
        // also resets the last frame's rise, so the next line adds the whole of it: 3 units after
        // 0.4 seconds.
        text->GetTransform().SetPosition(control->PlaceOnCanvas(place));
        text->GetTransform().SetLocalPosition(text->GetTransform().LocalPosition() + engine::Up * (Speed * time));
        // Full for the first half of the time, then evenly down to nothing: half the alpha is left
        // at three quarters.
        UI::SetAlpha(*text, alpha * std::min(1.0f, 2 * (1 - time / textDuration)));
        co_await engine::NextFrame();
    }
    text->GetObject().SetActive(false);
}

engine::Task UITextOverlay::Pop(Ref<engine::Transform> text) {
    constexpr float Popped = 1.5f;
    engine::TweenPlan plan;
    plan.ease = engine::Ease::Linear;
    text->SetLocalScale(Vector3(1));
    // With a duration of 1.2 seconds it grows for 0.2 and shrinks for 0.3, so it has its own size
    // again well before Rise hides it.
    engine::Tween::Scale(*text, Vector3(Popped), textDuration / 6, plan);
    co_await engine::Seconds(textDuration / 6);
    engine::Tween::Scale(*text, Vector3(1), textDuration / 4, plan);
}

void UITextOverlay::Fields(engine::FieldList& fields) {
    fields.Add("label", &UITextOverlay::label);
    fields.Add("textDuration", &UITextOverlay::textDuration);
}

}
