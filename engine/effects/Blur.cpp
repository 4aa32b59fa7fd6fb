/*
 * Draws blurs and a mix with the last picture by copying between render textures through
 * materials. The materials are shared, so each effect sets its parameters right before it copies.
 */
#include "engine/effects/Blur.h"

#include "engine/base/Service.h"

namespace engine {

namespace {

// Materials that several effects share.
struct BlurMaterials {
    Material soft{Shader::Find("Xj/SimpleBlurEffect")};
    Material radial{Shader::Find("Image/RadialBlur")};
    Material mix{Shader::Find("Image/Mix")};
};

}

TargetShape Blur::SmallerShape(const RenderTexture& picture, int times) {
    const TargetShape& shape = picture.Shape();
    return {std::max(shape.width / times, 1), std::max(shape.height / times, 1), 0, shape.format};
}

void Blur::Soften(RenderTexture& picture, float radius, int rounds) {
    Material& material = Service<BlurMaterials>::Get().soft;
    // Each round draws into a second target and back, so no copy reads the texture it writes, and
    // the result ends up in picture.
    const TemporaryTarget other(SmallerShape(picture, 1));
    for (int i = 0; i < rounds; ++i) {
        material.Set("_BlurRadius", radius);
        Graphics::Copy(picture, *other, &material);
        Graphics::Copy(*other, picture, &material);
    }
}

void Blur::Apply(const RenderTexture& source, RenderTexture& destination) {
    // A quarter of each side leaves about a sixteenth of the pixels to soften.
    const TemporaryTarget small(SmallerShape(source, 4));
    Graphics::Copy(source, *small);
    Soften(*small, size, 2);
    Graphics::Copy(*small, destination);
}

void RadialBlur::Apply(const RenderTexture& source, RenderTexture& destination) {
    Material& material = Service<BlurMaterials>::Get().radial;
    material.Set("_Intensity", intensity);
    material.Set("_Centre", Vector4(centreX, centreY, 0, 0));
    Graphics::Copy(source, destination, &material);
}

void RadialBlur::Fields(FieldList& fields) {
    fields.Add("intensity", &RadialBlur::intensity);
    fields.Add("centreX", &RadialBlur::centreX);
    fields.Add("centreY", &RadialBlur::centreY);
}

void LastPicture::MixInto(const RenderTexture& source, RenderTexture& destination, float amount) {
    const TargetShape shape = Blur::SmallerShape(source, 1);
    // On the first call, or after a change of shape, no last picture fits, so the source takes its
    // place.
    if (!m_last || m_last->Shape() != shape) {
        m_last = std::make_unique<RenderTexture>(shape);
        Graphics::Copy(source, *m_last);
    }
    Material& material = Service<BlurMaterials>::Get().mix;
    material.Set("_Other", Ref<Texture>(*m_last));
    material.Set("_Part", Clamp01(amount) * 0.95f);
    Graphics::Copy(source, destination, &material);
    // Keeps the mixed result and not the source, so earlier pictures carry on into later ones.
    // This has to follow the mixing, which still reads the old picture.
    Graphics::Copy(destination, *m_last);
}

}
