#pragma once

#include "client/core/framework/Facade.h"
#include "client/lua/binding/LuaState.h"

namespace Voltis {

class LuaLoader;
class LuaLooper;

// Hosts the scripts. From its making on there is a machine with the libraries and the client's classes; InitStart lets
// it find and run the game's scripts; after Close it stays closed, and whatever needs the machine does nothing.
//
// What a script raises comes out of these as a LuaError.
class LuaManager : public Core::Manager {
public:
    // Gives each new machine the client's classes.
    static void SetBinder(std::function<void(Ombrin::LuaState&)> bind) { s_bind = std::move(bind); }
    // None before the start-up has added it to "GameManager".
    static engine::Ref<LuaManager> Instance();

    // Nothing when the scripts run already.
    void InitStart();
    void Close();
    // "Logic/Game": once, however often it is asked for. The scripts' beats begin with the first file.
    void RequireFile(const std::string& fileName);
    void DoFile(const std::string& fileName);
    // Runs "Main.lua" and its function Main.
    void StartMain();
    // The built-in corrections, "fix_lua", when there are any.
    void LoadFixLua();
    // Source text, never byte code.
    void LoadLuaContent(const std::string& content, const std::string& chunkName);
    // Frees what no script reaches any more.
    void LuaGC();

    // For debugging.
    void InitDebugLib();
    void OpenLuaSocket();
    void OpenZbsDebugger(const std::string& address);

    // By the whole name, "Game.OnInitOK"; without a dot it is a global function.
    template <class R, class... Args>
    R Invoke(std::string_view funcName, const Args&... args) {
        const std::size_t dot = funcName.rfind('.');
        const bool isGlobal = dot == std::string_view::npos;
        return Util::Invoke<R>(isGlobal ? "_G" : funcName.substr(0, dot), funcName.substr(isGlobal ? 0 : dot + 1),
                               args...);
    }
    template <class... Args>
    void Call(std::string_view funcName, const Args&... args) {
        Invoke<void>(funcName, args...);
    }

    void Created() override;
    void LateInFrame() override;
    void Destroyed() override { Close(); }

private:
    static inline std::function<void(Ombrin::LuaState&)> s_bind;

    std::shared_ptr<LuaLoader> m_loader;
    std::shared_ptr<Ombrin::LuaState> m_lua;
    engine::Ref<LuaLooper> m_loop;
};

}
