#pragma once

#include "engine/graphics/Material.h"
#include "engine/ui/Graphic.h"

namespace Xj::UI {

// Draws a line around the letters or the picture on its object. All outlines of the same width and colour share a
// material, so that they are drawn together.
class Outline : public engine::MeshEffect {
public:
    // The material has those of the start; the mesh follows the width when it is built next.
    engine::Colour OutlineColor{0, 0, 0, 1};
    int OutlineWidth = 1;

    // None without the shader.
    static engine::Ref<engine::Material> GetMaterial(int width, engine::Colour color);

    void ModifyMesh(engine::VertexList& mesh) override;
    void Enabled() override;
    static void Fields(engine::FieldList& fields);

private:
    bool m_inited = false;
};

// Makes each triangle reach further by `width` on all sides, and the texture on it too. The second and third texture
// coordinates keep what was its own part of the texture, and how far that moves in one unit.
void Enlarge(std::span<engine::UiVertex> corners, float width);

}
