#pragma once

#include "engine/animation/AnimationClip.h"

namespace Ombrin {

struct Motion;

// A clip from a motion-capture recording, which may come from another player; absent, with a warning, when it is no
// proper one.
engine::Ref<engine::AnimationClip> ReadDongbuClip(const std::string& name, std::string_view bytes);

// Absent for a motion without frames. The clip is for the figure whose topmost bone is the motion's first one.
engine::Ref<engine::AnimationClip> MakeClip(const Motion& motion);

}
