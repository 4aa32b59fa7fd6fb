#pragma once

#include "client/ui/game/hud/HudPanel.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// What the player holds while he plays: the sticks and the skills, with the device's clock and battery. Scripts show,
// hide and move its parts by their names.
class UIMainWindowPanel : public HudPanel {
protected:
    void OnStart() override;
    void OnRegisterUIEvent() override;
    // Out of sight it hears nothing.
    void OnShow() override { OnXpStatusChange(); }
    void OnClose() override {}
    void OnRemove() override {}

private:
    using ClientEvent = Common::ClientEvent::ClientEvent;

    template <class T>
    void AddPart(std::string_view name);
    // "PRo_Rocker,false;skillbar_panel,true"
    void OnChangeHudActive(const ClientEvent& event);
    void OnChangeHudState(const ClientEvent& event);
    void OnXpStatusChange();

    engine::Ref<engine::Object> m_xpEffectObj;
    std::map<std::string, engine::Ref<HudPanel>, std::less<>> m_parts;
};

// The device's clock, battery and signal.
class UIBatteryPanel : public HudPanel {
public:
    static constexpr std::size_t TOTAL_SIGNAL_COUNT = 3;

    void FixedStep() override;

protected:
    void OnStart() override;
    void OnRegisterUIEvent() override {}
    void OnShow() override { UpdateShowInfo(); }
    void OnClose() override {}
    void OnRemove() override {}

private:
    // "09:05"
    static std::string GetTimeStr();
    void UpdateShowInfo() const;
    void BatteryChargeState();

    double m_tempTime = 0;
    engine::Ref<engine::Text> m_timeText;
    engine::Ref<engine::Slider> m_batterySlider;
    engine::Ref<engine::Image> m_batteryBg;
    std::array<engine::Ref<engine::Object>, TOTAL_SIGNAL_COUNT> m_signalObj;
    bool m_batteryState = false;
};

}
