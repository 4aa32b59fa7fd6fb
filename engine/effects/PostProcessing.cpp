#include "engine/effects/PostProcessing.h"

#include <cmath>

#include "engine/base/Service.h"
#include "engine/effects/Blur.h"
#include "engine/render/Camera.h"

namespace engine {

namespace {

struct PostMaterials {
    Material bright{Shader::Find("Image/Bright")};
    Material focus{Shader::Find("Image/DepthOfField")};
    Material finish{Shader::Find("Image/Finish")};
};

// What spreads needs no sharp picture.
constexpr int SpreadScale = 4;

TargetShape SpreadShape(const RenderTexture& source) {
    return {std::max(source.Width() / SpreadScale, 1), std::max(source.Height() / SpreadScale, 1), 0,
            source.Shape().format};
}

void Focus(const DepthOfField& settings, const RenderTexture& source, RenderTexture& destination) {
    const TemporaryTarget soft(SpreadShape(source));
    Graphics::Copy(source, *soft);
    Blur::Soften(*soft, 1.5f, 1);
    Material& material = Service<PostMaterials>::Get().focus;
    const Ref<Camera> camera = Camera::Current();
    material.Set("_Soft", Ref<Texture>(*soft));
    material.Set("_FromClip", Inverse(camera ? camera->Projection() : Matrix4(1)));
    material.Set("_Focus", Vector4(settings.focusDistance, 1 / std::max(settings.range, 1e-3f), 0, 0));
    Graphics::Copy(source, destination, &material);
}

}

bool PostProcessing::HasEffect() const {
    return profile && (profile->bloom.isEnabled || profile->colourGrading.isEnabled || profile->depthOfField.isEnabled);
}

void PostProcessing::Apply(const RenderTexture& source, RenderTexture& destination) {
    PostMaterials& materials = Service<PostMaterials>::Get();
    const RenderTexture* picture = &source;
    const TemporaryTarget focused({source.Width(), source.Height(), 0, source.Shape().format});
    if (profile->depthOfField.isEnabled) {
        Focus(profile->depthOfField, source, *focused);
        picture = &*focused;
    }

    const Bloom& bloom = profile->bloom;
    const TemporaryTarget glow(SpreadShape(source));
    if (bloom.isEnabled) {
        materials.bright.Set("_Threshold", bloom.threshold);
        Graphics::Copy(*picture, *glow, &materials.bright);
        Blur::Soften(*glow, bloom.radius, 2);
        materials.finish.Set("_Glow", Ref<Texture>(*glow));
    }
    materials.finish.Set("_GlowIntensity", bloom.isEnabled ? bloom.intensity : 0);
    const ColourGrading grading = profile->colourGrading.isEnabled ? profile->colourGrading : ColourGrading();
    materials.finish.Set("_Filter", Vector4(grading.filter) * std::exp2(grading.exposure));
    materials.finish.Set("_Contrast", grading.contrast);
    materials.finish.Set("_Saturation", grading.saturation);
    Graphics::Copy(*picture, destination, &materials.finish);
}

void Bloom::Fields(FieldList& fields) {
    fields.Add("isEnabled", &Bloom::isEnabled);
    fields.Add("threshold", &Bloom::threshold);
    fields.Add("intensity", &Bloom::intensity);
    fields.Add("radius", &Bloom::radius);
}

void ColourGrading::Fields(FieldList& fields) {
    fields.Add("isEnabled", &ColourGrading::isEnabled);
    fields.Add("exposure", &ColourGrading::exposure);
    fields.Add("contrast", &ColourGrading::contrast);
    fields.Add("saturation", &ColourGrading::saturation);
    fields.Add("filter", &ColourGrading::filter);
}

void DepthOfField::Fields(FieldList& fields) {
    fields.Add("isEnabled", &DepthOfField::isEnabled);
    fields.Add("focusDistance", &DepthOfField::focusDistance);
    fields.Add("range", &DepthOfField::range);
}

void PostProfile::Fields(FieldList& fields) {
    fields.Add("bloom", &PostProfile::bloom);
    fields.Add("colourGrading", &PostProfile::colourGrading);
    fields.Add("depthOfField", &PostProfile::depthOfField);
}

}
