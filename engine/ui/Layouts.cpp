/*
 * Stacks rows and fits rectangles to their content, one axis per call from Layout. VerticalLayout
 * measures its rows in PreferredSize and places them in LayOut, both with HeightOf, so that the
 * two agree. A ContentFitter on the same object reads that wish and sets the size in the earlier
 * pass, before the rows are placed.
 */
#include "engine/ui/Layouts.h"

namespace engine {

void Margins::Fields(FieldList& fields) {
    fields.Add("left", &Margins::left);
    fields.Add("right", &Margins::right);
    fields.Add("top", &Margins::top);
    fields.Add("bottom", &Margins::bottom);
}

void VerticalLayout::Fields(FieldList& fields) {
    fields.Add("margins", &VerticalLayout::margins);
    fields.Add("spacing", &VerticalLayout::spacing);
    fields.Add("anchor", &VerticalLayout::anchor, TextAnchorNames);
    fields.Add("fillsWidth", &VerticalLayout::fillsWidth);
    fields.Add("fitsHeight", &VerticalLayout::fitsHeight);
}

std::vector<RectTransform*> VerticalLayout::Rows() const {
    const RectTransform& rect = GetRectTransform();
    std::vector<RectTransform*> rows;
    rows.reserve(static_cast<std::size_t>(rect.ChildCount()));
    for (int i = 0; i < rect.ChildCount(); ++i) {
        RectTransform* const row = RectTransform::Of(&rect.Child(i));
        if (row && row->GetObject().IsActive())
            rows.push_back(row);
    }
    return rows;
}

float VerticalLayout::HeightOf(const RectTransform& row) const {
    return fitsHeight ? Layout::PreferredSize(row, Axis::Vertical) : row.Size().y;
}

float VerticalLayout::PreferredSize(Axis axis) const {
    const std::vector<RectTransform*> rows = Rows();
    float size = 0;
    if (axis == Axis::Horizontal) {
        // The widest row decides, whereas heights are added up below.
        for (const RectTransform* const row : rows)
            size = std::max(size, fillsWidth ? Layout::PreferredSize(*row, axis) : row->Size().x);
        return size + margins.left + margins.right;
    }
    for (const RectTransform* const row : rows)
        size += HeightOf(*row);
    // Three rows of 20 with spacing 5 and margins of 10 above and below wish for 60 + 20 + 10 =
    // 90. Without rows, size() - 1 wraps round but becomes -1 as an int, and the max turns it into
    // 0 gaps.
    return size + margins.top + margins.bottom + spacing * static_cast<float>(std::max<int>(rows.size() - 1, 0));
}

void VerticalLayout::LayOut(Axis axis) {
    const Vector2 size = GetRectTransform().Size();
    const std::vector<RectTransform*> rows = Rows();
    const Vector2 side = SideOf(anchor);
    if (axis == Axis::Horizontal) {
        const float room = size.x - margins.left - margins.right;
        for (RectTransform* const row : rows) {
            const float width = fillsWidth ? room : row->Size().x;
            // A side of -1 keeps the row at the left margin, 0 centres it, and 1 moves it to the
            // right. With room 200, width 80 and side 0 it starts 60 past the margin. A row that
            // fills the room leaves nothing to share out, so the anchor has no effect.
            row->Attach(Edge::OnLeft, margins.left + (room - width) * (1 + side.x) / 2, width);
        }
        return;
    }
    // The vertical side counts upwards, hence the minus: 1 keeps the rows at the top. With height
    // 120, a wish of 90 and side 0, they start 15 below the margin. Rows that are too high make
    // the spare height negative, and then they stick out according to the anchor.
    float top = margins.top + (size.y - PreferredSize(axis)) * (1 - side.y) / 2;
    for (RectTransform* const row : rows) {
        const float height = HeightOf(*row);
        row->Attach(Edge::OnTop, top, height);
        top += height + spacing;
    }
}

void ContentFitter::Fields(FieldList& fields) {
    // The names follow the order of the values in Fit.
    fields.Add("horizontalFit", &ContentFitter::m_horizontalFit, {"unconstrained", "preferredSize"});
    fields.Add("verticalFit", &ContentFitter::m_verticalFit, {"unconstrained", "preferredSize"});
}

void ContentFitter::SetFit(Axis axis, Fit fit) {
    (axis == Axis::Horizontal ? m_horizontalFit : m_verticalFit) = fit;
    // The fit matters only when layouts run, so a change has to queue one.
    Layout::MarkDirty(GetRectTransform());
}

void ContentFitter::LayOut(Axis axis) {
    RectTransform& rect = GetRectTransform();
    // The fitter is no source itself. If nothing else on the object is one, PreferredSize gives
    // the present size and the rectangle stays as it is.
    if (FitOf(axis) == Fit::PreferredSize)
        rect.SetSize(axis, Layout::PreferredSize(rect, axis));
}

}
