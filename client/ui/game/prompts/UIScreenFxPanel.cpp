#include "client/ui/game/prompts/UIScreenFxPanel.h"

#include "client/config/SettingMgr.h"
#include "client/core/base/ComponentPoolManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/platform/media/SoundManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/game/prompts/EffectText.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using namespace Common::ClientEvent;
using engine::Ref;
using engine::Vector2;

void UIScreenFxInfo::SetParent(const Ref<engine::Transform>& parent, Vector2 offset, float angle, bool use_abs_pos) {
    if (!parent)
        return;
    engine::Transform& place = GetTransform();
    place.SetParent(parent.Get(), engine::Keep::LocalPlace);
    place.SetLocalPlace({offset, 0}, engine::Euler(0, 0, angle));
    if (use_abs_pos)
        place.SetPosition({offset, 0});
}

void UIScreenFxInfo::Play(const std::string& fxName, int depth, bool is_permanent) {
    if (m_shown != fxName)
        Clear();
    if (fxName.empty())
        return;
    m_ParticleController = GetObject().GetOrAddComponent<UIFxController>();
    m_ParticleController->SetDepth(depth);
    m_ParticleController->Play(fxName);
    m_shown = fxName;
    m_StartTime = engine::Clock::Time();
    m_IsPermanent = is_permanent;
}

void UIScreenFxInfo::Clear() {
    if (m_ParticleController)
        m_ParticleController->Clear();
    m_shown.clear();
    m_IsPermanent = false;
}

void UIScreenFxInfo::EachFrame() {
    constexpr float C_DEF_DURATION = 3, Rest = 0.1f;
    if (m_IsPermanent || !m_ParticleController)
        return;
    const float own = m_ParticleController->Duration();
    if (engine::Clock::Time() < m_StartTime + (own > 0 ? own : C_DEF_DURATION) + Rest)
        return;
    if (m_UIScreenFxPanel) {
        m_UIScreenFxPanel->AddToCache(*this);
    } else {
        Clear();
        GetObject().Destroy();
    }
}

void UIScreenFxPanel::OnStart() {
    m_Parent = GetTransform().Find("ui_effect");
    mClickEffect = ObjectCommonUtils::GetChildComponent<UIFxController>(GetObject(), "click_effect");
}

void UIScreenFxPanel::OnRegisterUIEvent() {
    constexpr auto Shown = EUIEventType::UIEvent_Show;
    RegisterUIEvent(Shown, CE_ScreenUIEffect, engine::Bind<&UIScreenFxPanel::AddUIScreenFxInfo>(this));
    RegisterUIEvent(Shown, CE_ScreenAddPermanent, engine::Bind<&UIScreenFxPanel::PlayPermanentScreenFx>(this));
    RegisterUIEvent(Shown, CE_ScreenRemovePermanent, engine::Bind<&UIScreenFxPanel::RemovePermanentScreenFx>(this));
    RegisterUIEvent(Shown, CE_ShowClickEffect, engine::Bind<&UIScreenFxPanel::ShowClickEffect>(this));
    RegisterUIEvent(Shown, CE_Change_Scene, engine::Bind<&UIScreenFxPanel::TrimCache>(this));
}

void UIScreenFxPanel::OnRemove() {
    Clear();
    ComponentPoolManager::GetInstance().ClearComponentPool<UIScreenFxInfo>();
}

void UIScreenFxPanel::AddUIScreenFxInfo(const ClientEvent& event) {
    ScreenFxInfo info;
    info.m_FxStr = event.GetParameter<std::string>(0);
    const bool needQueue = event.GetParameter<bool>(1);
    info.m_EnableSetting = event.GetParameter<bool>(2);
    info.offset = {event.GetParameter<float>(3), event.GetParameter<float>(4)};
    info.m_Angle = event.GetParameter<float>(5);
    info.m_UseAbsPos = event.GetParameter<bool>(6);
    if (!needQueue || m_ActiveUIScreenFxInfoList.empty())
        PlayScreenFxImmediately(info);
    else if (!info.m_FxStr.empty() && !(info.m_EnableSetting && s_DisableScreenFx))
        m_ScreenFxInfoQueue.push_back(std::move(info));
}

void UIScreenFxPanel::PlayScreenFxImmediately(const ScreenFxInfo& info) {
    if (info.m_FxStr.empty() || (info.m_EnableSetting && s_DisableScreenFx))
        return;
    const EffectText effect = EffectText::Parse(info.m_FxStr);
    if (effect.sound != 0)
        SoundManager::GetInstance().PlaySound(effect.sound);
    const Ref<UIScreenFxInfo> holder = Take(false);
    holder->SetParent(m_Parent, info.offset, info.m_Angle, info.m_UseAbsPos);
    holder->Play(effect.name, effect.depth, false);
}

Ref<UIScreenFxInfo> UIScreenFxPanel::Take(bool isNew) {
    Ref<UIScreenFxInfo> holder;
    while (!holder && !isNew && !m_UIScreenFxInfoCache.empty()) {
        holder = m_UIScreenFxInfoCache.back();
        m_UIScreenFxInfoCache.pop_back();
    }
    if (!holder)
        holder = ComponentPoolManager::GetInstance().GetVessor<UIScreenFxInfo>();
    holder->GetObject().SetActive(true);
    holder->m_UIScreenFxPanel = *this;
    m_ActiveUIScreenFxInfoList.push_back(holder);
    return holder;
}

void UIScreenFxPanel::AddToCache(UIScreenFxInfo& holder) {
    holder.Clear();
    holder.GetObject().SetActive(false);
    std::erase(m_ActiveUIScreenFxInfoList, Ref<UIScreenFxInfo>(holder));
    if (std::ranges::count(m_UIScreenFxInfoCache, Ref<UIScreenFxInfo>(holder)) == 0)
        m_UIScreenFxInfoCache.push_back(holder);
    if (!m_ActiveUIScreenFxInfoList.empty() || m_ScreenFxInfoQueue.empty())
        return;
    const ScreenFxInfo next = std::move(m_ScreenFxInfoQueue.front());
    m_ScreenFxInfoQueue.pop_front();
    PlayScreenFxImmediately(next);
}

void UIScreenFxPanel::PlayPermanentScreenFx(const ClientEvent& event) {
    const std::string name = event.GetParameter<std::string>(0);
    const bool isLeftOut = event.GetParameter<bool>(1) && s_DisableScreenFx;
    if (name.empty() || isLeftOut || m_PermanentList.contains(name))
        return;
    const Ref<UIScreenFxInfo> holder = Take(true);
    holder->SetParent(m_Parent, Vector2(0), 0, false);
    holder->Play(name, 0, true);
    m_PermanentList.emplace(name, holder);
}

void UIScreenFxPanel::RemovePermanentScreenFx(const ClientEvent& event) {
    const auto removed = m_PermanentList.extract(event.GetParameter<std::string>(0));
    if (removed && removed.mapped())
        AddToCache(*removed.mapped());
}

void UIScreenFxPanel::ShowClickEffect(const ClientEvent& event) {
    const Ref<engine::Camera>& camera = RivexCamera::uiCamera;
    if (!mClickEffect || !camera)
        return;
    engine::Transform& place = mClickEffect->GetTransform();
    place.SetPosition(camera->ScreenToWorld({event.GetParameter<float>(0), event.GetParameter<float>(1), 0}));
    // On the panel, however far that is from the camera.
    place.SetLocalPosition({Vector2(place.LocalPosition()), 0});
    mClickEffect->Play(true);
}

void UIScreenFxPanel::TrimCache(const ClientEvent&) {
    const auto most =
        static_cast<std::size_t>(std::max(Common::SettingMgr::GetInstance().max_screen_fx_cache_num(), 0));
    while (m_UIScreenFxInfoCache.size() > most) {
        if (const Ref<UIScreenFxInfo>& holder = m_UIScreenFxInfoCache.back())
            holder->GetObject().Destroy();
        m_UIScreenFxInfoCache.pop_back();
    }
}

void UIScreenFxPanel::Clear() {
    // Or the last one that goes would begin the next.
    m_ScreenFxInfoQueue.clear();
    m_PermanentList.clear();
    while (!m_ActiveUIScreenFxInfoList.empty()) {
        const Ref<UIScreenFxInfo> holder = m_ActiveUIScreenFxInfoList.back();
        if (holder)
            AddToCache(*holder);
        else
            m_ActiveUIScreenFxInfoList.pop_back();
    }
}

}
