#pragma once

#include "engine/render/Renderer.h"
#include "engine/skin/SkinnedMesh.h"

namespace engine {

// Shows a mesh where its bones carry it. Bones are plain objects, which an animator moves, and which may belong to
// another figure.
class SkinnedRenderer final : public Renderer {
public:
    // What carries the corners whose own bone is missing. Without it they stand still in the renderer's object.
    Ref<Transform> rootBone;

    const Ref<SkinnedMesh>& GetMesh() const { return m_mesh; }
    // The bones stay as they are.
    void SetMesh(Ref<SkinnedMesh> mesh);

    // In the order of the mesh's own names. An empty place follows the root bone.
    const std::vector<Ref<Transform>>& Bones() const { return m_bones; }
    void SetBones(std::vector<Ref<Transform>> bones);
    // Takes those that are called like the mesh's, at or below `skeleton`, switched off or not: so a coat hangs on the
    // bones of whoever wears it. The topmost one that is found becomes the root bone.
    void FindBones(const Transform& skeleton);
    // Does that for all at and below `part` that have no bones.
    static void Dress(const Object& part, const Transform& skeleton);
    // Puts the bones as the mesh has them at rest, seen from the renderer's object.
    void ToRest();

    std::optional<Property> Keyword() const override;
    std::optional<Bounds> WorldBounds() const override;
    void Draw(DrawList& list, const Camera* camera) override;
    void FieldsChanged() override { m_seenMoves.reset(); }
    static void Fields(FieldList& fields);

private:
    std::uint64_t Moves() const;
    // Works out where the bones bring the mesh, if any of them has moved.
    void Follow() const;
    Matrix4 PlaceOfStray() const;

    Ref<SkinnedMesh> m_mesh;
    std::vector<Ref<Transform>> m_bones;

    mutable std::optional<std::uint64_t> m_seenMoves;
    mutable Bounds m_bounds;
    // The world, or its mirror image for a figure that is one: then its front stays in front.
    mutable Matrix4 m_place{1};
    mutable PropertyBlock m_carried;
};

}
