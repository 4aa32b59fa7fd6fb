/*
 * Leads the player to one control at a time. A search task looks for the control by its path until
 * it appears, points the mask at it and hooks a callback into its listener; when the player uses
 * the control, the step is taken down and the scripts are told. The hook, the references to the
 * control and its copy belong to one step, and CancelTargetObj removes them together, which is why
 * each new step begins with it. The remaining calls report where the control is, or tell scripts
 * that the player's AP is full.
 */
#include "client/ui/game/guide/GuideManager.h"

#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/ui/framework/events/PastEvent.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/ui/CanvasParts.h"

namespace Ombrin {

using engine::Object;
using engine::RectTransform;
using engine::Ref;
using engine::Transform;
using engine::Vector2;
using engine::Vector3;
using namespace Common::ClientEvent;

namespace {

constexpr double SearchSeconds = 0.1;

Ref<Object> FindExactly(const std::string& name, int layer) {
    const Ref<Transform> root = PanelCoreManager::GetInstance().GetUICanvas(layer);
    const Ref<Transform> found = root ? root->Find(name) : Ref<Transform>();
    return found ? Ref<Object>(found->GetObject()) : Ref<Object>();
}

Ref<Object> FindObj(const std::string& name, int layer, bool checkIsClone = true) {
    // The suffix goes to the first part of the path: "Shop/root/Buy" is tried as
    // "Shop(Clone)/root/Buy" and then as it stands. A path without a slash is only tried as it
    // stands.
    const std::size_t slash = name.find('/');
    if (checkIsClone && slash != std::string::npos) {
        if (const Ref<Object> copy = FindExactly(std::string(name).insert(slash, "(Clone)"), layer))
            return copy;
    }
    return FindExactly(name, layer);
}

}

void GuideManager::OnInit() {
    ClientEventManager::GetInstance().RegisterEvent(CE_User_AP_Change, engine::Bind<&GuideManager::OnUserApChange>());
}

void GuideManager::ShowTarget(const std::string& key_name, int layer, bool checkIsClone, bool force, int touch_type) {
    // This must come before the new search, or the old control would keep its hook and could end
    // the new step.
    CancelTargetObj();
    m_search = StartTask(Search(key_name, layer, checkIsClone, force, touch_type));
}

// The name is taken by value because the task goes on after the caller's string may be gone.
engine::Task GuideManager::Search(std::string name, int layer, bool checkIsClone, bool force, int touch_type) {
    Ref<Object> target = FindObj(name, layer, checkIsClone);
    // There is no limit to the tries: a path that never appears is looked up every 0.1 seconds
    // until the task is stopped.
    while (!target) {
        co_await engine::Seconds(SearchSeconds);
        target = FindObj(name, layer, checkIsClone);
    }
    const Ref<Object> maskObject =
        FindExactly(force ? "GuidePanel/root/Mask" : "GuidePanel/root/Mask1", LayerRoots::LAYER_SPECIAL);
    mask = maskObject ? maskObject->GetComponent<HighLightMask>() : Ref<HighLightMask>();
    // Nothing of the step has been stored so far, so leaving here leaves no half-begun step.
    if (!mask)
        co_return;
    canvasObj = target;
    maskTans = RectTransform::Of(&target->GetTransform());
    mask->targetRectTransform = maskTans;
    // TouchOf reads this, so it has to be set before the hook is placed below.
    touch_click = touch_type;
    if (force)
        CoverTarget(*target, *mask);
    if (EventTriggerListener::VoidDelegate* const touch = TouchOf(target))
        *touch = engine::Bind<&GuideManager::OnTargetUsed>(this);
}

void GuideManager::CoverTarget(Object& target, HighLightMask& forcedMask) {
    // The copy starts inactive so that its position, forwarding and transparency are set before it
    // first wakes. It becomes a sibling of the mask.
    gs = target.CopyInactive(forcedMask.GetTransform().Parent());
    gs->SetName("guide_clone");
    gs->GetTransform().SetPosition(target.GetTransform().Position());
    gs->GetTransform().SetLocalScale(Vector3(1));
    // The copy passes its events to the real control, whose listener carries the hook that ends
    // the step.
    gs->GetOrAddComponent<EventForward>()->Target = target;
    gs->GetOrAddComponent<engine::CanvasGroup>()->SetAlpha(0);
    gs->SetActive(true);
    const Ref<Object> light = FindExactly("GuidePanel/root/bg", LayerRoots::LAYER_SPECIAL);
    cycGuide = light ? light->GetComponent<Guide>() : Ref<Guide>();
    if (cycGuide)
        cycGuide->target = target.GetComponent<engine::Graphic>();
}

EventTriggerListener::VoidDelegate* GuideManager::TouchOf(const Ref<Object>& target) const {
    const Ref<EventTriggerListener> listener = target ? target->GetComponent<EventTriggerListener>() : nullptr;
    // The result points into the listener itself, so callers can set or clear the hook through it.
    // It is null without a listener or for an unknown kind of touch, and then using the control
    // doesn't end the step.
    if (!listener)
        return nullptr;
    switch (touch_click) {
    case Click:
        return &listener->onGuideClick;
    case DoubleClick:
        return &listener->onGuideDoubleClick;
    case Drag:
        return &listener->onGuideDragClick;
    case LongPress:
        return &listener->onGuidePressClick;
    default:
        return nullptr;
    }
}

void GuideManager::OnTargetUsed(Object&) {
    // Cleaning up comes first: if the scripts show the next target from within the call below, a
    // later cleanup would take that new step down.
    CancelTargetObj();
    CallLuaMethodManager::OnClickGuide();
}

void GuideManager::CancelTargetObj() {
    m_search.Stop();
    // The slot is chosen by touch_click, which still holds the kind of the step being ended. The
    // control may be gone already, and then there is nothing to unhook.
    if (EventTriggerListener::VoidDelegate* const touch = TouchOf(canvasObj))
        *touch = nullptr;
    maskTans = nullptr;
    canvasObj = nullptr;
    if (gs)
        gs->Destroy();
    gs = nullptr;
}

// The copy goes with its control.
void GuideManager::OnUpdate(float) {
    // Only the copy goes when its control vanishes or is hidden; the step itself stays until it is
    // cancelled.
    if (gs && (!canvasObj || !canvasObj->IsActiveInScene()))
        std::exchange(gs, nullptr)->Destroy();
}

void GuideManager::CancelTargetObjByOther() {
    // A set maskTans means that a step is running. Nothing is taken down here; the scripts are
    // only told.
    if (maskTans)
        CallLuaMethodManager::OnClickGuide();
}

void GuideManager::HideTargetObjByOther() {
    if (maskTans)
        CallLuaMethodManager::OnHideGuide();
}

bool GuideManager::CheckGuidePath(const std::string& name, int layer) {
    return FindObj(name, layer) != nullptr;
}

std::optional<std::vector<float>> GuideManager::GetGuideTargetPosition() {
    if (!mask || !maskTans)
        return {};
    // The mask is updated before measuring, since the centre is given in its space.
    mask->UpdateView();
    const std::optional<Vector2> centre = FindCentre(*maskTans, mask->GetRectTransform());
    return centre ? std::optional(std::vector{centre->x, centre->y, 0.0f}) : std::nullopt;
}

std::optional<std::vector<float>> GuideManager::GetGuideTargetSize() const {
    return maskTans ? std::optional(std::vector{maskTans->Size().x, maskTans->Size().y}) : std::nullopt;
}

int GuideManager::CountGuideTargetIsInView(const std::string& key_name, int layer) {
    enum { NotThere, InView, Outside };
    const Ref<Object> target = FindObj(key_name, layer);
    if (!target)
        return NotThere;
    // Without a camera, a control that was found counts as outside.
    if (!RivexCamera::uiCamera)
        return Outside;
    const Vector3 point = RivexCamera::uiCamera->WorldToViewport(target->GetTransform().Position());
    // Only the control's position is tested, not its size, and the borders themselves count as
    // outside. A point at x 1.0 gives 2 even if part of the control can be seen.
    return point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1 ? InView : Outside;
}

void GuideManager::PlayBgCyc() {
    // The light is looked up only by a forced step, so before the first one this does nothing.
    if (cycGuide)
        cycGuide->PlayCyc();
}

void GuideManager::OnUserApChange(const ClientEvent&) {
    UserEntity* const user = FindUser();
    if (!user || user->xp_status() == EXPStatusType::EXPStatus_Active)
        return;
    PropertyModule& values = user->propertyModule();
    // 100 of 100 counts as full, 99 of 100 doesn't. The test for a maximum above 0 keeps 0 of 0
    // from passing as full.
    if (values.maxAp() > 0 && values.currentAp() >= values.maxAp())
        ClientEventManager::RaiseInLuaLater(CE_Guide_Open_Xp);
}

}
