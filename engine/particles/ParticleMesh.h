#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/particles/ParticleSystem.h"

namespace engine {

struct ParticleLook {
    enum class Form {
        Flat,      // its picture turns to the eye
        Stretched, // and is drawn out along its flight
        Lying,     // level, seen from above
        Solid,     // a mesh
    };

    Form form = Form::Flat;
    // How long a stretched one is: the way of so many seconds, beside its own size.
    float stretch = 0.05f;
    // A solid one turns about its way up.
    Ref<Mesh> mesh;

    static void Fields(FieldList& fields);
};

// Where the viewer is, as the mesh has it.
struct Viewer {
    Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
};

// All particles of a system as one mesh, in their space.
class ParticleMesh {
public:
    ParticleMesh();

    void Build(std::span<const Particle> particles, const ParticleLook& look, const PictureSheet& sheet,
               const Viewer& viewer);
    const Mesh& GetMesh() const { return m_mesh; }

private:
    void AddPictures(std::span<const Particle> particles, const ParticleLook& look, const PictureSheet& sheet,
                     const Viewer& viewer);
    void AddSolids(std::span<const Particle> particles, const Mesh& solid);

    Mesh m_mesh;
    // Kept, so that a frame allocates nothing.
    std::vector<Vector3> m_corners, m_normals;
    std::vector<Vector4> m_uvs;
    std::vector<Colour8> m_colours;
    std::vector<std::uint32_t> m_indices;
};

}
