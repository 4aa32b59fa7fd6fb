#pragma once

#include "engine/ui/InterfaceComponent.h"

namespace engine {

// Knows how large its rectangle would like to be.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    virtual float PreferredSize(Axis axis) const = 0;
};

// Places or sizes rectangles. Widths are done for a whole tree before the heights, which may depend on them.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void LayOut(Axis axis) = 0;
    // Whether it places its children: then a change below it is a change for it.
    virtual bool HasChildren() const { return false; }
};

// Layouts are done once a frame before drawing, however often they were marked.
class Layout {
public:
    // Something that the layout of this rectangle depends on has changed.
    static void MarkDirty(RectTransform& rect);
    // This rectangle has another size, which matters to a layout that places it.
    static void SizeChanged(const RectTransform& rect);
    // At once, for whoever has to read the result.
    static void RebuildNow(RectTransform& rect);
    static void RebuildDirty();

    // The largest wish of its components; its own size when none has one.
    static float PreferredSize(const RectTransform& rect, Axis axis);

private:
    struct State;
    static State& Now();
    static RectTransform* RootOf(RectTransform& rect);
    static void LayOut(RectTransform& rect, Axis axis);
    static void RunTree(RectTransform& rect, Axis axis, bool placesChildren);
};

}
