#pragma once

#include "engine/render/Renderer.h"

namespace engine {

class Painter;

// Drawings that are written down once and done each time when a camera comes by that holds the list. What is gone or
// off by then is left out; without one of its targets the whole list rests.
class CommandList : public Mortal {
public:
    void Clear() {
        m_commands.clear();
        m_targets.clear();
    }
    bool IsEmpty() const { return m_commands.empty(); }

    // Where the following goes; the camera returns to its own target by itself.
    void SetTarget(Ref<RenderTexture> target);
    // In pixels of the target.
    void SetViewport(Rect viewport);
    void ClearTarget(std::optional<Colour> colour, bool clearsDepth);
    void SetMatrices(const Matrix4& view, const Matrix4& projection);
    // With this material in place of its own.
    void Draw(Ref<Renderer> renderer, Ref<Material> material);

    void Play(Painter& painter) const;

private:
    std::vector<std::function<void(Painter&)>> m_commands;
    std::vector<Ref<RenderTexture>> m_targets;
};

}
