#pragma once

#include "engine/object/Fields.h"
#include "engine/ui/VertexList.h"

namespace engine {

enum class ImageType {
    Simple, // stretched
    Sliced, // the edges keep their width
    Tiled,  // repeated from the lower left corner
    Filled, // only a share is shown
};

enum class FillMethod { Horizontal, Vertical, Radial };

struct ImageFill {
    FillMethod method = FillMethod::Radial;
    // Fills from the left, the bottom or clockwise; otherwise from the other side.
    bool isForward = true;
    // Where a radial one begins, in degrees clockwise from the top.
    float startAngle = 0;
    float amount = 1;

    static void Fields(FieldList& fields);
    friend bool operator==(const ImageFill&, const ImageFill&) = default;
};

// What a mesh needs to know of a sprite. The border is left, bottom, right and top, in units and in texture
// coordinates.
struct SpriteShape {
    Rect uv{0, 0, 1, 1};
    Vector4 border{0};
    Vector4 uvBorder{0};
    // Of one tile, in units.
    Vector2 size{0};
};

void AddSliced(VertexList& mesh, const Rect& place, const SpriteShape& shape, Colour8 colour);
void AddTiled(VertexList& mesh, const Rect& place, const SpriteShape& shape, Colour8 colour);
void AddFilled(VertexList& mesh, const Rect& place, const Rect& uv, const ImageFill& fill, Colour8 colour);

}
