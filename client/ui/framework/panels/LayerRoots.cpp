/*
 * Finds or makes the objects under which the panels of the layers hang, and shows or hides them.
 * FindRoots has to succeed first, since the other methods work on the roots that it stored. The
 * main root is hidden in one of two ways, which IsSwitched chooses: its object is switched off, or
 * it stays active but is moved aside. Its canvas, if it has one, is disabled in both.
 */
#include "client/ui/framework/panels/LayerRoots.h"

#include "client/config/SettingMgr.h"
#include "client/config/UIPanelConfigManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "engine/ui/Raycaster.h"

namespace Ombrin {

using namespace engine;

namespace {

// Far enough to be out of sight.
constexpr Vector3 Away{100, 0, 0};

Ref<Transform> AddRoot(Transform& parent, const std::string& name) {
    const Ref<Object> root = Object::CreateWith<RectTransform>(name, &parent);
    root->SetLayer(LayerUtils::UILayer);
    RectTransform::Of(&root->GetTransform())->Fill();
    return root->GetTransform();
}

}

Ref<Transform> LayerRoots::Parent() const {
    return m_canvas ? Ref<Transform>(m_canvas->GetTransform()) : Ref<Transform>();
}

// Main, Pop and Cinema are made where they are absent. Top is only looked up, so GetUICanvas may
// give nothing for it. Without a canvas the result is false, and the roots are left as they were.
bool LayerRoots::FindRoots() {
    const Ref<Object> canvas = Object::Find("Canvas");
    m_canvas = canvas ? canvas->GetComponent<Canvas>() : Ref<Canvas>();
    if (!m_canvas)
        return false;
    canvas->Persist();
    m_main = FindRoot("Main", true);
    m_pop = FindRoot("Pop", true);
    m_cinema = FindRoot("Cinema", true);
    m_top = FindRoot("Top", false);
    m_shareCanvas = Object::Find("ShareCanvas");
    if (m_shareCanvas) {
        m_shareCanvas->Persist();
        m_share = m_shareCanvas->GetTransform().Find("Share");
        m_shareCanvas->SetActive(false);
    }
    return true;
}

// Needs m_canvas, as the result of Parent() is used untested; FindRoots makes sure of it before
// calling.
Ref<Transform> LayerRoots::FindRoot(const std::string& name, bool isMade) {
    const Ref<Transform> found = Parent()->Find(name);
    return found || !isMade ? found : AddRoot(*Parent(), name);
}

Ref<Transform> LayerRoots::GetUICanvas(int layer) {
    switch (layer) {
    case LAYER_MAIN:
        return m_main;
    case LAYER_CINEMA:
        return m_cinema;
    case LAYER_TOP:
        return m_top;
    case LAYER_Share:
        return m_share;
    default:
        // Any other layer has a root of its own below Pop; where there is no Pop, the canvas
        // itself serves.
        return m_pop ? PopRoot(layer) : Parent();
    }
}

// Layer 7 has the root "Canvas7", taken from m_popRoots, else by name below Pop, else made. One
// found by name keeps the sorting that it has; a new one gets the configured order, or 7 where the
// layer has no configuration.
Ref<Transform> LayerRoots::PopRoot(int layer) {
    Ref<Transform>& root = m_popRoots[layer];
    const std::string name = "Canvas" + std::to_string(layer);
    if (!root)
        root = m_pop->Find(name);
    if (!root) {
        root = AddRoot(*m_pop, name);
        const auto* const info = UIPanelConfigManager::GetInstance().GetCfgUILayerInfo(layer);
        const Ref<Canvas> canvas = root->AddComponent<Canvas>();
        canvas->SetOverridesSorting(true);
        canvas->SetSortingOrder(info ? info->sortingorder() : layer);
        canvas->SetChannels(VertexChannels::Uv1 | VertexChannels::Uv2);
        root->AddComponent<CanvasRaycaster>();
    }
    return root;
}

void LayerRoots::ShowShareCanvas(bool active) {
    if (m_shareCanvas)
        m_shareCanvas->SetActive(active);
}

void LayerRoots::ShowMain(bool show) {
    if (!m_main)
        return;
    // Remembered for CheckUIRootShow, which must not bring back a root that is hidden on purpose.
    m_isShowMainRoot = show;
    SetMainUIActive(show);
    mainRootShown.Raise(show);
}

// Switches the object itself, whatever IsSwitched says.
void LayerRoots::ShowPop(bool show) {
    if (!m_pop)
        return;
    m_isShowPopRoot = show;
    m_pop->GetObject().SetActive(show);
}

bool LayerRoots::IsSwitched() const {
    return m_enableActiveUIRoot || Common::SettingMgr::GetInstance().hide_ui_root();
}

void LayerRoots::SetMainUIActive(bool active) {
    // It may have been switched off before it was to be moved away instead.
    if (active || IsSwitched())
        m_main->GetObject().SetActive(active);
    // Showing sets the place to zero instead of taking Away off again, so it comes out right
    // however often hiding has added 100 to x.
    if (active || IsSwitched())
        m_main->SetLocalPosition(Vector3(0));
    else
        m_main->SetPosition(m_main->Position() + Away);
    if (const Ref<Canvas> canvas = m_main->GetComponent<Canvas>())
        canvas->SetEnabled(active);
}

// Does nothing where hiding switches the object off, since the main root is not moved aside then.
void LayerRoots::CheckUIRootShow() {
    if (IsSwitched())
        return;
    const auto putBack = [](const Ref<Transform>& root, bool isShown) {
        if (!isShown || !root || root->LocalPosition().y == 0)
            return;
        root->SetLocalPosition(Vector3(0));
        if (const Ref<Canvas> canvas = root->GetComponent<Canvas>())
            canvas->SetEnabled(true);
    };
    putBack(m_main, m_isShowMainRoot);
    putBack(m_pop, m_isShowPopRoot);
}

void LayerRoots::ShowCinema(bool isShown) {
    if (m_cinema)
        m_cinema->GetObject().SetActive(isShown);
}

}
