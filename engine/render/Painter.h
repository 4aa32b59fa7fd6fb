#pragma once

#include "engine/render/DrawList.h"

namespace engine {

class LightSets;

// Draws items into a target as a camera sees them. Cameras use one for their pass, command lists play themselves on it.
class Painter {
public:
    Painter(LightSets& lights, RenderTexture& target, Rect viewport);

    // In pixels.
    void SetTarget(RenderTexture& target, Rect viewport);
    void SetTarget(RenderTexture& target) { SetTarget(target, WholeOf(target)); }
    void SetViewport(Rect viewport) { SetTarget(*m_target, viewport); }
    void Clear(std::optional<Colour> colour, bool clearsDepth);
    void SetMatrices(const Matrix4& view, const Matrix4& projection);
    // From now on all is drawn with this shader. With a tag, only what has the same value for it.
    void Replace(Ref<Shader> shader, std::string tag);

    // A material replaces that of the item.
    void Draw(const DrawList& list, const DrawList::Item& item, const Material* material = nullptr);

    static Rect WholeOf(const RenderTexture& target);

private:
    std::size_t DetailOf(const DrawList& list, const DrawList::Item& item) const;

    LightSets& m_lights;
    RenderTexture* m_target;
    // Of the viewport, in pixels.
    float m_height = 0;
    Matrix4 m_projection{1}, m_viewProjection{1};
    PropertyBlock m_camera;
    bool m_isMirrored = false;
    Ref<Shader> m_replacement;
    std::string m_replacementTag;
};

}
