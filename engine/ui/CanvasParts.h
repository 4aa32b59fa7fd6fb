#pragma once

#include "engine/ui/InterfaceComponent.h"

namespace engine {

// Cuts off what lies outside of its rectangle, in the picture and for pointers.
class RectMask : public InterfaceComponent {
public:
    void Join(WidgetParts& parts) override { parts.mask = this; }
};

// Holds for all that is below it.
class CanvasGroup : public InterfaceComponent {
public:
    float Alpha() const { return m_alpha; }
    // At 0 nothing is seen, but pointers still hit.
    void SetAlpha(float alpha);
    // Whether widgets can be used.
    void SetInteractive(bool isInteractive);
    // Whether pointers stop here at all.
    bool TakesHits() const { return m_takesHits; }
    void SetTakesHits(bool takesHits);

    // Whether all groups around it let a widget be used.
    static bool AllowUse(const RectTransform& rect);

    void Join(WidgetParts& parts) override { parts.group = this; }
    void FieldsChanged() override;
    static void Fields(FieldList& fields);

private:
    float m_alpha = 1;
    bool m_isInteractive = true;
    bool m_takesHits = true;
};

enum class ScaleMode { ConstantPixelSize, ScaleWithScreenSize };

// How many pixels of the screen a unit of its canvas takes.
class CanvasScaler : public InterfaceComponent {
public:
    ScaleMode mode = ScaleMode::ConstantPixelSize;
    // Of the constant size.
    float scaleFactor = 1;
    // The screen that the interface was drawn for, and whether its width, 0, or its height, 1, is kept.
    Vector2 referenceResolution{1280, 720};
    float matchWidthOrHeight = 1;

    float ScaleFor(Vector2 screen) const;

    void Join(WidgetParts& parts) override { parts.scaler = this; }
    static void Fields(FieldList& fields);
};

}
