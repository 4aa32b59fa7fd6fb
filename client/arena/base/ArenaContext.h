#pragma once

#include "client/arena/base/Zarn.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/UnitTracker.h"
#include "engine/life/Value.h"

namespace Vortak {

// The one arena that runs, and what its parts reach of one another. Nothing else here is global.
struct ArenaContext {
    engine::Ref<ZarnSceneManager> manager;
    engine::Ref<GameControl> control;
    UnitTracker units;
    Zarn events;
    // From the manager's start to the game's end. After it units go without wins, explosions and drops.
    bool isInZarnGame = false;

    static ArenaContext& Get();
    engine::Ref<UnitPlayer> Player() const { return control ? control->GetPlayer() : nullptr; }
    bool IsPaused() const { return !manager || manager->Pasused(); }
};

}
