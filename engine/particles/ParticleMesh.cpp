/*
 * Turns the particles of a system into one mesh, anew at each Build. Pictures become quads that
 * face the viewer, stretch along the flight or lie level; solid particles become copies of a mesh.
 * Both ways append to the same lists, which Build empties first and hands to the mesh last. The
 * viewer's directions have to be in the space of the particles.
 */
#include "engine/particles/ParticleMesh.h"

#include <cmath>

namespace engine {

void ParticleLook::Fields(FieldList& fields) {
    // The names stand in the order of the values of Form.
    fields.Add("form", &ParticleLook::form, {"flat", "stretched", "lying", "solid"});
    fields.Add("stretch", &ParticleLook::stretch);
    fields.Add("mesh", &ParticleLook::mesh);
}

ParticleMesh::ParticleMesh() {
    m_mesh.MarkDynamic();
}

void ParticleMesh::Build(std::span<const Particle> particles, const ParticleLook& look, const PictureSheet& sheet,
                         const Viewer& viewer) {
    const bool isSolid = look.form == ParticleLook::Form::Solid;
    m_corners.clear();
    m_normals.clear();
    m_uvs.clear();
    m_colours.clear();
    m_indices.clear();
    // Pictures get no normals, so that list stays empty for them. A solid look without a mesh
    // gives an empty mesh.
    if (!isSolid)
        AddPictures(particles, look, sheet, viewer);
    else if (look.mesh)
        AddSolids(particles, *look.mesh);
    m_mesh.SetPositions(m_corners);
    m_mesh.SetNormals(m_normals);
    m_mesh.SetUvs(0, m_uvs);
    m_mesh.SetColours(m_colours);
    m_mesh.SetIndices(0, m_indices);
}

void ParticleMesh::AddPictures(std::span<const Particle> particles, const ParticleLook& look, const PictureSheet& sheet,
                               const Viewer& viewer) {
    // At least one column and row, as both are divisors here and below.
    const int columns = std::max(sheet.columns, 1);
    const Vector2 part(1 / static_cast<float>(columns), 1 / static_cast<float>(std::max(sheet.rows, 1)));
    const bool isLying = look.form == ParticleLook::Form::Lying;
    const Vector3 right = isLying ? Right : viewer.right, up = isLying ? Forward : viewer.up;
    for (const Particle& particle : particles) {
        const float half = particle.size / 2;
        // Half the width and half the height of the quad, as vectors from its middle.
        Vector3 across = right * half, along = up * half;
        const float speed = look.form == ParticleLook::Form::Stretched ? Length(particle.velocity) : 0;
        // One that hardly moves has no usable direction, and is drawn like a flat one, with its
        // turn. A moving one ignores its turn.
        if (speed > 1e-4f) {
            const Vector3 way = particle.velocity / speed;
            // Flying straight towards the viewer or away leaves no side, so the viewer's right
            // takes its place.
            const Vector3 side = Normalized(Cross(way, viewer.forward));
            across = (side == Vector3(0) ? right : side) * half;
            // The full length is the size plus the way flown in the stretch time: size 1, speed 10
            // and stretch 0.05 give 0.5 + 0.25 to each end, 1.5 in all.
            along = way * (half + speed * look.stretch / 2);
        } else if (particle.turn != 0) {
            const float angle = particle.turn * DegreesToRadians;
            const float sine = std::sin(angle) * half, cosine = std::cos(angle) * half;
            across = right * cosine + up * sine;
            along = up * cosine - right * sine;
        }
        const auto first = static_cast<std::uint32_t>(m_corners.size());
        const Vector3 place = particle.place;
        m_corners.insert(m_corners.end(), {place - across - along, place - across + along, place + across + along,
                                           place + across - along});
        // Rows count from the top, while v grows upwards. Picture 5 of 4 columns and 2 rows is in
        // column 1 of row 1: u from 0.25 to 0.5, v from 0 to 0.5.
        const float left = static_cast<float>(particle.picture % columns) * part.x;
        const float top = 1 - static_cast<float>(particle.picture / columns) * part.y;
        m_uvs.insert(m_uvs.end(), {{left, top - part.y, 0, 0},
                                   {left, top, 0, 0},
                                   {left + part.x, top, 0, 0},
                                   {left + part.x, top - part.y, 0, 0}});
        m_colours.insert(m_colours.end(), 4, particle.colour.To8());
        // Two triangles over the corners lower left, upper left, upper right and lower right;
        // first moves them past the quads before.
        m_indices.insert(m_indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    }
}

void ParticleMesh::AddSolids(std::span<const Particle> particles, const Mesh& solid) {
    for (const Particle& particle : particles) {
        const auto first = static_cast<std::uint32_t>(m_corners.size());
        const Quaternion turn = AngleAxis(particle.turn, particle.axis);
        for (const Vector3 corner : solid.Positions())
            m_corners.push_back(particle.place + turn * corner * particle.size);
        // Size is the same in all directions, so normals need only the turn.
        for (const Vector3 normal : solid.Normals())
            m_normals.push_back(turn * normal);
        m_uvs.insert(m_uvs.end(), solid.Uvs().begin(), solid.Uvs().end());
        for (int i = 0; i < solid.VertexCount(); ++i) {
            const auto index = static_cast<std::size_t>(i);
            m_colours.push_back(
                (particle.colour * (solid.Colours().empty() ? Colour() : Colour(solid.Colours()[index]))).To8());
        }
        // All parts of the solid end up in part 0, drawn with one material. Its indices count from
        // its own first vertex, so the second copy of a mesh with 24 vertices adds 24.
        for (int i = 0; i < solid.SubMeshCount(); ++i) {
            for (const std::uint32_t index : solid.Part(i).indices)
                m_indices.push_back(first + index);
        }
    }
}

}
