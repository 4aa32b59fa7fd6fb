/*
 * Raises the sorting orders of the renderers under an object by the canvas order plus a depth, and
 * sets their mask and clip area. The old orders are kept in m_rendererList, from which ResetData
 * restores them. SetDepth only stores the sum, so it has to come before InitParticleSystem.
 */
#include "client/ui/framework/widgets/effects/UIParticleGraphic.h"

#include "engine/graphics/Graphics.h"
#include "engine/ui/Canvas.h"

namespace Ombrin {

using engine::MaskInteraction;
using engine::ParticleRenderer;
using engine::Ref;
using engine::Renderer;
using engine::Screen;

void UIParticleGraphic::Fields(engine::FieldList& fields) {
    fields.Add("_leftTop", &UIParticleGraphic::_leftTop);
    fields.Add("_rightButtom", &UIParticleGraphic::_rightButtom);
}

void UIParticleGraphic::SetDepth(int depth) {
    const engine::Canvas* const canvas = FindCanvas();
    m_orderInLayer = depth + (canvas ? canvas->SortingOrder() : 0);
}

void UIParticleGraphic::InitParticleSystem(MaskInteraction mask, const Ref<engine::Object>& root) {
    ResetData();
    if (!root)
        return;
    // Pixels become parts of the screen: 960 on a width of 1920 gives 0.5. Corners left at zero
    // mean no clipping.
    const engine::Vector4 clip(
        _leftTop.x / static_cast<float>(Screen::Width()), _leftTop.y / static_cast<float>(Screen::Height()),
        _rightButtom.x / static_cast<float>(Screen::Width()), _rightButtom.y / static_cast<float>(Screen::Height()));
    for (const Ref<Renderer>& renderer : root->GetComponentsInChildren<Renderer>(engine::Search::WithInactive)) {
        const Ref<UIParticleGraphic> owner = renderer->GetComponent<UIParticleGraphic>();
        if ((owner && owner != this) || renderer->GetComponent<engine::Canvas>())
            continue;
        m_rendererList.push_back({renderer, renderer->SortingOrder()});
        // An order of 3 with depth 10 on a canvas of order 100 becomes 113.
        renderer->SetSortingOrder(renderer->SortingOrder() + m_orderInLayer);
        if (clip != engine::Vector4(0))
            renderer->Overrides().Set("_MyClip", clip);
        if (auto* const particles = dynamic_cast<ParticleRenderer*>(renderer.Get()))
            particles->mask = mask;
    }
}

void UIParticleGraphic::ResetData() {
    for (const auto& [renderer, sortingOrder] : std::exchange(m_rendererList, {})) {
        // The effect may have been destroyed in the meantime. Of the others only the order was
        // remembered; the mask becomes None whatever it was.
        if (!renderer)
            continue;
        renderer->SetSortingOrder(sortingOrder);
        if (auto* const particles = dynamic_cast<ParticleRenderer*>(renderer.Get()))
            particles->mask = MaskInteraction::None;
    }
}

}
