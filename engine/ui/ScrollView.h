#pragma once

#include "engine/ui/Slider.h"

namespace engine {

// Shows a part of something larger, which can be dragged, thrown and turned with the wheel. Positions between the ends
// run from 0, left or bottom, to 1, right or top.
class ScrollView : public InterfaceComponent,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    // With the position, whenever it is another one than before.
    Event<Vector2> moved;

    bool movesHorizontally = true, movesVertically = true;
    // Beyond its ends the content gives way and springs back; otherwise it stops there.
    bool isElastic = true;
    // Goes on after it was let go, slower by this share each second.
    bool hasInertia = true;
    float deceleration = 0.865f;
    // Units for one step of the wheel.
    float wheelStep = 60;

    Ref<RectTransform> Content() const { return m_content; }
    void SetContent(Ref<RectTransform> content) { m_content = std::move(content); }
    // Through which the content is seen, its parent; the own rectangle when none is set.
    const RectTransform& Viewport() const;
    void SetViewport(Ref<RectTransform> viewport) { m_viewport = std::move(viewport); }
    void SetBars(Ref<ScrollBar> horizontal, Ref<ScrollBar> vertical);

    Vector2 Position() const;
    void SetPosition(Vector2 position);
    void SetPosition(Axis axis, float position);
    // Moves as little as it takes to see the whole of something, if that is below the content.
    void BringIntoView(const RectTransform& rect);
    // Units a second.
    Vector2 Velocity() const { return m_velocity; }
    void Stop() { m_velocity = Vector2(0); }

    void OnPotentialDrag(PointerEvent&) override { Stop(); }
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void Started() override;
    void LateInFrame() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    // In the space of the viewport; at least as large as that.
    Rect ContentRect() const;
    // How far the content is from where it may be, if it moved by this.
    Vector2 Overshoot(Vector2 movement) const;
    void MoveContent(Vector2 movement);
    // When it is another one than the last that was told.
    void TellPosition();
    void ShowBars() const;
    void TakeBar(float value, Axis axis);

    Ref<RectTransform> m_content, m_viewport;
    Ref<ScrollBar> m_horizontalBar, m_verticalBar;
    Vector2 m_velocity{0};
    // Whose pointer moves the content; a second finger does nothing.
    std::optional<int> m_dragger;
    Vector2 m_pointerStart{0}, m_contentStart{0};
    Vector2 m_lastPlace{0};
    // What the last notice was about.
    Rect m_toldContent, m_toldView;
    Subscription m_barChanges[2];
};

}
