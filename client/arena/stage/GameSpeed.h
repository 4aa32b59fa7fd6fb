#pragma once

#include "engine/frame/Clock.h"

namespace Vortak {

// Slows the whole client down, or halts it. What its speed was before comes back at the end, whatever ends it.
class GameSpeed {
public:
    GameSpeed() = default;
    GameSpeed(const GameSpeed&) = delete;
    GameSpeed& operator=(const GameSpeed&) = delete;
    ~GameSpeed() { Restore(); }

    void Set(float scale) {
        if (!m_before)
            m_before = engine::Clock::TimeScale();
        engine::Clock::SetTimeScale(scale);
    }
    void Restore() {
        if (m_before)
            engine::Clock::SetTimeScale(*std::exchange(m_before, std::nullopt));
    }

private:
    std::optional<float> m_before;
};

}
