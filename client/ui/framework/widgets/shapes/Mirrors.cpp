/*
 * Completes a symmetric picture of which only a half or a quarter exists. AddMirrored pulls the
 * vertices towards the lower left of the rectangle and adds mirrored corners and triangles for the
 * rest; both ModifyMesh methods call it with the rectangle of their graphic. SetNativeSize works
 * from the other end and enlarges the rectangle, so that the squeezed part comes out at its own
 * size.
 */
#include "client/ui/framework/widgets/shapes/Mirrors.h"

namespace Ombrin {

using engine::Axis;
using engine::Image;
using engine::RawImage;
using engine::UiVertex;
using engine::Vector2;
using engine::VertexList;

namespace {

// The copy keeps colour and texture coordinates, which is what mirrors the picture. With the
// centre at 50 a corner at 20 goes to 100 - 20 = 80.
void AddMirrorVert(VertexList& mesh, int source, int axis, float doubleCentre) {
    UiVertex corner = mesh.Get(source);
    corner.position[axis] = doubleCentre - corner.position[axis];
    mesh.Add(corner);
}

}

void AddMirrored(VertexList& mesh, const engine::Rect& place, MirrorDir direction) {
    if (mesh.VertexCount() < 4)
        return;
    const bool isAcross = direction != MirrorDir::Vertical, isUp = direction != MirrorDir::Horizontal;
    // Halves the distance to the left or lower edge: in a rectangle from 0 to 100 a corner at 100
    // moves to 50, the mirror axis.
    for (int i = 0; i < mesh.VertexCount(); ++i) {
        UiVertex corner = mesh.Get(i);
        if (isAcross)
            corner.position.x = (corner.position.x + place.x) / 2;
        if (isUp)
            corner.position.y = (corner.position.y + place.y) / 2;
        mesh.Set(i, corner);
    }
    const Vector2 twice = place.Centre() * 2.0f;
    // The quad has its lower left, upper left, upper right and lower right corner.
    const int next = mesh.VertexCount();
    // Corners 2 and 3 now lie on the axis and serve both halves, so only 0 and 1 need a copy.
    if (isAcross) {
        AddMirrorVert(mesh, 0, 0, twice.x);
        AddMirrorVert(mesh, 1, 0, twice.x);
        mesh.AddTriangle(2, next, 3);
        mesh.AddTriangle(2, next + 1, next);
    }
    if (!isUp)
        return;
    const int above = mesh.VertexCount();
    AddMirrorVert(mesh, 0, 1, twice.y);
    AddMirrorVert(mesh, 3, 1, twice.y);
    mesh.AddTriangle(above + 1, 1, above);
    mesh.AddTriangle(above + 1, 2, 1);
    // The corner at `next` is the copy of corner 0 at the lower right; mirrored upwards it gives
    // the last outer corner.
    if (isAcross) {
        AddMirrorVert(mesh, next, 1, twice.y);
        mesh.AddTriangle(above + 1, next + 1, 2);
        mesh.AddTriangle(above + 1, above + 2, next + 1);
    }
}

void MirrorEffect::Fields(engine::FieldList& fields) {
    fields.Add("m_Direction", &MirrorEffect::m_Direction, {"horizontal", "vertical", "quarter"});
}

void MirrorEffect::SetWholeSize(Vector2 part) const {
    // With both anchors in one place the size delta is the size itself. A part of 64 by 32 gives
    // 128 by 32, 64 by 64 or 128 by 64, depending on the direction.
    engine::RectTransform& rect = GetRectTransform();
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetSizeDelta(
        part * Vector2(m_Direction == MirrorDir::Vertical ? 1 : 2, m_Direction == MirrorDir::Horizontal ? 1 : 2));
}

void ImageMirror::SetNativeSize() {
    const auto* const image = dynamic_cast<const Image*>(GetGraphic());
    if (image && image->GetSprite())
        SetWholeSize({image->PreferredSize(Axis::Horizontal), image->PreferredSize(Axis::Vertical)});
}

void ImageMirror::ModifyMesh(VertexList& mesh) {
    const auto* const image = dynamic_cast<const Image*>(GetGraphic());
    if (image && image->Type() == engine::ImageType::Simple)
        AddMirrored(mesh, image->PixelAdjustedRect(), m_Direction);
}

void RawImageMirror::SetNativeSize() {
    const auto* const image = dynamic_cast<const RawImage*>(GetGraphic());
    if (image && image->GetTexture())
        SetWholeSize({image->PreferredSize(Axis::Horizontal), image->PreferredSize(Axis::Vertical)});
}

void RawImageMirror::ModifyMesh(VertexList& mesh) {
    if (const auto* const image = dynamic_cast<const RawImage*>(GetGraphic()))
        AddMirrored(mesh, image->PixelAdjustedRect(), m_Direction);
}

}
