#pragma once

#include "engine/graphics/Backend.h"

namespace engine {

// The back end in use and what holds for every drawing. Until somebody chooses one it only records: see
// RecordingBackend.
class Graphics {
public:
    // None records again.
    static void Use(std::unique_ptr<Backend> backend);
    static Backend& Now();

    // Values for all shaders, below those of the materials.
    static PropertyBlock& Globals();
    static void SetKeyword(Property keyword, bool isOn);
    static bool HasKeyword(Property keyword);
    // Which variant of the shader is drawn for the material; one more keyword can be on for what it is drawn on.
    static std::uint32_t KeywordsOf(const Shader& shader, const Material& material, std::optional<Property> more = {});

    // Fills the target, or a rectangle of its pixels, with the source. A material gets the source as "_MainTex" and may
    // draw only a part.
    static void Copy(const Texture& source, RenderTexture& target, const Material* material = nullptr,
                     std::optional<Rect> part = {});
    // From 0 to 1 on both axes.
    static const Mesh& UnitQuad();
};

// The picture that players see. Its size is what is drawn; a window of another size stretches it.
class Screen {
public:
    // Of its picture.
    static int Width();
    static int Height();
    // As large as the window, where there is one.
    static Vector2 FullSize();
    static void SetSize(int width, int height);
    // The picture has only this share of its rows and columns.
    static void SetResolution(float share);
    // How often the edge of a pixel is looked at: 1, 2, 4 or 8.
    static int Samples();
    static void SetSamples(int samples);

    // False while the window is minimised or hidden: all goes on, but nothing is drawn that only the screen would show.
    static bool IsSeen();
    static void SetSeen(bool isSeen);

    static RenderTexture& Frame();
    // Of the last frame. False when there is no picture or the file cannot be written.
    static bool SavePng(const std::string& path);
};

}
