/*
 * Draws the effects that read the scene's depth, in one pass for occlusion, ground mirrors and fog
 * and in another for focus. Both may need a smaller, softened copy of the picture first, which is
 * then handed to the last pass as a texture. The materials are shared by all callers and keep
 * their values between calls.
 */
#include "engine/effects/DepthEffects.h"

#include "engine/base/Service.h"
#include "engine/effects/Blur.h"
#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

struct DepthMaterials {
    Material occlusion{Shader::Find("Image/Occlusion")};
    Material surroundings{Shader::Find("Image/Surroundings")};
    Material focus{Shader::Find("Image/DepthOfField")};
};

}

void ApplySurroundings(const PostProfile& profile, const RenderTexture& source, RenderTexture& destination) {
    DepthMaterials& materials = Service<DepthMaterials>::Get();
    Material& material = materials.surroundings;
    // Declared out here and not inside the condition, as the last copy still reads it through the
    // material.
    const TemporaryTarget occluded(Blur::SmallerShape(source, 2));
    if (profile.ambientOcclusion.isEnabled) {
        const AmbientOcclusion& occlusion = profile.ambientOcclusion;
        materials.occlusion.Set("_Occlusion", Vector4(occlusion.reach, occlusion.intensity, 0, 0));
        Graphics::Copy(source, *occluded, &materials.occlusion);
        Blur::Soften(*occluded, 1, 1);
        material.Set("_Occluded", Ref<Texture>(*occluded));
    }
    material.Set("_Mirror", Vector4(profile.groundReflection.intensity, profile.groundReflection.reach, 0, 0));
    const PictureFog& fog = profile.fog;
    material.Set("_Haze", Vector4(fog.colour));
    material.Set("_HazeRange", Vector4(fog.density, fog.start, fog.hidesSky ? 1 : 0, 0));
    // Set both ways on every call: the shared material may still have the switches of another
    // profile.
    material.SetKeyword("OCCLUSION", profile.ambientOcclusion.isEnabled);
    material.SetKeyword("REFLECTION", profile.groundReflection.isEnabled);
    material.SetKeyword("FOG", fog.isEnabled);
    Graphics::Copy(source, destination, &material);
}

void ApplyFocus(const DepthOfField& settings, const RenderTexture& source, RenderTexture& destination) {
    const TemporaryTarget soft(Blur::SmallerShape(source, 4));
    Graphics::Copy(source, *soft);
    Blur::Soften(*soft, 1.5f, 1);
    Material& material = Service<DepthMaterials>::Get().focus;
    material.Set("_Soft", Ref<Texture>(*soft));
    // The range goes in as its inverse, 20 as 0.05. The lower bound turns a range of 0 into 1000
    // instead of a division by zero.
    material.Set("_Focus", Vector4(settings.focusDistance, 1 / std::max(settings.range, 1e-3f), 0, 0));
    Graphics::Copy(source, destination, &material);
}

}
