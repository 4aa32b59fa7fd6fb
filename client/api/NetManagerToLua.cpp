/*
 * Gives scripts one-shot timers and access to the network and login managers, all through the
 * class "NetManagerToLua". The network rows take the object only because scripts call them on it,
 * then turn to the NetManager or LoginManager singleton. A timer stays in m_luaCallback from its
 * start until it fires, is cancelled by its handle, or is swept away when LoginManager raises
 * Entering.
 */
#include "client/api/NetManagerToLua.h"

#include "client/api/LoginManagerRows.h"
#include "client/net/login/LoginManager.h"
#include "client/net/manager/NetManager.h"

namespace Ombrin {

using engine::Timers;

void NetManagerToLua::OnInit() {
    LoginManager::GetInstance().Entering.Add(engine::Bind<&NetManagerToLua::CancelTimers>(this));
}

// The callbacks are bound to this object, which is how CancelAllOf finds them. m_lastHandle keeps
// its value, so an old handle cannot hit a timer made later.
void NetManagerToLua::CancelTimers() {
    Timers::CancelAllOf(*this);
    m_luaCallback.clear();
}

std::int32_t NetManagerToLua::Vp_TimerIn(double timeout, const LuaFunction& fun) {
    if (!fun)
        return -1;
    // Counting starts from -1, so the first handle is 0 and -1 stays free to mean that no timer
    // was made.
    const std::int32_t handle = ++m_lastHandle;
    const Timers::Callback callback = engine::Bind(this, [this, handle, fun](float elapsed) {
        // The entry goes before the function runs, so a script that cancels the same handle from
        // inside it finds nothing.
        m_luaCallback.erase(handle);
        fun.Notify(elapsed);
    });
    // Stored before the timer starts, so that the entry is there whenever it fires.
    m_luaCallback.emplace(handle, callback);
    Timers::After(timeout, callback);
    return handle;
}

// Handles that have fired, were cancelled or are -1 are not in the map and are ignored.
void NetManagerToLua::Vp_TimerCancel(std::int32_t handle) {
    const auto found = m_luaCallback.find(handle);
    if (found == m_luaCallback.end())
        return;
    // Timers knows the callback, not the handle, so it must be cancelled while the map still holds
    // it.
    Timers::Cancel(found->second);
    m_luaCallback.erase(found);
}

namespace {

using Self = NetManagerToLua&;

NetManager& Network() {
    return NetManager::GetInstance();
}
LoginManager& Login() {
    return LoginManager::GetInstance();
}

// Without bytes there is no message.
void Send(Self, std::int32_t id, std::optional<std::string_view> body) {
    // Only a missing body is dropped. An empty string is still a body and is sent with no bytes.
    if (body)
        Network().Send(id, *body);
}

LuaRows NetworkRows() {
    return {
        {"Connect", [](Self, const std::string& host, int port,
                       engine::Delegate<void(bool)> outcome) { Network().Connect(host, port, std::move(outcome)); }},
        {"DisConnect", [](Self, int timeout, LuaSwitch silence) { Network().DisConnect(timeout, silence); }},
        {"ReConnect", [](Self) { Network().OnReConnect(); }},
        {"RegisterDisconnectDelegate",
         [](Self, engine::Delegate<void()> lost) { Network().RegisterDisconnectDelegate(std::move(lost)); }},

        {"Send", &Send},
        {"Register", [](Self, std::int32_t id,
                        Net::MsgBytesCallbackDelegate handler) { Network().RegisterBytes(id, std::move(handler)); }},
        {"UnRegister", [](Self, std::int32_t id) { Network().UnRegisterBytes(id); }},

        {"SetAutoReconnectFlag", [](Self, LuaSwitch flag) { Network().SetAutoReconnectFlag(flag); }},
        {"AutoReconnect", [](Self) { Network().AutoReconnect(); }},
        {"StopAutoReconnect", [](Self) { Network().StopAutoReconnect(); }},
        {"OnReturnLogin", [](Self, ReturnReason reason) { Login().Return2Login(reason); }},
        {"OnSceneServiceDisconnected", [](Self) { Login().OnSceneServerDisconnected(); }},

        {"Vp_TimerIn", &NetManagerToLua::Vp_TimerIn},
        {"Vp_TimerCancel", &NetManagerToLua::Vp_TimerCancel},

        {"New", &NetManagerToLua::GetInstance},
        {"OnUpdate", &NetManagerToLua::OnUpdate},
        {"OnReConnect", &NetManagerToLua::OnReConnect},
        {"Clear", &NetManagerToLua::Clear},
    };
}

}

void AddNetworkToScripts(LuaModule& globals) {
    globals.Class<NetManagerToLua>("NetManagerToLua", NetworkRows());
    globals.Class<LoginManager>("LoginManager", LoginManagerRows());
}

}
