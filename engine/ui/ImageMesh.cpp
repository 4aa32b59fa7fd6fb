/*
 * Cuts a rectangle and its texture area into matching pieces and adds them to a mesh as quads or
 * as a fan. Sliced and tiled shapes work one axis at a time: each axis becomes a list of spans,
 * and AddGrid crosses columns with rows. Filled shapes trim one quad, or go round the middle when
 * radial. Vertices are appended, so a mesh may already hold others.
 */
#include "engine/ui/ImageMesh.h"

#include <cmath>

namespace engine {

namespace {

// More tiles than anybody can see would only stop the frame.
constexpr int MostTiles = 100;

struct Span {
    float place, placeEnd, uv, uvEnd;
};

// Edge, middle and edge along one axis; edges shrink together where there is no room for both.
std::array<Span, 3> Slices(float place, float size, float uv, float uvSize, float low, float high, float uvLow,
                           float uvHigh) {
    // Edges of 30 and 10 in a size of 20 shrink by half to 15 and 5, which leaves an empty middle.
    // The texture borders keep their full extent, so edges are squeezed and not cropped. The
    // second condition guards the division.
    const float shrink = low + high > size && low + high > 0 ? size / (low + high) : 1;
    const float a = place + low * shrink, b = place + size - high * shrink;
    const float uvA = uv + uvLow, uvB = uv + uvSize - uvHigh;
    return {Span{place, a, uv, uvA}, Span{a, b, uvA, uvB}, Span{b, place + size, uvB, uv + uvSize}};
}

std::vector<Span> Tiles(float place, float size, float uv, float uvSize, float tile) {
    // Bounds the count per axis: a size of 1000 with tiles of 2 gets tiles of 10, each with the
    // whole picture stretched over it.
    tile = std::max(tile, size / static_cast<float>(MostTiles));
    std::vector<Span> tiles;
    const float end = place + size;
    // The small tolerance keeps rounding from adding a sliver at the end, and a tile of 0 ends the
    // loop at once.
    for (float at = place; tile > 0 && at < end - 1e-3f; at += tile) {
        // The last tile is cropped, not squeezed: a size of 250 with tiles of 100 gives parts of
        // 1, 1 and 0.5.
        const float part = std::min((end - at) / tile, 1.0f);
        tiles.push_back({at, at + tile * part, uv, uv + uvSize * part});
    }
    return tiles;
}

template <class Columns, class Rows>
void AddGrid(VertexList& mesh, const Columns& columns, const Rows& rows, Colour8 colour) {
    for (const Span& x : columns) {
        for (const Span& y : rows) {
            // Drops spans without extent, such as an absent border or a middle that the edges have
            // used up.
            if (x.placeEnd > x.place && y.placeEnd > y.place)
                mesh.AddQuad({x.place, y.place, x.placeEnd - x.place, y.placeEnd - y.place},
                             {x.uv, y.uv, x.uvEnd - x.uv, y.uvEnd - y.uv}, colour);
        }
    }
}

// A fan around the middle from the start angle on; the corners of the rectangle in between belong to it.
void AddRadial(VertexList& mesh, const Rect& place, const Rect& uv, const ImageFill& fill, Colour8 colour) {
    const float sign = fill.isForward ? 1.0f : -1.0f;
    const float end = 360 * fill.amount;
    // Turns are degrees from the start angle in the direction of filling. Starting at 90 and going
    // backwards, the corner at 45 has a turn of 45.
    std::vector<float> turns{0, end};
    for (const float corner : {45.0f, 135.0f, 225.0f, 315.0f}) {
        const float turn = Repeat((corner - fill.startAngle) * sign, 360);
        if (turn > 0 && turn < end)
            turns.push_back(turn);
    }
    // The fan joins neighbours, so the corners must stand between the two ends in order.
    std::ranges::sort(turns);
    const auto add = [&](Vector2 part) {
        mesh.Add({place.x + place.width * part.x, place.y + place.height * part.y, 0}, colour,
                 {uv.x + uv.width * part.x, uv.y + uv.height * part.y});
    };
    const int middle = mesh.VertexCount();
    add({0.5f, 0.5f});
    for (const float turn : turns) {
        const float angle = (fill.startAngle + turn * sign) * DegreesToRadians;
        const Vector2 way(std::sin(angle), std::cos(angle));
        // Dividing by the larger part pushes the point from the circle out to the edge: 45 degrees
        // gives exactly the corner (1, 1). This happens in a unit square, so corners stay at these
        // angles in a rectangle of any shape.
        add(Vector2(0.5f) + way * 0.5f / std::max(std::abs(way.x), std::abs(way.y)));
    }
    for (int corner = middle + 1; corner + 1 < mesh.VertexCount(); ++corner)
        mesh.AddTriangle(middle, corner, corner + 1);
}

}

void ImageFill::Fields(FieldList& fields) {
    fields.Add("method", &ImageFill::method, {"horizontal", "vertical", "radial"});
    fields.Add("forward", &ImageFill::isForward);
    fields.Add("startAngle", &ImageFill::startAngle);
    fields.Add("amount", &ImageFill::amount);
}

void AddSliced(VertexList& mesh, const Rect& place, const SpriteShape& shape, Colour8 colour) {
    const auto& [uv, border, uvBorder, size] = shape;
    const auto columns = Slices(place.x, place.width, uv.x, uv.width, border.x, border.z, uvBorder.x, uvBorder.z);
    const auto rows = Slices(place.y, place.height, uv.y, uv.height, border.y, border.w, uvBorder.y, uvBorder.w);
    AddGrid(mesh, columns, rows, colour);
}

void AddTiled(VertexList& mesh, const Rect& place, const SpriteShape& shape, Colour8 colour) {
    AddGrid(mesh, Tiles(place.x, place.width, shape.uv.x, shape.uv.width, shape.size.x),
            Tiles(place.y, place.height, shape.uv.y, shape.uv.height, shape.size.y), colour);
}

void AddFilled(VertexList& mesh, const Rect& place, const Rect& uv, const ImageFill& fill, Colour8 colour) {
    if (fill.amount <= 0)
        return;
    if (fill.method == FillMethod::Radial && fill.amount < 1) {
        AddRadial(mesh, place, uv, fill, colour);
        return;
    }
    const float amount = std::min(fill.amount, 1.0f);
    // Place and texture are cut alike, so the picture is uncovered and not squeezed. A width of
    // 200 filled backwards to 0.25 starts at 150 and is 50 wide, with uv from 0.75 on. A full
    // radial one passes uncut.
    const auto cut = [&](Rect rect) {
        if (fill.method == FillMethod::Horizontal) {
            rect.x += fill.isForward ? 0 : rect.width * (1 - amount);
            rect.width *= amount;
        } else if (fill.method == FillMethod::Vertical) {
            rect.y += fill.isForward ? 0 : rect.height * (1 - amount);
            rect.height *= amount;
        }
        return rect;
    };
    mesh.AddQuad(cut(place), cut(uv), colour);
}

}
