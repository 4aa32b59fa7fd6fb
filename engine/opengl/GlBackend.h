/*
 * Declares the OpenGL backend, which draws into one target at a time and remembers what it set
 * last. An absent or null record means unknown, so the next use sets everything again.
 */
#pragma once

#include "engine/opengl/GlParts.h"
#include "engine/opengl/OpenGl.h"

namespace engine {

class GlBackend final : public Backend {
public:
    explicit GlBackend(std::unique_ptr<GlContext> context);
    ~GlBackend() override;

    std::string DeviceName() const override { return m_deviceName; }
    void Begin() override;
    bool Create(RenderTexture& texture) override;
    bool Exists(const RenderTexture& texture) const override;
    void SetTarget(RenderTexture& target, Rect viewport) override;
    void Clear(std::optional<Colour> colour, bool clearsDepth) override;
    void Draw(const DrawCall& call) override;
    std::optional<Picture> ReadPixels(const RenderTexture& texture, Rect part) override;
    void Show(RenderTexture& frame) override;

private:
    GlTarget* TargetOf(const RenderTexture& texture) const;
    void BindTarget();
    void UseState(const DrawState& state, bool isMirrored);
    void UseVariant(GlVariant& variant, const DrawCall& call);
    void SetValue(const GlUniform& uniform, const PropertyValue* value);
    void BindTexture(const GlUniform& uniform, Texture* texture);
    void SetPlaces(const DrawCall& call);
    void ResetPlaces(const DrawCall& call);

    std::unique_ptr<GlContext> m_context;
    std::string m_deviceName;
    // Shared with the parts made for this context. They know their context by the pointer, and the
    // value turns false when the backend goes.
    std::shared_ptr<bool> m_life = std::make_shared<bool>(true);
    // Bound now; absent when something else may have been bound meanwhile.
    Ref<RenderTexture> m_target;
    Rect m_viewport;
    // Absent at first and after a depth clear.
    std::optional<DrawState> m_state;
    std::optional<bool> m_isMirrored;
    // Not owned: it points into a GlProgram. BindTarget clears it, so the first draw afterwards
    // binds its textures anew.
    GlVariant* m_variant = nullptr;
    GLuint m_instances = 0;
    // Told once; it would come with each frame.
    bool m_hasRefused = false;
};

}
