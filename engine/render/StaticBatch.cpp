/*
 * Merges meshes of one material that stand close together into shared world-space meshes, so that
 * a group goes to the draw list as one entry. Combine groups the renderers by BatchKey and fills
 * batches through Add, and Finish hands the gathered corners to the mesh. From then on the corners
 * stay put, and Draw only chooses which members' indices are in use. A member counts as drawn by
 * the batch while its LeftOutBy::Batch mark is set, so each way out of the batch has to clear that
 * mark.
 */
#include "engine/render/StaticBatch.h"

#include <cmath>

namespace engine {

namespace {

// Per batch, counted in corners. A mesh above it stays on its own.
constexpr std::size_t MostCorners = 20000;
// Things of one batch should stand together, so that it is out of sight when they are.
constexpr float CellSize = 40;

// What has to be equal within a batch.
struct BatchKey {
    // Material and the four settings below are copied onto the batch, which can hold just one
    // value of each.
    std::uint64_t material;
    int layer, sortingOrder;
    bool receivesShadows, castsShadows;
    float x, z;

    friend auto operator<=>(const BatchKey&, const BatchKey&) = default;
};

// The cell comes from x and z alone, so things above one another share it. With cells of 40, x =
// 50 falls into cell 1 and x = -10 into cell -1, since floor rounds down below zero too.
BatchKey KeyOf(const MeshRenderer& renderer) {
    const Vector3 place = renderer.GetTransform().Position();
    return {renderer.MainMaterial().Number(), renderer.GetObject().Layer(), renderer.SortingOrder(),
            renderer.ReceivesShadows(),       renderer.CastsShadows(),      std::floor(place.x / CellSize),
            std::floor(place.z / CellSize)};
}

// A batch draws one part with one material and no overrides, so a renderer that needs more than
// that has to stay out. StillFits asks this again in each Draw, which means a condition added here
// also makes members leave later.
bool CanJoin(const MeshRenderer& renderer) {
    return renderer.GetMesh() && renderer.GetMesh()->SubMeshCount() == 1 && renderer.Materials().size() == 1 &&
           renderer.MainMaterial() && renderer.Overrides().IsEmpty() && renderer.aboutToBeDrawn.IsEmpty();
}

}

void StaticBatch::Combine(const std::vector<Ref<MeshRenderer>>& renderers, Transform& root) {
    std::map<BatchKey, std::vector<Ref<MeshRenderer>>> groups;
    for (const Ref<MeshRenderer>& renderer : renderers) {
        // One that another batch has already taken still has its mark and is passed over, so it is
        // not drawn twice.
        if (renderer && CanJoin(*renderer) && !renderer->IsLeftOut(LeftOutBy::Batch))
            groups[KeyOf(*renderer)].push_back(renderer);
    }
    for (const auto& [key, members] : groups) {
        Ref<StaticBatch> batch;
        for (const Ref<MeshRenderer>& member : members) {
            const auto corners = static_cast<std::size_t>(member->GetMesh()->VertexCount());
            // Alone in its group, a renderer gains nothing from a batch.
            if (members.size() == 1 || corners > MostCorners)
                continue;
            // A full batch is closed before the next mesh goes in, as a mesh is never split. With
            // 15000 corners gathered, one of 6000 would make 21000, so it starts a new batch.
            if (batch && batch->m_corners.positions.size() + corners > MostCorners) {
                batch->Finish();
                batch = nullptr;
            }
            if (!batch) {
                const Ref<Object> object = Object::Create("static batch", &root);
                object->SetLayer(key.layer);
                batch = object->AddComponent<StaticBatch>();
                batch->SetMainMaterial(member->MainMaterial());
                batch->SetSortingOrder(key.sortingOrder);
                batch->SetReceivesShadows(key.receivesShadows);
                batch->SetCastsShadows(key.castsShadows);
            }
            // Must come before Finish, which empties the gathered corners.
            batch->Add(*member);
        }
        if (batch)
            batch->Finish();
    }
}

void StaticBatch::Add(MeshRenderer& renderer) {
    const Mesh& mesh = *renderer.GetMesh();
    // Corners are stored in world space, which is why Draw passes the identity matrix and a later
    // move makes the member leave.
    const Matrix4& place = renderer.GetTransform().LocalToWorld();
    // The inverse transpose keeps normals upright on their surface when the scale is uneven; the
    // plain matrix would tilt them.
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    const auto first = static_cast<std::uint32_t>(m_corners.positions.size());
    const auto count = static_cast<std::size_t>(mesh.VertexCount());
    for (std::size_t i = 0; i < count; ++i) {
        m_corners.positions.push_back(TransformPoint(place, mesh.Positions()[i]));
        m_corners.normals.push_back(i < mesh.Normals().size() ? Normalized(turn * mesh.Normals()[i]) : Up);
        m_corners.uvs.push_back(i < mesh.Uvs().size() ? mesh.Uvs()[i] : Vector4(0));
        m_corners.colours.push_back(i < mesh.Colours().size() ? mesh.Colours()[i] : Colour8());
    }
    // The move count is taken along with the corners, so that StillFits can tell when they no
    // longer match.
    Member member{renderer, renderer.GetMesh(), renderer.GetTransform().MoveCount(), mesh.Part(0).indices, true};
    for (std::uint32_t& index : member.indices)
        index += first;
    // A mirrored thing would show its back.
    if (glm::determinant(glm::mat3(place)) < 0)
        std::ranges::reverse(member.indices);
    // From here on the batch answers for drawing it.
    renderer.SetLeftOut(LeftOutBy::Batch, true);
    m_members.push_back(std::move(member));
}

void StaticBatch::Finish() {
    m_mesh.SetName("static batch");
    m_mesh.SetPositions(m_corners.positions);
    m_mesh.SetNormals(m_corners.normals);
    m_mesh.SetUvs(0, m_corners.uvs);
    m_mesh.SetColours(m_corners.colours);
    // The mesh has them now. The members' indices stay, since Draw puts the index list together
    // from them. With isShown false, the first Draw sees each visible member as a change and
    // builds that list.
    m_corners = {};
    for (Member& member : m_members)
        member.isShown = false;
}

// Compares with the state that Add recorded. The material is held against the batch's own, which
// came from its first member.
bool StaticBatch::StillFits(const Member& member) const {
    const MeshRenderer& renderer = *member.renderer;
    return renderer.GetMesh() == member.mesh && CanJoin(renderer) && renderer.MainMaterial() == MainMaterial() &&
           renderer.GetTransform().MoveCount() == member.moveCount;
}

void StaticBatch::Draw(DrawList& list, const Camera* camera) {
    bool hasChanged = false;
    // Members that are gone or no longer fit leave first, so the loop below can use each renderer
    // without a check.
    std::erase_if(m_members, [&](const Member& member) {
        if (member.renderer && StillFits(member))
            return false;
        hasChanged = true;
        if (member.renderer) {
            // The one that leaves is drawn here for this frame, or it would be missing from the
            // picture once.
            member.renderer->SetLeftOut(LeftOutBy::Batch, false);
            // The camera asks it by itself from the next time on.
            if (member.renderer->IsWorking())
                member.renderer->Draw(list, camera);
        }
        return true;
    });
    for (Member& member : m_members) {
        const bool isShown = member.renderer->IsWorking() && !member.renderer->IsLeftOut(LeftOutBy::Lod);
        // The exchange has to run for each member, which |= ensures; a short-circuiting || would
        // skip it after the first change.
        hasChanged |= std::exchange(member.isShown, isShown) != isShown;
        if (isShown)
            member.renderer->MarkSeen();
    }
    if (hasChanged) {
        // Only indices are rebuilt. Corners of hidden or departed members remain in the mesh, but
        // nothing refers to them.
        std::vector<std::uint32_t> indices;
        for (const Member& member : m_members) {
            if (member.isShown)
                indices.insert(indices.end(), member.indices.begin(), member.indices.end());
        }
        m_mesh.SetIndices(0, indices);
    }
    if (const Ref<Material> material = MainMaterial(); material && m_mesh.SubMeshCount() > 0)
        list.Add(m_mesh, 0, *material, Matrix4(1));
}

// Gives the members back to their own drawing. A renderer may have been destroyed before the
// batch, hence the check.
void StaticBatch::Disabled() {
    for (const Member& member : m_members) {
        if (member.renderer)
            member.renderer->SetLeftOut(LeftOutBy::Batch, false);
    }
    m_members.clear();
    Renderer::Disabled();
}

}
