/*
 * Binds the framework around the scripts: the constants of AppConst, the LuaHelper functions that
 * hand out the managers, and the component classes for the Lua host, timers, threads and network.
 * The row functions return one table each, and AddFrameworkToScripts hangs them under Voltis.
 * Methods are mostly bound by pointer; small lambdas stand where a call must be delayed, narrowed
 * to fewer arguments or given another type.
 */
#include "client/api/ApiTables.h"
#include "client/api/Facades.h"
#include "client/api/NetManagerToLua.h"
#include "client/config/GameConfigManager.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/lua/framework/NetworkManager.h"
#include "client/lua/framework/ThreadManager.h"
#include "client/lua/framework/TimerManager.h"
#include "client/lua/host/AppConst.h"
#include "client/lua/host/LuaManager.h"
#include "client/net/login/LoginManager.h"
#include "engine/frame/Frame.h"

namespace Ombrin {

using namespace Voltis;

namespace {

LuaRows ConstantRows() {
    // Entries are bound in three ways. A plain value such as AppName is taken when this table is
    // built, so later changes wouldn't reach scripts. A pointer such as &AppConst::UserId leads to
    // the variable itself. A LuaProperty runs its getter when scripts read it, which suits
    // UpdateMode, WebUrl and FrameworkRoot, and these have no setter. Choose by whether the value
    // can change while scripts run.
    return {
        {"DebugMode", AppConst::DebugMode},
        {"UpdateMode", LuaProperty([] { return AppConst::UpdateMode.Get(); })},
        {"LuaByteMode", AppConst::LuaByteMode},
        {"LuaBundleMode", &AppConst::LuaBundleMode},
        {"TimerInterval", AppConst::TimerInterval},
        {"GameFrameRate", AppConst::GameFrameRate},
        {"AppName", AppConst::AppName},
        {"AppPrefix", AppConst::AppPrefix},
        {"LuaTempDir", AppConst::LuaTempDir},
        {"Lua64TempDir", AppConst::Lua64TempDir},
        {"NewLuaTempDir", AppConst::NewLuaTempDir},
        {"NewLua64TempDir", AppConst::NewLua64TempDir},
        {"AssetDir", AppConst::AssetDir},
        {"OutPutDir", AppConst::OutPutDir},
        {"ProjectLuaRootPath", AppConst::ProjectLuaRootPath},
        {"WebUrl", LuaProperty([] { return AppConst::WebUrl.Get(); })},
        {"UserId", &AppConst::UserId},
        {"SocketPort", &AppConst::SocketPort},
        {"SocketAddress", &AppConst::SocketAddress},
        {"FrameworkRoot", LuaProperty(&AppConst::FrameworkRoot)},
    };
}

// Of a type that content can name.
std::shared_ptr<engine::TypeInfo> GetType(std::string_view fullName) {
    const engine::TypeInfo* const type = engine::Types::Find(fullName);
    // The pointer shares ownership with an empty shared_ptr, so there is no count and nothing is
    // deleted when scripts let go: the type isn't theirs to free. A name that isn't found gives a
    // null pointer. The const_cast is needed only because the return type isn't const.
    return {std::shared_ptr<void>(), const_cast<engine::TypeInfo*>(type)};
}

LuaRows HelperRows() {
    return {
        {"GetType", &GetType},
        {"GetNetManager", &NetManagerToLua::GetInstance},
        {"GetEntityManager", &EntityManagerToLua::GetInstance},
        {"GetCallCorvaneManager", &CallCorvaneFromLua::GetInstance},
        {"GetPlayerPrefsManager", &PlayerPrefsManager::GetInstance},
        {"GetLoginManager", &LoginManager::GetInstance},
        {"GetKTPlayManager", &KTPlayManagerToLua::GetInstance},
        {"OnCallLuaFunc",
         [](std::string_view data, const LuaFunction& func) {
             // The function hears of the data before the log line is written; OnJsonCallFunc does
             // it the other way round.
             func.Notify(data);
             engine::LogWarning("OnCallLuaFunc length:>>{0}", data.size());
         }},
        // The text may hold secrets: the log gets its length alone.
        {"OnJsonCallFunc",
         [](std::string_view data, const LuaFunction& func) {
             engine::LogWarning("OnJsonCallback lenght:>>{0}", data.size());
             func.Notify(data);
         }},
    };
}

// The script that asks for it still runs.
void CloseLater(LuaManager& host) {
    // The work is posted instead of done at once, since closing the host would take the Lua state
    // away from under its caller. By the time it runs the host may be gone, so it is held by a Ref
    // that is tested first and not by a plain reference.
    engine::MainThread::Post([host = engine::Ref<LuaManager>(host)] {
        if (host)
            host->Close();
    });
}

LuaRows HostRows() {
    // Call and Invoke are wrapped so that scripts pass a function's name alone. Invoke is a
    // template and has to be bound with a fixed result type, here engine::Value. Close goes
    // through CloseLater, never straight to the method.
    return {
        {"InitStart", &LuaManager::InitStart},
        {"Close", &CloseLater},
        {"RequireFile", &LuaManager::RequireFile},
        {"DoFile", &LuaManager::DoFile},
        {"LoadFixLua", &LuaManager::LoadFixLua},
        {"LoadLuaContent", &LuaManager::LoadLuaContent},
        {"LuaGC", &LuaManager::LuaGC},
        {"InitDebugLib", &LuaManager::InitDebugLib},
        {"OpenZbsDebugger", &LuaManager::OpenZbsDebugger},
        {"Call", [](LuaManager& host, std::string_view funcName) { host.Call(funcName); }},
        {"Invoke", [](LuaManager& host, std::string_view funcName) { return host.Invoke<engine::Value>(funcName); }},
    };
}

LuaRows TimerRows() {
    return {
        {"StartTimer", &TimerManager::StartTimer},
        {"StopTimer", &TimerManager::StopTimer},
        {"AddTimerEvent", &TimerManager::AddTimerEvent},
        {"RemoveTimerEvent", &TimerManager::RemoveTimerEvent},
        {"StopTimerEvent", &TimerManager::StopTimerEvent},
        {"ResumeTimerEvent", &TimerManager::ResumeTimerEvent},
        {"Interval", &TimerManager::interval},
    };
}

LuaRows SocketRows() {
    // SendConnect and SendMessage take the manager as their first argument because scripts call
    // them as methods; they are bound to DoNothing.
    return {
        {"OnInit", &NetworkManager::OnInit},
        {"Unload", &NetworkManager::Unload},
        {"CallMethod", &NetworkManager::CallMethod},
        {"AddEvent",
         [](std::int32_t messageId, std::string body) {
             // Scripts pass the body as a string of bytes, while AddEvent wants a shared
             // ByteBuffer. The string is taken by value and moved on, which spares a second copy
             // of a large message.
             NetworkManager::AddEvent(messageId, std::make_shared<ByteBuffer>(std::move(body)));
         }},
        {"SendConnect", &DoNothing<NetworkManager&>},
        {"SendMessage", &DoNothing<NetworkManager&, engine::Value>},
    };
}

// Registers a component class: the rows common to components come first, then its own are added.
// Base and Manager have none of their own and use the empty default.
template <class T>
void AddComponent(LuaModule& module, const char* name, const LuaRows& rows = {}) {
    module.Class<T>(name, ComponentRows()).Add(rows);
}

}

void AddFrameworkToScripts(LuaModule& globals) {
    LuaModule voltis = globals.Module("Voltis");
    voltis.Module("AppConst").Add(ConstantRows());
    voltis.Module("LuaHelper").Add(HelperRows());

    // Base and Manager belong to Voltis.Core, while the managers below stand directly in Voltis.
    // Scripts use these full paths, so a class can't move between the two without changes there.
    LuaModule core = voltis.Module("Core");
    AddComponent<Core::Base>(core, "Base");
    AddComponent<Core::Manager>(core, "Manager");
    AddComponent<LuaManager>(voltis, "LuaManager", HostRows());
    AddComponent<TimerManager>(voltis, "TimerManager", TimerRows());
    AddComponent<ThreadManager>(voltis, "ThreadManager", {{"AddEvent", &ThreadManager::AddEvent}});
    AddComponent<NetworkManager>(voltis, "NetworkManager", SocketRows());
}

}
