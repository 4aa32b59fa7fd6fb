#pragma once

#include "engine/graphics/Graphics.h"
#include "engine/object/Object.h"

namespace engine {

// On a camera's object: changes the picture once the camera has drawn it. Several work in the order of the components.
class ImageEffect : public Component {
public:
    // Fills the whole destination.
    virtual void Apply(const RenderTexture& source, RenderTexture& destination) = 0;
    // False skips it in this frame.
    virtual bool HasEffect() const { return true; }
    // Shaders then find what depth.lines lists: how far each pixel is, and how the camera looks.
    virtual bool NeedsDepth() const { return false; }
};

}
