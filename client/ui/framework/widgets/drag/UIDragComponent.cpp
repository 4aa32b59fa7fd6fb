/*
 * Moves interface objects with the pointer, in three separate ways. UIDragComponent shifts a
 * widget by the pointer's steps and, when let go, works out a resting place at the left or right
 * side and slides there with a tween. UIDragItem hands the drags on another object to the
 * callbacks from Init and can carry a rectangle along. UIDragScrollRect passes the drags on its
 * own object to a scroll view and keeps track of whether one is running, so that it can end it
 * itself.
 */
#include "client/ui/framework/widgets/drag/UIDragComponent.h"

#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/ui/Canvas.h"

namespace Ombrin {

using engine::Bind;
using engine::Object;
using engine::PointerEvent;
using engine::Vector2;
using engine::Vector3;

void UIDragComponent::Fields(engine::FieldList& fields) {
    fields.Add("mDragTarget", &UIDragComponent::mDragTarget);
    fields.Add("mPanelTran", &UIDragComponent::mPanelTran);
    fields.Add("mSelfTran", &UIDragComponent::mSelfTran);
    fields.Add("mEnableKeepSide", &UIDragComponent::mEnableKeepSide);
    fields.Add("mTweenDuration", &UIDragComponent::mTweenDuration);
    fields.Add("mTweenEase", &UIDragComponent::mTweenEase);
    fields.Add("mOffsetLeft", &UIDragComponent::mOffsetLeft);
    fields.Add("mOffsetRight", &UIDragComponent::mOffsetRight);
    fields.Add("mOffsetTop", &UIDragComponent::mOffsetTop);
    fields.Add("mOffsetBottom", &UIDragComponent::mOffsetBottom);
}

void UIDragComponent::Created() {
    InterfaceComponent::Created();
    EventTriggerListener& listener = EventTriggerListener::Get(GetObject());
    listener.onBeginDrag = Bind<&UIDragComponent::OnBeginDrag>(this);
    listener.onDrag = Bind<&UIDragComponent::OnDrag>(this);
    listener.onEndDrag = Bind<&UIDragComponent::OnEndDrag>(this);
}

void UIDragComponent::Disabled() {
    // OnEndDrag leaves before its unlocking when IsWorking is false, so a lock from OnBeginDrag
    // has to be lifted here as well.
    if (const auto listener = GetComponent<EventTriggerListener>())
        listener->SetLockClick(false);
    m_tweener.Kill();
}

void UIDragComponent::OnBeginDrag(Object& go) {
    if (!IsWorking())
        return;
    EventTriggerListener::Get(go).SetLockClick(true);
    // A slide that is still running would go on setting the position and pull the widget away from
    // the pointer.
    m_tweener.Kill();
}

void UIDragComponent::OnDrag(Object&, Vector2 delta) {
    const engine::Canvas* const canvas = FindCanvas();
    // The step comes in pixels, while the position counts in canvas units: 30 pixels at 2 pixels
    // per unit move it by 15.
    if (IsWorking() && mDragTarget && canvas)
        mDragTarget->SetLocalPosition(mDragTarget->LocalPosition() + Vector3(delta / canvas->PixelsPerUnit(), 0));
}

void UIDragComponent::OnEndDrag(Object& go) {
    if (!IsWorking())
        return;
    EventTriggerListener::Get(go).SetLockClick(false);
    if (mEnableKeepSide && mDragTarget)
        Keep2Side();
}

// Counts x from the left edge and y from the middle of the height. A widget of 100 x 60 at (400,
// 290) in a space of 1000 x 600, with margins left 10 and top 20, is in the left half, so x
// becomes 10 + 50 = 60; y may reach 300 - 30 - 20 = 250 and is cut to that. At x = 700 it would go
// to 1000 - 50 = 950 with no right margin.
Vector2 UIDragComponent::RestingPlace(Vector2 place, Vector2 size, Vector2 space, const Margins& margins) {
    const Vector2 half = glm::trunc(size / 2.0f);
    space = glm::trunc(space);
    const bool isLeft = place.x <= std::trunc(space.x / 2);
    const float limit = std::trunc(space.y / 2) - half.y;
    const float lowest = static_cast<float>(margins.bottom) - limit, highest = limit - static_cast<float>(margins.top);
    // Where the widget is too high for the space, lowest lies above highest; the outer max then
    // decides, and the bottom margin is the one that is kept.
    return {isLeft ? static_cast<float>(margins.left) + half.x : space.x - static_cast<float>(margins.right) - half.x,
            std::max(lowest, std::min(std::trunc(place.y), highest))};
}

void UIDragComponent::Keep2Side() {
    const engine::Canvas* const canvas = FindCanvas();
    if (!canvas)
        return;
    Vector2 space = static_cast<const engine::RectTransform&>(canvas->Root().GetTransform()).Size();
    // With OffsetMin at 40 and OffsetMax at -40 the width shrinks by 80.
    if (mPanelTran)
        space.x -= std::trunc(mPanelTran->OffsetMin().x) - std::trunc(mPanelTran->OffsetMax().x);
    const Vector2 start = mDragTarget->AnchoredPosition();
    const Vector2 end = RestingPlace(start, mSelfTran ? mSelfTran->Size() : Vector2(0), space,
                                     {mOffsetLeft, mOffsetRight, mOffsetTop, mOffsetBottom});
    engine::TweenPlan plan;
    plan.ease = mTweenEase;
    // Only x slides; y takes its final value with the first step. An ease such as OutBack takes
    // part beyond 1 for a while, which carries x past its end and back. The target is tested at
    // each step, since it may go away during the slide.
    const auto move = [this, start, end](float part) {
        if (mDragTarget)
            mDragTarget->SetAnchoredPosition({start.x + (end.x - start.x) * part, end.y});
    };
    m_tweener = engine::Tween::Value(*this, 0, 1, mTweenDuration, Bind(this, move), std::move(plan));
}

void UIDragItem::Fields(engine::FieldList& fields) {
    fields.Add("m_DragObj", &UIDragItem::m_DragObj);
    fields.Add("m_DragFollowRect", &UIDragItem::m_DragFollowRect);
}

void UIDragItem::Created() {
    if (!m_DragObj)
        return;
    EventTriggerListener& listener = EventTriggerListener::Get(*m_DragObj);
    listener.onBeginDrag1 = Bind<&UIDragItem::OnDragBeigin>(this);
    listener.onDrag1 = Bind<&UIDragItem::OnDrag>(this);
    listener.onEndDrag1 = Bind<&UIDragItem::OnDragEnd>(this);
}

void UIDragItem::Init(engine::Delegate<void()> beginCallBack, Callback dragCallBack, Callback endCallBack) {
    m_beginDragCallBack = std::move(beginCallBack);
    m_dragCallBack = std::move(dragCallBack);
    m_endDragCallBack = std::move(endCallBack);
}

void UIDragItem::OnDragBeigin(PointerEvent&) {
    m_isDrag = true;
    m_beginDragCallBack();
}

void UIDragItem::OnDrag(PointerEvent& event) {
    if (!m_isDrag)
        return;
    if (m_DragFollowRect) {
        const engine::Camera* const camera = RivexCamera::uiCamera.Get();
        // The followed rectangle needs a place in the world, and its z is held at 0. The callback
        // below still gets the pixels of the screen.
        const Vector3 place = camera ? camera->ScreenToWorld({event.position, 0}) : Vector3(event.position, 0);
        m_DragFollowRect->SetPosition({place.x, place.y, 0});
    }
    m_dragCallBack(event.position.x, event.position.y);
}

void UIDragItem::OnDragEnd(PointerEvent& event) {
    m_isDrag = false;
    m_endDragCallBack(event.position.x, event.position.y);
}

void UIDragScrollRect::Started() {
    FindScrollRect();
}

void UIDragScrollRect::Enabled() {
    if (m_autoFind)
        FindScrollRect();
}

// A view that was set beforehand stays. Once the view was looked up here, m_autoFind makes each
// later Enabled look again, so an item that was moved under another view finds the new one.
void UIDragScrollRect::FindScrollRect() {
    if (scrollRect && !m_autoFind)
        return;
    scrollRect = GetObject().GetComponentInParents<engine::ScrollView>();
    m_autoFind = true;
}

void UIDragScrollRect::Disabled() {
    PointerEvent nothing;
    // The view was told of a beginning and would wait for the end, so it gets one with an empty
    // event. The exchange keeps a second call from ending the same drag again.
    if (std::exchange(m_dragging, false) && scrollRect)
        scrollRect->OnEndDrag(nothing);
}

void UIDragScrollRect::OnPotentialDrag(PointerEvent& event) {
    // The click that would end the drag is none.
    if (const auto listener = GetComponent<EventTriggerListener>())
        listener->SetLockClick(true);
    if (scrollRect)
        scrollRect->OnPotentialDrag(event);
}

void UIDragScrollRect::OnBeginDrag(PointerEvent& event) {
    m_dragging = true;
    if (scrollRect)
        scrollRect->OnBeginDrag(event);
}

void UIDragScrollRect::OnDrag(PointerEvent& event) {
    if (scrollRect)
        scrollRect->OnDrag(event);
}

void UIDragScrollRect::OnEndDrag(PointerEvent& event) {
    m_dragging = false;
    if (scrollRect)
        scrollRect->OnEndDrag(event);
}

void UIDragScrollRect::OnScroll(PointerEvent& event) {
    if (scrollRect)
        scrollRect->OnScroll(event);
}

}
