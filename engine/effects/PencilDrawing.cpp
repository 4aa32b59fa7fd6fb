/*
 * Redraws the picture in a single pass, with the settings packed into the vectors of one shared
 * material. All of them are set again on each call, so several cameras can use the same material
 * with different settings.
 */
#include "engine/effects/PencilDrawing.h"

#include <cmath>

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"

namespace engine {

namespace {

struct PencilMaterial {
    Material material{Shader::Find("Image/PencilDrawing")};
};

}

void PencilDrawing::Apply(const RenderTexture& source, RenderTexture& destination) {
    Material& material = Service<PencilMaterial>::Get().material;
    material.Set("_PencilColour", Vector4(pencilColour));
    material.Set("_BackgroundColour", Vector4(backgroundColour));
    material.Set("_Pencil", Vector4(pencilSize, pencilCorrection, intensity, cornerLoss));
    // A whole number that steps four times a second at speed 1 and starts again after 64 steps. At
    // 20.3 seconds, 81.2 is cut to 81 and wraps to 17. The wrap keeps it small however long the
    // clock runs.
    const auto stroke = static_cast<float>(std::fmod(std::floor(Clock::Time() * animationSpeed * 4), 64));
    material.Set("_Paper", Vector4(fadeToBackground, Clamp01(fadeWithPicture), stroke, 0));
    Graphics::Copy(source, destination, &material);
}

void PencilDrawing::Fields(FieldList& fields) {
    fields.Add("pencilColour", &PencilDrawing::pencilColour);
    fields.Add("pencilSize", &PencilDrawing::pencilSize);
    fields.Add("pencilCorrection", &PencilDrawing::pencilCorrection);
    fields.Add("intensity", &PencilDrawing::intensity);
    fields.Add("animationSpeed", &PencilDrawing::animationSpeed);
    fields.Add("cornerLoss", &PencilDrawing::cornerLoss);
    fields.Add("fadeToBackground", &PencilDrawing::fadeToBackground);
    fields.Add("fadeWithPicture", &PencilDrawing::fadeWithPicture);
    fields.Add("backgroundColour", &PencilDrawing::backgroundColour);
}

}
