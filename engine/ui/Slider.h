#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

enum class SlideDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A handle on a track. `Share` is where it stands, 0 to 1 along the direction.
class Track : public Selectable, public PotentialDragHandler, public DragHandler {
public:
    SlideDirection direction = SlideDirection::LeftToRight;

    void OnPotentialDrag(PointerEvent& event) override { event.usesThreshold = false; }
    static void Fields(FieldList& fields);

protected:
    Axis TrackAxis() const;
    bool IsReversed() const;
    // Where a pointer is along a rectangle; beyond its ends it is below 0 or above 1.
    std::optional<float> ShareAt(const RectTransform& track, const PointerEvent& event) const;
    // Stretches a rectangle between two places of its parent.
    void Span(const Ref<RectTransform>& rect, float from, float to) const;
};

// A value between two limits.
class Slider : public Track {
public:
    Event<float> changed;

    float Value() const { return m_value; }
    // Clamped, and whole when the slider is.
    void SetValue(float value);
    float Min() const { return m_min; }
    void SetMin(float min);
    float Max() const { return m_max; }
    void SetMax(float max);
    bool HasWholeNumbers() const { return m_hasWholeNumbers; }
    void SetWholeNumbers(bool areWhole);
    // 0 to 1.
    float Share() const { return InverseLerp(m_min, m_max, m_value); }
    void SetShare(float share) { SetValue(Lerp(m_min, m_max, share)); }

    // Grows from the start to the value; moves with it. Either may be missing.
    void SetParts(Ref<RectTransform> fill, Ref<RectTransform> handle);

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnMove(PointerEvent& event) override;
    void Enabled() override;
    void FieldsChanged() override;
    static void Fields(FieldList& fields);

private:
    float Allowed(float value) const;
    void Follow(const PointerEvent& event);
    void ShowValue() const;

    float m_min = 0, m_max = 1, m_value = 0;
    bool m_hasWholeNumbers = false;
    Ref<RectTransform> m_fill, m_handle;
    // From where the handle was taken to its middle.
    float m_grip = 0;
};

// Shows which part of something long is seen, and moves it.
class ScrollBar : public Track {
public:
    Event<float> changed;

    // 0 to 1: how far it is moved, and how much is seen.
    float Value() const { return m_value; }
    void SetValue(float value);
    void SetHandleSize(float size);
    void SetHandle(Ref<RectTransform> handle);

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void Enabled() override;
    static void Fields(FieldList& fields);

private:
    void ShowValue() const;

    float m_value = 0, m_handleSize = 0.2f;
    Ref<RectTransform> m_handle;
    float m_grip = 0;
};

}
