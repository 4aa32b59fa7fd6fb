/*
 * Reads one skinned node into a mesh and the bones that move it, leaving out joints without
 * weight. The carriers get new numbers from 0 in skeleton order, the mesh is moved into the
 * figure's measure, and its joint numbers are rewritten to match. The node must have both a mesh
 * and a skin, or the lookups throw.
 */
#include "tools/packer/Skin.h"

#include <stdexcept>

#include "engine/base/Format.h"
#include "tools/packer/MeshBuilder.h"

using namespace engine;

Skin ReadSkin(const GltfFile& file, const Skeleton& skeleton, std::size_t place) {
    const tinygltf::Node& node = file.NodeAt(skeleton.Bones()[place].node);
    const tinygltf::Skin& source = file.Content().skins.at(static_cast<std::size_t>(node.skin));
    const std::vector<int> carriers = skeleton.Carriers(node);
    if (carriers.size() > SkinnedMesh::MostBones)
        throw std::runtime_error(
            Format("{0} bones carry \"{1}\"; {2} can", carriers.size(), node.name, SkinnedMesh::MostBones));
    // glTF lets a skin leave these matrices out, and each is then the identity.
    const std::vector<Matrix4> toJoints = source.inverseBindMatrices < 0
                                              ? std::vector(source.joints.size(), Matrix4(1))
                                              : file.Matrices(file.AccessorAt(source.inverseBindMatrices));
    if (toJoints.size() < source.joints.size())
        throw std::runtime_error("the skin has not one matrix for each bone");

    Skin skin;
    std::vector<float> numbers(source.joints.size(), 0);
    std::optional<Matrix4> toFigure;
    for (const int joint : carriers) {
        const auto index = static_cast<std::size_t>(joint);
        const std::size_t bone = *skeleton.Find(source.joints[index]);
        // Where the resting skeleton brings the mesh: from there on the mesh and the figure have one measure.
        if (!toFigure)
            toFigure = Mirrored(skeleton.Bones()[bone].inFigure) * toJoints[index];
        // Carriers 5 and 2, in this order, make numbers[5] = 0 and numbers[2] = 1. Joints that
        // carry nothing keep 0.
        numbers[index] = static_cast<float>(skin.places.size());
        skin.places.push_back(bone);
        skin.bones.boneNames.push_back(file.NodeAt(source.joints[index]).name);
        // The mesh is moved by toFigure below, so each matrix first undoes that and then goes on
        // to its joint.
        skin.bones.toBones.push_back(Mirrored(toJoints[index] * Inverse(*toFigure)));
    }

    MeshBuilder builder(file);
    // toFigure is set by now, as Carriers throws rather than return an empty list.
    builder.Add(node.mesh, *toFigure);
    skin.mesh = builder.Join();
    skin.materials = builder.Materials();
    std::vector<Vector4> renumbered = skin.mesh->Uvs(SkinnedMesh::NumbersSet);
    for (Vector4& four : renumbered) {
        for (int part = 0; part < 4; ++part)
            four[part] = numbers.at(static_cast<std::size_t>(four[part]));
    }
    skin.mesh->SetUvs(SkinnedMesh::NumbersSet, renumbered);
    return skin;
}
