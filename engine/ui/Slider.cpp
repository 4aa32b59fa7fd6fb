/*
 * Turns pointer and key input along a track into a value, and the value back into the place of a
 * handle or fill. Track holds what both widgets share: ShareAt measures where the pointer is along
 * the track, and Span writes a stretch of it into a rectangle's anchors. Slider maps its value to
 * a range, while ScrollBar works from 0 to 1 with a handle that has a length. In both, a press
 * stores the grip, which later drags subtract, and SetValue redraws before it raises the change.
 */
#include "engine/ui/Slider.h"

#include <cmath>

#include "engine/ui/Image.h"
#include "engine/ui/Raycaster.h"

namespace engine {

namespace {

// Of the whole range, for one press of an arrow key.
constexpr float KeyStep = 0.1f;

// Anchors are shares of the parent, so the parent of a handle or fill serves as its track.
const RectTransform* ParentOf(const Ref<RectTransform>& rect) {
    return rect ? RectTransform::Of(rect->Parent()) : nullptr;
}

}

void Track::Fields(FieldList& fields) {
    Selectable::Fields(fields);
    fields.Add("direction", &Track::direction, {"leftToRight", "rightToLeft", "bottomToTop", "topToBottom"});
}

Axis Track::TrackAxis() const {
    // Relies on both horizontal directions coming before the vertical ones in the enum.
    return direction <= SlideDirection::RightToLeft ? Axis::Horizontal : Axis::Vertical;
}

bool Track::IsReversed() const {
    return direction == SlideDirection::RightToLeft || direction == SlideDirection::TopToBottom;
}

std::optional<float> Track::ShareAt(const RectTransform& track, const PointerEvent& event) const {
    const std::optional<Vector2> point = ScreenToLocal(track, event.position, event.PressCamera().Get());
    const int axis = static_cast<int>(TrackAxis());
    const Rect rect = track.GetRect();
    if (!point || rect.Size()[axis] <= 0)
        return std::nullopt;
    // On a track from -100 to 100 a pointer at 50 gives 0.75, reversed 0.25. The result is not
    // clamped: beyond the track it leaves 0 to 1, and callers deal with that.
    const float share = ((*point)[axis] - Vector2(rect.x, rect.y)[axis]) / rect.Size()[axis];
    return IsReversed() ? 1 - share : share;
}

void Track::Span(const Ref<RectTransform>& rect, float from, float to) const {
    if (!rect)
        return;
    // A stretch from 0 to 0.3 becomes 0.7 to 1. The pair is complete before either variable is
    // written, so both use the old values.
    if (IsReversed())
        std::tie(from, to) = std::pair(1 - to, 1 - from);
    const int axis = static_cast<int>(TrackAxis());
    Vector2 low = rect->AnchorMin(), high = rect->AnchorMax();
    low[axis] = from;
    high[axis] = to;
    // Spares arranging the rectangle when nothing moved.
    if (low != rect->AnchorMin() || high != rect->AnchorMax())
        rect->SetAnchors(low, high);
}

void Slider::Fields(FieldList& fields) {
    Track::Fields(fields);
    fields.Add("min", &Slider::m_min);
    fields.Add("max", &Slider::m_max);
    fields.Add("value", &Slider::m_value);
    fields.Add("wholeNumbers", &Slider::m_hasWholeNumbers);
    fields.Add("fill", &Slider::m_fill);
    fields.Add("handle", &Slider::m_handle);
}

void Slider::Enabled() {
    Track::Enabled();
    FieldsChanged();
}

void Slider::FieldsChanged() {
    // Written directly, so bringing a loaded value into range raises no change.
    m_value = Allowed(m_value);
    ShowValue();
}

float Slider::Allowed(float value) const {
    // Put this way round so that NaN, which fails every comparison, becomes the minimum too.
    if (!(value >= m_min))
        value = m_min;
    // With a maximum below the minimum, the minimum wins: 5 and 3 allow just 5.
    value = std::min(value, std::max(m_min, m_max));
    return m_hasWholeNumbers ? std::round(value) : value;
}

void Slider::SetValue(float value) {
    value = Allowed(value);
    // A listener that sets the same value again ends here instead of going round.
    if (std::exchange(m_value, value) == value)
        return;
    ShowValue();
    changed.Raise(value);
}

void Slider::SetMin(float min) {
    m_min = min;
    SetValue(m_value);
    // SetValue draws only when the value changed, but a new range can move the handle under the
    // same value.
    ShowValue();
}

void Slider::SetMax(float max) {
    m_max = max;
    SetValue(m_value);
    ShowValue();
}

void Slider::SetWholeNumbers(bool areWhole) {
    m_hasWholeNumbers = areWhole;
    SetValue(m_value);
}

void Slider::SetParts(Ref<RectTransform> fill, Ref<RectTransform> handle) {
    m_fill = std::move(fill);
    m_handle = std::move(handle);
    ShowValue();
}

void Slider::ShowValue() const {
    const Ref<Image> image = m_fill ? m_fill->GetComponent<Image>() : Ref<Image>();
    // A filled image is cut by its fill amount and keeps its rectangle; other fills are stretched
    // by their anchors.
    if (image && image->Type() == ImageType::Filled)
        image->SetFillAmount(Share());
    else
        Span(m_fill, 0, Share());
    // Both anchors at one point: the handle moves along the track but keeps its size.
    Span(m_handle, Share(), Share());
}

void Slider::Follow(const PointerEvent& event) {
    const RectTransform* track = ParentOf(m_handle);
    if (!track)
        track = ParentOf(m_fill);
    if (const auto share = ShareAt(track ? *track : GetRectTransform(), event))
        SetShare(Clamp01(*share - m_grip));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Track::OnPointerDown(event);
    if (!IsUsable())
        return;
    m_grip = 0;
    // Taken beside its middle the handle must not jump.
    const RectTransform* const track = ParentOf(m_handle);
    // Pressed at 0.55 with the value at 0.5 the grip is 0.05, so a drag to 0.75 sets 0.7. A press
    // elsewhere brings the handle to the pointer.
    if (track && ContainsScreenPoint(*m_handle, event.position, event.PressCamera().Get()))
        m_grip = ShareAt(*track, event).value_or(Share()) - Share();
    else
        Follow(event);
}

void Slider::OnDrag(PointerEvent& event) {
    if (IsUsable())
        Follow(event);
}

void Slider::OnMove(PointerEvent& event) {
    const float way = event.direction[static_cast<int>(TrackAxis())];
    // Keys across the track, and steps without a direction along it, go on to other widgets.
    if (way == 0 || !IsUsable()) {
        Track::OnMove(event);
        return;
    }
    const float step = m_hasWholeNumbers ? 1 : (m_max - m_min) * KeyStep;
    SetValue(m_value + step * (IsReversed() ? -way : way));
}

void ScrollBar::Fields(FieldList& fields) {
    Track::Fields(fields);
    fields.Add("value", &ScrollBar::m_value);
    fields.Add("handleSize", &ScrollBar::m_handleSize);
    fields.Add("handle", &ScrollBar::m_handle);
}

void ScrollBar::Enabled() {
    Track::Enabled();
    ShowValue();
}

void ScrollBar::SetValue(float value) {
    value = Clamp01(value);
    if (std::exchange(m_value, value) == value)
        return;
    ShowValue();
    changed.Raise(value);
}

void ScrollBar::SetHandleSize(float size) {
    if (std::exchange(m_handleSize, Clamp01(size)) != Clamp01(size))
        ShowValue();
}

void ScrollBar::SetHandle(Ref<RectTransform> handle) {
    m_handle = std::move(handle);
    ShowValue();
}

void ScrollBar::ShowValue() const {
    // The handle's length is taken off the way it can go, so it stays inside the track: value 1
    // and size 0.25 give 0.75 to 1.
    const float from = m_value * (1 - m_handleSize);
    Span(m_handle, from, from + m_handleSize);
}

void ScrollBar::OnPointerDown(PointerEvent& event) {
    Track::OnPointerDown(event);
    const RectTransform* const track = ParentOf(m_handle);
    const auto share = track ? ShareAt(*track, event) : std::nullopt;
    if (!IsUsable() || !share)
        return;
    const float from = m_value * (1 - m_handleSize);
    const bool isOnHandle = *share >= from && *share <= from + m_handleSize;
    // Beside the handle the grip is its middle, which the drag below then brings under the
    // pointer.
    m_grip = isOnHandle ? *share - from : m_handleSize / 2;
    if (!isOnHandle)
        OnDrag(event);
}

void ScrollBar::OnDrag(PointerEvent& event) {
    const RectTransform* const track = ParentOf(m_handle);
    const auto share = track ? ShareAt(*track, event) : std::nullopt;
    // The reverse of ShowValue: share 0.6, grip 0.1 and size 0.2 give 0.5 / 0.8 = 0.625. A handle
    // as long as the track has nowhere to go and would divide by zero.
    if (IsUsable() && share && m_handleSize < 1)
        SetValue((*share - m_grip) / (1 - m_handleSize));
}

}
