#pragma once

#include "client/core/base/VessorSingleton.h"
#include "engine/graphics/Mesh.h"

namespace Ombrin {

// Draws the soft spots under all characters at once. Who wants one in a frame adds it in that frame.
class SimpleShadowMgr final : public VessorSingleton<SimpleShadowMgr> {
public:
    // More are not drawn.
    static constexpr std::size_t MostShadows = 1624;

    // `size` is half of its diagonal.
    void AddShadow(engine::Vector3 place, float size);
    void ShowShadow(bool show);

    // Layers whose characters have none.
    bool CanShowShadow(int layer) const { return !m_withoutShadows.Has(layer); }
    void AddDisableLayer(int layer) { m_withoutShadows = m_withoutShadows | engine::LayerMask::Of(layer); }
    void RemoveDisableLayer(int layer) { m_withoutShadows.bits &= ~engine::LayerMask::Of(layer).bits; }
    void RemoveAllDisableLayer() { m_withoutShadows = {}; }

    void LateInFrame() override;

protected:
    void OnInit() override;

private:
    engine::LayerMask m_withoutShadows;
    engine::Ref<engine::Object> m_object;
    engine::Ref<engine::Mesh> m_mesh;
    // Four for each shadow.
    std::vector<engine::Vector3> m_corners;
    // As many as the mesh has triangles for.
    std::size_t m_meshShadows = 0;
};

}
