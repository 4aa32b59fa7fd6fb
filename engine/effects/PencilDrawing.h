#pragma once

#include "engine/render/ImageEffect.h"

namespace engine {

// Turns the picture into a drawing on paper.
class PencilDrawing : public ImageEffect {
public:
    Colour pencilColour{0, 0, 0, 1};
    // How far apart the two sides of an edge are looked at, as a part of the picture.
    float pencilSize = 0.0005f;
    // How strong a faint edge is drawn.
    float pencilCorrection = 0.35f;
    float intensity = 1;
    // How often a second the hand starts anew.
    float animationSpeed = 1;
    // How much of the drawing the corners lose.
    float cornerLoss = 0.35f;
    // From the grain of the paper to the plain background colour.
    float fadeToBackground = 0.2f;
    // 0 is the picture as it was, 1 the drawing alone.
    float fadeWithPicture = 1;
    Colour backgroundColour{1, 1, 1, 1};

    void Apply(const RenderTexture& source, RenderTexture& destination) override;
    bool HasEffect() const override { return fadeWithPicture > 0; }
    static void Fields(FieldList& fields);
};

}
