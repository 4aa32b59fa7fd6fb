#pragma once

#include "engine/base/Setting.h"

namespace Ombrin {

// What the player hears of a scene: its own music, another one in its place, or none. One that is not on the device yet
// begins when it has come, unless it was changed meanwhile.
class SceneMusic {
public:
    static void Play();
    static void Change(std::int32_t audio_id);
    static void Stop();

private:
    static inline engine::Setting<std::int32_t> s_current{0};
};

}
