#pragma once

#include "engine/animation/AnimationClip.h"

// Reads the animation of a glTF 2.0 model, "run-loop.glb" or "wave-clip.glb", for the package's .clip file. It moves
// the objects that are called like the model's nodes, by their path from the animated object. What else the model holds
// does not count.
//
// It is mirrored like the model. Throws the reason when it is broken.
std::unique_ptr<engine::AnimationClip> ReadClip(std::string_view bytes, const std::string& folder);
