#pragma once

#include "engine/skin/Placement.h"
#include "tools/packer/GltfFile.h"

// What the nodes of a figure become: objects below the one that it is copied to, and which of them carry its skin.
class Skeleton {
public:
    struct Bone {
        int node;
        // From the figure's object, "hips/spine/head".
        std::string path;
        int parent; // a place in the list, or -1
        // Where it stands in the file, as our hand has it.
        engine::Placement place;
        engine::Matrix4 inFigure;
        // Something that is seen hangs on it. A socket carries nothing.
        bool carries = false;
    };

    // Throws when the nodes hold one another.
    explicit Skeleton(const GltfFile& file);

    bool HasSkin() const { return !m_file.Content().skins.empty(); }
    // All nodes that are shown, parents before what hangs on them.
    const std::vector<Bone>& Bones() const { return m_bones; }
    // Its place among them; none for a node that is not there.
    std::optional<std::size_t> Find(int node) const;
    // The bones of a node's skin that its mesh hangs on, by the skin's own numbers, in the order of Bones.
    std::vector<int> Carriers(const tinygltf::Node& node) const;

private:
    void Add(int node, int parent, const engine::Matrix4& place, int depth);
    bool IsJoint(int node) const;
    bool OnlyHoldsBones(int node) const;
    void NoteCarriers();

    const GltfFile& m_file;
    std::vector<Bone> m_bones;
};
