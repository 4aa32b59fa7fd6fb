/*
 * Keeps a canvas's list of graphics and masks and turns it into one mesh. A change marks the
 * drawer dirty, the canvas whose mesh holds the graphics. Collect then walks the tree anew and
 * fills the elements, the clips and the inner canvases that draw themselves. RebuildGraphics lets
 * graphics renew their content, and RefreshMesh updates places and mask rectangles and builds the
 * mesh only if something differs. Draw hands out the mesh as last built, so RefreshMesh has to
 * come before it. PlaceRoot fits an outermost canvas to the screen or its camera's picture.
 */
#include "engine/ui/Canvas.h"

#include "engine/base/Log.h"
#include "engine/graphics/Graphics.h"
#include "engine/render/Frustum.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Raycaster.h"

namespace engine {

namespace {

// Rounding can change a matrix product a little although the graphic stands still on its canvas,
// as when both move together. Differences of up to 0.0001 in an entry therefore count as none.
bool AreClose(const Matrix4& a, const Matrix4& b) {
    for (int column = 0; column < 4; ++column) {
        if (glm::any(glm::greaterThan(glm::abs(a[column] - b[column]), Vector4(1e-4f))))
            return false;
    }
    return true;
}

Rect BoundsIn(const RectTransform& rect, const Matrix4& toCanvas) {
    // Starts inside out, so the first corner replaces both. The result is an upright box: a unit
    // square turned by 45 degrees gives one about 1.41 wide.
    Vector2 low(1e30f), high(-1e30f);
    for (const Vector3& corner : rect.WorldCorners()) {
        const Vector2 point(TransformPoint(toCanvas, corner));
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect Intersection(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    // Without overlap the size is zero, not negative: spans 0 to 10 and 20 to 30 give x = 20 and a
    // width of max(10 - 20, 0) = 0.
    return {x, y, std::max(std::min(a.Right(), b.Right()) - x, 0.0f), std::max(std::min(a.Top(), b.Top()) - y, 0.0f)};
}

}

// Gathers the graphics below a canvas with what the things around them do to them.
class CanvasCollector {
public:
    CanvasCollector(const Canvas& canvas, std::vector<CanvasElement>& elements, std::vector<CanvasClip>& clips,
                    std::vector<Ref<Canvas>>& inner)
        : m_canvas(canvas), m_elements(elements), m_clips(clips), m_inner(inner) {}

    // Climbs to the top first, because groups above the canvas fade it too and a hidden ancestor
    // leaves its lists empty. Masks above it are left out, which is why this uses EnterGroup and
    // not Enter.
    void Run(const Transform& top) {
        std::vector<const RectTransform*> outer;
        for (const Transform* at = top.Parent(); at; at = at->Parent()) {
            if (const RectTransform* const rect = RectTransform::Of(at))
                outer.push_back(rect);
        }
        Around around;
        for (auto rect = outer.rbegin(); rect != outer.rend(); ++rect) {
            if ((*rect)->Parts().isHidden)
                return;
            EnterGroup((*rect)->Parts(), around);
        }
        Visit(top, around);
    }

private:
    // Handed down by value, so what one child enters does not reach its siblings. Alphas multiply,
    // 0.5 inside 0.5 giving 0.25, and one group that refuses hits refuses them for all below it.
    struct Around {
        float alpha = 1;
        bool takesHits = true;
        int clip = -1;
    };

    static void EnterGroup(const WidgetParts& parts, Around& around) {
        if (parts.group) {
            around.alpha *= parts.group->Alpha();
            around.takesHits &= parts.group->TakesHits();
        }
    }
    void Enter(const WidgetParts& parts, Around& around) {
        EnterGroup(parts, around);
        if (parts.mask) {
            // The outer index is stored before the new one replaces it, so an outer clip has a
            // lower index than those inside it. RefreshMesh relies on that order.
            m_clips.push_back({parts.mask, around.clip, {}});
            around.clip = static_cast<int>(m_clips.size()) - 1;
        }
    }

    void Visit(const Transform& at, Around around) {
        if (!at.GetObject().IsActiveInScene())
            return;
        if (const RectTransform* const rect = RectTransform::Of(&at)) {
            const WidgetParts& parts = rect->Parts();
            if (parts.isHidden)
                return;
            // The whole branch is left to the inner canvas, which collects it for itself. The
            // canvas being collected must pass this test, or one that overrides sorting would find
            // nothing.
            if (parts.canvas && parts.canvas != &m_canvas && parts.canvas->OverridesSorting()) {
                m_inner.emplace_back(parts.canvas);
                return;
            }
            const int outerClip = around.clip;
            Enter(parts, around);
            // A mask cuts what is below it, not the graphic beside it.
            if (parts.graphic)
                m_elements.push_back({parts.graphic, around.alpha, around.takesHits, outerClip});
        }
        // Children come after their parent and in their own order, so later elements are drawn
        // above earlier ones.
        for (int i = 0; i < at.ChildCount(); ++i)
            Visit(at.Child(i), around);
    }

    const Canvas& m_canvas;
    std::vector<CanvasElement>& m_elements;
    std::vector<CanvasClip>& m_clips;
    std::vector<Ref<Canvas>>& m_inner;
};

void Canvas::Fields(FieldList& fields) {
    Renderer::Fields(fields);
    fields.Add("mode", &Canvas::m_mode, {"overlay", "camera", "world"});
    fields.Add("camera", &Canvas::m_camera);
    fields.Add("planeDistance", &Canvas::m_planeDistance);
    fields.Add("overridesSorting", &Canvas::m_overridesSorting);
    fields.Add("channels", &Canvas::m_channels);
}

// The unchecked cast relies on Created, which adds a RectTransform where there is none.
RectTransform& Canvas::GetRectTransform() const {
    return static_cast<RectTransform&>(GetTransform());
}

void Canvas::Created() {
    if (!RectTransform::Of(&GetTransform()))
        GetObject().AddComponent<RectTransform>();
}

void Canvas::Enabled() {
    Renderer::Enabled();
    Interface::Add(*this);
    MarkStructureDirty();
}

void Canvas::Disabled() {
    Renderer::Disabled();
    Interface::Remove(*this);
    MarkInnerDirty();
}

// Sets the flag on each canvas itself and not on its drawer, so that one which has just stopped
// drawing itself also collects again and ends up empty.
void Canvas::MarkInnerDirty() const {
    for (const Ref<Canvas>& inner : m_inner) {
        if (inner)
            inner->m_isStructureDirty = true;
    }
}

void Canvas::SetMode(CanvasMode mode) {
    m_mode = mode;
    MarkStructureDirty();
}

void Canvas::SetCamera(Ref<Camera> camera) {
    m_camera = std::move(camera);
}

void Canvas::SetOverridesSorting(bool overrides) {
    m_overridesSorting = overrides;
    MarkStructureDirty();
    // The canvas around gains or loses these graphics, so its drawer must collect too. After
    // switching on, the call above reaches only this canvas.
    if (const RectTransform* const parent = RectTransform::Of(GetTransform().Parent())) {
        if (Canvas* const outer = parent->FindCanvas())
            outer->MarkStructureDirty();
    }
}

void Canvas::SetChannels(int channels) {
    m_channels = channels;
    Canvas& drawer = Drawer();
    // Bits are added, not replaced, because the drawer's mesh may serve other canvases too: 1
    // already there and 8 asked for give 9.
    drawer.m_channels |= channels;
    drawer.m_isMeshDirty = true;
}

// Goes all the way up and keeps the last canvas found; unlike Drawer, it does not stop at one that
// overrides sorting.
const Canvas& Canvas::Root() const {
    const Canvas* root = this;
    for (const Transform* at = GetTransform().Parent(); at; at = at->Parent()) {
        const RectTransform* const rect = RectTransform::Of(at);
        if (rect && rect->Parts().canvas)
            root = rect->Parts().canvas;
    }
    return *root;
}

// With A around B around C, and only B overriding, C and B are drawn by B and A by itself. A
// canvas with none around it is its own drawer.
Canvas& Canvas::Drawer() {
    Canvas* drawer = this;
    while (!drawer->m_overridesSorting) {
        const RectTransform* const parent = RectTransform::Of(drawer->GetTransform().Parent());
        Canvas* const outer = parent ? parent->FindCanvas() : nullptr;
        if (!outer)
            break;
        drawer = outer;
    }
    return *drawer;
}

Camera* Canvas::EventCamera() const {
    const Canvas& root = Root();
    if (root.m_mode == CanvasMode::Overlay)
        return nullptr;
    if (root.m_camera || root.m_mode == CanvasMode::Camera)
        return root.m_camera.Get();
    return Camera::Main().Get();
}

void Canvas::MarkStructureDirty() {
    Drawer().m_isStructureDirty = true;
}

const std::vector<CanvasElement>& Canvas::Elements() {
    // The list belongs to the drawer, and the next Collect clears it, so the reference must not be
    // kept across changes to the tree.
    Canvas& drawer = Drawer();
    if (drawer.m_isStructureDirty)
        drawer.Collect();
    return drawer.m_elements;
}

// The clip index counts in this canvas's own m_clips, so ask the drawer that gave the element. A
// mask that is gone no longer cuts.
bool Canvas::IsInsideClip(const CanvasElement& element, Vector2 screenPoint) const {
    for (int clip = element.clip; clip >= 0; clip = m_clips[static_cast<std::size_t>(clip)].outer) {
        const RectMask* const mask = m_clips[static_cast<std::size_t>(clip)].mask.Get();
        if (mask && !ContainsScreenPoint(mask->GetRectTransform(), screenPoint, EventCamera()))
            return false;
    }
    return true;
}

std::optional<Rect> Canvas::ClipAround(const Transform& inner) const {
    const Matrix4 toCanvas = GetTransform().WorldToLocal();
    std::optional<Rect> clip;
    // A mask on the starting transform counts, one on this canvas does not. An empty optional
    // means no mask at all, while a zero-sized rectangle means that nothing is left.
    for (const Transform* at = &inner; at && at != &GetTransform(); at = at->Parent()) {
        const RectTransform* const rect = RectTransform::Of(at);
        if (!rect || !rect->Parts().mask)
            continue;
        const Rect mask = BoundsIn(*rect, toCanvas);
        clip = clip ? Intersection(*clip, mask) : mask;
    }
    return clip;
}

bool Canvas::IsShownBy(const Camera* camera) const {
    const Canvas& root = Root();
    return root.m_mode != CanvasMode::Camera || root.m_camera.Get() == camera;
}

void Canvas::PlaceRoot() {
    if (&Root() != this || m_mode == CanvasMode::World)
        return;
    RectTransform& rect = GetRectTransform();
    const Camera* const camera = EventCamera();
    const Rect picture = camera ? camera->PixelRect()
                                : Rect{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const CanvasScaler* const scaler = rect.Parts().scaler;
    const float scale = scaler ? scaler->ScaleFor(picture.Size()) : 1;
    Vector3 place(picture.Centre(), 0);
    Quaternion rotation = NoRotation;
    float unitsPerPixel = 1;
    if (camera) {
        // Two points one picture height apart at the plane's distance give the world size of a
        // pixel: 10.8 units over 1080 pixels make 0.01.
        const Vector3 low = camera->ScreenToWorld({picture.x, picture.y, m_planeDistance});
        const Vector3 high = camera->ScreenToWorld({picture.x, picture.Top(), m_planeDistance});
        place = camera->ScreenToWorld({picture.Centre(), m_planeDistance});
        rotation = camera->GetTransform().Rotation();
        unitsPerPixel = Distance(low, high) / picture.height;
    }
    // Only the root's scale is read by others, through PixelsPerUnit, so canvases inside it need
    // the news as well; every known canvas is marked, whatever its tree.
    if (std::exchange(m_scale, scale) != scale) {
        for (Canvas* const canvas : Interface::Canvases())
            canvas->MarkStructureDirty();
    }
    // The place worked out above is the centre of the picture, so the pivot has to be in the
    // middle. This and the values below are set only when they differ, to leave a resting canvas
    // untouched.
    if (rect.Pivot() != Vector2(0.5f))
        rect.SetPivot(Vector2(0.5f));
    // A picture of 1920 by 1080 at scale 2 gives a canvas of 960 by 540 units, which the local
    // scale below enlarges to the full picture again.
    if (rect.Size() != picture.Size() / scale)
        rect.SetSizeDelta(picture.Size() / scale);
    const Vector3 worldScale(scale * unitsPerPixel);
    if (rect.LocalScale() != worldScale)
        rect.SetLocalScale(worldScale);
    if (!AreEqual(rect.Position(), place))
        rect.SetPosition(place);
    if (!AreEqual(rect.Rotation(), rotation))
        rect.SetRotation(rotation);
}

void Canvas::Collect() {
    // Cleared before the work, and the marking below goes only inwards, so collecting does not
    // make this canvas dirty again.
    m_isStructureDirty = false;
    m_isMeshDirty = true;
    m_elements.clear();
    m_clips.clear();
    // What hides or fades those that were here until now may have changed too.
    MarkInnerDirty();
    m_inner.clear();
    // Graphics inside a canvas that belongs to another one are in that one's mesh.
    if (&Drawer() == this)
        CanvasCollector(*this, m_elements, m_clips, m_inner).Run(GetTransform());
    // The depth is the place in the drawing order, so a higher one lies further above.
    for (std::size_t i = 0; i < m_elements.size(); ++i)
        m_elements[i].graphic->m_depth = static_cast<int>(i);
    // Now for the canvases just found: their alpha comes from groups that may have changed here.
    MarkInnerDirty();
}

void Canvas::ForEachGraphic(const std::function<void(Graphic&)>& visit) {
    // A visit may change the tree.
    const std::vector<CanvasElement> elements = Elements();
    for (const CanvasElement& element : elements) {
        if (element.graphic)
            visit(*element.graphic);
    }
}

bool Canvas::RebuildGraphics() {
    // What was elsewhere has missed what happened to the letters.
    if (Drawer().m_isStructureDirty)
        CheckGlyphs();
    const std::vector<CanvasElement>& elements = Elements();
    // One dirty graphic is enough for RebuildNow to be called on all of them. The result tells
    // what was found before that, not whether anything is still dirty after it.
    const bool isAnyDirty = std::ranges::any_of(elements, [](const CanvasElement& element) {
        const Graphic* const graphic = element.graphic.Get();
        return graphic && (graphic->m_areVerticesDirty || graphic->m_isMaterialDirty);
    });
    if (isAnyDirty)
        ForEachGraphic([](Graphic& graphic) { graphic.RebuildNow(); });
    return isAnyDirty;
}

void Canvas::CheckGlyphs() {
    ForEachGraphic([](Graphic& graphic) { graphic.CheckGlyphs(); });
}

void Canvas::RefreshMesh() {
    // The loops below dereference every graphic and mask, so lists with an emptied reference have
    // to be collected anew first.
    const bool isAnyGone = std::ranges::any_of(m_elements, [](const auto& element) { return !element.graphic; }) ||
                           std::ranges::any_of(m_clips, [](const auto& clip) { return !clip.mask; });
    if (m_isStructureDirty || isAnyGone)
        Collect();
    const Matrix4 toCanvas = GetTransform().WorldToLocal();
    for (CanvasElement& element : m_elements) {
        Graphic& graphic = *element.graphic;
        // A new graphic forces a build even where its matrix stays the same. The exchange runs for
        // each element, since |= does not stop early.
        m_isMeshDirty |= std::exchange(graphic.m_isNew, false);
        const std::uint32_t moveCount = graphic.GetTransform().MoveCount();
        // Collect leaves the count at its highest value, so a fresh element normally gets past
        // this and has its matrix made.
        if (std::exchange(element.moveCount, moveCount) == moveCount)
            continue;
        const Matrix4 place = toCanvas * graphic.GetTransform().LocalToWorld();
        // The old matrix stays in place here, so small moves are measured from the last one taken
        // over and add up until they count.
        if (AreClose(place, element.toCanvas))
            continue;
        element.toCanvas = place;
        m_isMeshDirty = true;
    }
    // Outer clips come first in the list, so their rectangle is already cut by all masks around
    // them when an inner one uses it.
    for (CanvasClip& clip : m_clips) {
        Rect rect = BoundsIn(clip.mask->GetRectTransform(), toCanvas);
        if (clip.outer >= 0)
            rect = Intersection(rect, m_clips[static_cast<std::size_t>(clip.outer)].rect);
        m_isMeshDirty |= std::exchange(clip.rect, rect) != rect;
    }
    if (!std::exchange(m_isMeshDirty, false))
        return;
    const Canvas& root = Root();
    const Rect rect = root.GetRectTransform().GetRect();
    // The root's lower left corner, brought into this canvas's space, is where whole pixels are
    // counted from. A scale of 0 for world canvases turns the rounding off in the mesh.
    const Vector2 corner(TransformPoint(toCanvas, root.GetTransform().ToWorld({rect.x, rect.y, 0})));
    const bool isOnScreen = root.m_mode != CanvasMode::World;
    m_mesh.Build(m_elements, m_clips, {corner, isOnScreen ? root.m_scale : 0, m_channels});
}

// A camera canvas without a camera counts as on the screen, in step with EventCamera, which gives
// none for it.
DrawSpace Canvas::Space() const {
    const Canvas& root = Root();
    const bool isOnScreen = root.m_mode == CanvasMode::Overlay || (root.m_mode == CanvasMode::Camera && !root.m_camera);
    return isOnScreen ? DrawSpace::Screen : DrawSpace::World;
}

std::optional<Bounds> Canvas::WorldBounds() const {
    // In the world graphics may stand anywhere around their canvas.
    if (Root().m_mode == CanvasMode::World)
        return TransformBounds(GetTransform().LocalToWorld(), m_mesh.GetBounds());
    // All canvases of one tree lie equally far away.
    const auto corners = Root().GetRectTransform().WorldCorners();
    // Starts at a corner rather than at the origin, which would otherwise be drawn into the
    // bounds.
    Bounds bounds{corners[0], Vector3(0)};
    for (const Vector3& corner : corners)
        bounds.Include(corner);
    return bounds;
}

void Canvas::Draw(DrawList& list, const Camera* camera) {
    if (IsShownBy(camera))
        m_mesh.Draw(list, GetTransform().LocalToWorld());
}

}
