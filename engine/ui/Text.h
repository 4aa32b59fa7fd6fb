#pragma once

#include "engine/text/TextGenerator.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace engine {

// Letters in a rectangle. The mesh has four corners a letter, in the order of the text: upper left, upper right, lower
// right, lower left. Blanks, line breaks and marks have none; a <quad> has four with clear texture coordinates.
class Text : public Graphic, public LayoutSource {
public:
    const std::string& GetText() const { return m_text; }
    void SetText(std::string text);
    // Writes over a part without another change being told: for handlers of verticesDirtied.
    void ReplaceQuietly(std::size_t at, std::string_view part);
    Ref<Font> GetFont() const { return m_font ? m_font : Font::BuiltIn(); }
    void SetFont(Ref<Font> font);
    int FontSize() const { return m_size; }
    void SetFontSize(int size) { Change(m_size, size); }
    void SetStyle(FontStyle style) { Change(m_style, style); }
    void SetAnchor(TextAnchor anchor) { Change(m_anchor, anchor); }
    // Whether marks like <b> count.
    bool IsRich() const { return m_isRich; }
    void SetRich(bool isRich) { Change(m_isRich, isRich); }
    void SetWraps(bool wraps) { Change(m_wraps, wraps); }
    void SetCutsHeight(bool cuts) { Change(m_cutsHeight, cuts); }

    // In a single line, and at the present width.
    virtual float PreferredWidth() const;
    virtual float PreferredHeight() const;
    float PreferredSize(Axis axis) const override;

    // What the text is laid out with, for a rectangle of this size.
    TextSettings SettingsFor(Vector2 extents) const;
    // Tells which letter belongs to which character, and what fits. As of the last mesh.
    const TextGenerator& Generator() const { return m_generator; }
    // Lays it out now, for whoever asks before the mesh is built.
    const TextGenerator& Generate();
    // For measuring any text. Its content does not last.
    static TextGenerator& LayoutGenerator();

    Ref<Texture> MainTexture() const override { return GlyphAtlas::GetTexture(); }
    bool WantsWholePixels() const override { return true; }
    void FieldsChanged() override { TextChanged(); }
    static void Fields(FieldList& fields);

protected:
    void FillMesh(VertexList& mesh) override;
    void CheckGlyphs() override;
    static void AddQuads(VertexList& mesh, const TextGenerator& generator);

private:
    template <class T>
    void Change(T& member, T value) {
        if (std::exchange(member, value) != value)
            TextChanged();
    }
    void TextChanged();

    std::string m_text;
    Ref<Font> m_font;
    int m_size = 20;
    FontStyle m_style = FontStyle::Plain;
    TextAnchor m_anchor = TextAnchor::UpperLeft;
    float m_lineSpacing = 1;
    bool m_isRich = true;
    bool m_wraps = true;
    bool m_cutsHeight = true;
    TextGenerator m_generator;

    // Layouts ask often.
    struct Measured {
        Vector2 extents{-1};
        float pixelsPerUnit = 0;
        Vector2 size{0};
    };
    Vector2 Measure(bool wraps, Measured& known) const;
    mutable Measured m_singleLine, m_wrapped;
};

}
