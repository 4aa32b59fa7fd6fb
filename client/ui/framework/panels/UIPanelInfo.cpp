/*
 * Takes one configured panel from its name to a visible object and back again. ShowPanel keeps the
 * callback and loads the object if needed; OnPanelResLoaded then puts it under the canvas of its
 * layer, gives it a script and ends in OnPanelLoadComplete, which applies `active` and calls back.
 * The configuration's staticui decides between a UIPanelBase and a Lua script. It is looked up
 * anew each time and can be absent, so nearly every step has an answer for that case.
 */
#include "client/ui/framework/panels/UIPanelInfo.h"

#include "client/config/UIPanelConfigManager.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/platform/media/SoundManager.h"
#include "client/resources/typed/UIResManager.h"
#include "client/ui/framework/binding/LuaPanels.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/panels/PanelOwners.h"
#include "client/ui/framework/panels/ScreenAdapterManager.h"
#include "client/world/camera/CameraControl.h"
#include "engine/ui/Raycaster.h"

namespace Ombrin {

using namespace engine;
using Common::ClientEvent::ClientEventManager;
using Common::Resource::UIResManager;

const Common::Config::CfgUIPanelInfo* UIPanelInfo::cfgUIPanelInfo() const {
    return UIPanelConfigManager::GetInstance().GetCfgUIPanelInfo(m_PanelName);
}

int UIPanelInfo::Layer() const {
    const auto* const info = cfgUIPanelInfo();
    return info ? info->layer() : 1;
}

std::string UIPanelInfo::Background() const {
    const auto* const info = cfgUIPanelInfo();
    if (!info)
        return {};
    return info->ui_scene_bg_compatible().empty() ? info->ui_scene_bg() : info->ui_scene_bg_compatible();
}

// An object that IsPassedOver counts as none. The panel is then not loaded either, and ShowPanel
// asks for the object again.
Ref<Object> UIPanelInfo::panelObject() const {
    return m_object && !m_object->IsPassedOver() ? m_object : Ref<Object>();
}

// Only a panel with staticui waits for its script, and without a script it is not ready at all.
// The others count as ready even before their object is loaded.
bool UIPanelInfo::isInited() const {
    const auto* const info = cfgUIPanelInfo();
    if (info && info->staticui())
        return m_uiPanelBase && m_uiPanelBase->IsInited();
    return true;
}

Ref<Object> UIPanelInfo::GetChildNodeByPath(std::string_view nodeStr) const {
    if (nodeStr.empty() || !active)
        return {};
    return ObjectCommonUtils::GetChild(panelObject(), nodeStr);
}

void UIPanelInfo::ShowPanel(Callback shown) {
    // Stored before anything else, because OnPanelLoadComplete uses it, at once for a loaded
    // panel. A second call during loading replaces the first callback.
    m_panelLoadedCallback = std::move(shown);
    if (isLoaded())
        OnPanelLoadComplete();
    else
        LoadPanelRes();
}

void UIPanelInfo::LoadPanelRes() {
    if (!isLoaded())
        UIResManager::GetInstance().LoadUIPanel(m_PanelName, Bind<&UIPanelInfo::OnPanelResLoaded>(this));
}

void UIPanelInfo::OnPanelResLoaded(const std::string&, const Ref<Object>& object) {
    if (!object) {
        // Nothing of this object is touched after GiveUp, and the callback is not called from
        // here.
        PanelCoreManager::GetInstance().GiveUp(*this);
        return;
    }
    PanelOwners::Get().RemovePartsForReview(m_PanelName, *object);
    // Must be set before SetParentNode, whose AdapterLiuHaiPing finds the object through
    // panelObject().
    m_object = object;
    SetParentNode(*object);
    const auto* const info = cfgUIPanelInfo();
    if (info && info->staticui()) {
        AttachStaticPanelScript(*object);
    } else {
        m_luaBehaviour = object->AddComponent<Voltis::LuaBehaviour>();
        if (s_CreateInit)
            m_luaBehaviour->OnInit();
    }
    OnPanelLoadComplete();
}

void UIPanelInfo::SetParentNode(Object& object) {
    PanelCoreManager& panels = PanelCoreManager::GetInstance();
    Ref<Transform> parent = panels.GetUICanvas(Layer());
    if (!parent)
        parent = panels.Parent();
    object.GetTransform().SetParent(parent.Get(), Keep::LocalPlace);
    object.GetTransform().SetLocalPlace(Vector3(0), Quaternion(1, 0, 0, 0));
    if (RectTransform* const rect = RectTransform::Of(&object.GetTransform()))
        rect->Fill();
    // Comes after Fill, so that the notch's offsets are the ones that stay.
    AdapterLiuHaiPing();

    const auto* const info = cfgUIPanelInfo();
    if (!info || info->depth_offset() == 0)
        return;
    Ref<Canvas> below = parent ? parent->GetComponent<Canvas>() : Ref<Canvas>();
    if (!below)
        below = panels.UICanvas();
    const Ref<Canvas> own = object.GetOrAddComponent<Canvas>();
    own->SetOverridesSorting(true);
    // The offset counts from the canvas underneath: with 100 there and a depth_offset of 5 the
    // panel sorts at 105.
    own->SetSortingOrder(info->depth_offset() + (below ? below->SortingOrder() : 0));
    own->SetChannels(VertexChannels::Uv1 | VertexChannels::Uv2);
    object.GetOrAddComponent<CanvasRaycaster>();
}

void UIPanelInfo::AttachStaticPanelScript(Object& object) {
    const TypeInfo* const type = Types::Find("Ombrin.UI" + m_PanelName);
    // A script that is already on the object is kept; one is added by type name only where there
    // is none.
    m_uiPanelBase = object.GetComponent<Common::UIPanelBase>();
    if (!m_uiPanelBase && type)
        m_uiPanelBase = object.AddComponent(*type).As<Common::UIPanelBase>();
    if (!m_uiPanelBase) {
        LogError("=== {0} not exist, will be memory leak ! ===", m_PanelName);
        return;
    }
    m_uiPanelBase->m_BgMusicID = cfgUIPanelInfo()->bg_music_id();
}

void UIPanelInfo::OnPanelLoadComplete() {
    SetPanelActive();
    // The member is emptied before the call, so a callback that calls ShowPanel again can store a
    // new one without losing it.
    std::exchange(m_panelLoadedCallback, nullptr)(*this);
}

void UIPanelInfo::SetPanelActive() {
    const Ref<Object> object = panelObject();
    if (!object)
        return;
    // Set only when the SetActive below really changes the object's state.
    if (m_luaBehaviour && object->IsActive() != active)
        m_luaBehaviour->normalActive = true;
    if (active)
        BeforeShowing();
    // Asked again, since handlers of the event raised in BeforeShowing may have done away with the
    // object.
    if (object)
        object->SetActive(active);
}

void UIPanelInfo::BeforeShowing() {
    if (const int audio = OpenAudio())
        SoundManager::GetInstance().PlaySound(audio);
    const auto* const info = cfgUIPanelInfo();
    if (info && info->is_fullscreen())
        CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Panel, true);
    if (!realBgName.empty())
        ClientEventManager::Raise(Common::ClientEvent::CE_UIScenePanelLoad_End, {m_PanelName, realBgName});
}

// Asking has an effect: the first call uses up the first-open sound. With first_open_audio 12 and
// open_audio 5 it gives 12 once and 5 from then on, as the stored flag is true by default and then
// saved as false. 0 means no sound.
int UIPanelInfo::OpenAudio() {
    const auto* const info = cfgUIPanelInfo();
    if (!info)
        return 0;
    if (info->first_open_audio() != 0 && PlayerPrefsManager::ReadLocalDatabase(info->name(), true, true)) {
        PlayerPrefsManager::SaveLocalDatabase(info->name(), false, true);
        return info->first_open_audio();
    }
    return info->open_audio();
}

bool UIPanelInfo::UnloadPanel() {
    const Ref<Object> object = panelObject();
    if (!object)
        return false;
    // Switched off first, while the panel still counts as loaded. Once m_object is empty, a nested
    // UnloadPanel finds nothing to do and returns false.
    object->SetActive(false);
    m_object = nullptr;
    UIResManager::GetInstance().DestroyPrefab(m_PanelName);
    // The script hears of the end while its id is still its own.
    if (const Ref<Voltis::LuaBehaviour> script = std::exchange(m_luaBehaviour, nullptr)) {
        script->OnClear();
        // OnClear runs the script's own code, so the script, and further down the object, are
        // checked again before they are destroyed.
        if (script)
            LuaPanels::DestroyLuaBehaviour(*script);
    }
    if (object)
        object->Destroy();
    return true;
}

void UIPanelInfo::AdapterLiuHaiPing() {
    const auto* const info = cfgUIPanelInfo();
    const auto offset = static_cast<float>(ScreenAdapterManager::GetInstance().liuHaiPingOffset());
    const Ref<Object> object = panelObject();
    RectTransform* const rect = object ? RectTransform::Of(&object->GetTransform()) : nullptr;
    // Both sides move inwards by the same amount: with an offset of 80, a panel that fills a
    // canvas 2000 wide covers 80 to 1920.
    if (rect && offset > 0 && info && info->adapter_liuhaiping())
        rect->SetOffsets({offset, 0}, {-offset, 0});
}

}
