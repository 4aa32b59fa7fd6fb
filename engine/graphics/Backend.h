#pragma once

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/RenderTexture.h"

namespace engine {

// One drawing: a sub-mesh, at one place or at many.
struct DrawCall {
    const Mesh& mesh;
    int subMesh = 0;
    // Which of its lists of triangles.
    std::size_t detail = 0;
    const Shader& shader;
    // A bit for each of the shader's keywords.
    std::uint32_t keywords = 0;
    // Where a value is looked up, in this order; the shader's defaults come last.
    std::span<const PropertyBlock* const> values{};
    // Object to world, one for each instance.
    std::span<const Matrix4> places{};
    // The camera mirrors: what was in front is behind.
    bool isMirrored = false;

    const PropertyValue* Find(Property name) const;
};

// What has to be done for us by a graphics library. Textures, meshes and shaders travel when they are first drawn; what
// the library keeps for them hangs in their GpuSlot.
class Backend {
public:
    virtual ~Backend() = default;
    virtual std::string DeviceName() const = 0;
    // It becomes the one in use; the one before it has ended.
    virtual void Begin() {}

    // False when the graphics card refuses such a target.
    virtual bool Create(RenderTexture& texture) = 0;
    virtual bool Exists(const RenderTexture& texture) const = 0;

    // What follows goes there, inside the rectangle of pixels.
    virtual void SetTarget(RenderTexture& target, Rect viewport) = 0;
    // None leaves the colour.
    virtual void Clear(std::optional<Colour> colour, bool clearsDepth) = 0;
    virtual void Draw(const DrawCall& call) = 0;
    virtual std::optional<Picture> ReadPixels(const RenderTexture& texture, Rect part) = 0;

    // The frame is done: a window shows its picture, stretched when the sizes differ.
    virtual void Show(RenderTexture& frame) = 0;
};

}
