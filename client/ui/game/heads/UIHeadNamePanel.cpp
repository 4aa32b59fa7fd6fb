/*
 * Turns damage events into flying texts, once for the world and once for the arena. Both handlers
 * drop the event unless the texts are shown and a style is found, then fill a FlyingText and hand
 * it to m_texts. The panel places it by a character and the world's cameras, the arena by a point
 * and s_Cameras.
 */
#include "client/ui/game/heads/UIHeadNamePanel.h"

#include "client/entities/manager/EntityManager.h"
#include "client/world/camera/CameraControl.h"

namespace Ombrin {

using namespace Common::ClientEvent;

namespace {

// The arguments of both events from the kind of damage on.
const HeadBarInfo* StyleFor(const ClientEvent& event) {
    return HeadInfoManager::GetInstance().GetHeadInfo(event.GetParameter<int>(1), event.GetParameter<int>(2),
                                                      event.GetParameter<int>(3));
}

// Behind a stage or a film the fight may go on.
bool IsWorldSeen() {
    // Without a camera control the world counts as seen.
    const CameraControl* const camera = CameraControl::Instance();
    return !camera || !camera->IsWorldHidden();
}

}

void UIHeadNamePanel::OnRegisterUIEvent() {
    using enum EUIEventType;
    RegisterUIEvent(UIEvent_Always, CE_BeforeLoadSceneRes, engine::Bind<&UIHeadNamePanel::ClearCacheList>(this));
    RegisterUIEvent(UIEvent_Always, CE_AddHeadDynamicInfo, engine::Bind<&UIHeadNamePanel::AddHeadDynamicInfo>(this));
}

void UIHeadNamePanel::AddHeadDynamicInfo(const ClientEvent& event) {
    const HeadBarInfo* const style = m_texts.IsShown() && IsWorldSeen() ? StyleFor(event) : nullptr;
    if (!style)
        return;
    const auto entityId = event.GetParameter<std::int32_t>(0);
    FlyingText text;
    text.name = "HeadDynamic_" + std::to_string(entityId);
    text.text = event.GetParameter<std::string>(4);
    text.entity = FindCharacter(entityId);
    text.screenEffect = event.GetParameter<std::string>(5);
    // Without its character the text would have only the default point, and the number would fly
    // at the world's origin.
    if (text.entity)
        m_texts.Show(*style, std::move(text), SceneCameras::OfWorld());
}

void UIHeadNamePanel::LateInFrame() {
    // Running texts are ended while the world is hidden, so none of them goes on when it is seen
    // again.
    if (IsWorldSeen())
        m_texts.Update(SceneCameras::OfWorld());
    else
        m_texts.EndAll();
}

void MiniGameDamageHUD::Created() {
    m_texts.Start(GetObject());
    ClientEventManager::GetInstance().RegisterEvent(MiniGame_Damage_HUD,
                                                    engine::Bind<&MiniGameDamageHUD::AddHeadDynamicInfo>(this));
}

void MiniGameDamageHUD::AddHeadDynamicInfo(const ClientEvent& event) {
    const HeadBarInfo* const style = m_texts.IsShown() ? StyleFor(event) : nullptr;
    if (!style)
        return;
    FlyingText text;
    text.name = "HeadDynamic_" + std::to_string(m_addIndex++);
    text.point = event.GetParameter<engine::Vector3>(0);
    text.text = event.GetParameter<std::string>(4);
    text.screenEffect = event.GetParameter<std::string>(5);
    // Parameter 7 picks the component's own colour over the one sent. Either way a colour is set,
    // so Show leaves out the style's gradient, outline and picture.
    text.colour = event.GetParameter<bool>(7) ? criticalColor : event.GetParameter<engine::Colour>(6);
    text.clip = "battlefont_hit_target2";
    m_texts.Show(*style, std::move(text), s_Cameras);
}

}
