#pragma once

#include "engine/particles/ParticleRenderer.h"
#include "engine/ui/InterfaceComponent.h"

namespace Ombrin {

// Lifts the renderers of an effect above the canvas that it stands on, and gives them back as they were.
class UIParticleGraphic : public engine::InterfaceComponent {
public:
    // Above the canvas. Counts for what is taken from then on.
    void SetDepth(int depth);
    // All renderers from this object on, but those that have such a component of their own.
    void InitParticleSystem(engine::MaskInteraction mask, const engine::Ref<engine::Object>& root);
    void ResetData();

    void Destroyed() override { ResetData(); }
    static void Fields(engine::FieldList& fields);

private:
    struct Raised {
        engine::Ref<engine::Renderer> renderer;
        int sortingOrder;
    };

    int m_orderInLayer = 0;
    // Pixels of the screen that its shaders may draw on, where both are set.
    engine::Vector3 _leftTop{0}, _rightButtom{0};
    std::vector<Raised> m_rendererList;
};

}
