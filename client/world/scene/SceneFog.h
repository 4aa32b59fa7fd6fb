#pragma once

#include "engine/base/Setting.h"
#include "engine/render/Environment.h"

namespace Ombrin {

// Another kind or range of fog than the scene's own, and the way back to that. Its colour stays.
class SceneFog {
public:
    // The fog of this moment is the scene's own.
    static void InitFogSettingInfo() { s_own = engine::Environment::Now().fog; }
    static void ChangeFogSetting(engine::FogMode mode, float fogStartDistance, float fogEndDistance);
    // A linear one, from here to there.
    static void ChangeFogSetting(engine::Vector2 range) { ChangeFogSetting(engine::FogMode::Linear, range.x, range.y); }
    static void RecoverFogSetting() { ChangeFogSetting(s_own.mode, s_own.start, s_own.end); }

private:
    static inline engine::Setting<engine::Fog> s_own;
};

}
