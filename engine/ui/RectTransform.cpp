/*
 * Turns anchors, pivot, anchored position and size delta into a size and a local position within
 * the parent's rectangle. The setters store their values and end in Arrange, which goes on to the
 * children, the layout and the object's parts when the size or the pivot is another one.
 * LocalPlaceSet works the other way, from a local position back to the anchored one. Parts are
 * gathered on demand and kept until ComponentsChanged drops them.
 */
#include "engine/ui/RectTransform.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace engine {

namespace {

// Scripts divide by zero: what is not finite changes nothing.
void Take(Vector2& place, Vector2 value) {
    if (std::isfinite(value.x) && std::isfinite(value.y))
        place = value;
}

}

// The class is final, so comparing the exact type is enough for the cast.
RectTransform* RectTransform::Of(Transform* transform) {
    static const TypeInfo& type = TypeOf<RectTransform>();
    return transform && &transform->Type() == &type ? static_cast<RectTransform*>(transform) : nullptr;
}

void RectTransform::Fields(FieldList& fields) {
    fields.Add("anchorMin", &RectTransform::m_anchorMin);
    fields.Add("anchorMax", &RectTransform::m_anchorMax);
    fields.Add("pivot", &RectTransform::m_pivot);
    fields.Add("anchoredPosition", &RectTransform::m_anchoredPosition);
    fields.Add("size", &RectTransform::m_sizeDelta);
}

// A parent that was never arranged is arranged by this question, so a child may come first.
Rect RectTransform::OuterRect() const {
    const RectTransform* const parent = Of(Parent());
    return parent ? parent->GetRect() : Rect();
}

Vector2 RectTransform::AnchorPoint(const Rect& outer) const {
    const Vector2 anchor = m_anchorMin + (m_anchorMax - m_anchorMin) * m_pivot;
    return Vector2(outer.x, outer.y) + outer.Size() * anchor;
}

void RectTransform::Arrange() {
    const Rect outer = OuterRect();
    // Set before the children are visited: they ask for this rectangle, and Size would otherwise
    // start Arrange over again.
    const bool wasArranged = std::exchange(m_isArranged, true);
    const Vector2 lastSize = m_size;
    Take(m_size, (m_anchorMax - m_anchorMin) * outer.Size() + m_sizeDelta);
    const Vector3 position(AnchorPoint(outer) + m_anchoredPosition, LocalPosition().z);
    if (position != LocalPosition())
        PutLocalPosition(position);
    // Children depend on the size and the pivot, not on where this rectangle stands, so a mere
    // move ends here.
    if (wasArranged && m_size == lastSize && !m_isPivotNew)
        return;
    m_isPivotNew = false;
    for (int i = 0; i < ChildCount(); ++i) {
        if (RectTransform* const child = Of(&Child(i)))
            child->Arrange();
    }
    TellSize();
}

void RectTransform::TellSize() {
    Layout::SizeChanged(*this);
    // One may add and remove others.
    for (std::size_t i = 0; i < Parts().all.size(); ++i)
        Parts().all[i]->RectChanged();
}

// Undoes the sum in Arrange, so that the next Arrange comes to the same place instead of pulling
// it back.
void RectTransform::LocalPlaceSet() {
    m_anchoredPosition = Vector2(LocalPosition()) - AnchorPoint(OuterRect());
}

void RectTransform::ChildrenChanged() {
    Layout::MarkDirty(*this);
    if (Canvas* const canvas = FindCanvas())
        canvas->MarkStructureDirty();
}

void RectTransform::ComponentsChanged() {
    // Has to come before FindCanvas, which reads Parts and would answer from the old list.
    m_arePartsKnown = false;
    if (RectTransform* const parent = Of(Parent()))
        Layout::MarkDirty(*parent);
    if (Canvas* const canvas = FindCanvas())
        canvas->MarkStructureDirty();
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    Take(m_anchorMin, min);
    Take(m_anchorMax, max);
    Arrange();
}

void RectTransform::SetPivot(Vector2 pivot) {
    const Vector2 last = m_pivot;
    Take(m_pivot, pivot);
    // A new pivot shifts the own rectangle but may leave its size alone; without this flag Arrange
    // would not reach the children.
    m_isPivotNew = m_pivot != last;
    Arrange();
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
    Take(m_anchoredPosition, position);
    Arrange();
}

Vector3 RectTransform::AnchoredPosition3D() const {
    return {m_anchoredPosition, LocalPosition().z};
}

void RectTransform::SetAnchoredPosition3D(Vector3 position) {
    // The depth goes first, since Arrange carries over the z it finds in the local position.
    PutLocalPosition({Vector2(LocalPosition()), position.z});
    SetAnchoredPosition(Vector2(position));
}

void RectTransform::SetSizeDelta(Vector2 size) {
    Take(m_sizeDelta, size);
    Arrange();
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    Take(m_sizeDelta, max - min);
    Take(m_anchoredPosition, min + (max - min) * m_pivot);
    Arrange();
}

void RectTransform::SetSize(Axis axis, float size) {
    const int i = static_cast<int>(axis);
    Vector2 delta = m_sizeDelta;
    // Solves the size in Arrange for the delta: to be 300 wide, stretched over a parent of 200,
    // takes 100.
    delta[i] = size - OuterRect().Size()[i] * (m_anchorMax[i] - m_anchorMin[i]);
    SetSizeDelta(delta);
}

void RectTransform::Attach(Edge edge, float inset, float size) {
    const int i = edge == Edge::OnLeft || edge == Edge::OnRight ? 0 : 1;
    const bool isFar = edge == Edge::OnRight || edge == Edge::OnTop;
    Vector2 delta = m_sizeDelta, position = m_anchoredPosition;
    delta[i] = size;
    // At the right edge, inset 10, size 40 and pivot 0.5 give -10 - 20 = -30: it reaches from -50
    // to -10, counted from that edge.
    position[i] = isFar ? -inset - size * (1 - m_pivot[i]) : inset + size * m_pivot[i];
    m_anchorMin[i] = m_anchorMax[i] = isFar ? 1.0f : 0.0f;
    Take(m_sizeDelta, delta);
    Take(m_anchoredPosition, position);
    Arrange();
}

void RectTransform::Fill(float margin) {
    m_anchorMin = Vector2(0);
    m_anchorMax = Vector2(1);
    SetOffsets(Vector2(margin), Vector2(-margin));
}

Vector2 RectTransform::Size() const {
    if (!m_isArranged)
        const_cast<RectTransform*>(this)->Arrange();
    return m_size;
}

Rect RectTransform::GetRect() const {
    const Vector2 size = Size();
    return {-size.x * m_pivot.x, -size.y * m_pivot.y, size.x, size.y};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    const Rect rect = GetRect();
    // Read after GetRect, which may arrange this rectangle and so move it.
    const Matrix4& toWorld = LocalToWorld();
    return {TransformPoint(toWorld, {rect.x, rect.y, 0}), TransformPoint(toWorld, {rect.x, rect.Top(), 0}),
            TransformPoint(toWorld, {rect.Right(), rect.Top(), 0}), TransformPoint(toWorld, {rect.Right(), rect.y, 0})};
}

const WidgetParts& RectTransform::Parts() const {
    if (std::exchange(m_arePartsKnown, true))
        return m_parts;
    m_parts = {};
    for (const auto& component : GetObject().GetComponents<Component>()) {
        auto* const part = dynamic_cast<WidgetPart*>(component.Get());
        if (!part)
            continue;
        // What does not work is left out of the lists, but an idle canvas is still noted as
        // hidden, and FindCanvas then looks further up.
        if (!component->IsWorking()) {
            if (auto* const canvas = dynamic_cast<Canvas*>(part)) {
                m_parts.canvas = canvas;
                m_parts.isHidden = true;
            }
            continue;
        }
        m_parts.all.push_back(part);
        part->Join(m_parts);
        if (auto* const layout = dynamic_cast<LayoutController*>(part))
            m_parts.layouts.push_back(layout);
        if (auto* const source = dynamic_cast<LayoutSource*>(part))
            m_parts.sources.push_back(source);
    }
    return m_parts;
}

Canvas* RectTransform::FindCanvas() const {
    for (const Transform* at = this; at; at = at->Parent()) {
        const RectTransform* const rect = Of(at);
        if (rect && rect->Parts().canvas && !rect->Parts().isHidden)
            return rect->Parts().canvas;
    }
    return nullptr;
}

}
