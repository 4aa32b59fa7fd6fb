#pragma once

#include "client/core/base/BaseManager.h"
#include "client/lua/binding/LuaModule.h"
#include "engine/frame/Timers.h"

namespace Ombrin {

// The scripts' timers, which end when a role enters the game. What else they find on this object is the network
// manager's and the login manager's.
class NetManagerToLua : public Singleton<NetManagerToLua> {
public:
    // Calls the function once, with the seconds that have passed. Gives a handle that no other timer will have, -1
    // without a function.
    std::int32_t Vp_TimerIn(double timeout, const LuaFunction& fun);
    void Vp_TimerCancel(std::int32_t handle);

protected:
    void OnInit() override;

private:
    void CancelTimers();

    std::int32_t m_lastHandle = -1;
    // Those that have yet to fire.
    std::map<std::int32_t, engine::Timers::Callback> m_luaCallback;
};

// Adds the classes "NetManagerToLua" and "LoginManager".
void AddNetworkToScripts(LuaModule& globals);

}
