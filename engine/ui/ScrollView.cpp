/*
 * Moves a content rectangle behind a viewport by drag, throw, wheel, scroll bars or direct calls.
 * Handlers change the content's anchored position; LateInFrame measures the speed during a drag
 * and afterwards lets the content run on or spring back. Overshoot is the common measure of how
 * far a movement would leave the ends. Changes are announced through TellPosition, which also
 * updates the bars; a bar's own change comes back through TakeBar, which has to tell an echo from
 * a real move.
 */
#include "engine/ui/ScrollView.h"

#include <cmath>

#include "engine/frame/Clock.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Raycaster.h"

namespace engine {

namespace {

// Handed to SmoothDamp as its smoothing time; larger values make the return from beyond an end
// softer and longer.
constexpr float SpringSeconds = 0.1f;
// How much the content resists beyond its ends.
constexpr float Give = 0.55f;
// In units a second. Slowing by a factor never reaches zero, so a throw is ended below this.
constexpr float StillSpeed = 1;
// Of a unit: sums of fractions must not keep a list from ever reaching its end.
constexpr float AtTheEnd = 0.01f;

// However far the pointer goes, the content gives way by less than the view's size.
float Rubber(float overshoot, float viewSize) {
    // Also keeps the division below from a view without size.
    if (viewSize <= 0)
        return 0;
    // With a view of 200, an overshoot of 100 becomes (1 - 1 / 1.275) * 200, about 43. The sign is
    // that of the overshoot.
    return std::copysign((1 - 1 / (std::abs(overshoot) * Give / viewSize + 1)) * viewSize, overshoot);
}

}

void ScrollView::Fields(FieldList& fields) {
    fields.Add("content", &ScrollView::m_content);
    fields.Add("viewport", &ScrollView::m_viewport);
    fields.Add("horizontalBar", &ScrollView::m_horizontalBar);
    fields.Add("verticalBar", &ScrollView::m_verticalBar);
    fields.Add("movesHorizontally", &ScrollView::movesHorizontally);
    fields.Add("movesVertically", &ScrollView::movesVertically);
    fields.Add("elastic", &ScrollView::isElastic);
    fields.Add("inertia", &ScrollView::hasInertia);
    fields.Add("deceleration", &ScrollView::deceleration);
    fields.Add("wheelStep", &ScrollView::wheelStep);
}

// Bars that came in as fields have no subscription yet; SetBars makes it.
void ScrollView::Started() {
    SetBars(m_horizontalBar, m_verticalBar);
}

void ScrollView::Disabled() {
    // A drag left open would make OnBeginDrag refuse the next pointer.
    m_dragger.reset();
    Stop();
}

const RectTransform& ScrollView::Viewport() const {
    return m_viewport ? *m_viewport : GetRectTransform();
}

void ScrollView::SetBars(Ref<ScrollBar> horizontal, Ref<ScrollBar> vertical) {
    m_horizontalBar = std::move(horizontal);
    m_verticalBar = std::move(vertical);
    if (m_horizontalBar)
        m_barChanges[0] =
            m_horizontalBar->changed.Subscribe(Bind(this, [this](float value) { TakeBar(value, Axis::Horizontal); }));
    if (m_verticalBar)
        m_barChanges[1] =
            m_verticalBar->changed.Subscribe(Bind(this, [this](float value) { TakeBar(value, Axis::Vertical); }));
    ShowBars();
}

void ScrollView::TakeBar(float value, Axis axis) {
    // ShowBars sets the bar, and the bar reports that here. The position is clamped because the
    // bar's value is: at 1.1 the bar says 1, and taking that as a wish would snap elastic content
    // back at once.
    if (std::abs(Clamp01(Position()[static_cast<int>(axis)]) - value) > 1e-4f)
        SetPosition(axis, value);
}

Rect ScrollView::ContentRect() const {
    const Rect own = m_content->GetRect();
    const Vector2 scale(m_content->LocalScale());
    const Vector2 place(m_content->LocalPosition());
    Rect rect{place.x + own.x * scale.x, place.y + own.y * scale.y, own.width * scale.x, own.height * scale.y};
    // What is smaller than the view hangs on its pivot.
    const Vector2 missing = glm::max(Viewport().Size() - rect.Size(), Vector2(0));
    const Vector2 pivot = m_content->Pivot();
    // Content 50 high with its pivot at the top, in a view of 200, is treated as reaching 150
    // further down, so nothing is left to scroll.
    return {rect.x - missing.x * pivot.x, rect.y - missing.y * pivot.y, rect.width + missing.x,
            rect.height + missing.y};
}

Vector2 ScrollView::Overshoot(Vector2 movement) const {
    const Rect view = Viewport().GetRect(), content = ContentRect();
    // A positive low is a gap at the left or bottom, a negative high one at the right or top. As
    // the content is at least as large as the view, both cannot occur together. A view from 0 to
    // 100 and content from -150 to 50 give -50.
    const Vector2 low = Vector2(content.x, content.y) + movement - Vector2(view.x, view.y);
    const Vector2 high = low + content.Size() - view.Size();
    const auto distance = [](float lowGap, float highGap) { return lowGap > 0 ? lowGap : highGap < 0 ? highGap : 0; };
    return {movesHorizontally ? distance(low.x, high.x) : 0, movesVertically ? distance(low.y, high.y) : 0};
}

// A direction that is switched off is multiplied by 0.
void ScrollView::MoveContent(Vector2 movement) {
    movement *= Vector2(movesHorizontally, movesVertically);
    if (movement == Vector2(0))
        return;
    m_content->SetAnchoredPosition(m_content->AnchoredPosition() + movement);
    TellPosition();
}

Vector2 ScrollView::Position() const {
    if (!m_content)
        return Vector2(0);
    const Rect view = Viewport().GetRect(), content = ContentRect();
    const auto share = [](float hidden, float gap) {
        // Near an end the result is exactly 0 or 1, and a hidden size near zero is never divided
        // by. In between, 25 of 100 hidden units passed give 0.25; beyond the ends the result may
        // leave 0 to 1.
        if (std::abs(gap) < AtTheEnd || (hidden < AtTheEnd && gap < 0))
            return 0.0f;
        return hidden < AtTheEnd || std::abs(gap - hidden) < AtTheEnd ? 1.0f : gap / hidden;
    };
    return {share(content.width - view.width, view.x - content.x),
            share(content.height - view.height, view.y - content.y)};
}

// Rows may have come since the last frame: content gets its size before it is moved.
void ScrollView::SetPosition(Axis axis, float position) {
    Layout::RebuildDirty();
    Vector2 wanted = Position();
    wanted[static_cast<int>(axis)] = position;
    SetPosition(wanted);
}

void ScrollView::SetPosition(Vector2 position) {
    Layout::RebuildDirty();
    if (!m_content)
        return;
    const Rect view = Viewport().GetRect(), content = ContentRect();
    const Vector2 hidden = content.Size() - view.Size();
    // Position solved for the content's corner: with 100 hidden and the view starting at 0, 0.25
    // puts the corner at -25. The position is not clamped here.
    const Vector2 target = Vector2(view.x, view.y) - position * hidden;
    const Vector2 movement = target - Vector2(content.x, content.y);
    m_content->SetAnchoredPosition(m_content->AnchoredPosition() + movement);
    TellPosition();
}

void ScrollView::BringIntoView(const RectTransform& rect) {
    if (!m_content || !rect.IsBelow(*m_content))
        return;
    Layout::RebuildDirty();
    const RectTransform& port = Viewport();
    const auto corners = rect.WorldCorners();
    const Vector2 low(port.ToLocal(corners[0])), high(port.ToLocal(corners[2]));
    const Rect view = port.GetRect();
    // A view from 0 to 100 and a target from 120 to 140 lack 40 at the high end, so the content
    // moves by -40.
    const Vector2 missingLow = glm::max(Vector2(view.x, view.y) - low, Vector2(0));
    const Vector2 missingHigh = glm::max(high - Vector2(view.Right(), view.Top()), Vector2(0));
    // A throw still under way would carry the target off again.
    Stop();
    MoveContent(missingLow - missingHigh);
}

void ScrollView::TellPosition() {
    if (!m_content)
        return;
    const Rect content = ContentRect(), view = Viewport().GetRect();
    if (content == m_toldContent && view == m_toldView)
        return;
    // Noted before anyone is told, so that a listener who comes back here without a further change
    // finds nothing new.
    m_toldContent = content;
    m_toldView = view;
    ShowBars();
    moved.Raise(Position());
}

void ScrollView::ShowBars() const {
    if (!m_content)
        return;
    const Vector2 position = Position();
    // A view of 200 on content of 800 gives a handle of 0.25. The lower bound avoids dividing by
    // zero.
    const Vector2 seen = Viewport().Size() / glm::max(ContentRect().Size(), Vector2(1e-3f));
    const auto show = [](const Ref<ScrollBar>& bar, float value, float size) {
        if (!bar)
            return;
        bar->GetObject().SetActive(size < 0.999f);
        bar->SetHandleSize(size);
        bar->SetValue(value);
    };
    show(m_horizontalBar, position.x, seen.x);
    show(m_verticalBar, position.y, seen.y);
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    // What was under the finger stays there.
    const auto pointer = ScreenToLocal(Viewport(), event.pressPosition, event.PressCamera().Get());
    if (m_dragger || !pointer || !m_content)
        return;
    m_dragger = event.pointer;
    m_pointerStart = *pointer;
    m_contentStart = m_content->AnchoredPosition();
    m_lastPlace = m_contentStart;
}

void ScrollView::OnDrag(PointerEvent& event) {
    const auto pointer = ScreenToLocal(Viewport(), event.position, event.PressCamera().Get());
    if (m_dragger != event.pointer || !pointer || !m_content)
        return;
    // Reckoned from the start of the drag, not from the last event, so neither rounding nor the
    // resistance at the ends adds up.
    Vector2 movement = m_contentStart + *pointer - m_pointerStart - m_content->AnchoredPosition();
    const Vector2 overshoot = Overshoot(movement);
    // First back to the end, then beyond it again by the softened share.
    movement -= overshoot;
    if (isElastic) {
        const Vector2 size = Viewport().Size();
        movement += Vector2(Rubber(overshoot.x, size.x), Rubber(overshoot.y, size.y));
    }
    MoveContent(movement);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    // An empty event, from somebody who passed a drag on, ends it too.
    if (m_dragger == event.pointer || !event.dragged)
        m_dragger.reset();
}

void ScrollView::OnScroll(PointerEvent& event) {
    if (!m_content)
        return;
    // Turning up moves the content down, which shows what lies above.
    Vector2 way = event.scroll * Vector2(1, -1) * wheelStep;
    // A wheel turns up and down; a list that only moves sideways follows it too.
    if (!movesVertically && way.x == 0)
        way = {way.y, 0};
    Stop();
    MoveContent(way - Overshoot(way));
}

void ScrollView::LateInFrame() {
    if (!m_content)
        return;
    // Unscaled, so that scrolling does not depend on the speed of game time.
    const float seconds = Clock::UnscaledFrameTime();
    if (m_dragger) {
        const Vector2 place = m_content->AnchoredPosition();
        const Vector2 speed = (place - std::exchange(m_lastPlace, place)) / std::max(seconds, 1e-4f);
        // Blended over several frames so that one uneven frame does not decide the throw: at 0.02
        // seconds the new speed counts for a fifth.
        m_velocity = Lerp(m_velocity, hasInertia ? speed : Vector2(0), Clamp01(seconds * 10));
    } else {
        const Vector2 overshoot = Overshoot(Vector2(0));
        Vector2 movement(0);
        for (int axis = 0; axis < 2; ++axis) {
            float& speed = m_velocity[axis];
            if (overshoot[axis] != 0 && isElastic) {
                float left = SmoothDamp(overshoot[axis], 0, speed, SpringSeconds, seconds);
                // The spring only creeps towards the end; the last half unit is taken in one step.
                if (std::abs(left) < 0.5f)
                    left = speed = 0;
                movement[axis] = left - overshoot[axis];
            } else if (speed != 0) {
                // A deceleration of 0.865 leaves 0.135 of the speed after one second, whatever the
                // frame rate.
                speed = std::abs(speed) < StillSpeed ? 0 : speed * std::pow(1 - deceleration, seconds);
                movement[axis] = speed * seconds;
            }
        }
        if (!isElastic)
            movement -= Overshoot(movement);
        MoveContent(movement);
    }
    // Also catches content or a view that changed size without any movement.
    TellPosition();
}

}
