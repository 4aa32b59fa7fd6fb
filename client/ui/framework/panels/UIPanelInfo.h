#pragma once

#include "client/ui/framework/binding/LuaBehaviour.h"
#include "client/ui/framework/panels/UIPanelBase.h"
#include "engine/base/Setting.h"
#include "schema/config/panel.pb.h"

namespace Ombrin {

// One panel, by its name in the configuration: whether it is open, and its object once that is loaded.
class UIPanelInfo : public engine::Mortal {
public:
    using Callback = engine::Delegate<void(UIPanelInfo&)>;

    // From the game's settings: a panel's script starts when the panel is loaded, and not when it is seen first.
    static inline engine::Setting<bool> s_CreateInit{true};

    explicit UIPanelInfo(std::string panelName) : m_PanelName(std::move(panelName)) {}

    const std::string m_PanelName;
    // Who opened it, and gets its place back.
    std::string m_Opener;
    // When it may be destroyed, by the game's clock.
    double destroy_time = 0;
    // Of the last opening.
    std::string realBgName;
    // Whether it is meant to be seen.
    bool active = false;

    // None without a configuration.
    const Common::Config::CfgUIPanelInfo* cfgUIPanelInfo() const;
    int Layer() const;
    // The 3D scene behind it; empty for none.
    std::string Background() const;

    bool isLoaded() const { return panelObject() != nullptr; }
    // Ready to be used.
    bool isInited() const;
    engine::Ref<engine::Object> panelObject() const;
    const engine::Ref<Common::UIPanelBase>& uiPanelBase() const { return m_uiPanelBase; }
    const engine::Ref<Voltis::LuaBehaviour>& luaBehaviour() const { return m_luaBehaviour; }
    // Something in it; none while it is closed.
    engine::Ref<engine::Object> GetChildNodeByPath(std::string_view nodeStr) const;

    // Loads it first where that is needed. The callback comes once.
    void ShowPanel(Callback shown);
    void LoadPanelRes();
    // Makes the object as `active` says.
    void SetPanelActive();
    // False when there is none.
    bool UnloadPanel();
    // Keeps clear of the screen's notch.
    void AdapterLiuHaiPing();

private:
    void OnPanelResLoaded(const std::string& panelName, const engine::Ref<engine::Object>& object);
    void SetParentNode(engine::Object& object);
    void AttachStaticPanelScript(engine::Object& object);
    void OnPanelLoadComplete();
    void BeforeShowing();
    int OpenAudio();

    engine::Ref<engine::Object> m_object;
    engine::Ref<Common::UIPanelBase> m_uiPanelBase;
    engine::Ref<Voltis::LuaBehaviour> m_luaBehaviour;
    Callback m_panelLoadedCallback;
};

}
