/*
 * Keeps the mesh, material and tint of something drawn on a canvas. Setters mark what is out of
 * date, and RebuildNow later makes it anew, so several changes cost one rebuild. The tint stays
 * apart from the vertices, so a fade needs no new mesh. m_isNew is set whenever the shown result
 * changes.
 */
#include "engine/ui/Graphic.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/ui/Canvas.h"

namespace engine {

namespace {

struct SharedMaterial {
    Material material{Shader::Find("UI/Default")};
};

struct TintFade {
    Ref<Graphic> graphic;
    Colour from, to;
    double start;
    float seconds;
};

struct TintFades {
    std::vector<TintFade> fades;
    PhaseStep step{Phase::Tweens, [this] { Advance(); }};

    void Advance() {
        // Takes out fades that are done or whose graphic is gone. The last step sets the exact
        // target, not a value just beside it. FadeTint lets no length of zero in, so the division
        // holds.
        std::erase_if(fades, [](const TintFade& fade) {
            if (!fade.graphic)
                return true;
            const auto part = static_cast<float>((Clock::UnscaledTime() - fade.start) / fade.seconds);
            fade.graphic->SetTint(part < 1 ? Lerp(fade.from, fade.to, part) : fade.to);
            return part >= 1;
        });
    }
};

}

void Graphic::Fields(FieldList& fields) {
    fields.Add("colour", &Graphic::m_colour);
    fields.Add("material", &Graphic::m_material);
    fields.Add("takesHits", &Graphic::m_takesHits);
}

Ref<Material> Graphic::DefaultMaterial() {
    return Service<SharedMaterial>::Get().material;
}

void Graphic::SetColour(Colour colour) {
    if (std::exchange(m_colour, colour) != colour)
        MarkVerticesDirty();
}

void Graphic::SetMaterial(Ref<Material> material) {
    m_material = std::move(material);
    MarkMaterialDirty();
}

Ref<Texture> Graphic::MainTexture() const {
    const Ref<Texture> own = m_material ? m_material->MainTexture() : Ref<Texture>();
    // White leaves the vertex colour as it is, so a graphic without a picture appears as a plain
    // area.
    return own ? own : Ref<Texture>(Texture2D::White());
}

void Graphic::MarkVerticesDirty() {
    m_areVerticesDirty = true;
    verticesDirtied.Raise();
}

void Graphic::MarkMaterialDirty() {
    m_isMaterialDirty = true;
}

void Graphic::MarkAllDirty() {
    MarkMaterialDirty();
    MarkVerticesDirty();
}

void Graphic::UpdateMaterial() {
    m_shownMaterial = MaterialForRendering();
    m_shownTexture = MainTexture();
    m_isNew = true;
}

void Graphic::SetMesh(VertexList mesh) {
    m_mesh = std::move(mesh);
    m_isNew = true;
}

void Graphic::FillMesh(VertexList& mesh) {
    mesh.AddQuad(PixelAdjustedRect(), {0, 0, 1, 1}, m_colour.To8());
}

void Graphic::RebuildNow() {
    // The flags are cleared before the work, so a mark set during the rebuild is kept for the next
    // one.
    if (std::exchange(m_isMaterialDirty, false))
        Guarded(Describe(), [this] { UpdateMaterial(); });
    if (!std::exchange(m_areVerticesDirty, false))
        return;
    m_mesh.Clear();
    m_isNew = true;
    Guarded(Describe(), [this] { FillMesh(m_mesh); });
    const RectTransform& rect = GetRectTransform();
    // Effects run in the order of the components, each on the mesh that the one before left.
    for (std::size_t i = 0; i < rect.Parts().all.size(); ++i) {
        if (auto* const effect = dynamic_cast<MeshEffect*>(rect.Parts().all[i]))
            Guarded(effect->Describe(), [&] { effect->ModifyMesh(m_mesh); });
    }
}

void Graphic::SetTint(Colour tint) {
    if (std::exchange(m_tint, tint) != tint)
        m_isNew = true;
}

void Graphic::FadeTint(Colour tint, float seconds) {
    auto& fades = Service<TintFades>::Get().fades;
    // An older fade of the same graphic would go on setting its own tint. The new one starts from
    // the present tint, so a fade broken off half way goes on without a jump.
    std::erase_if(fades, [this](const TintFade& fade) { return fade.graphic.Get() == this; });
    if (seconds <= 0 || !IsWorking())
        SetTint(tint);
    else if (tint != m_tint)
        fades.push_back({this, m_tint, tint, Clock::UnscaledTime(), seconds});
}

float Graphic::PixelsPerUnit() const {
    const Canvas* const canvas = FindCanvas();
    return canvas ? canvas->PixelsPerUnit() : 1;
}

void MeshEffect::MarkDirty() {
    if (Graphic* const graphic = GetGraphic())
        graphic->MarkVerticesDirty();
}

}
