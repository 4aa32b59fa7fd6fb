#pragma once

#include "engine/graphics/Texture.h"

namespace engine {

// Light that spills over the edges of what is brighter than the threshold.
struct Bloom {
    bool isEnabled = false;
    float threshold = 0.9f, intensity = 0.5f, radius = 2;
    static void Fields(FieldList& fields);
};

struct ColourGrading {
    bool isEnabled = false;
    // In stops; then around a middle grey; 0 is without colour.
    float exposure = 0, contrast = 1, saturation = 1;
    Colour filter{};
    static void Fields(FieldList& fields);
};

// Less light in corners and where things meet.
struct AmbientOcclusion {
    bool isEnabled = false;
    // From 0 to 1, and how far away things darken each other.
    float intensity = 0.8f, reach = 0.6f;
    static void Fields(FieldList& fields);
};

// Level ground mirrors what stands on it, as after rain.
struct GroundReflection {
    bool isEnabled = false;
    float intensity = 0.6f;
    // How far away a thing is still mirrored.
    float reach = 20;
    static void Fields(FieldList& fields);
};

// Lies over the finished scene, also over the sky, beside the fog of the scene's environment.
struct PictureFog {
    bool isEnabled = false;
    Colour colour{0.5f, 0.5f, 0.5f, 1};
    float density = 0.01f, start = 0;
    bool hidesSky = false;
    static void Fields(FieldList& fields);
};

// Soft where things are nearer or farther than the focus.
struct DepthOfField {
    bool isEnabled = false;
    float focusDistance = 10;
    // Until it is as soft as it gets.
    float range = 20;
    static void Fields(FieldList& fields);
};

// Dark scenes slowly get brighter and bright ones darker, as an eye gets used to them.
struct EyeAdaptation {
    bool isEnabled = false;
    float least = 0.5f, most = 2;
    // Per second: how soon it is there.
    float speed = 1;
    static void Fields(FieldList& fields);
};

// Leaves a part of the last pictures, from 0 to 1, in the new one.
struct MotionTrace {
    bool isEnabled = false;
    float amount = 0.5f;
    static void Fields(FieldList& fields);
};

// Softens the steps of slanted edges.
struct AntiAliasing {
    bool isEnabled = false;
    static void Fields(FieldList& fields);
};

// Each colour is looked up in a picture: n squares of n by n pixels side by side, for blue from left to right. In each
// of them red grows to the right and green upwards.
struct ColourLookup {
    bool isEnabled = false;
    Ref<Texture> picture;
    float part = 1;
    static void Fields(FieldList& fields);
};

// Colours part towards the corners, as in a cheap lens.
struct ColourFringes {
    bool isEnabled = false;
    float intensity = 0.5f;
    static void Fields(FieldList& fields);
};

struct FilmGrain {
    bool isEnabled = false;
    float intensity = 0.5f;
    static void Fields(FieldList& fields);
};

// Darkens the corners, or gives them another colour.
struct Vignette {
    bool isEnabled = false;
    float intensity = 0.5f, smoothness = 1;
    Colour colour{0, 0, 0, 1};
    static void Fields(FieldList& fields);
};

// Hides the steps in skies and other slow changes of colour.
struct Dithering {
    bool isEnabled = false;
    static void Fields(FieldList& fields);
};

// The finishing of a picture. Each part can be copied from another profile.
class PostProfile : public Asset {
public:
    PictureFog fog;
    AmbientOcclusion ambientOcclusion;
    GroundReflection groundReflection;
    Bloom bloom;
    ColourGrading colourGrading;
    DepthOfField depthOfField;
    EyeAdaptation eyeAdaptation;
    MotionTrace motionTrace;
    AntiAliasing antiAliasing;
    ColourLookup colourLookup;
    ColourFringes colourFringes;
    FilmGrain filmGrain;
    Vignette vignette;
    Dithering dithering;

    // Whether anything is switched on, and anything that looks at the depth buffer.
    bool HasEffect() const;
    bool NeedsDepth() const { return ChangesSurroundings() || depthOfField.isEnabled; }
    bool ChangesSurroundings() const {
        return fog.isEnabled || ambientOcclusion.isEnabled || groundReflection.isEnabled;
    }

    static void Fields(FieldList& fields);
};

}
