#pragma once

#include "engine/animation/AnimationClip.h"

namespace Ombrin {

struct Motion;

// A clip from a motion-capture recording, which may come from another player; none, with a warning, when it is no
// proper one. For any thread: a long one takes its time.
std::unique_ptr<engine::AnimationClip> ReadDongbuClip(const std::string& name, std::string_view bytes);

// None for a motion without frames. The clip is for the figure whose topmost bone is the motion's first one.
std::unique_ptr<engine::AnimationClip> MakeClip(const Motion& motion);

}
