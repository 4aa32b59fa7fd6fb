/*
 * Passes the core's requests on to the script manager. The manager is looked up anew for each
 * request instead of being kept, so this may be installed before there is one. A request that
 * comes while there is none does nothing.
 */
#include "client/lua/host/LuaForCore.h"

#include "client/core/neighbours/LuaServices.h"
#include "client/lua/host/LuaManager.h"

namespace Ombrin {

namespace {

class LuaForCore : public LuaServices {
    template <class Step>
    static void With(Step step) {
        if (const auto scripts = Voltis::LuaManager::Instance())
            step(*scripts);
    }

    void InitStart() override {
        With([](auto& scripts) { scripts.InitStart(); });
    }
    void RequireFile(const std::string& name) override {
        With([&](auto& scripts) { scripts.RequireFile(name); });
    }
    void LoadFixLua() override {
        With([](auto& scripts) { scripts.LoadFixLua(); });
    }
    void Close() override {
        With([](auto& scripts) { scripts.Close(); });
    }
};

}

void InstallLuaForCore() {
    LuaServices::Install(std::make_unique<LuaForCore>());
}

}
