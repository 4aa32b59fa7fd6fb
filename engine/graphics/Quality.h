#pragma once

namespace engine {

class Shader;

// How much the machine does for the picture. How often the edges of pixels are looked at is up to the Screen.
class Quality {
public:
    // From 0, which costs least, to Highest. What each one means stands in Quality.cpp.
    static constexpr int Highest = 5;
    static int Level();
    static void SetLevel(int level);

    // 1 works the first directional light out at each pixel, so that shadows can fall; 0 does it at the corners, like
    // the other lights, which costs less. A new level sets it.
    static int PixelLights();
    static void SetPixelLights(int count);

    // A shader that says it needs more detail than this is drawn as its simpler one.
    static int ShaderDetail();
    static void SetShaderDetail(int most);
    static const Shader& ForDetail(const Shader& shader);

    // 1 to 3: which of the keywords TIER1 to TIER3 is on for all shaders.
    static void SetTier(int tier);
};

}
