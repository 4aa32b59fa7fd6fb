/*
 * Parses a glTF file and hands out the numbers in its buffers as vectors, matrices or indices. The
 * constructor fills m_content, which the other methods only read. Numbers, Matrices and Indices
 * all go through Walk, which checks the range of the accessor once and then calls them back with
 * the address of each item. PlaceOf stands apart and turns a node's own transform into a matrix.
 */
#include "tools/packer/GltfFile.h"

#include <cstring>
#include <stdexcept>

#include <glm/gtc/type_ptr.hpp>

using namespace engine;

namespace {

// Whole numbers that are normalised stand for parts of 1.
float NumberAt(const unsigned char* at, int type, bool isNormalized) {
    // The bytes are copied, not cast, because an item need not lie where its type could be read
    // directly. The argument only chooses the type.
    const auto read = [at](auto kind) {
        std::memcpy(&kind, at, sizeof(kind));
        return kind;
    };
    switch (type) {
    case TINYGLTF_COMPONENT_TYPE_FLOAT:
        return read(0.0f);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
        return static_cast<float>(read(std::uint8_t())) / (isNormalized ? 255 : 1);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
        return static_cast<float>(read(std::uint16_t())) / (isNormalized ? 65535 : 1);
    case TINYGLTF_COMPONENT_TYPE_BYTE:
        // Signed types have one more value below zero than above: -128 / 127 is about -1.008 and
        // is raised to -1. Without normalising, the bound is the type's own least value and
        // changes nothing.
        return std::max(static_cast<float>(read(std::int8_t())) / (isNormalized ? 127 : 1),
                        isNormalized ? -1.0f : -128.0f);
    case TINYGLTF_COMPONENT_TYPE_SHORT:
        return std::max(static_cast<float>(read(std::int16_t())) / (isNormalized ? 32767 : 1),
                        isNormalized ? -1.0f : -32768.0f);
    default:
        throw std::runtime_error("numbers of an unexpected type");
    }
}

// Pictures are assets of their own.
bool LeaveOutPicture(tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int, void*) {
    // Returning true lets the loader go on as if the picture had been read; false would make the
    // whole model fail.
    return true;
}

std::size_t ItemSize(const tinygltf::Accessor& accessor) {
    return static_cast<std::size_t>(
        tinygltf::GetComponentSizeInBytes(static_cast<std::uint32_t>(accessor.componentType)));
}

}

Matrix4 PlaceOf(const tinygltf::Node& node) {
    // glTF and glm both store matrices column by column, so the numbers are taken over without
    // transposing. A node without a matrix is composed of its parts, and a part that is left out
    // changes nothing.
    if (node.matrix.size() == 16)
        return Matrix4(glm::make_mat4(node.matrix.data()));
    const auto& t = node.translation;
    const auto& r = node.rotation;
    const auto& s = node.scale;
    return Compose(t.size() == 3 ? Vector3(t[0], t[1], t[2]) : Vector3(0),
                   r.size() == 4 ? Quaternion(glm::dquat(r[3], r[0], r[1], r[2])) : NoRotation,
                   s.size() == 3 ? Vector3(s[0], s[1], s[2]) : Vector3(1));
}

GltfFile::GltfFile(std::string_view bytes, const std::string& folder) {
    tinygltf::TinyGLTF loader;
    loader.SetImageLoader(LeaveOutPicture, nullptr);
    std::string error, warning;
    const auto size = static_cast<unsigned>(bytes.size());
    // Binary files begin with these four letters; everything else is read as JSON text.
    const bool isRead =
        bytes.starts_with("glTF")
            ? loader.LoadBinaryFromMemory(&m_content, &error, &warning,
                                          reinterpret_cast<const unsigned char*>(bytes.data()), size, folder)
            : loader.LoadASCIIFromString(&m_content, &error, &warning, bytes.data(), size, folder);
    if (!isRead)
        throw std::runtime_error(error.empty() ? "is no glTF model" : error);
}

const std::vector<int>& GltfFile::TopNodes() const {
    // The default is -1 when the file names no scene; the first one is taken then.
    const auto scene = static_cast<std::size_t>(std::max(m_content.defaultScene, 0));
    if (scene >= m_content.scenes.size())
        throw std::runtime_error("the model has no scene");
    return m_content.scenes[scene].nodes;
}

std::vector<Vector4> GltfFile::Numbers(const tinygltf::Accessor& accessor) const {
    const int parts = std::min(tinygltf::GetNumComponentsInType(static_cast<std::uint32_t>(accessor.type)), 4);
    const std::size_t size = ItemSize(accessor);
    // Parts that the accessor lacks keep these values: a pair (0.5, 0.25) becomes (0.5, 0.25, 0,
    // 1).
    std::vector<Vector4> values(accessor.count, Vector4(0, 0, 0, 1));
    Walk(accessor, static_cast<std::size_t>(parts) * size, [&](std::size_t i, const unsigned char* at) {
        for (int part = 0; part < parts; ++part)
            values[i][part] =
                NumberAt(at + static_cast<std::size_t>(part) * size, accessor.componentType, accessor.normalized);
    });
    return values;
}

std::vector<Matrix4> GltfFile::Matrices(const tinygltf::Accessor& accessor) const {
    // The copy below takes 16 floats at once, so no other layout may get that far.
    if (accessor.type != TINYGLTF_TYPE_MAT4 || accessor.componentType != TINYGLTF_COMPONENT_TYPE_FLOAT)
        throw std::runtime_error("matrices of an unexpected type");
    std::vector<Matrix4> matrices(accessor.count);
    Walk(accessor, sizeof(Matrix4),
         [&](std::size_t i, const unsigned char* at) { std::memcpy(&matrices[i][0].x, at, sizeof(Matrix4)); });
    return matrices;
}

std::vector<std::uint32_t> GltfFile::Indices(const tinygltf::Accessor& accessor) const {
    const std::size_t size = ItemSize(accessor);
    std::vector<std::uint32_t> indices(accessor.count);
    // The indices start at 0 and only their low bytes are overwritten, so one- and two-byte
    // numbers widen correctly on a little-endian machine.
    Walk(accessor, size,
         [&](std::size_t i, const unsigned char* at) { std::memcpy(&indices[i], at, std::min<std::size_t>(size, 4)); });
    return indices;
}

void GltfFile::Walk(const tinygltf::Accessor& accessor, std::size_t itemSize, const Visitor& visit) const {
    // An accessor without a view has -1 here, which turns into a huge number, and at() throws.
    const tinygltf::BufferView& view = m_content.bufferViews.at(static_cast<std::size_t>(accessor.bufferView));
    const std::vector<unsigned char>& bytes = m_content.buffers.at(static_cast<std::size_t>(view.buffer)).data;
    const int step = accessor.ByteStride(view);
    const std::size_t start = view.byteOffset + accessor.byteOffset;
    // The last item needs no padding behind it: three items of 12 bytes with a step of 16 reach 2
    // * 16 + 12 = 44 bytes, not 48.
    const std::size_t reach =
        accessor.count == 0 ? 0 : static_cast<std::size_t>(step) * (accessor.count - 1) + itemSize;
    // The start is compared first, so that the subtraction cannot wrap below zero.
    if (step <= 0 || start > bytes.size() || reach > bytes.size() - start)
        throw std::runtime_error("the model reaches beyond its data");
    for (std::size_t i = 0; i < accessor.count; ++i)
        visit(i, &bytes[start + i * static_cast<std::size_t>(step)]);
}
