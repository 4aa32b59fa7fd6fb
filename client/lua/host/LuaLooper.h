#pragma once

#include "client/lua/binding/LuaState.h"
#include "engine/object/Component.h"

namespace Voltis {

// Calls the scripts' beats: the global tables "UpdateBeat", "LateUpdateBeat" and "FixedUpdateBeat", which can be
// called. Removes itself when one of them is missing.
class LuaLooper : public engine::Component {
public:
    void SetScripts(std::shared_ptr<Ombrin::LuaState> scripts) { m_lua = std::move(scripts); }
    // From here on it calls nothing.
    void Stop();

    void Started() override;
    void EachFrame() override;
    void LateInFrame() override;
    void FixedStep() override;
    void Destroyed() override { Stop(); }

private:
    enum Beat { Update, LateUpdate, FixedUpdate, Count };

    std::shared_ptr<Ombrin::LuaState> m_lua;
    std::array<Ombrin::LuaFunction, Count> m_beats;
};

}
