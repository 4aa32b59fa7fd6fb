/*
 * Names the settings of each part of a profile for the engine's field lists, and tells whether a
 * profile does anything at all. Each part lists its own values, and the profile lists the parts as
 * whole fields, so a new setting belongs in the list of its part and a new part in the list of the
 * profile. A new part also has to be counted in HasEffect, or a profile with nothing else on is
 * taken to do nothing.
 */
#include "engine/effects/PostProfile.h"

#include "engine/object/Fields.h"

namespace engine {

// The radius counts pixels of the glow picture, whose sides are a quarter of the full ones: 2
// there covers about 8 in the finished picture.
void Bloom::Fields(FieldList& fields) {
    fields.Add("isEnabled", &Bloom::isEnabled);
    fields.Add("threshold", &Bloom::threshold);
    fields.Add("intensity", &Bloom::intensity);
    fields.Add("radius", &Bloom::radius);
}

// Exposure is kept in stops and becomes a factor only when the picture is finished.
void ColourGrading::Fields(FieldList& fields) {
    fields.Add("isEnabled", &ColourGrading::isEnabled);
    fields.Add("exposure", &ColourGrading::exposure);
    fields.Add("contrast", &ColourGrading::contrast);
    fields.Add("saturation", &ColourGrading::saturation);
    fields.Add("filter", &ColourGrading::filter);
}

void AmbientOcclusion::Fields(FieldList& fields) {
    fields.Add("isEnabled", &AmbientOcclusion::isEnabled);
    fields.Add("intensity", &AmbientOcclusion::intensity);
    fields.Add("reach", &AmbientOcclusion::reach);
}

void GroundReflection::Fields(FieldList& fields) {
    fields.Add("isEnabled", &GroundReflection::isEnabled);
    fields.Add("intensity", &GroundReflection::intensity);
    fields.Add("reach", &GroundReflection::reach);
}

void PictureFog::Fields(FieldList& fields) {
    fields.Add("isEnabled", &PictureFog::isEnabled);
    fields.Add("colour", &PictureFog::colour);
    fields.Add("density", &PictureFog::density);
    fields.Add("start", &PictureFog::start);
    fields.Add("hidesSky", &PictureFog::hidesSky);
}

// The range may be 0; ApplyFocus puts a lower bound on it before dividing.
void DepthOfField::Fields(FieldList& fields) {
    fields.Add("isEnabled", &DepthOfField::isEnabled);
    fields.Add("focusDistance", &DepthOfField::focusDistance);
    fields.Add("range", &DepthOfField::range);
}

// The speed works as a rate of approach: at 1, about 63 percent of the way is done after one
// second, whatever the frame rate.
void EyeAdaptation::Fields(FieldList& fields) {
    fields.Add("isEnabled", &EyeAdaptation::isEnabled);
    fields.Add("least", &EyeAdaptation::least);
    fields.Add("most", &EyeAdaptation::most);
    fields.Add("speed", &EyeAdaptation::speed);
}

void MotionTrace::Fields(FieldList& fields) {
    fields.Add("isEnabled", &MotionTrace::isEnabled);
    fields.Add("amount", &MotionTrace::amount);
}

void AntiAliasing::Fields(FieldList& fields) {
    fields.Add("isEnabled", &AntiAliasing::isEnabled);
}

// The picture may be empty even when the part is enabled; Finish then leaves the lookup out.
void ColourLookup::Fields(FieldList& fields) {
    fields.Add("isEnabled", &ColourLookup::isEnabled);
    fields.Add("picture", &ColourLookup::picture);
    fields.Add("part", &ColourLookup::part);
}

void ColourFringes::Fields(FieldList& fields) {
    fields.Add("isEnabled", &ColourFringes::isEnabled);
    fields.Add("intensity", &ColourFringes::intensity);
}

void FilmGrain::Fields(FieldList& fields) {
    fields.Add("isEnabled", &FilmGrain::isEnabled);
    fields.Add("intensity", &FilmGrain::intensity);
}

void Vignette::Fields(FieldList& fields) {
    fields.Add("isEnabled", &Vignette::isEnabled);
    fields.Add("intensity", &Vignette::intensity);
    fields.Add("smoothness", &Vignette::smoothness);
    fields.Add("colour", &Vignette::colour);
}

void Dithering::Fields(FieldList& fields) {
    fields.Add("isEnabled", &Dithering::isEnabled);
}

// The four parts that read depth are counted through NeedsDepth, the other ten here. Only the
// switches are looked at, so an enabled bloom with intensity 0 still counts as an effect.
bool PostProfile::HasEffect() const {
    return NeedsDepth() || bloom.isEnabled || colourGrading.isEnabled || eyeAdaptation.isEnabled ||
           motionTrace.isEnabled || antiAliasing.isEnabled || colourLookup.isEnabled || colourFringes.isEnabled ||
           filmGrain.isEnabled || vignette.isEnabled || dithering.isEnabled;
}

void PostProfile::Fields(FieldList& fields) {
    fields.Add("fog", &PostProfile::fog);
    fields.Add("ambientOcclusion", &PostProfile::ambientOcclusion);
    fields.Add("groundReflection", &PostProfile::groundReflection);
    fields.Add("bloom", &PostProfile::bloom);
    fields.Add("colourGrading", &PostProfile::colourGrading);
    fields.Add("depthOfField", &PostProfile::depthOfField);
    fields.Add("eyeAdaptation", &PostProfile::eyeAdaptation);
    fields.Add("motionTrace", &PostProfile::motionTrace);
    fields.Add("antiAliasing", &PostProfile::antiAliasing);
    fields.Add("colourLookup", &PostProfile::colourLookup);
    fields.Add("colourFringes", &PostProfile::colourFringes);
    fields.Add("filmGrain", &PostProfile::filmGrain);
    fields.Add("vignette", &PostProfile::vignette);
    fields.Add("dithering", &PostProfile::dithering);
}

}
