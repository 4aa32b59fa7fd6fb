/*
 * Carries a mesh by its bones: Follow turns the bones' places into matrix rows for the shader and
 * into world bounds, and both WorldBounds and Draw call it first. It does the work again only when
 * the sum from Moves has changed. Setters and FieldsChanged clear m_seenMoves, because a new mesh
 * or bone list need not change that sum.
 */
#include "engine/skin/SkinnedRenderer.h"

#include "engine/render/Frustum.h"
#include "engine/skin/Placement.h"

namespace engine {

void SkinnedRenderer::SetMesh(Ref<SkinnedMesh> mesh) {
    m_mesh = std::move(mesh);
    m_seenMoves.reset();
}

void SkinnedRenderer::SetBones(std::vector<Ref<Transform>> bones) {
    m_bones = std::move(bones);
    m_seenMoves.reset();
}

void SkinnedRenderer::FindBones(const Transform& skeleton) {
    if (!m_mesh)
        return;
    // The keys point into the objects' own names, so these must not change while the map is in
    // use. When several objects share a name, the first one found is kept.
    std::unordered_map<std::string_view, Ref<Transform>> known;
    for (const Ref<Transform>& bone : skeleton.GetObject().GetComponentsInChildren<Transform>(Search::WithInactive))
        known.try_emplace(bone->GetObject().Name(), bone);
    std::vector<Ref<Transform>> bones;
    for (const std::string& name : m_mesh->boneNames) {
        const auto found = known.find(name);
        // A missing bone leaves an empty place, as the list must keep the order of the mesh's
        // names.
        bones.push_back(found == known.end() ? Ref<Transform>() : found->second);
    }
    // Parents stand first in the mesh's names, so the first one found is the topmost.
    const auto topmost = std::ranges::find_if(bones, [](const auto& bone) { return bone != nullptr; });
    rootBone = topmost == bones.end() ? Ref<Transform>() : *topmost;
    SetBones(std::move(bones));
}

void SkinnedRenderer::Dress(const Object& part, const Transform& skeleton) {
    for (const Ref<SkinnedRenderer>& renderer : part.GetComponentsInChildren<SkinnedRenderer>(Search::WithInactive)) {
        // Those that already have bones are left alone.
        if (renderer->Bones().empty())
            renderer->FindBones(skeleton);
    }
}

void SkinnedRenderer::ToRest() {
    // A copy, so that moving a bone above the renderer does not shift the goal halfway through.
    const Matrix4 place = GetTransform().LocalToWorld();
    for (std::size_t i = 0; m_mesh && i < std::min(m_bones.size(), m_mesh->toBones.size()); ++i) {
        if (!m_bones[i])
            continue;
        Transform* const parent = m_bones[i]->Parent();
        // toBones leads from the mesh into the bone, so its inverse is the bone's place in the
        // mesh at rest. Parents come first in the list, and so already stand right when a child's
        // local place is worked out against them.
        const Matrix4 inWorld = place * Inverse(m_mesh->toBones[i]);
        const Placement rest = Placement::Of(parent ? parent->WorldToLocal() * inWorld : inWorld);
        m_bones[i]->SetLocalPlace(rest.position, rest.turn, rest.scale);
    }
}

std::optional<Property> SkinnedRenderer::Keyword() const {
    static const Property Skinned = "SKINNED";
    return Skinned;
}

// The root bone's number sits in the upper half, the move counts add up below. Each living bone
// adds one more than its count, so that the loss of a bone that never moved shows too: counts 4
// and 0 give 5 + 1 = 6, and 5 once the second is gone.
std::uint64_t SkinnedRenderer::Moves() const {
    std::uint64_t moves = (rootBone.Number() << 32) + GetTransform().MoveCount();
    for (const Ref<Transform>& bone : m_bones)
        moves += bone ? bone->MoveCount() + 1 : 0;
    return moves;
}

// Corners without a bone ride on the root bone as if they were bound to it. With no root bone they
// stand in the renderer's object.
Matrix4 SkinnedRenderer::PlaceOfStray() const {
    const auto root = std::ranges::find(m_bones, rootBone);
    const auto number = static_cast<std::size_t>(root - m_bones.begin());
    return rootBone && number < m_mesh->toBones.size() ? rootBone->LocalToWorld() * m_mesh->toBones[number]
                                                       : GetTransform().LocalToWorld();
}

// Needs m_mesh and its mesh, which both callers check beforehand.
void SkinnedRenderer::Follow() const {
    const std::uint64_t moves = Moves();
    if (std::exchange(m_seenMoves, moves) == moves)
        return;
    const Matrix4 strayPlace = PlaceOfStray();
    m_place = Matrix4(1);
    // For a mirrored figure, x is negated in the rows and again by m_place. A corner at world x =
    // 3 comes out of the bones at -3 and is drawn at 3, while the matrix itself tells that the
    // figure is mirrored.
    m_place[0][0] = glm::determinant(glm::mat3(strayPlace)) < 0 ? -1.0f : 1.0f;
    const std::vector<Matrix4>& toBones = m_mesh->toBones;
    const std::vector<std::optional<Bounds>>& boneBounds = m_mesh->BoneBounds();
    std::optional<Bounds> bounds;
    std::vector<Vector4> rows;
    rows.reserve(toBones.size() * 3);
    for (std::size_t i = 0; i < toBones.size(); ++i) {
        const Transform* const bone = i < m_bones.size() ? m_bones[i].Get() : nullptr;
        const Matrix4 carried = bone ? bone->LocalToWorld() * toBones[i] : strayPlace;
        // Three rows per bone are enough, as the fourth of such a matrix is 0, 0, 0, 1. With 70
        // bones that makes 210 vectors.
        for (int row = 0; row < 3; ++row)
            rows.push_back(Vector4(carried[0][row], carried[1][row], carried[2][row], carried[3][row]) *
                           m_place[row][row]);
        if (!boneBounds[i])
            continue;
        // The bounds are in the bone's space. Where the bone is missing they first go back into
        // the mesh's rest, then along with the stray corners.
        const Bounds part =
            TransformBounds(bone ? bone->LocalToWorld() : strayPlace * Inverse(toBones[i]), *boneBounds[i]);
        if (!bounds)
            bounds = part;
        bounds->Include(part.Min());
        bounds->Include(part.Max());
    }
    // When no bone carries a corner, the bounds shrink to a point.
    m_bounds = bounds.value_or(Bounds{Vector3(strayPlace[3]), Vector3(0)});
    static const Property Bones = "_Bones";
    m_carried.Set(Bones, std::move(rows));
}

std::optional<Bounds> SkinnedRenderer::WorldBounds() const {
    if (!m_mesh || !m_mesh->mesh)
        return Bounds{GetTransform().Position(), Vector3(0)};
    Follow();
    return m_bounds;
}

void SkinnedRenderer::Draw(DrawList& list, const Camera*) {
    if (!m_mesh || !m_mesh->mesh)
        return;
    Follow();
    // The rows already lead into the world, so m_place goes along and not the object's own matrix.
    AddParts(list, *m_mesh->mesh, m_place, &m_carried);
}

void SkinnedRenderer::Fields(FieldList& fields) {
    Renderer::Fields(fields);
    fields.Add("mesh", &SkinnedRenderer::m_mesh);
    fields.Add("bones", &SkinnedRenderer::m_bones);
    fields.Add("rootBone", &SkinnedRenderer::rootBone);
}

}
