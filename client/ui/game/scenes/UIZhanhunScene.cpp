/*
 * Stages a creature with lights around it and runs the timed changes between its states. A request
 * either acts at once or leaves a countdown in an optional (m_nextSoul, m_nextPin, or m_left of a
 * light), which the EachFrame methods run down and then carry out. Created has to find the nodes
 * and fill m_pins first, since Started and the effects work on what it found. A node that is
 * absent is skipped and the rest still works.
 */
#include "client/ui/game/scenes/UIZhanhunScene.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/ui/game/figures/PanelFigure.h"
#include "client/ui/game/scenes/SceneCamera.h"
#include "engine/frame/Clock.h"
#include "schema/config/zhanhun.pb.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Ref;

namespace {

// Its times are 0 without a configuration.
const CfgZhanhunClient& Settings() {
    return Common::Configuration<CfgZhanhunConfig>("zhanhun_config").client_info();
}

// True in the frame in which the time is over.
bool IsOver(float& left) {
    // Takes the length of this frame off the caller's own counter. It stays true in later frames
    // too, so callers empty their optional as soon as it fires. A time of 0 is over at the first
    // check.
    left -= engine::Clock::FrameTime();
    return left <= 0;
}

}

void UIZhanhunPinItem::Show(const std::string& effect) {
    // Drops a pending upgrade, which would otherwise replace this effect later. For EachFrame this
    // also ends the countdown that has just fired.
    m_left.reset();
    GetObject().SetActive(true);
    m_effect.Play(effect, &GetTransform());
}

void UIZhanhunPinItem::Upgrade(const std::string& activeEffect, const std::string& effect) {
    // Show resets m_left, so the countdown may only be set after it.
    Show(activeEffect);
    m_next = effect;
    m_left = Settings().pin_upgrade_time();
}

void UIZhanhunPinItem::Hide() {
    m_left.reset();
    m_effect.Clear();
    GetObject().SetActive(false);
}

void UIZhanhunPinItem::EachFrame() {
    if (m_left && IsOver(*m_left))
        Show(m_next);
}

void UIZhanhunPinItem::OnPointerClick(engine::PointerEvent&) {
    Common::ClientEvent::ClientEventManager::RaiseInLua(Common::ClientEvent::CE_Zhanhun_TrainPanel_Open);
}

void UIZhanhunScene::Created() {
    const engine::Transform& scene = GetTransform();
    m_instanceRoot = scene.Find("instance");
    m_upgradeEffectRoot = scene.Find("upgrade_effect");
    if (const Ref<engine::Transform> camera = scene.Find("Camera"))
        m_sceneCamera = camera->GetComponent<engine::Camera>();
    if (m_sceneCamera)
        FitToScreen(*m_sceneCamera);
    for (std::size_t i = 0; i < m_pins.size(); ++i) {
        const Ref<engine::Transform> place = scene.Find("pin_root/anim/pin_effect_" + std::to_string(i));
        // The entry stays empty and the later loops test for that, so light 4 remains pin_effect_4
        // even when pin_effect_3 is absent.
        if (!place)
            continue;
        m_pins[i] = place->GetObject().GetOrAddComponent<UIZhanhunPinItem>();
        place->GetObject().SetActive(false);
    }
}

void UIZhanhunScene::Started() {
    const auto* const sheet = Common::FindSheet<CfgUISceneCameraSheet>(Settings().ui_scene_camera_id());
    // list(0) needs at least one record, so an empty sheet leaves the stage as content placed it.
    if (!sheet || sheet->list().empty() || !m_instanceRoot)
        return;
    const CfgUISceneCameraInfo& record = sheet->list(0);
    PlaceNode(*m_instanceRoot, record.instancepos(), record.instancerot());
    if (!m_sceneCamera)
        return;
    m_sceneCamera->fieldOfView = static_cast<float>(record.cameraview());
    PlaceNode(m_sceneCamera->GetTransform(), record.camerapos(), record.camerarot());
}

void UIZhanhunScene::EachFrame() {
    if (m_nextPin && IsOver(m_nextPin->left)) {
        // Emptying the optional before acting makes this run once, and the copy keeps the two
        // names alive for the call below.
        const FirstPin pin = *std::exchange(m_nextPin, std::nullopt);
        m_effect.Clear();
        PlayPinUpgradeEffect(1, pin.activeEffect, pin.effect);
    }
    if (m_nextSoul && IsOver(m_nextSoul->left)) {
        const Soul soul = *std::exchange(m_nextSoul, std::nullopt);
        CreateInstance(soul.npcId, soul.afxId);
    }
}

void UIZhanhunScene::CreateInstance(std::int32_t npcId, std::int32_t afxId) {
    // The old soul goes first, so an npcId without a figure leaves the stage empty.
    m_soul.Clear();
    const std::optional<PanelFigure> figure = CreatureFigure(npcId);
    if (!figure || !figure->body)
        return;
    const int layer = LayerUtils::AvatarLayer;
    // The body and its attached effect get the same layer, so a camera that selects by layer draws
    // both or neither.
    figure->body->GetObject().SetLayer(layer);
    Common::AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(afxId, figure->body,
                                                                          {Common::EFxType::EFx_Static, layer});
    if (m_instanceRoot)
        figure->body->GetTransform().SetParent(m_instanceRoot.Get(), engine::Keep::LocalPlace);
    m_soul.Take(figure->body, figure->missing);
}

void UIZhanhunScene::ShowPinEffect(int pinLv, const std::string& effect) {
    for (std::size_t i = 0; i < m_pins.size(); ++i) {
        // Grade 3 lights 0, 1 and 2 and hides 3 to 9. Grade 0 hides them all.
        if (m_pins[i] && static_cast<int>(i) < pinLv)
            m_pins[i]->Show(effect);
        else if (m_pins[i])
            m_pins[i]->Hide();
    }
}

void UIZhanhunScene::PlayPinUpgradeEffect(int pinLv, const std::string& activeEffect, const std::string& effect) {
    // Keeps the index below valid: grade 10 gives 9, while grade 0 would wrap around to a huge
    // unsigned number.
    if (pinLv < 1 || pinLv > static_cast<int>(m_pins.size()))
        return;
    const auto last = static_cast<std::size_t>(pinLv - 1);
    if (!m_pins[last])
        return;
    for (std::size_t i = 0; i < last; ++i) {
        if (m_pins[i])
            m_pins[i]->Show(effect);
    }
    m_pins[last]->Upgrade(activeEffect, effect);
}

void UIZhanhunScene::PlayActiveEffect(const std::string& effect, std::int32_t npcId, std::int32_t afxId) {
    m_effect.Play(effect, m_upgradeEffectRoot.Get());
    m_nextSoul = Soul{npcId, afxId, Settings().upgrade_show_npc_time()};
}

void UIZhanhunScene::PlayUpgradeEffect(const std::string& effect, std::int32_t npcId, std::int32_t afxId,
                                       const std::string& pinEffect, const std::string& pinActiveEffect) {
    // Hiding the lights also cancels their own countdowns, so none of them lights up again during
    // the change.
    ShowPinEffect(0, {});
    PlayActiveEffect(effect, npcId, afxId);
    // FirstPin takes the lasting effect before the active one, the reverse of
    // PlayPinUpgradeEffect. Both are strings, so the compiler would not notice a swap.
    m_nextPin = FirstPin{pinEffect, pinActiveEffect, Settings().upgrade_remove_effect_time()};
}

void UIZhanhunScene::PanelsClosed() {
    // Pending changes go before the clearing, or a later frame would put a new soul on the closed
    // stage.
    m_nextSoul.reset();
    m_nextPin.reset();
    m_soul.Clear();
    m_effect.Clear();
}

}
