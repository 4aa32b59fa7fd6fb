#pragma once

#include "engine/render/Camera.h"
#include "engine/render/CommandList.h"

namespace Ombrin {

// Beside a camera: lets one figure throw a real shadow into that camera's picture. The figure is drawn once more as the
// light sees it, into a small map that the ground's shaders read.
class ShadowRender final : public engine::Component {
    template <class T>
    using Ref = engine::Ref<T>;
    using Transform = engine::Transform;

public:
    enum class ShadowQuality { Hight, Medium, Low };
    // For a figure that rides, and for one on foot.
    enum class ViewDistance { far, near };

    // How much of the light is taken away.
    float shadowAlpha = 0.35f;
    bool useSoftShadow = false;
    // In degrees.
    engine::Vector3 lightDirection{45, -23, -20};
    // What may throw shadows.
    engine::LayerMask shadowLayers;

    // Whose shadow it is: everything below, but for effects.
    void SetCenterTarget(Ref<Transform> target);
    // Something was put on, or taken off.
    void updateShdowRenders();
    // Without it nothing is looked for, and nothing is drawn.
    bool RenderingActive() const { return m_isActive; }
    void SetRenderingActive(bool isActive);

    void setShadowQuality(ShadowQuality quality);
    void SetViewDistance(ViewDistance distance);
    // For a figure in a panel.
    void setUIShadowQuality(bool onlyUserLayer = true);

    // The light's own parent turns `lightDirection`; without a light it stands still, however the camera turns.
    void OpenShadow(Ref<Transform> target, Ref<Transform> light = {});
    void CloseShadow();
    bool IsOpen() const { return m_map != nullptr; }
    std::size_t CasterCount() const { return m_casters.size(); }
    int MapSize() const { return m_mapSize; }

    void Enabled() override { m_opensLate = true; }
    void LateInFrame() override;
    void Disabled() override { CloseShadow(); }
    static void Fields(engine::FieldList& fields);

private:
    // Half of what the map covers, and how high above the figure it looks from.
    struct View {
        float size, height;
    };
    struct Caster {
        Ref<engine::Renderer> renderer;
        std::unique_ptr<engine::Material> material;
    };

    void Draw(engine::Camera& camera);
    void FindCasters();
    engine::Quaternion LightRotation() const;

    Ref<Transform> m_target, m_light;
    ShadowQuality m_quality = ShadowQuality::Medium;
    ViewDistance m_distance = ViewDistance::near;
    View m_view{2, 1};
    int m_mapSize = 512;
    bool m_opensLate = false;
    bool m_isActive = true;
    // Until then the figure is searched in each frame: what it wears may still be loading.
    double m_searchesUntil = 0;
    std::vector<Caster> m_casters;
    std::unique_ptr<engine::RenderTexture> m_map;
    engine::CommandList m_commands;
    engine::Subscription m_drawing;
};

}
