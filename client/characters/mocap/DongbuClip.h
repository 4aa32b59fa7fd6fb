#pragma once

#include "engine/animation/AnimationClip.h"

namespace Ombrin {

// A clip from a motion-capture recording, which may come from another player. Absent when the bytes are not sound.
engine::Ref<engine::AnimationClip> ReadDongbuClip(const std::string& name, std::string_view bytes);

}
