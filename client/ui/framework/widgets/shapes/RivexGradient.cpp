/*
 * Replaces the vertex colours of a finished mesh by a blend of two colours, chosen by each
 * vertex's place in its letter or its height in the whole mesh.
 */
#include "client/ui/framework/widgets/shapes/RivexGradient.h"

#include "engine/ui/Text.h"

namespace Ombrin {

using engine::Colour8;

namespace {

Colour8 Mix(Colour8 bottom, Colour8 top, float part) {
    // The difference is an int and may be negative, so it blends both ways: from 200 to 100 at
    // 0.25 gives 175.
    const auto mix = [part](std::uint8_t from, std::uint8_t to) {
        return static_cast<std::uint8_t>(from + static_cast<float>(to - from) * part);
    };
    return {mix(bottom.r, top.r), mix(bottom.g, top.g), mix(bottom.b, top.b), mix(bottom.a, top.a)};
}

}

void RivexGradient::Fields(engine::FieldList& fields) {
    fields.Add("m_TopColor", &RivexGradient::m_TopColor);
    fields.Add("m_BottomColor", &RivexGradient::m_BottomColor);
    fields.Add("m_UseTextAlpha", &RivexGradient::m_UseTextAlpha);
    fields.Add("m_LineByLine", &RivexGradient::m_LineByLine);
}

void RivexGradient::ModifyMesh(engine::VertexList& mesh) {
    if (mesh.VertexCount() == 0)
        return;
    // Written into the fields themselves, which keep this alpha afterwards.
    if (const auto* const text = dynamic_cast<const engine::Text*>(GetGraphic()); text && m_UseTextAlpha)
        m_TopColor.a = m_BottomColor.a = text->GetColour().a;
    const Colour8 top = m_TopColor.To8(), bottom = m_BottomColor.To8();
    const auto [lowest, highest] = std::minmax_element(mesh.Positions().begin(), mesh.Positions().end(),
                                                       [](engine::Vector3 a, engine::Vector3 b) { return a.y < b.y; });
    const float minY = lowest->y, maxY = highest->y;
    // Line by line relies on four corners a letter: `i & 2` is zero for corners 0 and 1, set for 2
    // and 3, and zero again for 4 and 5.
    for (int i = 0; i < mesh.VertexCount(); ++i) {
        engine::UiVertex corner = mesh.Get(i);
        // The first two corners of a letter are the upper ones.
        const float part = m_LineByLine ? (i & 2 ? 0.0f : 1.0f) : engine::InverseLerp(minY, maxY, corner.position.y);
        corner.colour = Mix(bottom, top, part);
        mesh.Set(i, corner);
    }
}

}
