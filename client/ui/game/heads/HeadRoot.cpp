/*
 * Keeps one lasting world canvas for head bars and shows or hides it with the main interface. Get
 * makes the canvas on first use and gives it the current state; afterwards the subscription in
 * State passes on each change.
 */
#include "client/ui/game/heads/HeadRoot.h"

#include "client/config/SettingMgr.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/game/heads/HeadInfoUpdater.h"
#include "client/world/camera/CameraControl.h"

namespace Ombrin {

using namespace engine;

namespace {

constexpr int SortingOrder = 10;
// Out of sight.
constexpr Vector3 Away{100, 0, 0};

struct State {
    Ref<Transform> root;
    Subscription mainRootShown = PanelCoreManager::GetInstance().mainRootShown.Subscribe(
        Event<bool>::Handler([](bool isShown) { HeadRoot::SetAllHeadActive(isShown); }));
};

Ref<Transform> MakeRoot() {
    const Ref<Object> root = Object::CreateWith<RectTransform>("HeadInfo_Root");
    root->SetLayer(LayerUtils::UILayer);
    RectTransform::Of(&root->GetTransform())->Fill();
    const Ref<Transform> interface = PanelCoreManager::GetInstance().Parent();
    // Takes over the interface's scale, or 1 while there is no interface parent.
    root->GetTransform().SetLocalScale(interface ? interface->LocalScale() : Vector3(1));
    const Ref<Canvas> canvas = root->AddComponent<Canvas>();
    canvas->SetMode(CanvasMode::World);
    canvas->SetSortingOrder(SortingOrder);
    if (const CameraControl* const camera = CameraControl::Instance())
        canvas->SetCamera(camera->mainCamera());
    root->Persist();
    return root->GetTransform();
}

}

Transform& HeadRoot::Get() {
    Ref<Transform>& root = Service<State>::Get().root;
    if (!root) {
        // Stored before SetAllHeadActive, which calls Get itself and would otherwise find no root
        // and make another one.
        root = MakeRoot();
        SetAllHeadActive(PanelCoreManager::GetInstance().isShowMainRoot());
    }
    return *root;
}

void HeadRoot::SetAllHeadActive(bool active) {
    Transform& root = Get();
    if (Common::SettingMgr::GetInstance().hide_ui_root())
        return root.GetObject().SetActive(active);
    // Here the object stays active and is moved aside instead. The updaters must stop as well,
    // since they set world positions and would bring their bars back into view.
    HeadInfoUpdater::s_ShowHeadInfo = active;
    root.SetLocalPosition(active ? Vector3(0) : Away);
}

}
