/*
 * Supplies the scripts' general toolbox: numbers and texts, time, finding objects by path,
 * digests, files, the device, logging and raw bytes for decoding. Most rows point straight at a
 * function; the lambdas adapt arguments or results, or reach a singleton when called. The same
 * logging rows go into both Debugger and Voltis.Util. Paths and network states are registered as
 * properties, unlike the ordinary calls around them.
 */
#include "client/api/ApiTables.h"
#include "client/api/ScenePlace.h"
#include "client/lua/host/LuaManager.h"
#include "client/lua/host/Util.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace Util = Voltis::Util;

using engine::Clock;
using engine::Device;
using engine::LogLevel;
using engine::Object;
using engine::Ref;
using engine::Transform;
using Voltis::LuaManager;

namespace {

// Without the scripts' host the function does nothing.
template <class F>
auto OnHost(F rule) {
    // The host is looked up at each call, so these rows may be registered before it exists.
    return LuaLookup<&LuaManager::Instance>(rule);
}

// Two whole numbers ask for a whole one, below the second; others for any number between them.
double Random(double min, double max) {
    // Scripts have one kind of number here, so the kind of range is read from the values: each
    // bound is turned into a whole number and compared with the original.
    const std::int64_t from = engine::WholeNumber(min), to = engine::WholeNumber(max);
    // Both bounds must be whole. Random(1, 3) takes this branch and gives 1 or 2, never 3, while
    // Random(1, 2.5) falls through to the float range because 2.5 does not survive the conversion.
    if (static_cast<double>(from) == min && static_cast<double>(to) == max)
        return engine::Random::Range(static_cast<int>(from), static_cast<int>(to));
    return static_cast<double>(engine::Random::Range(static_cast<float>(min), static_cast<float>(max)));
}

// An empty transform gives an empty object, so a path that leads nowhere can be passed on without
// a check by the caller.
Ref<Object> ObjectOf(const Ref<Transform>& place) {
    return place ? Ref<Object>(place->GetObject()) : Ref<Object>();
}

// The level is a template argument, so each row is a plain function that takes only the text.
template <LogLevel level>
void Log(std::string_view text) {
    engine::LogText(level, text);
}

// Builds a fresh list at each call, which lets two modules take the same rows.
LuaRows LogRows() {
    return {
        {"Log", &Log<LogLevel::Info>},
        {"LogWarning", &Log<LogLevel::Warning>},
        {"LogError", &Log<LogLevel::Error>},
    };
}

// Rows for scene paths come in pairs: Child and Peer give the object, TranChild and TranPeer the
// transform, from the same search. Their start may be an object, a component or nil, and nil
// reaches the search as a null transform. The byte rows return nothing to the script; they hand
// their data to the function it passes in.
LuaRows UtilRows() {
    return {
        // Numbers and texts.
        {"Int", &Util::Int},
        {"Long", &Util::Long},
        {"Float", &Util::Float},
        {"Random", &Random},
        {"Uid", &Util::Uid},
        {"StringFormat",
         [](std::string_view pattern, const engine::ValueList& values) { return engine::Format(pattern, values); }},

        {"GetTime", &Util::GetTime},
        {"GetTimeStamp", &Util::GetTimeStamp},
        {"GetPelmarTime", &Clock::Time},
        {"GetPelmarRealtimeSinceStartup", &Clock::RealTime},

        // What stands in the scene, by its path.
        {"Child", [](ScenePlace start, const std::string& path) { return ObjectOf(Util::TranChild(start, path)); }},
        {"TranChild", [](ScenePlace start, const std::string& path) { return Util::TranChild(start, path); }},
        {"Peer", [](ScenePlace start, const std::string& path) { return ObjectOf(Util::TranPeer(start, path)); }},
        {"TranPeer", [](ScenePlace start, const std::string& path) { return Util::TranPeer(start, path); }},
        {"ClearChild", [](ScenePlace parent) { Util::ClearChild(parent); }},
        {"nil", nullptr},

        // Digests and accounts.
        {"md5", &Util::md5},
        {"md5file", &Util::md5file},
        {"GetSecurityMd5String", &Util::GetSecurityMd5String},
        {"CheckAcountRight", &Util::CheckAcountRight},

        // Files and the device.
        {"DataPath", LuaProperty(&ResourcePath::persistentBundlePath)},
        {"PBDataPath", LuaProperty(&Util::PBDataPath)},
        {"PBDataPathEx", LuaProperty(&Util::PBDataPath)},
        {"AppContentBundlePath", &ResourcePath::streamingBundlePath},
        {"GetRelativePath", &Util::GetRelativePath},
        {"GetFileText", &Util::GetFileText},
        {"NetAvailable", LuaProperty([] { return Device::Network() != engine::Reachability::None; })},
        {"IsWifi", LuaProperty([] { return Device::Network() == engine::Reachability::LocalNetwork; })},
        // Only an editor has something to complain about.
        {"CheckRuntimeFile", [] { return 0; }},
        {"CheckEnvironment", [] { return true; }},

        // The scripts themselves.
        {"LoadLuaContent", OnHost([](LuaManager& host, const std::string& content, const std::string& chunkName) {
             // The wrapper returns nothing, so a script learns no result from this call.
             host.LoadLuaContent(content, chunkName);
         })},
        {"ClearMemory", OnHost([](LuaManager& host) { host.LuaGC(); })},
        {"Call", [](std::string_view module, std::string_view function) { Util::Call(module, function); }},

        // Bytes for a function of the scripts: what they decode messages and records with, and the server lists.
        {"GetClientPBC", [](const LuaFunction& take) { take.Notify(Util::ClientDescription()); }},
        {"GetMsgPBC", [](const LuaFunction& take) { take.Notify(Util::MessageDescription()); }},
        {"StartLoadServiceConf",
         [](const LuaFunction& take) { take.Notify(ServerManager::instance().GetServerListInfoBytes()); }},
        {"StartLoadServiceRoleList",
         [](const LuaFunction& take) { take.Notify(ServerManager::instance().GetServerRoleListInfoBytes()); }},
    };
}

}

void AddUtilToScripts(LuaModule& globals) {
    globals.Module("Debugger").Add(LogRows());
    LuaModule voltis = globals.Module("Voltis");
    LuaModule util = voltis.Module("Util");
    util.Add(UtilRows());
    util.Add(LogRows());
    // PBDataPathEx is also offered here, with the same getter as in Util, where PBDataPath and
    // PBDataPathEx are equal too.
    voltis.Module("UtilManual").Add({{"PBDataPathEx", LuaProperty(&Util::PBDataPath)}});
}

}
