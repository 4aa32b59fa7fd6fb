#pragma once

#include "engine/render/MeshRenderer.h"

namespace engine {

// Draws many things of one material that never move as a single mesh. Each of them can still be switched on and off;
// one that moves, or changes its mesh or material after all, leaves the batch and draws itself again.
class StaticBatch : public Renderer {
public:
    // Sorts the renderers into batches below the root. Those with several materials stay as they are.
    static void Combine(const std::vector<Ref<MeshRenderer>>& renderers, Transform& root);

    std::optional<Bounds> WorldBounds() const override { return m_mesh.GetBounds(); }
    void Draw(DrawList& list, const Camera* camera) override;
    void Disabled() override;

private:
    struct Member {
        Ref<MeshRenderer> renderer;
        Ref<Mesh> mesh;
        std::uint32_t moveCount = 0;
        std::vector<std::uint32_t> indices;
        bool isShown = true;
    };

    void Add(MeshRenderer& renderer);
    void Finish();
    bool StillFits(const Member& member) const;

    std::vector<Member> m_members;
    Mesh m_mesh;
    // While it is put together.
    struct Corners {
        std::vector<Vector3> positions, normals;
        std::vector<Vector4> uvs;
        std::vector<Colour8> colours;
    } m_corners;
};

}
