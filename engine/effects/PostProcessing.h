#pragma once

#include "engine/render/ImageEffect.h"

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

// Soft where things are nearer or farther than the focus.
struct DepthOfField {
    bool isEnabled = false;
    float focusDistance = 10;
    // Until it is as soft as it gets.
    float range = 20;
    static void Fields(FieldList& fields);
};

// The finishing of a picture. Each part can be copied from another profile.
class PostProfile : public Asset {
public:
    Bloom bloom;
    ColourGrading colourGrading;
    DepthOfField depthOfField;

    static void Fields(FieldList& fields);
};

// Finishes its camera's pictures by a profile; without one nothing happens.
class PostProcessing : public ImageEffect {
public:
    Ref<PostProfile> profile;

    void Apply(const RenderTexture& source, RenderTexture& destination) override;
    bool HasEffect() const override;
    bool NeedsDepth() const override { return profile && profile->depthOfField.isEnabled; }
    static void Fields(FieldList& fields) { fields.Add("profile", &PostProcessing::profile); }
};

}
