#pragma once

#include "engine/effects/PostProfile.h"
#include "engine/graphics/RenderTexture.h"

// The parts of a profile that look at the scene behind the picture, by the depth buffer of the camera that draws.
namespace engine {

// Darker corners, mirrors on the ground and fog: what the profile has of these.
void ApplySurroundings(const PostProfile& profile, const RenderTexture& source, RenderTexture& destination);
void ApplyFocus(const DepthOfField& settings, const RenderTexture& source, RenderTexture& destination);

}
