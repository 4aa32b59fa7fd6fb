/*
 * Shows short messages as clones of a hidden text template. Display moves the messages still
 * standing upward, adds the new one at the template's place and starts Live, which pops it, lets
 * it stand, fades and shrinks it, and takes it off the shared list. Disabling destroys those that
 * are left.
 */
#include "client/arena/ui/UIMessage.h"

#include "client/arena/ui/UI.h"
#include "engine/tween/Tween.h"

namespace Vortak_UI {

using engine::Object;
using engine::Ref;
using engine::Vector3;

namespace {

// Also while the game stands still.
engine::TweenPlan Steady() {
    engine::TweenPlan plan;
    plan.ease = engine::Ease::Linear;
    plan.ignoresTimeScale = true;
    return plan;
}

void Scale(const Ref<Object>& message, float size, float seconds) {
    engine::Tween::Scale(message->GetTransform(), Vector3(size), seconds, Steady());
}

}

void UIMessage::Started() {
    if (msgObj)
        msgObj->GetObject().SetActive(false);
}

void UIMessage::Disabled() {
    // The member is emptied before the loop, so the messages are destroyed from a list nobody else
    // holds.
    for (const Ref<Object>& message : std::exchange(m_messages, {})) {
        if (message)
            message->Destroy();
    }
}

void UIMessage::Display(const std::string& message, std::optional<engine::Colour> colour) {
    constexpr float LineHeight = 20, MoveSeconds = 0.15f;
    if (!msgObj)
        return;
    std::erase(m_messages, nullptr);
    const Vector3 place = msgObj->GetTransform().LocalPosition();
    for (std::size_t i = 0; i < m_messages.size(); ++i) {
        // The oldest rises highest: two messages go to 40 and 20 above the template, which leaves
        // its place to the new one. Counting from the template and not from where a message is now
        // lets one that is still moving end on its proper line.
        const float lines = static_cast<float>(m_messages.size() - i);
        engine::Tween::LocalMove(m_messages[i]->GetTransform(), place + engine::Up * (LineHeight * lines), MoveSeconds,
                                 Steady());
    }
    const Ref<Object> shown = UI::Clone(msgObj->GetObject(), "message" + std::to_string(++m_counter));
    const Ref<engine::Text> text = shown->GetComponent<engine::Text>();
    text->SetText(message);
    text->SetColour(colour.value_or(msgObj->GetColour()));
    // Live fades through this group without checking for it, so it has to exist by then. With hits
    // off, the message takes no clicks from what lies below.
    const Ref<engine::CanvasGroup> group = shown->GetOrAddComponent<engine::CanvasGroup>();
    group->SetInteractive(false);
    group->SetTakesHits(false);
    shown->SetActive(true);
    m_messages.push_back(shown);
    StartTask(Live(shown));
}

engine::Task UIMessage::Live(Ref<Object> message) {
    constexpr float Popped = 1.1f, Shrunk = 0.5f;
    if (enableZoom) {
        Scale(message, Popped, 0.1f);
        co_await engine::Seconds(0.2);
        Scale(message, 1, 0.2f);
    }
    co_await engine::RealSeconds(1.25);
    if (fadeOut) {
        engine::CanvasGroup& group = *message->GetComponent<engine::CanvasGroup>();
        engine::Tween::Value(group, 1, 0, 0.5f, engine::Bind<&engine::CanvasGroup::SetAlpha>(&group), Steady());
    }
    if (scaleDown)
        Scale(message, Shrunk, 0.5f);
    // Longer than the half second of fading and shrinking, so both are over before the message is
    // destroyed.
    co_await engine::RealSeconds(0.75);
    std::erase(m_messages, message);
    message->Destroy();
}

void UIMessage::Fields(engine::FieldList& fields) {
    fields.Add("enableZoom", &UIMessage::enableZoom);
    fields.Add("fadeOut", &UIMessage::fadeOut);
    fields.Add("scaleDown", &UIMessage::scaleDown);
    fields.Add("msgObj", &UIMessage::msgObj);
}

}
