#pragma once

#include "engine/graphics/Material.h"
#include "engine/life/Event.h"
#include "engine/ui/InterfaceComponent.h"
#include "engine/ui/VertexList.h"

namespace engine {

class Camera;

// Lets some points of a graphic pass to what lies below. On the graphic's object.
class HitFilter {
public:
    virtual ~HitFilter() = default;
    // The camera is none on an overlay canvas.
    virtual bool TakesHit(Vector2 screenPoint, const Camera* camera) const = 0;
};

// Something to see in the interface. A type fills a mesh in the space of its rectangle; the effects of the object then
// change it, and the canvas draws it together with others.
class Graphic : public InterfaceComponent {
public:
    // The shader values that interface shaders share.
    static Ref<Material> DefaultMaterial();

    Colour GetColour() const { return m_colour; }
    void SetColour(Colour colour);
    // Whether pointers stop here.
    bool TakesHits() const { return m_takesHits; }
    void SetTakesHits(bool takesHits) { m_takesHits = takesHits; }
    // The own one; none for the default.
    const Ref<Material>& GetMaterial() const { return m_material; }
    void SetMaterial(Ref<Material> material);
    Ref<Material> MaterialForRendering() const { return m_material ? m_material : DefaultMaterial(); }
    // The material's when the graphic has none, else white.
    virtual Ref<Texture> MainTexture() const;

    // The mesh is built once before the next drawing, however often this is called. The event comes with each call, so
    // before the mesh.
    virtual void MarkVerticesDirty();
    void MarkMaterialDirty();
    void MarkAllDirty();
    Event<> verticesDirtied;

    // Hands material and texture to the canvas.
    virtual void UpdateMaterial();
    // The mesh that is shown: for an owner that builds it in place of the graphic itself.
    void SetMesh(VertexList mesh);
    const VertexList& GetMesh() const { return m_mesh; }
    void RebuildNow();
    // As UpdateMaterial left them.
    const Ref<Material>& ShownMaterial() const { return m_shownMaterial; }
    const Ref<Texture>& ShownTexture() const { return m_shownTexture; }

    // Multiplied over everything, without building the mesh anew. What a channel has above 1 lightens it.
    void SetTint(Colour tint);
    Colour Tint() const { return m_tint; }
    // Over so many seconds of real time.
    void FadeTint(Colour tint, float seconds);

    // The rectangle that the mesh fills, in own space.
    Rect PixelAdjustedRect() const { return GetRectTransform().GetRect(); }
    // Of the screen, for one unit here.
    float PixelsPerUnit() const;
    // How many graphics of its canvas lie below it.
    int Depth() const { return m_depth; }

    void Join(WidgetParts& parts) override { parts.graphic = this; }
    void RectChanged() override { MarkVerticesDirty(); }
    void Enabled() override { MarkAllDirty(); }
    void FieldsChanged() override { MarkAllDirty(); }
    static void Fields(FieldList& fields);

    // Letters are sharp only when they stand on whole pixels.
    virtual bool WantsWholePixels() const { return false; }

protected:
    virtual void FillMesh(VertexList& mesh);
    // Letters may stand elsewhere in the glyph atlas now, or be of another size on the screen.
    virtual void CheckGlyphs() {}

private:
    friend class Canvas;

    Colour m_colour;
    Colour m_tint;
    Ref<Material> m_material;
    bool m_takesHits = true;

    VertexList m_mesh;
    // What the canvas draws with.
    Ref<Material> m_shownMaterial;
    Ref<Texture> m_shownTexture;
    int m_depth = 0;
    bool m_areVerticesDirty = false;
    bool m_isMaterialDirty = false;
    // The canvas has not taken the present mesh yet.
    bool m_isNew = false;
};

// Shows the mesh that its owner gives it, and never builds one.
class MeshGraphic : public Graphic {
public:
    void RectChanged() override {}
    void MarkVerticesDirty() override {}
};

// Changes the mesh of the graphic on its object after that has built it; several do it in the order of components.
class MeshEffect : public InterfaceComponent {
public:
    virtual void ModifyMesh(VertexList& mesh) = 0;

    // None when the object has no graphic.
    Graphic* GetGraphic() const { return GetRectTransform().Parts().graphic; }
    void MarkDirty();

    void Enabled() override { MarkDirty(); }
    void Disabled() override { MarkDirty(); }
};

}
