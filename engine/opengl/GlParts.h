#pragma once

#include <GLES3/gl3.h>

#include "engine/graphics/Backend.h"

// What OpenGL keeps for an asset. For the files of this folder.
namespace engine {

// Parts may outlive the context that they belong to; then there is nothing left to delete.
class GlPart : public GpuPart {
public:
    using Life = std::shared_ptr<const bool>;
    explicit GlPart(Life context) : m_context(std::move(context)) {}
    bool BelongsTo(const Life& context) const { return m_context == context; }

protected:
    bool IsContextAlive() const { return *m_context; }

private:
    Life m_context;
};

// The part of this context in a slot; made when there is none yet.
template <class Part>
Part& PartIn(GpuSlot& slot, const GlPart::Life& context) {
    Part* const part = slot.As<Part>();
    return part && part->BelongsTo(context) ? *part : slot.Fill(std::make_unique<Part>(context));
}

class GlPicture final : public GlPart {
public:
    explicit GlPicture(Life context);
    ~GlPicture() override;

    // Bound to the active unit, with the pixels and the settings of now.
    void Bind(const Texture2D& texture);

private:
    GLuint m_texture = 0;
    bool m_hasMemory = false;
};

// Filter and wrap of the texture that is bound.
void ApplySettings(const Texture& texture);

class GlTarget final : public GlPart {
public:
    explicit GlTarget(Life context) : GlPart(std::move(context)) {}
    ~GlTarget() override;

    bool Make(const TargetShape& shape);
    // Another one than asked for where the graphics card cannot draw into that.
    TargetFormat Format() const { return m_shape.format; }
    // The frame buffer to draw into, and the one to read, which has one sample a pixel.
    GLuint ForDrawing();
    GLuint ForReading();
    // To the active unit.
    void Bind(const RenderTexture& texture);
    void BindDepth(const DepthTexture& texture);

private:
    TargetShape m_shape;
    GLuint m_texture = 0, m_frameBuffer = 0, m_depth = 0, m_shownDepth = 0;
    GLuint m_sampledFrameBuffer = 0, m_sampledColour = 0;
    // Drawn to since it was last read: samples and smaller levels have to follow.
    bool m_isStale = false, m_areMipMapsStale = false;
};

class GlMesh final : public GlPart {
public:
    explicit GlMesh(Life context);
    ~GlMesh() override;

    // With the corners and the lists of now.
    void Bind(const Mesh& mesh);
    void Draw(int subMesh, std::size_t detail, GLsizei instances) const;

private:
    struct Range {
        GLenum mode;
        GLsizei count;
        std::size_t start;
    };

    void UploadCorners(const Mesh& mesh);
    void UploadIndices(const Mesh& mesh);

    GLuint m_vertexArray = 0, m_corners = 0, m_indices = 0;
    std::uint32_t m_vertexVersion = 0, m_indexVersion = 0;
    GLenum m_indexType = GL_UNSIGNED_SHORT;
    // Of each sub-mesh, by detail.
    std::vector<std::vector<Range>> m_ranges;
};

struct GlUniform {
    Property name;
    GLint location;
    GLenum type;
    GLsizei count;
    // Of a texture: where it is bound, and where its bias goes, if the shader asks.
    GLint unit = -1, biasLocation = -1;
};

// One variant of a shader.
struct GlVariant {
    GLuint program = 0; // 0 when the graphics card refused it
    std::vector<GlUniform> uniforms;
    // What the uniforms were last set from.
    std::vector<std::uint64_t> versions;
};

class GlProgram final : public GlPart {
public:
    explicit GlProgram(Life context) : GlPart(std::move(context)) {}
    ~GlProgram() override;

    GlVariant& Variant(const Shader& shader, std::uint32_t keywords);

private:
    std::map<std::uint32_t, GlVariant> m_variants;
};

}
