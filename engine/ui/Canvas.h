#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/CanvasMesh.h"
#include "engine/ui/RectTransform.h"

namespace engine {

enum class CanvasMode {
    Overlay, // on the screen itself, above all cameras
    Camera,  // before one camera, as large as its picture
    World,   // somewhere in the scene
};

// What a canvas hands to shaders beyond place, colour and the first texture coordinates.
struct VertexChannels {
    static constexpr int Uv1 = 1, Uv2 = 2, Uv3 = 4, Normal = 8, Tangent = 16;
};

// Draws the graphics below it, joined into few meshes, in the order of the tree. A canvas inside another one belongs to
// it, unless it overrides the sorting: then it stands by its own order among canvases and renderers, and outside of the
// masks around it.
class Canvas final : public Renderer, public WidgetPart {
public:
    // Without a camera a camera canvas lies on the screen.
    void SetMode(CanvasMode mode);
    // The one that shows it. For a world canvas, the one whose pointers reach it; none stands for the main camera.
    Ref<Camera> GetCamera() const { return m_camera; }
    void SetCamera(Ref<Camera> camera);
    // From the camera.
    float PlaneDistance() const { return m_planeDistance; }

    bool OverridesSorting() const { return m_overridesSorting; }
    void SetOverridesSorting(bool overrides);
    // What the shaders of its graphics get of each corner. The canvas that it belongs to takes them on.
    int Channels() const { return m_channels; }
    void SetChannels(int channels);

    // The outermost one.
    const Canvas& Root() const;
    // None for an overlay: its world places are screen pixels.
    Camera* EventCamera() const;
    // Of the screen, for a unit of the canvas; 1 in the world.
    float PixelsPerUnit() const { return Root().m_scale; }

    // What belongs to it, what hides it or its order has changed.
    void MarkStructureDirty();
    // Whether its graphics are in its own mesh, and not in that of the canvas around it.
    bool DrawsItself() { return &Drawer() == this; }
    // From below to above.
    const std::vector<CanvasElement>& Elements();
    // Whether the masks around it leave this point.
    bool IsInsideClip(const CanvasElement& element, Vector2 screenPoint) const;
    // What the masks around something on it leave, in own space; none without a mask.
    std::optional<Rect> ClipAround(const Transform& inner) const;
    // Whether this camera draws it, or the screen when that is none.
    bool IsShownBy(const Camera* camera) const;
    // Of the last drawing.
    int BatchCount() const { return m_mesh.BatchCount(); }

    DrawSpace Space() const override;
    std::optional<Bounds> WorldBounds() const override;
    void Draw(DrawList& list, const Camera* camera) override;
    void Join(WidgetParts& parts) override { parts.canvas = this; }
    void RectChanged() override { m_isMeshDirty = true; }
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    friend class Interface;

    RectTransform& GetRectTransform() const;
    // The one whose mesh this canvas's graphics are in.
    Canvas& Drawer();
    // Fills the screen or the camera's picture.
    void PlaceRoot();
    void Collect();
    void MarkInnerDirty() const;
    void ForEachGraphic(const std::function<void(Graphic&)>& visit);
    // True when something was built.
    bool RebuildGraphics();
    void CheckGlyphs();
    void RefreshMesh();

    CanvasMode m_mode = CanvasMode::Overlay;
    Ref<Camera> m_camera;
    float m_planeDistance = 100;
    bool m_overridesSorting = false;
    int m_channels = 0;

    float m_scale = 1;
    bool m_isStructureDirty = true;
    bool m_isMeshDirty = true;
    std::vector<CanvasElement> m_elements;
    std::vector<CanvasClip> m_clips;
    // Those inside that are drawn by themselves.
    std::vector<Ref<Canvas>> m_inner;
    CanvasMesh m_mesh;
};

}
