/*
 * Keeps a mesh on the graphics card: one vertex array, one buffer with the corner data stream
 * after stream, and one with the indices of all sub-meshes and details. Bind has to come before
 * Draw, as it binds the vertex array, uploads what has a new version and fills the ranges that
 * Draw picks from.
 */
#include "engine/opengl/GlParts.h"

namespace engine {

namespace {

constexpr GLuint FirstUv = 4;

}

GlMesh::GlMesh(Life context) : GlPart(std::move(context)) {
    glGenVertexArrays(1, &m_vertexArray);
    glGenBuffers(1, &m_corners);
    glGenBuffers(1, &m_indices);
}

GlMesh::~GlMesh() {
    // The names went with their context; deleting them now could hit those of another.
    if (!IsContextAlive())
        return;
    glDeleteVertexArrays(1, &m_vertexArray);
    glDeleteBuffers(1, &m_corners);
    glDeleteBuffers(1, &m_indices);
}

void GlMesh::Bind(const Mesh& mesh) {
    // Comes before the uploads, because the vertex array records the inputs and the index buffer
    // that they bind.
    glBindVertexArray(m_vertexArray);
    if (std::exchange(m_vertexVersion, mesh.VertexVersion()) != mesh.VertexVersion())
        UploadCorners(mesh);
    if (std::exchange(m_indexVersion, mesh.IndexVersion()) != mesh.IndexVersion())
        UploadIndices(mesh);
}

void GlMesh::UploadCorners(const Mesh& mesh) {
    struct Stream {
        GLuint location;
        GLint parts;
        GLenum type;
        const void* data;
        std::size_t count, size;
    };
    std::vector<Stream> streams;
    const auto add = [&](GLuint location, GLint parts, GLenum type, const auto& values) {
        streams.push_back({location, parts, type, values.data(), values.size(), sizeof(values[0])});
    };
    add(0, 3, GL_FLOAT, mesh.Positions());
    add(1, 3, GL_FLOAT, mesh.Normals());
    add(2, 4, GL_FLOAT, mesh.Tangents());
    add(3, 4, GL_UNSIGNED_BYTE, mesh.Colours());
    for (int set = 0; set < Mesh::UvSets; ++set)
        add(FirstUv + static_cast<GLuint>(set), 4, GL_FLOAT, mesh.Uvs(set));

    // With 4 corners, positions of 12 bytes and colours of 4 take 48 + 16 = 64 bytes, and the
    // colours begin at 48.
    const auto corners = static_cast<std::size_t>(mesh.VertexCount());
    std::size_t total = 0;
    for (const Stream& stream : streams)
        total += stream.size * (stream.count == corners ? corners : 0);
    glBindBuffer(GL_ARRAY_BUFFER, m_corners);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(total), nullptr,
                 mesh.IsDynamic() ? GL_STREAM_DRAW : GL_STATIC_DRAW);
    std::size_t offset = 0;
    for (const Stream& stream : streams) {
        // A part that is not there for every corner counts as left out.
        if (stream.count != corners || corners == 0) {
            // The shader then gets the constant input: the one set by GlBackend, or 0, 0, 0, 1 for
            // texture coordinates.
            glDisableVertexAttribArray(stream.location);
            continue;
        }
        const std::size_t size = stream.size * corners;
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(size), stream.data);
        glEnableVertexAttribArray(stream.location);
        // Only colours come as bytes, and they are normalised: 255 reads as 1.
        glVertexAttribPointer(stream.location, stream.parts, stream.type, stream.type == GL_UNSIGNED_BYTE,
                              static_cast<GLsizei>(stream.size), reinterpret_cast<const void*>(offset));
        offset += size;
    }
}

void GlMesh::UploadIndices(const Mesh& mesh) {
    std::vector<std::uint32_t> all;
    m_ranges.clear();
    for (int i = 0; i < mesh.SubMeshCount(); ++i) {
        const Mesh::SubMesh& part = mesh.Part(i);
        const GLenum mode = part.topology == Topology::Lines ? GL_LINES : GL_TRIANGLES;
        std::vector<Range>& ranges = m_ranges.emplace_back();
        // One more round than there are coarser lists: two of them give three ranges.
        for (std::size_t detail = 0; detail <= part.coarser.size(); ++detail) {
            const std::vector<std::uint32_t>& indices = part.At(detail);
            ranges.push_back({mode, static_cast<GLsizei>(indices.size()), all.size()});
            all.insert(all.end(), indices.begin(), indices.end());
        }
    }
    const GLenum usage = mesh.IsDynamic() ? GL_STREAM_DRAW : GL_STATIC_DRAW;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    const auto upload = [usage](const auto& indices) {
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(indices[0])),
                     indices.data(), usage);
    };
    // 65535 corners have 65534 as their highest index, which fits into 16 bits.
    const bool areShort = mesh.VertexCount() <= 0xffff;
    m_indexType = areShort ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    if (areShort)
        upload(std::vector<std::uint16_t>(all.begin(), all.end()));
    else
        upload(all);
}

// Neither index is checked: both have to lie within what the last upload filled.
void GlMesh::Draw(int subMesh, std::size_t detail, GLsizei instances) const {
    const Range& range = m_ranges[static_cast<std::size_t>(subMesh)][detail];
    const std::size_t size = m_indexType == GL_UNSIGNED_SHORT ? 2 : 4;
    // Ranges count indices, OpenGL wants bytes: start 300 is byte 600 with short indices and 1200
    // with long ones.
    const void* const start = reinterpret_cast<const void*>(range.start * size);
    if (instances == 1)
        glDrawElements(range.mode, range.count, m_indexType, start);
    else
        glDrawElementsInstanced(range.mode, range.count, m_indexType, start, instances);
}

}
