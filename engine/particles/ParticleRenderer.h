#pragma once

#include "engine/particles/ParticleMesh.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Renderer.h"

namespace engine {

class Canvas;
class RectMask;

// Whether the masks of the interface around it cut it off.
enum class MaskInteraction { None, VisibleInside, VisibleOutside };

// Shows the particles of its object in one drawing. Below a canvas on the screen it is drawn there, among the canvases
// by its sorting order. Particles cast no shadows.
class ParticleRenderer final : public Renderer {
public:
    ParticleLook look;
    MaskInteraction mask = MaskInteraction::None;
    // One that counts in place of those around it.
    Ref<RectMask> maskFrom;

    ParticleRenderer();

    DrawSpace Space() const override;
    // What its system can reach.
    std::optional<Bounds> WorldBounds() const override;
    void Draw(DrawList& list, const Camera* camera) override;
    static void Fields(FieldList& fields);

private:
    // None when it does not stand on one.
    const Canvas* FindCanvas() const;
    // False without a mask.
    bool FollowMasks(const Canvas& canvas);

    ParticleMesh m_mesh;
    // Absent while there is none on the object.
    mutable Ref<ParticleSystem> m_system;
    PropertyBlock m_clip;
};

}
