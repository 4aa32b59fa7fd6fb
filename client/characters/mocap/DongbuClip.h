#pragma once

#include "engine/animation/AnimationClip.h"

namespace Ombrin {

// A clip from a motion-capture recording, which may come from another player. Always absent for now: the
// format is not read yet.
engine::Ref<engine::AnimationClip> ReadDongbuClip(const std::string& name, std::string_view bytes);

}
