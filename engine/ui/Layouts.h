#pragma once

#include "engine/text/TextGenerator.h"
#include "engine/ui/Layout.h"

namespace engine {

struct Margins {
    float left = 0, right = 0, top = 0, bottom = 0;

    static void Fields(FieldList& fields);
};

// Puts the active children below one another. Switching it off and on lays them out anew.
class VerticalLayout : public InterfaceComponent, public LayoutController, public LayoutSource {
public:
    Margins margins;
    float spacing = 0;
    // Where the children stand when there is room left.
    TextAnchor anchor = TextAnchor::UpperLeft;
    // Children become as wide as there is room, instead of keeping their width.
    bool fillsWidth = true;
    // Children become as high as their content wishes, instead of keeping their height.
    bool fitsHeight = false;

    void LayOut(Axis axis) override;
    bool HasChildren() const override { return true; }
    float PreferredSize(Axis axis) const override;

    void RectChanged() override { Layout::MarkDirty(GetRectTransform()); }
    void Enabled() override { Layout::MarkDirty(GetRectTransform()); }
    static void Fields(FieldList& fields);

private:
    std::vector<RectTransform*> Rows() const;
    float HeightOf(const RectTransform& row) const;
};

enum class Fit { Unconstrained, PreferredSize };

// Makes its rectangle as large as its content wishes.
class ContentFitter : public InterfaceComponent, public LayoutController {
public:
    Fit FitOf(Axis axis) const { return axis == Axis::Horizontal ? m_horizontalFit : m_verticalFit; }
    void SetFit(Axis axis, Fit fit);

    void LayOut(Axis axis) override;

    void RectChanged() override { Layout::MarkDirty(GetRectTransform()); }
    void Enabled() override { Layout::MarkDirty(GetRectTransform()); }
    static void Fields(FieldList& fields);

private:
    Fit m_horizontalFit = Fit::Unconstrained, m_verticalFit = Fit::Unconstrained;
};

}
