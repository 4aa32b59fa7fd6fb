#pragma once

#include "engine/ui/Image.h"

namespace Ombrin {

// Which part of a symmetric picture there is; the rest is its mirror image.
enum class MirrorDir {
    Horizontal, // the left half
    Vertical,   // the lower half
    Quater,     // the lower left quarter
};

// Squeezes a mesh that begins with a quad into that part of the rectangle, and adds the mirrored rest.
void AddMirrored(engine::VertexList& mesh, const engine::Rect& place, MirrorDir direction);

class MirrorEffect : public engine::MeshEffect {
public:
    MirrorDir m_Direction = MirrorDir::Horizontal;

    static void Fields(engine::FieldList& fields);

protected:
    // So that the part that there is keeps this size.
    void SetWholeSize(engine::Vector2 part) const;
};

// For a simple image; the others stay as they are.
class ImageMirror : public MirrorEffect {
public:
    void SetNativeSize();
    void ModifyMesh(engine::VertexList& mesh) override;
};

class RawImageMirror : public MirrorEffect {
public:
    void SetNativeSize();
    void ModifyMesh(engine::VertexList& mesh) override;
};

}
