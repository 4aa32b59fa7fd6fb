/*
 * Stands in for a graphics card by writing down clears and draw calls. SetTarget chooses the
 * target and viewport that later calls are recorded with. Show only marks the frame as done; the
 * lists are emptied when the next frame starts, so they can be read in between. A target's memory
 * is a single colour, which Clear sets and ReadPixels gives back.
 */
#include "engine/graphics/RecordingBackend.h"

#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

struct RecordedTarget : GpuPart {
    Colour colour{0, 0, 0, 0};
};

}

RecordingBackend& RecordingBackend::Use() {
    auto made = std::make_unique<RecordingBackend>();
    RecordingBackend& backend = *made;
    Graphics::Use(std::move(made));
    return backend;
}

// Leaves the target and viewport as they are, so drawing can go on without another SetTarget.
void RecordingBackend::Forget() {
    m_draws.clear();
    m_clears.clear();
    m_drawCount = 0;
}

void RecordingBackend::BeginFrame() {
    if (std::exchange(m_isFrameDone, false))
        Forget();
}

bool RecordingBackend::Create(RenderTexture& texture) {
    if (m_refusesTargets || texture.Width() <= 0 || texture.Height() <= 0)
        return false;
    // Memory that is there is kept, since SetTarget comes through here each time and must not lose
    // the colour.
    if (!texture.Gpu())
        texture.Gpu().Fill(std::make_unique<RecordedTarget>());
    return true;
}

void RecordingBackend::SetTarget(RenderTexture& target, Rect viewport) {
    BeginFrame();
    Create(target);
    m_target = target;
    m_viewport = viewport;
}

void RecordingBackend::Clear(std::optional<Colour> colour, bool clearsDepth) {
    if (!m_target)
        return;
    // Clearing depth alone leaves the colour as it was.
    if (auto* const recorded = m_target->Gpu().As<RecordedTarget>(); recorded && colour)
        recorded->colour = *colour;
    if (m_keepsDraws)
        m_clears.push_back({m_target->Name(), colour, clearsDepth, m_drawCount});
}

void RecordingBackend::Draw(const DrawCall& call) {
    // Counted before the check below, so the count goes on after KeepNothing.
    ++m_drawCount;
    if (!m_keepsDraws || !m_target)
        return;
    Drawn drawn;
    drawn.target = m_target->Name();
    drawn.viewport = m_viewport;
    drawn.mesh = call.mesh.Name();
    drawn.subMesh = call.subMesh;
    drawn.indexCount = call.mesh.Part(call.subMesh).At(call.detail).size();
    drawn.shader = call.shader.Name();
    // The lowest bit belongs to the first keyword: 5 with the keywords A, B, C records A and C.
    std::uint32_t bits = call.keywords;
    for (const Property keyword : call.shader.Keywords()) {
        if (bits & 1)
            drawn.keywords.push_back(keyword.Name());
        bits >>= 1;
    }
    drawn.places.assign(call.places.begin(), call.places.end());
    drawn.isMirrored = call.isMirrored;
    // Copied, so later changes to a block don't alter the record. Get takes the first block that
    // has the name, so the shader's defaults must come last.
    for (const PropertyBlock* const block : call.values)
        drawn.values.push_back(*block);
    drawn.values.push_back(call.shader.Defaults());
    m_draws.push_back(std::move(drawn));
}

void RecordingBackend::Show(RenderTexture&) {
    // Nothing was drawn since the last frame.
    BeginFrame();
    m_isFrameDone = true;
}

std::optional<Picture> RecordingBackend::ReadPixels(const RenderTexture& texture, Rect part) {
    const auto* const recorded = texture.Gpu().As<RecordedTarget>();
    if (!recorded)
        return std::nullopt;
    return Picture(static_cast<int>(part.width), static_cast<int>(part.height), recorded->colour.To8());
}

}
