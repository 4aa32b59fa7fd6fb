/*
 * Plays effects on the screen in holders that are used again. An event becomes a ScreenFxInfo,
 * which plays at once or waits while holders are active. Take fetches a holder and puts it in the
 * active list; when its time is up the holder calls AddToCache, which stores it and turns to the
 * queue once the list is empty. Permanent effects are in the active list too, and also in a map by
 * name, through which an event can end them.
 */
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
    // Overrides the position just set, so the offset counts in the world and not from the parent.
    // The angle stays.
    if (use_abs_pos)
        place.SetPosition({offset, 0});
}

void UIScreenFxInfo::Play(const std::string& fxName, int depth, bool is_permanent) {
    // The same effect is played again without clearing. An empty name clears what was shown and
    // plays nothing.
    if (m_shown != fxName)
        Clear();
    if (fxName.empty())
        return;
    m_particleController = GetObject().GetOrAddComponent<UIFxController>();
    m_particleController->SetDepth(depth);
    m_particleController->Play(fxName);
    m_shown = fxName;
    m_startTime = engine::Clock::Time();
    m_isPermanent = is_permanent;
}

// The controller itself is kept, so that the next Play can use it.
void UIScreenFxInfo::Clear() {
    if (m_particleController)
        m_particleController->Clear();
    m_shown.clear();
    m_isPermanent = false;
}

void UIScreenFxInfo::EachFrame() {
    constexpr float C_DEF_DURATION = 3, Rest = 0.1f;
    if (m_isPermanent || !m_particleController)
        return;
    const float own = m_particleController->Duration();
    // An effect of 2 seconds is over after 2.1. One that tells no duration gets 3, so it goes
    // after 3.1.
    if (engine::Clock::Time() < m_startTime + (own > 0 ? own : C_DEF_DURATION) + Rest)
        return;
    if (m_UIScreenFxPanel) {
        m_UIScreenFxPanel->AddToCache(*this);
    } else {
        // A holder without a panel has no cache to go back to, so it destroys itself.
        Clear();
        GetObject().Destroy();
    }
}

void UIScreenFxPanel::OnStart() {
    m_parent = GetTransform().Find("ui_effect");
    m_clickEffect = ObjectCommonUtils::GetChildComponent<UIFxController>(GetObject(), "click_effect");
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
    // Ends what still plays before the pool that Take draws on is emptied.
    Clear();
    ComponentPoolManager::GetInstance().ClearComponentPool<UIScreenFxInfo>();
}

// The order of the parameters is a contract with whoever raises the event: text, queue, may be
// left out, offset x and y, angle, absolute position.
void UIScreenFxPanel::AddUIScreenFxInfo(const ClientEvent& event) {
    ScreenFxInfo info;
    info.m_fxStr = event.GetParameter<std::string>(0);
    const bool needQueue = event.GetParameter<bool>(1);
    info.m_enableSetting = event.GetParameter<bool>(2);
    info.offset = {event.GetParameter<float>(3), event.GetParameter<float>(4)};
    info.m_angle = event.GetParameter<float>(5);
    info.m_useAbsPos = event.GetParameter<bool>(6);
    if (!needQueue || m_activeUIScreenFxInfoList.empty())
        PlayScreenFxImmediately(info);
    else if (!info.m_fxStr.empty() && !(info.m_enableSetting && s_DisableScreenFx))
        m_screenFxInfoQueue.push_back(std::move(info));
}

void UIScreenFxPanel::PlayScreenFxImmediately(const ScreenFxInfo& info) {
    // The setting is looked at again here, as the player may have changed it while the effect was
    // waiting.
    if (info.m_fxStr.empty() || (info.m_enableSetting && s_DisableScreenFx))
        return;
    const EffectText effect = EffectText::Parse(info.m_fxStr);
    // 0 stands for no sound, which is also what a text without a number gives.
    if (effect.sound != 0)
        SoundManager::GetInstance().PlaySound(effect.sound);
    const Ref<UIScreenFxInfo> holder = Take(false);
    holder->SetParent(m_parent, info.offset, info.m_angle, info.m_useAbsPos);
    holder->Play(effect.name, effect.depth, false);
}

// Makes a holder active, from the cache or, with isNew or an empty cache, from the pool. The
// caller still has to place it and play.
Ref<UIScreenFxInfo> UIScreenFxPanel::Take(bool isNew) {
    Ref<UIScreenFxInfo> holder;
    // Passes over references in the cache that have become empty.
    while (!holder && !isNew && !m_uiScreenFxInfoCache.empty()) {
        holder = m_uiScreenFxInfoCache.back();
        m_uiScreenFxInfoCache.pop_back();
    }
    if (!holder)
        holder = ComponentPoolManager::GetInstance().GetVessor<UIScreenFxInfo>();
    holder->GetObject().SetActive(true);
    // Without this the holder would destroy itself at its end instead of coming back.
    holder->m_UIScreenFxPanel = *this;
    m_activeUIScreenFxInfoList.push_back(holder);
    return holder;
}

// The holder leaves the active list before the check below, or the queue would wait for the very
// one that has just ended.
void UIScreenFxPanel::AddToCache(UIScreenFxInfo& holder) {
    holder.Clear();
    holder.GetObject().SetActive(false);
    std::erase(m_activeUIScreenFxInfoList, Ref<UIScreenFxInfo>(holder));
    // A holder stored twice could be given to two effects at once.
    if (std::ranges::count(m_uiScreenFxInfoCache, Ref<UIScreenFxInfo>(holder)) == 0)
        m_uiScreenFxInfoCache.push_back(holder);
    if (!m_activeUIScreenFxInfoList.empty() || m_screenFxInfoQueue.empty())
        return;
    // Moved out first, since popping destroys the entry in the queue.
    const ScreenFxInfo next = std::move(m_screenFxInfoQueue.front());
    m_screenFxInfoQueue.pop_front();
    PlayScreenFxImmediately(next);
}

void UIScreenFxPanel::PlayPermanentScreenFx(const ClientEvent& event) {
    const std::string name = event.GetParameter<std::string>(0);
    const bool isLeftOut = event.GetParameter<bool>(1) && s_DisableScreenFx;
    // A name that is already shown isn't started a second time, so one removal is enough to end
    // it.
    if (name.empty() || isLeftOut || m_permanentList.contains(name))
        return;
    const Ref<UIScreenFxInfo> holder = Take(true);
    holder->SetParent(m_parent, Vector2(0), 0, false);
    holder->Play(name, 0, true);
    m_permanentList.emplace(name, holder);
}

void UIScreenFxPanel::RemovePermanentScreenFx(const ClientEvent& event) {
    // Takes the entry out of the map and hands it over in one step. An unknown name gives an empty
    // result, and nothing happens.
    const auto removed = m_permanentList.extract(event.GetParameter<std::string>(0));
    if (removed && removed.mapped())
        AddToCache(*removed.mapped());
}

void UIScreenFxPanel::ShowClickEffect(const ClientEvent& event) {
    const Ref<engine::Camera>& camera = RivexCamera::uiCamera;
    if (!m_clickEffect || !camera)
        return;
    engine::Transform& place = m_clickEffect->GetTransform();
    // The parameters are a point on the screen, while the effect needs one in the world.
    place.SetPosition(camera->ScreenToWorld({event.GetParameter<float>(0), event.GetParameter<float>(1), 0}));
    // On the panel, however far that is from the camera.
    place.SetLocalPosition({Vector2(place.LocalPosition()), 0});
    m_clickEffect->Play(true);
}

void UIScreenFxPanel::TrimCache(const ClientEvent&) {
    // A negative setting counts as 0 and empties the cache. Converted as it is, -1 would become a
    // huge size and nothing would be trimmed.
    const auto most =
        static_cast<std::size_t>(std::max(Common::SettingMgr::GetInstance().max_screen_fx_cache_num(), 0));
    while (m_uiScreenFxInfoCache.size() > most) {
        if (const Ref<UIScreenFxInfo>& holder = m_uiScreenFxInfoCache.back())
            holder->GetObject().Destroy();
        m_uiScreenFxInfoCache.pop_back();
    }
}

void UIScreenFxPanel::Clear() {
    // Or the last one that goes would begin the next.
    m_screenFxInfoQueue.clear();
    // Drops only the names: the permanent holders are in the active list as well, and the loop
    // below puts them away.
    m_permanentList.clear();
    while (!m_activeUIScreenFxInfoList.empty()) {
        // A copy, because AddToCache erases the entry from the list while it works. That erasing
        // also brings the loop to its end.
        const Ref<UIScreenFxInfo> holder = m_activeUIScreenFxInfoList.back();
        if (holder)
            AddToCache(*holder);
        else
            m_activeUIScreenFxInfoList.pop_back();
    }
}

}
