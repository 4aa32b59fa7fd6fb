#pragma once

#include "engine/graphics/Shader.h"
#include "engine/object/Object.h"
#include "engine/render/Renderer.h"

namespace engine {
class BoxCollider;
}

namespace Ombrin {

// On the game camera: what stands between it and the player fades.
class CameraCollider : public engine::Component {
public:
    // As long as the camera is away from what it shows.
    void SetColliderSize(float size);
    // All that fades is whole again.
    void Clear();

    void Created() override;
    // Switched off it doesn't hear what leaves.
    void Disabled() override { Clear(); }
    void TriggerEntered(engine::Collider& other) override;
    void TriggerLeft(engine::Collider& other) override;
    static void Fields(engine::FieldList& fields);

private:
    struct Faded {
        // A house and its door may both stand between, each with a collider of its own.
        int count = 0;
        std::vector<engine::Ref<engine::Material>> materials;
        int sortingOrder = 0;
    };

    engine::Ref<engine::Material> FadedCopy(const engine::Ref<engine::Material>& material) const;
    static void Restore(const engine::Ref<engine::Renderer>& renderer, const Faded& faded);

    std::map<engine::Ref<engine::Collider>, std::vector<engine::Ref<engine::Renderer>>> m_between;
    std::map<engine::Ref<engine::Renderer>, Faded> m_faded;
    engine::Ref<engine::BoxCollider> m_collider;
    engine::Ref<engine::Shader> m_replaceShader;
    std::string tShaderName = "Xj/Scene/GradualTransparent";
    float m_miniAlpha = 0.4f;
    // Seconds in which it fades.
    float m_countDownTime = 0;
    float m_distance = 12;
};

}
