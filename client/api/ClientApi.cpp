/*
 * Fills a Lua state by letting each function of one list add its names to the same globals, in the
 * order of the list, and logs the seconds that this took.
 */
#include "client/api/ClientApi.h"

#include "client/api/ApiTables.h"
#include "client/api/NetManagerToLua.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

// A new Add function has no effect until it stands here. ApiTables.h declares all of them but
// AddNetworkToScripts.
constexpr void (*Tables[])(LuaModule& globals) = {
    &AddNetworkToScripts,   &AddServicesToScripts,     &AddEngineToScripts,          &AddUtilToScripts,
    &AddFrameworkToScripts, &AddFacadesToScripts,      &AddClientFunctionsToScripts, &AddCallbacksToScripts,
    &AddPanelsToScripts,    &AddLoadingToScripts,      &AddScreenToScripts,          &AddDownloadsToScripts,
    &AddEntitiesToScripts,  &AddEntityFacadeToScripts, &AddQualityToScripts,         &AddWorldToScripts,
    &AddErrandsToScripts,   &AddMediaToScripts,        &AddPlatformToScripts,        &AddPromptsToScripts,
    &AddStagesToScripts,    &AddCutscenesToScripts,    &AddArenaToScripts,
};

}

void AddClientToScripts(LuaState& lua) {
    const double start = engine::Clock::RealTime();
    LuaModule globals = lua.Globals();
    for (const auto add : Tables)
        add(globals);
    engine::LogInfo("Register lua type cost time: {0}", engine::Clock::RealTime() - start);
}

}
