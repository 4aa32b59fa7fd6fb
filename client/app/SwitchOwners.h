#pragma once

#include "engine/base/Setting.h"

// Switches whose owners are not built yet. Whoever builds an owner takes its lines out of here and includes the owner's
// header where they are set.
namespace Ombrin {

struct PostProcessToggle {
    static inline engine::Setting<bool> s_enable_destroy{false};
};
struct LogicUserAutoFightState {
    static inline engine::Setting<bool> sEnableSkillBreakSkill{false};
};
struct DirectorRuntimeHelper {
    static inline engine::Setting<bool> s_use_def{false};
};

}
