#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Frustum.h"
#include "engine/render/Painter.h"

namespace engine {

class ImageEffect;
class Renderer;

// One drawing of one camera. Its hooks come first and may run other passes; then nothing interrupts it any more.
class CameraPass {
public:
    CameraPass(Camera& camera, RenderTexture& target) : m_camera(camera), m_target(target) {}
    void Run();

private:
    // Whether something of that layer can be seen there.
    bool Sees(int layer, const Bounds& bounds) const;
    void FindVisible();
    void Collect();
    void Draw();
    void DrawWithEffects(const std::vector<Ref<ImageEffect>>& effects, Rect viewport);
    void DrawScene(RenderTexture& target, Rect viewport);

    Camera& m_camera;
    RenderTexture& m_target;
    Matrix4 m_view{1}, m_projection{1};
    Vector3 m_eye{0}, m_direction{0};
    Frustum m_frustum{Matrix4(1)};
    std::vector<Ref<Renderer>> m_visible;
    DrawList m_list;
};

}
