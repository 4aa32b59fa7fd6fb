/*
 * Looks up the three beats once, when the component starts, and then calls one of them in each
 * frame, late in each frame and at each fixed step. The shared m_lua is also the switch: once Stop
 * has cleared it, these callbacks return at once.
 */
#include "client/lua/host/LuaLooper.h"

#include "engine/frame/Clock.h"

namespace Voltis {

using engine::Clock;

void LuaLooper::Started() {
    if (!m_lua)
        return;
    constexpr const char* names[Count] = {"UpdateBeat", "LateUpdateBeat", "FixedUpdateBeat"};
    for (std::size_t i = 0; i < Count; ++i) {
        m_beats[i] = m_lua->Find(names[i]);
        if (!m_beats[i]) {
            Stop();
            Destroy();
            throw std::runtime_error(engine::Format("Lua table {0} not exists", names[i]));
        }
    }
}

void LuaLooper::Stop() {
    // The functions belong to the machine, so they go before this component's share of it.
    m_beats = {};
    m_lua = nullptr;
}

void LuaLooper::EachFrame() {
    if (!m_lua)
        return;
    m_beats[Update].Call(Clock::FrameTime(), Clock::UnscaledFrameTime());
    m_lua->FreeDropped();
}

void LuaLooper::LateInFrame() {
    if (!m_lua)
        return;
    m_beats[LateUpdate].Call();
    m_lua->FreeDropped();
}

void LuaLooper::FixedStep() {
    if (m_lua)
        m_beats[FixedUpdate].Call(Clock::FixedStep());
}

}
