/*
 * Writes and reads skinned meshes and works out how far each bone's corners reach. DecodeSkin
 * checks the bytes and leaves the plain mesh in m_read; Loaded later hands it to the assets, and
 * only then is `mesh` set. BoneBounds relies on the bone numbers that were checked while decoding.
 */
#include "engine/skin/SkinnedMesh.h"

#include "engine/base/ByteFile.h"
#include "engine/graphics/MeshFile.h"

namespace engine {

namespace {

constexpr std::string_view Mark = "OMBSKIN1";

// Tests all four numbers of a corner, even those with no share. With 3 bones the last valid number
// is 2, so a 3 is refused. BoneBounds uses the numbers as indices without a further test.
bool CarriesWithin(const Mesh& mesh, std::size_t bones) {
    const auto& numbers = mesh.Uvs(SkinnedMesh::NumbersSet);
    return numbers.size() == mesh.Positions().size() && mesh.Uvs(SkinnedMesh::SharesSet).size() == numbers.size() &&
           std::ranges::all_of(numbers, [last = static_cast<float>(bones) - 1](const Vector4 four) {
               return glm::all(glm::greaterThanEqual(four, Vector4(0))) &&
                      glm::all(glm::lessThanEqual(four, Vector4(last)));
           });
}

}

// Worked out at the first call that finds a mesh, then kept. Before that the list is empty;
// afterwards it has one entry per bone.
const std::vector<std::optional<Bounds>>& SkinnedMesh::BoneBounds() const {
    if (!m_boneBounds.empty() || !mesh)
        return m_boneBounds;
    m_boneBounds.resize(toBones.size());
    const auto& numbers = mesh->Uvs(NumbersSet);
    const auto& shares = mesh->Uvs(SharesSet);
    for (std::size_t i = 0; i < std::min(numbers.size(), shares.size()); ++i) {
        // Finds the slot with the largest share: 0.2, 0.5, 0.3, 0 gives slot 1. On a tie the
        // earlier slot wins.
        int most = 0;
        for (int part = 1; part < 4; ++part)
            most = shares[i][part] > shares[i][most] ? part : most;
        const auto bone = static_cast<std::size_t>(numbers[i][most]);
        const Vector3 place = TransformPoint(toBones.at(bone), mesh->Positions()[i]);
        std::optional<Bounds>& bounds = m_boneBounds[bone];
        if (bounds)
            bounds->Include(place);
        else
            bounds = Bounds{place, Vector3(0)};
    }
    return m_boneBounds;
}

// Does nothing when there is no mesh waiting, so a second call is harmless.
void SkinnedMesh::Loaded() {
    if (!m_read)
        return;
    m_read->SetName(Name());
    mesh = static_cast<Mesh&>(Assets::Keep(std::move(m_read)));
}

void SkinnedMesh::VisitAssets(const AssetVisitor& visit) const {
    if (mesh)
        visit(*mesh);
}

// The order of names, matrices and mesh must match DecodeSkin. There have to be as many matrices
// as names, because the reader asks for that number.
std::string EncodeSkin(const SkinnedMesh& skin, const Mesh& mesh) {
    ByteWriter writer(Mark);
    writer.Number(skin.boneNames.size());
    for (const std::string& name : skin.boneNames)
        writer.Text(name);
    writer.List(skin.toBones);
    writer.Text(EncodeMesh(mesh));
    return std::move(writer.bytes);
}

std::unique_ptr<SkinnedMesh> DecodeSkin(std::string_view bytes) {
    ByteReader reader(bytes, Mark, "skinned mesh");
    auto skin = std::make_unique<SkinnedMesh>();
    const std::uint32_t bones = reader.Number();
    // Checked before the count is used to read anything.
    if (bones == 0 || bones > SkinnedMesh::MostBones)
        throw std::runtime_error(Format("{0} bones carry the mesh; 1 to {1} can", bones, SkinnedMesh::MostBones));
    for (std::uint32_t i = 0; i < bones; ++i)
        skin->boneNames.push_back(reader.Text());
    skin->toBones = reader.List<Matrix4>(bones);
    skin->m_read = DecodeMesh(reader.Text());
    if (!CarriesWithin(*skin->m_read, bones))
        throw std::runtime_error("the mesh hangs on bones that it does not have");
    return skin;
}

}
