#pragma once

#include "client/ui/framework/panels/UIPanelBase.h"
#include "client/ui/game/heads/FlyingTexts.h"
#include "engine/object/LateOrder.h"

namespace Ombrin {

// The panel "HeadNamePanel": what fights do to whom, in numbers.
class UIHeadNamePanel : public Common::UIPanelBase {
public:
    static constexpr int Order = engine::LateOrder::HeadBars;

    void LateInFrame() override;

protected:
    void OnStart() override { m_texts.Start(GetObject()); }
    void OnRegisterUIEvent() override;
    void OnShow() override {}
    void OnClose() override {}
    void OnRemove() override { m_texts.DestroyAll(); }

private:
    using ClientEvent = Common::ClientEvent::ClientEvent;
    void AddHeadDynamicInfo(const ClientEvent& event);
    void ClearCacheList(const ClientEvent&) { m_texts.DestroyWaiting(); }

    FlyingTexts m_texts{20};
};

// The same in the arena, by where the hits were. Whoever starts the arena sets its cameras.
class MiniGameDamageHUD : public engine::Component {
public:
    static constexpr int Order = engine::LateOrder::HeadBars;
    static inline engine::Setting<SceneCameras> s_Cameras;

    void Created() override;
    void LateInFrame() override { m_texts.Update(s_Cameras); }
    static void Fields(engine::FieldList& fields) { fields.Add("criticalColor", &MiniGameDamageHUD::criticalColor); }

private:
    void AddHeadDynamicInfo(const Common::ClientEvent::ClientEvent& event);

    engine::Colour criticalColor{1, 0, 0, 1};
    FlyingTexts m_texts{40};
    int m_addIndex = 0;
};

}
