#pragma once

#include "engine/ui/Image.h"

namespace Ombrin {

// A disc, or a ring of some thickness, that begins at the right side and grows counter-clockwise.
struct CircleShape {
    engine::Vector2 centre{0};
    float radius = 0;
    // 0 for a disc.
    float thickness = 0;
    int segments = 0;
    // Only a whole circle is closed.
    float share = 1;
};

// `place` is the rectangle that shows the part `uv` of the texture.
void AddCircle(engine::VertexList& mesh, const CircleShape& shape, const engine::Rect& place, const engine::Rect& uv,
               engine::Colour8 colour);

// Shows the part of its sprite that lies under a disc or a ring.
class RivexCircleImage : public engine::Image {
public:
    float FillPercent = 1;
    // Otherwise a ring, no thicker than half the width.
    bool IsFull = true;
    float Thickness = 5;
    int Segements = 20;

    static void Fields(engine::FieldList& fields);

protected:
    void FillMesh(engine::VertexList& mesh) override;
};

class RivexCircleRawImage : public engine::RawImage {
public:
    void SetSegments(int segments);

    static void Fields(engine::FieldList& fields);

protected:
    void FillMesh(engine::VertexList& mesh) override;

private:
    int _segments = 36;
};

}
