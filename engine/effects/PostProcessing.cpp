/*
 * Takes a camera's picture through the steps its profile switches on: surroundings, focus,
 * measuring the exposure, one finishing pass for everything else, and last the trace of earlier
 * pictures. Steps that change the picture pass it on between two temporary targets. The exposure
 * and the last picture are kept from frame to frame until the effect is disabled. The profile is
 * used unchecked, so HasEffect has to be true before Apply is called.
 */
#include "engine/effects/PostProcessing.h"

#include <cmath>

#include "engine/base/Service.h"
#include "engine/effects/DepthEffects.h"
#include "engine/frame/Clock.h"

namespace engine {

namespace {

struct PostMaterials {
    Material bright{Shader::Find("Image/Bright")};
    Material exposure{Shader::Find("Image/Exposure")};
    Material finish{Shader::Find("Image/Finish")};
};

// What spreads needs no sharp picture.
constexpr int SpreadScale = 4;

}

void PostProcessing::Apply(const RenderTexture& source, RenderTexture& destination) {
    const TargetShape shape{source.Width(), source.Height(), 0, source.Shape().format};
    // Two are enough, since a step reads one and writes the other. With everything on, the picture
    // goes from source to first, second, first and then destination.
    const TemporaryTarget first(shape), second(shape);
    const RenderTexture* picture = &source;
    // Each step reads what the one before has left.
    const auto next = [&]() -> RenderTexture& { return picture == &*first ? *second : *first; };
    if (profile->ChangesSurroundings()) {
        RenderTexture& surrounded = next();
        ApplySurroundings(*profile, *picture, surrounded);
        picture = &surrounded;
    }
    // Comes after the surroundings, so that fog and mirrors get soft along with the scene.
    if (profile->depthOfField.isEnabled) {
        RenderTexture& focused = next();
        ApplyFocus(profile->depthOfField, *picture, focused);
        picture = &focused;
    }
    // Has to run before Finish, which reads the exposure, and measures the picture before bloom
    // and grading change it.
    if (profile->eyeAdaptation.isEnabled)
        Adapt(*picture);
    if (!profile->motionTrace.isEnabled)
        return Finish(*picture, destination);
    RenderTexture& finished = next();
    Finish(*picture, finished);
    m_last.MixInto(finished, destination, profile->motionTrace.amount);
}

void PostProcessing::Adapt(const RenderTexture& source) {
    const EyeAdaptation& settings = profile->eyeAdaptation;
    TargetShape shape = Blur::SmallerShape(source, SpreadScale);
    // The full chain of levels goes down to a single pixel.
    shape.mipMaps = MipMaps::All;
    const TemporaryTarget small(shape);
    Graphics::Copy(source, *small);
    const bool isNew = !m_exposure;
    if (isNew)
        m_exposure = std::make_unique<RenderTexture>(TargetShape{1, 1, 0, TargetFormat::Half});
    Material& material = Service<PostMaterials>::Get().exposure;
    // A new target has no earlier value to start from, so the first step goes all the way. Later
    // ones depend on the time passed, not on the number of frames: at speed 1 a frame of 1/60
    // second gives about 0.017.
    const float part = isNew ? 1 : 1 - std::exp(-settings.speed * Clock::FrameTime());
    material.Set("_Adapting", Vector4(settings.least, settings.most, part, 0));
    Graphics::Copy(*small, *m_exposure, &material);
}

void PostProcessing::Finish(const RenderTexture& source, RenderTexture& destination) const {
    const PostProfile& all = *profile;
    Material& finish = Service<PostMaterials>::Get().finish;
    const TemporaryTarget glow(Blur::SmallerShape(source, SpreadScale));
    if (m_exposure)
        finish.Set("_Exposure", Ref<Texture>(*m_exposure));
    if (all.bloom.isEnabled) {
        Material& bright = Service<PostMaterials>::Get().bright;
        bright.Set("_Threshold", all.bloom.threshold);
        Graphics::Copy(source, *glow, &bright);
        Blur::Soften(*glow, all.bloom.radius, 2);
        finish.Set("_Glow", Ref<Texture>(*glow));
    }
    // Bloom has no keyword; zero intensity is what switches it off.
    finish.Set("_GlowIntensity", all.bloom.isEnabled ? all.bloom.intensity : 0);
    // When grading is off its default values are sent instead: exposure 0, contrast 1 and
    // saturation 1.
    const ColourGrading grading = all.colourGrading.isEnabled ? all.colourGrading : ColourGrading();
    // One stop more doubles the light, one less halves it: 1 gives 2, -1 gives 0.5.
    finish.Set("_Filter", Vector4(grading.filter) * std::exp2(grading.exposure));
    finish.Set("_Contrast", grading.contrast);
    finish.Set("_Saturation", grading.saturation);
    finish.Set("_Lookup", all.colourLookup.picture);
    finish.Set("_LookupPart", all.colourLookup.part);
    finish.Set("_Fringes", all.colourFringes.intensity);
    // The time wraps every ten seconds, 73.4 to 3.4, so that it stays a small number.
    finish.Set("_Grain", Vector4(all.filmGrain.intensity, std::fmod(Clock::Time(), 10), 0, 0));
    finish.Set("_Vignette", Vector4(all.vignette.intensity, all.vignette.smoothness, 0, 0));
    finish.Set("_VignetteColour", Vector4(all.vignette.colour));
    finish.SetKeyword("ADAPTED", all.eyeAdaptation.isEnabled);
    finish.SetKeyword("SMOOTH", all.antiAliasing.isEnabled);
    // A lookup that is enabled but has no picture stays off.
    finish.SetKeyword("LOOKUP", all.colourLookup.isEnabled && all.colourLookup.picture);
    finish.SetKeyword("FRINGES", all.colourFringes.isEnabled);
    finish.SetKeyword("GRAIN", all.filmGrain.isEnabled);
    finish.SetKeyword("VIGNETTE", all.vignette.isEnabled);
    finish.SetKeyword("DITHERING", all.dithering.isEnabled);
    Graphics::Copy(source, destination, &finish);
}

}
