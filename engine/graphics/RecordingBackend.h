#pragma once

#include "engine/graphics/Backend.h"

namespace engine {

// Draws nothing and keeps what would be drawn in a frame, for tests and for runs without a picture.
class RecordingBackend final : public Backend {
public:
    struct Drawn {
        std::string target;
        Rect viewport;
        std::string mesh;
        int subMesh = 0;
        std::size_t indexCount = 0;
        std::string shader;
        std::vector<std::string> keywords;
        std::vector<Matrix4> places;
        bool isMirrored = false;
        // As the shader would read it.
        template <class T>
        T Get(Property name, T fallback = {}) const {
            for (const PropertyBlock& block : values) {
                if (block.Find(name))
                    return block.Get<T>(name, std::move(fallback));
            }
            return fallback;
        }
        std::vector<PropertyBlock> values;
    };
    struct Cleared {
        std::string target;
        std::optional<Colour> colour;
        bool clearsDepth = false;
        // How many drawings came before it.
        std::size_t drawn = 0;
    };

    // Makes one the back end in use.
    static RecordingBackend& Use();

    // Of the frame that runs, or of the last one between frames.
    const std::vector<Drawn>& Draws() const { return m_draws; }
    const std::vector<Cleared>& Clears() const { return m_clears; }
    void Forget();
    // Counts only: for measuring what lies before the back end.
    void KeepNothing() { m_keepsDraws = false; }
    // As if the graphics card had no memory left.
    void RefuseTargets(bool refuses) { m_refusesTargets = refuses; }

    std::string DeviceName() const override { return "none"; }
    bool Create(RenderTexture& texture) override;
    bool Exists(const RenderTexture& texture) const override { return static_cast<bool>(texture.Gpu()); }
    void SetTarget(RenderTexture& target, Rect viewport) override;
    void Clear(std::optional<Colour> colour, bool clearsDepth) override;
    void Draw(const DrawCall& call) override;
    // The colour that the target was last cleared with.
    std::optional<Picture> ReadPixels(const RenderTexture& texture, Rect part) override;
    void Show(RenderTexture&) override;

private:
    void BeginFrame();

    std::vector<Drawn> m_draws;
    std::vector<Cleared> m_clears;
    std::size_t m_drawCount = 0;
    Ref<RenderTexture> m_target;
    Rect m_viewport;
    bool m_isFrameDone = false;
    bool m_keepsDraws = true;
    bool m_refusesTargets = false;
};

}
