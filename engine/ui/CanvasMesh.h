#pragma once

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/render/DrawList.h"
#include "engine/ui/VertexList.h"

namespace engine {

class Graphic;
class RectMask;

// A mask with those around it.
struct CanvasClip {
    Ref<RectMask> mask;
    int outer = -1;
    // What both leave, in the space of the canvas.
    Rect rect;
};

// A graphic as its canvas sees it.
struct CanvasElement {
    Ref<Graphic> graphic;
    // Of all groups around it.
    float alpha = 1;
    bool takesHits = true;
    // Which clip; -1 for none.
    int clip = -1;
    Matrix4 toCanvas{1};
    // Of its transform, when that matrix was made.
    std::uint32_t moveCount = ~0u;
};

// What has to be equal for two graphics to be drawn at once.
struct BatchKey {
    const Material* material = nullptr;
    const Texture* texture = nullptr;
    int clip = -1;

    friend bool operator==(const BatchKey&, const BatchKey&) = default;
};

// Puts things that lie on one another into as few batches as keep the picture: each joins the last batch of its kind
// that nothing in between covers. Gives the number of a batch for each.
struct Batched {
    BatchKey key;
    Rect bounds;
};
std::vector<int> AssignBatches(std::span<const Batched> things);

// All that a canvas shows, as one mesh with a part for each batch.
class CanvasMesh {
public:
    CanvasMesh() { m_mesh.MarkDynamic(); }

    // `corner` is the lower left one of the canvas, where the pixels of the screen begin; 0 pixels a unit for one that
    // stands in the world.
    struct Frame {
        Vector2 corner{0};
        float pixelsPerUnit = 0;
        int channels = 0;
    };
    void Build(std::span<const CanvasElement> elements, std::span<const CanvasClip> clips, const Frame& frame);
    void Draw(DrawList& list, const Matrix4& place) const;
    // Around all graphics, in the space of the canvas.
    const Bounds& GetBounds() const { return m_mesh.GetBounds(); }
    int BatchCount() const { return static_cast<int>(m_batches.size()); }

private:
    struct Piece {
        const Graphic* graphic;
        std::uint32_t firstVertex;
    };
    struct Batch {
        Ref<Material> material;
        PropertyBlock values;
    };

    Rect AddPlaces(const CanvasElement& element, const Frame& frame);
    void AddLook(const VertexList& source, const Matrix4& toCanvas, Colour tint, float alpha, int channels);
    void SendCorners(int channels);
    void SendBatches(std::span<const Piece> pieces, std::span<const Batched> things, std::span<const CanvasClip> clips);

    Mesh m_mesh;
    std::vector<Batch> m_batches;
    // Kept for their memory.
    std::vector<Vector3> m_positions;
    std::vector<Colour8> m_colours;
    std::vector<Vector4> m_uvs;
    std::vector<VertexList::Extra> m_extras;
};

}
