#pragma once

#include "engine/object/Object.h"
#include "engine/ui/WidgetParts.h"

namespace engine {

enum class Axis { Horizontal, Vertical };
enum class Edge { OnLeft, OnRight, OnTop, OnBottom };

// A place in the interface: a rectangle that hangs on that of its parent. The anchors are points of the parent, 0 to 1
// on each axis; where they lie apart the rectangle stretches with it. The pivot is the point of the own rectangle that
// stands at the transform's position. Adding one to an object takes the place of its plain transform.
class RectTransform final : public Transform {
public:
    // None for a plain transform.
    static RectTransform* Of(Transform* transform);
    static const RectTransform* Of(const Transform* transform) { return Of(const_cast<Transform*>(transform)); }

    Vector2 AnchorMin() const { return m_anchorMin; }
    Vector2 AnchorMax() const { return m_anchorMax; }
    Vector2 Pivot() const { return m_pivot; }
    void SetAnchorMax(Vector2 anchor) { SetAnchors(m_anchorMin, anchor); }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot);

    // From the anchors to the pivot; the third part is the depth.
    Vector2 AnchoredPosition() const { return m_anchoredPosition; }
    void SetAnchoredPosition(Vector2 position);
    Vector3 AnchoredPosition3D() const;
    void SetAnchoredPosition3D(Vector3 position);

    // How much larger the rectangle is than the space between its anchors; its size where they are one point.
    Vector2 SizeDelta() const { return m_sizeDelta; }
    void SetSizeDelta(Vector2 size);
    // From the lower anchor to the lower left corner, and from the upper one to the upper right corner.
    Vector2 OffsetMin() const { return m_anchoredPosition - m_sizeDelta * m_pivot; }
    Vector2 OffsetMax() const { return m_anchoredPosition + m_sizeDelta * (Vector2(1) - m_pivot); }
    void SetOffsets(Vector2 min, Vector2 max);

    // Keeps the anchors.
    void SetSize(Axis axis, float size);
    // Ties it to one edge of the parent, so far inside it and so wide or high.
    void Attach(Edge edge, float inset, float size);
    // Over the whole parent.
    void Fill(float margin = 0);

    Vector2 Size() const;
    // In own space: the pivot is at 0, 0.
    Rect GetRect() const;
    // Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;

    // The nearest working canvas, on this object or above.
    Canvas* FindCanvas() const;
    const WidgetParts& Parts() const;

    void Created() override { Arrange(); }
    void FieldsChanged() override { Arrange(); }
    static void Fields(FieldList& fields);

protected:
    void LocalPlaceSet() override;
    void ParentSet() override { Arrange(); }
    void ChildrenChanged() override;
    void ComponentsChanged() override;

private:
    friend class Layout;

    // The parent's rectangle in its own space; a point without one.
    Rect OuterRect() const;
    // The point of the parent that the anchored position is measured from.
    Vector2 AnchorPoint(const Rect& outer) const;
    // Puts it where its anchors say, and those below when their parent's rectangle is another one now.
    void Arrange();
    void TellSize();

    Vector2 m_anchorMin{0.5f}, m_anchorMax{0.5f}, m_pivot{0.5f};
    Vector2 m_anchoredPosition{0}, m_sizeDelta{100};
    Vector2 m_size{0};
    bool m_isArranged = false;
    bool m_isPivotNew = false;
    bool m_isLayoutDirty = false;
    mutable bool m_arePartsKnown = false;
    mutable WidgetParts m_parts;
};

}
