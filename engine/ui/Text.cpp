/*
 * Lays out a string with a TextGenerator and turns the quads it yields into mesh corners. Changes
 * go through TextChanged, which forgets the measured sizes and marks both the mesh and the layout
 * as out of date. FillMesh then generates anew for the present rectangle, while Measure uses a
 * shared generator, so that asking for a size leaves the quads of the last mesh alone.
 */
#include "engine/ui/Text.h"

#include <cmath>

#include "engine/base/Service.h"

namespace engine {

void Text::Fields(FieldList& fields) {
    Graphic::Fields(fields);
    fields.Add("text", &Text::m_text);
    fields.Add("font", &Text::m_font);
    fields.Add("size", &Text::m_size);
    fields.Add("style", &Text::m_style, {"plain", "bold", "italic", "boldItalic"});
    fields.Add("anchor", &Text::m_anchor, TextAnchorNames);
    fields.Add("lineSpacing", &Text::m_lineSpacing);
    fields.Add("rich", &Text::m_isRich);
    fields.Add("wraps", &Text::m_wraps);
    fields.Add("cutsHeight", &Text::m_cutsHeight);
}

void Text::SetText(std::string text) {
    if (m_text == text)
        return;
    m_text = std::move(text);
    TextChanged();
}

void Text::SetFont(Ref<Font> font) {
    if (m_font == font)
        return;
    m_font = std::move(font);
    TextChanged();
}

// Emptied records hold extents of -1. Measure asks with a height of 0, so they cannot match and
// the next call measures again.
void Text::TextChanged() {
    m_singleLine = m_wrapped = {};
    MarkVerticesDirty();
    Layout::MarkDirty(GetRectTransform());
}

// Counts bytes and keeps the length. The first test keeps the subtraction from wrapping below
// zero: in a text of 10 bytes, 3 bytes at 8 do not fit the 2 that are left, and nothing is
// written.
void Text::ReplaceQuietly(std::size_t at, std::string_view part) {
    if (at <= m_text.size() && part.size() <= m_text.size() - at)
        m_text.replace(at, part.size(), part);
}

TextSettings Text::SettingsFor(Vector2 extents) const {
    return {m_font,
            m_size,
            m_style,
            GetColour(),
            m_anchor,
            m_lineSpacing,
            m_isRich,
            m_wraps,
            m_cutsHeight,
            extents,
            GetRectTransform().Pivot(),
            Graphic::PixelsPerUnit()};
}

TextGenerator& Text::LayoutGenerator() {
    return Service<TextGenerator>::Get();
}

// Only extents and scale are compared. A new text, font or style shows here once TextChanged has
// emptied the record.
Vector2 Text::Measure(bool wraps, Measured& known) const {
    TextSettings settings = SettingsFor(wraps ? Vector2(GetRectTransform().Size().x, 0) : Vector2(0));
    if (known.extents != settings.extents || known.pixelsPerUnit != settings.pixelsPerUnit)
        known = {settings.extents, settings.pixelsPerUnit, LayoutGenerator().Measure(m_text, settings)};
    return known.size;
}

float Text::PreferredWidth() const {
    return Measure(false, m_singleLine).x;
}

float Text::PreferredHeight() const {
    return Measure(true, m_wrapped).y;
}

float Text::PreferredSize(Axis axis) const {
    // Whole units: a rectangle of that size must not cut what was measured.
    return std::ceil(axis == Axis::Horizontal ? PreferredWidth() : PreferredHeight());
}

const TextGenerator& Text::Generate() {
    m_generator.Generate(m_text, SettingsFor(GetRectTransform().Size()));
    return m_generator;
}

void Text::FillMesh(VertexList& mesh) {
    AddQuads(mesh, Generate());
}

// Triangles name corners by their place in the whole mesh, hence the count taken before each quad.
// With 8 corners present, a letter adds 8 to 11 and the triangles 8, 9, 10 and 10, 11, 8.
void Text::AddQuads(VertexList& mesh, const TextGenerator& generator) {
    for (const TextQuad& quad : generator.Quads()) {
        const int first = mesh.VertexCount();
        mesh.Add({quad.place.x, quad.place.Top(), 0}, quad.colour, {quad.uv.x, quad.uv.Top()});
        mesh.Add({quad.place.Right(), quad.place.Top(), 0}, quad.colour, {quad.uv.Right(), quad.uv.Top()});
        mesh.Add({quad.place.Right(), quad.place.y, 0}, quad.colour, {quad.uv.Right(), quad.uv.y});
        mesh.Add({quad.place.x, quad.place.y, 0}, quad.colour, {quad.uv.x, quad.uv.y});
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first + 2, first + 3, first);
    }
}

// The corners hold texture coordinates from the atlas as it was at the last generation. Once its
// version or the scale differs, they may point at other glyphs or have the wrong size, so the mesh
// is built again.
void Text::CheckGlyphs() {
    if (m_generator.AtlasVersion() != GlyphAtlas::Version() || m_generator.PixelsPerUnit() != Graphic::PixelsPerUnit())
        MarkVerticesDirty();
}

}
