/*
 * Gathers the parts of the HUD and shows the device's clock, battery and signal. AddPart puts a
 * panel on a named child and files it in m_parts under its object's name; the HUD events look it
 * up there to switch it on or off or to change its state. UIBatteryPanel fills its display when
 * shown and then renews it from FixedStep, where charging is checked on a shorter beat than the
 * rest.
 */
#include "client/ui/game/hud/UIMainWindowPanel.h"

#include "client/core/base/TimeManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/platform/android/PluginTool.h"
#include "client/ui/game/hud/UIJoystickControlPanel.h"
#include "client/ui/game/hud/UISkillBarPanel.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using namespace Common::ClientEvent;
using engine::Clock;
using engine::Ref;

template <class T>
void UIMainWindowPanel::AddPart(std::string_view name) {
    // The key is the name that the object itself bears. A child that yields no panel is left out,
    // and events that name it then do nothing.
    if (const auto part = ObjectCommonUtils::AddChildComponent<T>(GetObject(), name))
        m_parts.emplace(part->GetObject().Name(), part);
}

void UIMainWindowPanel::OnStart() {
    m_xpEffectObj = Child("xp_status_effect");
    GetTransform().SetSiblingIndex(1);
    AddPart<UIJoystickControlPanel>("PRo_Rocker");
    AddPart<UIBatteryPanel>("battery_panel");
    AddPart<UISkillBarPanel>("skillbar_panel");
}

void UIMainWindowPanel::OnRegisterUIEvent() {
    RegisterEvents<UIMainWindowPanel>({{CE_XPStatus_Change, &UIMainWindowPanel::OnXpStatusChange}});
    RegisterUIEvent(EUIEventType::UIEvent_Always, CE_HUDActiveChange,
                    engine::Bind<&UIMainWindowPanel::OnChangeHudActive>(this));
    RegisterUIEvent(EUIEventType::UIEvent_Always, CE_HUDStateChange,
                    engine::Bind<&UIMainWindowPanel::OnChangeHudState>(this));
}

void UIMainWindowPanel::OnChangeHudActive(const ClientEvent& event) {
    // The views split off below point into this string, so it has to outlive the loop.
    const std::string entries = event.GetParameter<std::string>(0);
    for (const std::string_view entry : engine::Split(entries, ';')) {
        const std::vector<std::string_view> words = engine::Split(entry, ',');
        // "PRo_Rocker,false;skillbar_panel, TRUE" hides the first part and shows the second. An
        // entry without exactly two words or with an unknown name is passed over. The name is not
        // trimmed, and a value other than "true" hides the part.
        const auto part = words.size() == 2 ? m_parts.find(words[0]) : m_parts.end();
        if (part != m_parts.end())
            ObjectCommonUtils::SetActive(part->second, engine::EqualsIgnoringCase(engine::Trim(words[1]), "true"));
    }
}

void UIMainWindowPanel::OnChangeHudState(const ClientEvent& event) {
    const std::string name = event.GetParameter<std::string>(0);
    const auto part = m_parts.find(name);
    if (part != m_parts.end() && part->second)
        part->second->ChangeHudState(name, event.GetParameter<bool>(1));
}

void UIMainWindowPanel::OnXpStatusChange() {
    // Without a player the effect stays as it was.
    if (const UserEntity* const user = FindUser())
        ObjectCommonUtils::SetActive(m_xpEffectObj, user->xp_status() == EXPStatusType::EXPStatus_Active);
}

void UIBatteryPanel::OnStart() {
    m_timeText = Child<engine::Text>("time");
    m_batterySlider = Child<engine::Slider>("battery");
    m_batteryBg = Child<engine::Image>("battery/Fill Area/Fill");
    // White matches m_batteryState, which starts as false. BatteryChargeState paints only on a
    // change, so colour and flag have to agree from the start.
    if (m_batteryBg)
        m_batteryBg->SetColour({1, 1, 1, 1});
    for (std::size_t i = 0; i < m_signalObj.size(); ++i)
        m_signalObj[i] = Child("signal/bg" + std::to_string(i));
}

std::string UIBatteryPanel::GetTimeStr() {
    const std::tm now = TimeManager::cur_time();
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    return twoDigits(now.tm_hour) + ":" + twoDigits(now.tm_min);
}

void UIBatteryPanel::UpdateShowInfo() const {
    if (m_batterySlider)
        m_batterySlider->SetValue(engine::Clamp01(engine::Device::BatteryLevel()));
    if (m_timeText)
        m_timeText->SetText(GetTimeStr());
    // -1 when it is unknown: then all is well.
    const int bars = PluginTool::instance().GetNetState();
    // With 2 bars, bg0 and bg1 are shown and bg2 is hidden; 0 hides them all. The cast keeps the
    // comparison signed.
    for (std::size_t i = 0; i < m_signalObj.size(); ++i)
        ObjectCommonUtils::SetActive(m_signalObj[i], bars == -1 || static_cast<int>(i) < bars);
}

void UIBatteryPanel::FixedStep() {
    constexpr double SecondsOfInfo = 30;
    constexpr int FramesOfCharging = 5;
    // m_tempTime starts at 0 and OnShow does not set it, so a refresh on showing does not put off
    // the next one here.
    if (Clock::Time() - m_tempTime >= SecondsOfInfo) {
        m_tempTime = Clock::Time();
        UpdateShowInfo();
    }
    if (Clock::Frame() % FramesOfCharging == 0)
        BatteryChargeState();
}

void UIBatteryPanel::BatteryChargeState() {
    const bool isCharging = engine::Device::IsCharging();
    // The exchange stores the new state before the image is tested, so the flag stays right even
    // without an image, and the colour is set once for each change.
    if (std::exchange(m_batteryState, isCharging) != isCharging && m_batteryBg)
        m_batteryBg->SetColour(isCharging ? engine::Colour(0, 1, 0, 1) : engine::Colour(1, 1, 1, 1));
}

}
