/*
 * Gathers changed rectangles and lays out each tree from its topmost layout. MarkDirty climbs with
 * RootOf and queues the root once; RebuildDirty empties the queue through RebuildNow, which runs
 * LayOut per axis, and that walks the tree twice with RunTree. The shared State holds the queue
 * and the root that is running, whose own changes must not queue it again.
 */
#include "engine/ui/Layout.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"

namespace engine {

namespace {

// Layouts that keep changing one another must not hold up the frame.
constexpr int MostRounds = 10;

// Null gives false, which ends the climb in RootOf at the top of the hierarchy or at a plain
// transform.
bool PlacesChildren(const RectTransform* rect) {
    if (!rect)
        return false;
    const auto& layouts = rect->Parts().layouts;
    return std::ranges::any_of(layouts, [](const LayoutController* one) { return one->HasChildren(); });
}

}

struct Layout::State {
    std::vector<Ref<RectTransform>> dirty;
    // Whose changes are expected right now.
    RectTransform* running = nullptr;
};

Layout::State& Layout::Now() {
    return Service<State>::Get();
}

// The topmost of the layouts that hang together here; none when no layout cares.
RectTransform* Layout::RootOf(RectTransform& rect) {
    RectTransform* root = rect.Parts().layouts.empty() ? nullptr : &rect;
    // A row inside a vertical layout inside another one yields the outer one. A parent that has
    // only a ContentFitter ends the climb, since that places no children.
    for (RectTransform* at = RectTransform::Of(rect.Parent()); PlacesChildren(at); at = RectTransform::Of(at->Parent()))
        root = at;
    return root;
}

void Layout::MarkDirty(RectTransform& rect) {
    if (!rect.GetObject().IsActiveInScene())
        return;
    RectTransform* const root = RootOf(rect);
    // The exchange comes last, so the flag is set only for a root that is then queued. While it is
    // set, further marks add no second entry.
    if (!root || root == Now().running || std::exchange(root->m_isLayoutDirty, true))
        return;
    Now().dirty.emplace_back(root);
}

void Layout::SizeChanged(const RectTransform& rect) {
    RectTransform* const parent = RectTransform::Of(rect.Parent());
    if (PlacesChildren(parent))
        MarkDirty(*parent);
}

void Layout::RebuildNow(RectTransform& rect) {
    RectTransform* const root = RootOf(rect);
    if (!root)
        return;
    // The former root is put back at the end, so a layout may itself call RebuildNow for another
    // tree.
    RectTransform* const outer = std::exchange(Now().running, root);
    // A layout may destroy the root; this reference then becomes empty, and the remaining steps
    // are skipped.
    const Ref<RectTransform> kept = root;
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        if (kept)
            LayOut(*root, axis);
    }
    // An entry may still be queued. RebuildDirty finds its flag cleared and passes over it.
    if (kept)
        root->m_isLayoutDirty = false;
    Now().running = outer;
}

void Layout::RebuildDirty() {
    for (int round = 0; round < MostRounds && !Now().dirty.empty(); ++round) {
        // Taking the queue out lets layouts mark others during the loop; those land in the new
        // queue and wait for the next round. What is left after the last round stays for the next
        // call.
        for (const Ref<RectTransform>& rect : std::exchange(Now().dirty, {})) {
            if (rect && std::exchange(rect->m_isLayoutDirty, false))
                RebuildNow(*rect);
        }
    }
}

// What sizes itself comes from the inside out, so that whoever places it knows how large it is; places come from the
// outside in.
void Layout::LayOut(RectTransform& rect, Axis axis) {
    RunTree(rect, axis, false);
    RunTree(rect, axis, true);
}

void Layout::RunTree(RectTransform& rect, Axis axis, bool placesChildren) {
    const auto run = [&] {
        // A copy, as a layout may add or remove components while it runs.
        const std::vector<LayoutController*> layouts = rect.Parts().layouts;
        for (LayoutController* const layout : layouts) {
            if (layout->HasChildren() == placesChildren)
                Guarded("layout", [&] { layout->LayOut(axis); });
        }
    };
    if (placesChildren)
        run();
    for (int i = 0; i < rect.ChildCount(); ++i) {
        RectTransform* const child = RectTransform::Of(&rect.Child(i));
        // A child without layouts ends the descent, just as it ends the climb in RootOf. Layouts
        // further down belong to trees of their own.
        if (child && child->GetObject().IsActiveInScene() && !child->Parts().layouts.empty())
            RunTree(*child, axis, placesChildren);
    }
    if (!placesChildren)
        run();
}

float Layout::PreferredSize(const RectTransform& rect, Axis axis) {
    const auto& sources = rect.Parts().sources;
    if (sources.empty())
        return rect.Size()[static_cast<int>(axis)];
    // Starting from 0 means that a negative wish counts as none.
    float size = 0;
    for (const LayoutSource* const source : sources)
        size = std::max(size, source->PreferredSize(axis));
    return size;
}

}
