#pragma once

#include <deque>

#include "client/ui/framework/panels/UIPanelBase.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "engine/base/Setting.h"

namespace Ombrin {

class UIScreenFxPanel;

// Shows one effect on the screen, and goes back to its panel when that is over.
class UIScreenFxInfo : public engine::InterfaceComponent {
    using Vector2 = engine::Vector2;

public:
    engine::Ref<UIScreenFxPanel> m_UIScreenFxPanel;

    // The angle is in degrees.
    void SetParent(const engine::Ref<engine::Transform>& parent, Vector2 offset, float angle, bool use_abs_pos);
    // A permanent one has no end.
    void Play(const std::string& fxName, int depth, bool is_permanent);
    void Clear();

    void EachFrame() override;

private:
    double m_startTime = 0;
    bool m_isPermanent = false;
    engine::Ref<UIFxController> m_particleController;
    std::string m_shown;
};

// Effects on the screen, over all panels: some one after the other, some until they are taken away, and one where the
// finger comes down.
class UIScreenFxPanel : public Common::UIPanelBase {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // The player does without those that may be left out.
    static inline engine::Setting<bool> s_DisableScreenFx{false};

    void AddToCache(UIScreenFxInfo& holder);

protected:
    void OnStart() override;
    void OnRegisterUIEvent() override;
    void OnShow() override {}
    void OnClose() override { Clear(); }
    void OnRemove() override;

private:
    using ClientEvent = Common::ClientEvent::ClientEvent;
    struct ScreenFxInfo {
        std::string m_fxStr;
        engine::Vector2 offset{0};
        float m_angle = 0;
        bool m_enableSetting = false, m_useAbsPos = false;
    };

    void AddUIScreenFxInfo(const ClientEvent& event);
    void PlayScreenFxImmediately(const ScreenFxInfo& info);
    void PlayPermanentScreenFx(const ClientEvent& event);
    void RemovePermanentScreenFx(const ClientEvent& event);
    void ShowClickEffect(const ClientEvent& event);
    void TrimCache(const ClientEvent& event);
    Ref<UIScreenFxInfo> Take(bool isNew);
    void Clear();

    std::vector<Ref<UIScreenFxInfo>> m_activeUIScreenFxInfoList, m_uiScreenFxInfoCache;
    std::deque<ScreenFxInfo> m_screenFxInfoQueue;
    std::map<std::string, Ref<UIScreenFxInfo>> m_permanentList;
    Ref<engine::Transform> m_parent;
    Ref<UIFxController> m_clickEffect;
};

}
