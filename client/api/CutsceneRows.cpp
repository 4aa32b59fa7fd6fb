/*
 * Puts the controls for cutscenes into the script module Voltis.CallCorvaneFromLua. The rows go to
 * the CinemaManager singleton, except PlayCutsceneEx, which is bound to EntityMsgHandler. Playing
 * by id is the one row here that names a cutscene to the manager; the orders made with Cinema take
 * no arguments and act on whatever the manager holds when they are called.
 */
#include "client/api/ApiTables.h"
#include "client/entities/manager/EntityMsgHandler.h"
#include "client/world/cutscenes/CinemaManager.h"

namespace Ombrin {

namespace {

using Common::CinemaManager;

// Makes a function of an order for the cutscene that is on.
template <auto Order>
void Cinema() {
    (CinemaManager::GetInstance().*Order)();
}

}

void AddCutscenesToScripts(LuaModule& globals) {
    globals.Module("Voltis")
        .Module("CallCorvaneFromLua")
        .Add({
            {"PlayCutscene",
             [](std::int32_t id, engine::Delegate<void()> ended) {
                 // Scripts give the id and a function for the end; the two arguments between them
                 // are passed empty.
                 return CinemaManager::GetInstance().PlayCutscene(id, {}, {}, std::move(ended));
             },
             {nullptr}},
            {"PlayCutsceneEx", &EntityMsgHandler::PlayCinemaNotice},
            {"EnableSkipCurCutscene",
             []() -> LuaSwitch { return CinemaManager::GetInstance().EnableSkipCurCutscene(); }},
            {"PlayCurCutscene", &Cinema<&CinemaManager::ReallyPlayCutscene>},
            {"PauseCurCutscene", &Cinema<&CinemaManager::PauseCurCutscene>},
            {"SkipCurCutscene", &Cinema<&CinemaManager::SkipCutScene>},
            {"StopCurCutscene", &Cinema<&CinemaManager::StopCurCutscene>},
            {"ContinueCurCutscene", &Cinema<&CinemaManager::ContinueCurCutscene>},
            {"IsCutScenePlaying", [] { return CinemaManager::GetInstance().isPlaying(); }},
        });
}

}
