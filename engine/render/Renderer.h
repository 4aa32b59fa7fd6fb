#pragma once

#include "engine/life/Event.h"
#include "engine/object/Object.h"
#include "engine/render/DrawList.h"

namespace engine {

class Camera;

// Where a renderer's places are measured.
enum class DrawSpace {
    World,
    Screen, // in pixels from the lower left corner, drawn after all cameras
};

enum class LeftOutBy { Lod = 1, Batch = 2 };

// Whatever can be seen. A type says where it is and adds what it draws; the rest is common: materials, values that hold
// for this one alone, order, and who sees it.
class Renderer : public Component {
public:
    // A camera will draw this in a moment. Another camera may be rendered from here.
    Event<Camera&> aboutToBeDrawn;
    // Any camera has begun to see it; none does any more.
    Event<> becameVisible, becameInvisible;

    // Shared with other renderers; a mesh shows its sub-meshes with them in order. Empty places draw nothing.
    const std::vector<Ref<Material>>& Materials() const { return m_materials; }
    void SetMaterials(std::vector<Ref<Material>> materials);
    // The first one, absent when there is none.
    Ref<Material> MainMaterial() const { return m_materials.empty() ? Ref<Material>() : m_materials.front(); }
    void SetMainMaterial(Ref<Material> material);
    // Puts a copy of the shared one in its place at the first call. Setting the shared one again drops the copy.
    Ref<Material> OwnMaterial(std::size_t index = 0);

    // Read before the materials' own values.
    PropertyBlock& Overrides() { return m_overrides; }
    const PropertyBlock& Overrides() const { return m_overrides; }

    // Among what one sees through, canvases included, a higher one comes on top.
    int SortingOrder() const { return m_sortingOrder; }
    void SetSortingOrder(int order) { m_sortingOrder = order; }

    bool CastsShadows() const { return m_castsShadows; }
    void SetCastsShadows(bool casts) { m_castsShadows = casts; }
    bool ReceivesShadows() const { return m_receivesShadows; }
    void SetReceivesShadows(bool receives) { m_receivesShadows = receives; }

    // Something else is drawn in its place; all else stays as it is.
    bool IsLeftOut() const { return m_leftOutBy != 0; }
    bool IsLeftOut(LeftOutBy by) const { return (m_leftOutBy & static_cast<int>(by)) != 0; }
    void SetLeftOut(LeftOutBy by, bool isLeftOut) {
        m_leftOutBy = (m_leftOutBy & ~static_cast<int>(by)) | (isLeftOut ? static_cast<int>(by) : 0);
    }

    // By any camera, in the last frame.
    bool IsVisible() const { return m_isVisible; }

    virtual DrawSpace Space() const { return DrawSpace::World; }
    // Lets every shader that knows it draw this renderer in another way, whatever material it is drawn with: "SKINNED".
    virtual std::optional<Property> Keyword() const { return {}; }
    // In the world. None is always seen.
    virtual std::optional<Bounds> WorldBounds() const = 0;
    // The camera is none on the screen and for a command list.
    virtual void Draw(DrawList& list, const Camera* camera) = 0;

    // What its drawings have in common.
    DrawGroup Group() const;
    void MarkSeen() { m_isSeenNow = true; }

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

protected:
    // Every sub-mesh with its material; materials beyond the last one lie over it.
    void AddParts(DrawList& list, const Mesh& mesh, const Matrix4& place, const PropertyBlock* values = nullptr) const;

private:
    friend class Drawing;

    std::vector<Ref<Material>> m_materials;
    // A bit for each material that is this renderer's own copy.
    std::uint32_t m_ownMaterials = 0;
    PropertyBlock m_overrides;
    int m_sortingOrder = 0;
    bool m_castsShadows = true;
    bool m_receivesShadows = true;
    int m_leftOutBy = 0;
    bool m_isVisible = false;
    bool m_isSeenNow = false;
};

}
