#pragma once

#include "engine/animation/AnimationClip.h"

// Reads animations of a glTF 2.0 model. They move the objects that are called like the model's nodes, by their path
// from the animated object. What else the model holds does not count, but for its bones: where the file has any, each
// clip holds all that carry something, also those that it lets stand still, and leaves the others alone.
//
// They are mirrored like the model. All throw the reason when it is broken.

// For "run-loop.glb" and "wave-clip.glb", which have one.
std::unique_ptr<engine::AnimationClip> ReadClip(std::string_view bytes, const std::string& folder);

struct NamedClip {
    std::string name;
    std::unique_ptr<engine::AnimationClip> clip;
};
// For "hero-clips.glb": "run-loop" is the looping clip "run".
std::vector<NamedClip> ReadClips(std::string_view bytes, const std::string& folder);
