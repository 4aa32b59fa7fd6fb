/*
 * Flattens the node tree of a glTF file into one list of bones and marks those that something
 * visible hangs on. The constructor walks down from the top nodes with Add, which enters a parent
 * before its children, and only then runs NoteCarriers over the finished list. Later steps lean on
 * that order: a parent has a smaller index than its children, and Carriers sorts by place. The
 * file is kept by reference, so it must outlive the skeleton.
 */
#include "tools/packer/Skeleton.h"

#include <stdexcept>

#include "tools/packer/MeshBuilder.h"

using namespace engine;

Skeleton::Skeleton(const GltfFile& file) : m_file(file) {
    for (const int top : file.TopNodes()) {
        const std::vector<int> itself{top};
        for (const int node : OnlyHoldsBones(top) ? file.NodeAt(top).children : itself)
            Add(node, -1, Matrix4(1), 0);
    }
    NoteCarriers();
}

void Skeleton::Add(int index, int parent, const Matrix4& place, int depth) {
    // A cycle among the nodes would recurse without end, so a chain that is too deep is taken for
    // one. Roots have depth 0, so 65 levels pass.
    if (depth > 64)
        throw std::runtime_error("the nodes hold one another");
    const tinygltf::Node& node = m_file.NodeAt(index);
    const Matrix4 local = Mirrored(PlaceOf(node));
    const std::string above = parent < 0 ? "" : m_bones[static_cast<std::size_t>(parent)].path + "/";
    m_bones.push_back({index, above + node.name, parent, Placement::Of(local), place * local});
    // Copied out, since each Add below may grow m_bones and move its elements.
    const Matrix4 inFigure = m_bones.back().inFigure;
    const int self = static_cast<int>(m_bones.size()) - 1;
    for (const int child : node.children)
        Add(child, self, inFigure, depth + 1);
}

bool Skeleton::IsJoint(int node) const {
    const std::vector<tinygltf::Skin>& skins = m_file.Content().skins;
    return std::any_of(skins.begin(), skins.end(), [node](const tinygltf::Skin& skin) {
        return std::find(skin.joints.begin(), skin.joints.end(), node) != skin.joints.end();
    });
}

// Exporters put such a node above the skeleton. Without it the paths of bones begin with the first of them.
bool Skeleton::OnlyHoldsBones(int index) const {
    const tinygltf::Node& node = m_file.NodeAt(index);
    if (node.mesh >= 0 || IsJoint(index) ||
        std::none_of(node.children.begin(), node.children.end(), [this](int child) { return IsJoint(child); }))
        return false;
    // Leaving the node out also drops its transform, so only an identity may go. A node that
    // scales by 100 stays as a bone.
    const Matrix4 place = PlaceOf(node);
    for (int column = 0; column < 4; ++column) {
        if (glm::length(place[column] - Matrix4(1)[column]) > 1e-5f)
            return false;
    }
    return true;
}

std::optional<std::size_t> Skeleton::Find(int node) const {
    const auto found =
        std::find_if(m_bones.begin(), m_bones.end(), [node](const Bone& bone) { return bone.node == node; });
    return found == m_bones.end() ? std::nullopt : std::optional(static_cast<std::size_t>(found - m_bones.begin()));
}

std::vector<int> Skeleton::Carriers(const tinygltf::Node& node) const {
    const std::vector<int>& joints = m_file.Content().skins.at(static_cast<std::size_t>(node.skin)).joints;
    std::set<int> used;
    for (const tinygltf::Primitive& primitive :
         m_file.Content().meshes.at(static_cast<std::size_t>(node.mesh)).primitives) {
        const auto bones = primitive.attributes.find("JOINTS_0"), shares = primitive.attributes.find("WEIGHTS_0");
        if (bones == primitive.attributes.end() || shares == primitive.attributes.end())
            throw std::runtime_error("a part of the mesh \"" + node.name + "\" hangs on no bones");
        const std::vector<Vector4> numbers = m_file.Numbers(m_file.AccessorAt(bones->second));
        const std::vector<Vector4> parts = m_file.Numbers(m_file.AccessorAt(shares->second));
        for (std::size_t i = 0; i < std::min(numbers.size(), parts.size()); ++i) {
            for (int part = 0; part < 4; ++part) {
                // A slot without weight still holds some joint number, which must not make that
                // joint a carrier.
                if (parts[i][part] > 0)
                    used.insert(static_cast<int>(numbers[i][part]));
            }
        }
    }
    // The set is ordered, so its last number is the largest and one test covers them all. It must
    // come before placeOf, which indexes joints unchecked.
    if (used.empty() || *used.rbegin() >= static_cast<int>(joints.size()))
        throw std::runtime_error("the mesh \"" + node.name + "\" hangs on bones that are not there");
    std::vector<int> carriers(used.begin(), used.end());
    const auto placeOf = [&](int joint) { return Find(joints[static_cast<std::size_t>(joint)]); };
    if (std::any_of(carriers.begin(), carriers.end(), [&](int joint) { return !placeOf(joint); }))
        throw std::runtime_error("bones of \"" + node.name + "\" are not in the scene");
    // Joints 4 and 7 that stand at places 9 and 3 come out as 7, 4.
    std::sort(carriers.begin(), carriers.end(), [&](int a, int b) { return placeOf(a) < placeOf(b); });
    return carriers;
}

void Skeleton::NoteCarriers() {
    for (std::size_t i = 0; i < m_bones.size(); ++i) {
        const tinygltf::Node& node = m_file.NodeAt(m_bones[i].node);
        if (node.mesh < 0)
            continue;
        // A mesh without a skin moves with its own node. With a skin its joints carry it, and this
        // node gets no mark for it.
        if (node.skin < 0) {
            m_bones[i].carries = true;
            continue;
        }
        const std::vector<int>& joints = m_file.Content().skins.at(static_cast<std::size_t>(node.skin)).joints;
        // Find can be dereferenced: Carriers has thrown if one of these joints is not in the list.
        for (const int joint : Carriers(node))
            m_bones[*Find(joints[static_cast<std::size_t>(joint)])].carries = true;
    }
    // Parents come first, so from the end on each has heard of all below it.
    for (auto bone = m_bones.rbegin(); bone != m_bones.rend(); ++bone) {
        // If of hips, spine and head only head is marked, this marks spine and then hips in one
        // pass.
        if (bone->carries && bone->parent >= 0)
            m_bones[static_cast<std::size_t>(bone->parent)].carries = true;
    }
}
