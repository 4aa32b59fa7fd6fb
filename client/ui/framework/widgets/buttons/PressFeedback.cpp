/*
 * Answers presses on an object with a sound, a change of scale or an effect. The three components
 * work apart from one another and take their events from the object's EventTriggerListener, which
 * they look for once, in Created; without one they hear no presses. The sound and the scale keep
 * some state between events that EachFrame works off: the time at which to play, or the phase of
 * the motion and the time spent in it.
 */
#include "client/ui/framework/widgets/buttons/PressFeedback.h"

#include "client/config/XmlCfgManager.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "engine/frame/Clock.h"
#include "schema/config/ui_style.pb.h"

namespace Ombrin {

using engine::Bind;
using engine::Clock;
using engine::Event;

namespace {

// In seconds. Keeps EachFrame from dividing by a configured time of 0.
constexpr float ShortestPhase = 0.02f;

// None for kind 0 and for one that is not configured.
const Common::Config::CfgUIButtonScaleInfo* GetCfgUIButtonScaleInfoByType(int scaleType) {
    using namespace Common::Config;
    const auto& rows = Common::Configuration<CfgUIButtonScaleConfig>("ui_buttonscale_config").button_group();
    return scaleType == 0 ? nullptr : FindFirst(rows, &CfgUIButtonScaleInfo::scale_type, scaleType);
}

}

void UIPlaySound::Fields(engine::FieldList& fields) {
    fields.Add("m_AudioType", &UIPlaySound::m_AudioType, {std::begin(UIAudioTypeNames), std::end(UIAudioTypeNames)});
    // In the order of Trigger.
    fields.Add("trigger", &UIPlaySound::trigger,
               {"onClick", "onDown", "onEnter", "onExit", "onUp", "onEnable", "onDisable"});
    fields.Add("delay", &UIPlaySound::delay);
    fields.Add("ignoreTimeScale", &UIPlaySound::ignoreTimeScale);
}

void UIPlaySound::Created() {
    const auto listener = GetComponent<EventTriggerListener>();
    if (!listener)
        return;
    const auto hear = [&](Event<>& event, Trigger what) {
        event.Add(Bind(this, [this, what] {
            // Enabled and Disabled call Hear themselves, so this check does not hold back the
            // sound for OnDisable.
            if (IsEnabled())
                Hear(what);
        }));
    };
    hear(listener->onClick, Trigger::OnClick);
    hear(listener->onDown, Trigger::OnDown);
    hear(listener->onEnter, Trigger::OnEnter);
    hear(listener->onExit, Trigger::OnExit);
    hear(listener->onUp, Trigger::OnUp);
}

double UIPlaySound::Now() const {
    return ignoreTimeScale ? Clock::UnscaledTime() : Clock::Time();
}

void UIPlaySound::Hear(Trigger what) {
    if (what != trigger)
        return;
    // Just one sound can wait: the trigger heard again before it is due puts it off anew.
    if (delay <= 0)
        PlaySound();
    else
        m_soundTime = Now() + delay;
}

void UIPlaySound::EachFrame() {
    if (!m_soundTime || Now() < *m_soundTime)
        return;
    m_soundTime.reset();
    PlaySound();
}

void UIPlaySound::PlaySound() const {
    onPlayUISound(m_AudioType);
}

void ButtonScaleForClick::Fields(engine::FieldList& fields) {
    fields.Add("m_child", &ButtonScaleForClick::m_child);
    fields.Add("_scaleType", &ButtonScaleForClick::m_scaleType);
    fields.Add("m_IsValid", &ButtonScaleForClick::m_IsValid);
}

void ButtonScaleForClick::Created() {
    // Without a configuration all three phases get the present x scale, so a press still runs
    // through them but has no other size to go to.
    if (const auto* const info = GetCfgUIButtonScaleInfoByType(m_scaleType))
        m_phases = {Phase{info->first_scale(), info->first_time()}, Phase{info->second_scale(), info->second_time()},
                    Phase{info->init_scale(), info->init_time()}};
    else
        m_phases.fill({GetTransform().LocalScale().x});
    for (Phase& phase : m_phases)
        phase.seconds = std::max(phase.seconds, ShortestPhase);
    if (const auto listener = GetComponent<EventTriggerListener>()) {
        listener->onDown.Add(Bind<&ButtonScaleForClick::OnDown>(this));
        listener->onUp.Add(Bind<&ButtonScaleForClick::OnUp>(this));
    }
}

void ButtonScaleForClick::OnDown() {
    if (m_IsValid)
        return;
    // Beside the button in place of under it, the child is spared the scaling until Rest puts it
    // back.
    if (m_child)
        m_child->GetTransform().SetParent(GetTransform().Parent());
    m_phase = 0;
    m_circleTimer = 0;
    m_isReleased = false;
}

void ButtonScaleForClick::Rest() {
    // Disabled comes here too, and a button that was not pressed must then keep its scale and its
    // child as they are.
    if (m_phase == m_phases.size())
        return;
    m_phase = m_phases.size();
    SetScale(m_phases.back().scale);
    if (m_child)
        m_child->GetTransform().SetParent(&GetTransform());
}

void ButtonScaleForClick::EachFrame() {
    if (m_phase == m_phases.size())
        return;
    const Phase& phase = m_phases[m_phase];
    // Each phase starts from the scale of the one before: 0 from that of 2, 1 from 0, 2 from 1.
    const float from = m_phases[(m_phase + 2) % 3].scale;
    m_circleTimer += Clock::FrameTime();
    SetScale(engine::Lerp(from, phase.scale, m_circleTimer / phase.seconds));
    // A quick tap does not cut the first phase short: released after 0.05 of 0.12 seconds, it
    // still runs to 0.12.
    if (m_circleTimer < phase.seconds || (m_phase == 0 && !m_isReleased))
        return;
    m_circleTimer = 0;
    if (m_phase + 1 == m_phases.size())
        Rest();
    else
        ++m_phase;
}

void UIPlayEffect::Fields(engine::FieldList& fields) {
    fields.Add("mEffectName", &UIPlayEffect::mEffectName);
    fields.Add("mController", &UIPlayEffect::mController);
}

void UIPlayEffect::Created() {
    if (const auto listener = GetComponent<EventTriggerListener>())
        listener->onClick.Add(Bind<&UIPlayEffect::OnClick>(this));
}

void UIPlayEffect::OnClick() {
    if (!mController || mEffectName.empty())
        return;
    mController->Stop();
    mController->Play(mEffectName);
}

}
