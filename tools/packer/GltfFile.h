#pragma once

#include <tiny_gltf.h>

#include "engine/base/Math.h"

// A glTF 2.0 file, binary or text, and the numbers in it. Throws the reason when it is broken. `folder` is where files
// lie that it names.
class GltfFile {
public:
    GltfFile(std::string_view bytes, const std::string& folder);

    const tinygltf::Model& Content() const { return m_content; }
    const tinygltf::Node& NodeAt(int index) const { return m_content.nodes.at(std::size_t(index)); }
    // Of the scene that the file shows.
    const std::vector<int>& TopNodes() const;
    const tinygltf::Accessor& AccessorAt(int index) const { return m_content.accessors.at(std::size_t(index)); }

    // Up to four for each item; what is missing is 0, and the last 1.
    std::vector<engine::Vector4> Numbers(const tinygltf::Accessor& accessor) const;
    std::vector<engine::Matrix4> Matrices(const tinygltf::Accessor& accessor) const;
    // Whole numbers, such as those of corners.
    std::vector<std::uint32_t> Indices(const tinygltf::Accessor& accessor) const;

private:
    using Visitor = std::function<void(std::size_t item, const unsigned char* at)>;
    void Walk(const tinygltf::Accessor& accessor, std::size_t itemSize, const Visitor& visit) const;

    tinygltf::Model m_content;
};

// Where a node stands below its parent, in the right hand.
engine::Matrix4 PlaceOf(const tinygltf::Node& node);
