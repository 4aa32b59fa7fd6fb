#pragma once

#include "client/ui/framework/events/EventTriggerListener.h"
#include "engine/tween/Tween.h"
#include "engine/ui/ScrollView.h"

namespace Ombrin {

// Lets the player put a floating widget elsewhere. Let go, it slides to the nearer side of the screen. It has to be
// anchored at the left edge and in the middle of its height.
class UIDragComponent : public engine::InterfaceComponent {
public:
    // What moves, and what has to stay inside the screen.
    engine::Ref<engine::RectTransform> mDragTarget, mSelfTran;

    void Created() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);

    // What it keeps from the edges of the space that it moves in.
    struct Margins {
        int left = 0, right = 0, top = 0, bottom = 0;
    };
    // Where a widget of this size comes to rest in a space of that size.
    static engine::Vector2 RestingPlace(engine::Vector2 place, engine::Vector2 size, engine::Vector2 space,
                                        const Margins& margins);

private:
    void OnBeginDrag(engine::Object& go);
    void OnDrag(engine::Object& go, engine::Vector2 delta);
    void OnEndDrag(engine::Object& go);
    void Keep2Side();

    // Its insets make the screen narrower.
    engine::Ref<engine::RectTransform> mPanelTran;
    bool mEnableKeepSide = true;
    float mTweenDuration = 0.2f;
    engine::Ease mTweenEase = engine::Ease::OutBack;
    int mOffsetLeft = 0, mOffsetRight = 0, mOffsetTop = 0, mOffsetBottom = 0;
    engine::Tween m_tweener;
};

// Tells of the drags on an object.
class UIDragItem : public engine::Component {
public:
    // With the pointer's place on the screen.
    using Callback = engine::Delegate<void(float x, float y)>;

    engine::Ref<engine::Object> m_DragObj;

    void Init(engine::Delegate<void()> beginCallBack, Callback dragCallBack, Callback endCallBack);

    void Created() override;
    static void Fields(engine::FieldList& fields);

private:
    void OnDragBeigin(engine::PointerEvent& event);
    void OnDrag(engine::PointerEvent& event);
    void OnDragEnd(engine::PointerEvent& event);

    // Goes with the pointer.
    engine::Ref<engine::RectTransform> m_DragFollowRect;
    bool m_isDrag = false;
    engine::Delegate<void()> m_beginDragCallBack;
    Callback m_dragCallBack, m_endDragCallBack;
};

// On an item of a scroll view: drags that begin on it move the view.
class UIDragScrollRect : public engine::EventTrigger {
public:
    // The nearest one above it when none is set.
    engine::Ref<engine::ScrollView> scrollRect;

    void OnPotentialDrag(engine::PointerEvent& event) override;
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    void OnScroll(engine::PointerEvent& event) override;

    void Started() override;
    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields) { fields.Add("scrollRect", &UIDragScrollRect::scrollRect); }

private:
    void FindScrollRect();

    bool m_autoFind = false;
    bool m_dragging = false;
};

}
