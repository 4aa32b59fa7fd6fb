#pragma once

#include "client/characters/effects/FxManager.h"

namespace Ombrin {

// One effect at a place of a scene. It goes back to the cache when another one takes its place, and with this.
class StageEffect {
public:
    StageEffect() = default;
    StageEffect(const StageEffect&) = delete;
    ~StageEffect() { Clear(); }

    // None without a name.
    void Play(const std::string& effect, engine::Transform* place);
    void Clear();

private:
    engine::Ref<Common::FxInstance> m_effect;
};

}
