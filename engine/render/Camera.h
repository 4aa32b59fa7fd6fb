#pragma once

#include "engine/graphics/Graphics.h"
#include "engine/life/Event.h"
#include "engine/object/Object.h"

namespace engine {

class CommandList;
class ImageEffect;

// What a camera does to its target before it draws. Sky clears to the colour where there is no sky.
enum class ClearMode { Sky, Colour, DepthOnly, Nothing };

// Shows what it sees in every frame, on the screen or in a render texture, while it works; or once when asked.
class Camera : public Component {
public:
    // The first working one with the tag "MainCamera"; it can be absent.
    static Ref<Camera> Main();
    // The one that is drawing now.
    static Ref<Camera> Current();
    // The working ones, in the order in which they draw.
    static std::vector<Ref<Camera>> All();

    // Just before it draws, and after it, with its picture.
    Event<Camera&> beforeDrawing;
    Event<Camera&, RenderTexture&> afterDrawing;

    // A lower one draws earlier.
    float order = 0;
    LayerMask layers = LayerMask::All();
    ClearMode clearMode = ClearMode::Sky;
    Colour clearColour{0.19f, 0.3f, 0.47f, 1};
    bool isOrthographic = false;
    // The height of the view, in degrees, and half of it in world units.
    float fieldOfView = 60;
    float orthographicSize = 5;
    float nearPlane = 0.3f, farPlane = 1000;
    // Width by height; 0 takes that of the target.
    float aspect = 0;
    // The part of the target that it fills.
    Rect viewport{0, 0, 1, 1};
    // None is the screen.
    Ref<RenderTexture> target;
    // How far away a layer is still drawn, by number; 0 and what is missing stand for the far plane.
    std::vector<float> cullDistances;
    // Measures these from the camera's place, else along its view.
    bool cullsInSphere = false;
    bool allowsHdr = false;
    bool allowsSamples = true;
    // Leaves out what casts no shadows.
    bool drawsShadowMap = false;
    // Shown by ClearMode::Sky in place of the scene's.
    Ref<Material> sky;
    // Shown in the place of any sky, however the camera clears.
    Ref<Material> backdrop;
    // Runs before the opaque things are drawn.
    std::vector<Ref<CommandList>> commands;

    // Draws all things with one shader. With a tag, only those whose shader has the same value for it.
    void SetReplacement(Ref<Shader> shader, std::string tag = {});

    // World to camera, looking along -z, and camera to clip space, depth -1 to 1. Set ones hold, a view until it is reset.
    Matrix4 View() const;
    Matrix4 Projection() const;
    void SetView(const Matrix4& view) { m_view = view; }
    void SetProjection(const Matrix4& projection) { m_projection = projection; }
    void ResetView() { m_view.reset(); }

    // Once and at once, also while it is disabled or another camera draws. A target holds for this time only.
    void Render(Ref<RenderTexture> once = {});

    // Screen points are pixels of the target from its lower left corner, viewport points run from 0 to 1. Their z is
    // the distance along the view, negative behind the camera, where x and y are mirrored.
    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 WorldToScreen(Vector3 point) const { return ViewportToScreen(WorldToViewport(point)); }
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const { return ViewportToWorld(ScreenToViewport(point)); }
    Vector3 ViewportToScreen(Vector3 point) const;
    Vector3 ScreenToViewport(Vector3 point) const;
    // Starts on the near plane.
    Ray ViewportRay(Vector2 point) const;
    Ray ScreenRay(Vector2 point) const;

    // The part of its target that it fills, in pixels.
    Rect PixelRect() const;

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    friend class CameraPass;

    Rect PixelRectOf(const RenderTexture& drawnTo) const;
    Matrix4 ProjectionFor(const RenderTexture& drawnTo) const;
    RenderTexture& Target() const;

    std::optional<Matrix4> m_view, m_projection;
    Ref<Shader> m_replacement;
    std::string m_replacementTag;
};

}
