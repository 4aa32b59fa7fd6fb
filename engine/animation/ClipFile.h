#pragma once

#include "engine/animation/AnimationClip.h"

// How a recorded clip lies in a package, "run.clip"; the packer makes it out of a model's animation. Short ones that
// somebody writes by hand are .data files.
namespace engine {

std::string EncodeClip(const AnimationClip& clip);
// Throws the reason when the bytes are damaged. For any thread.
std::unique_ptr<AnimationClip> DecodeClip(std::string_view bytes);

}
