#pragma once

#include "client/arena/base/Zarn.h"
#include "client/arena/units/UnitTracker.h"

namespace Vortak {

class Ability_DB;
class AvatarSpawnerPoints;
class Effect_DB;
class GameControl;
class ObjectPoolManager;
class SceneSpawnerPoints;
class ZarnSceneManager;

// The one arena that runs, and what its parts reach of one another. Nothing else here is global.
struct ArenaContext {
    engine::Ref<ZarnSceneManager> manager;
    engine::Ref<GameControl> control;
    engine::Ref<ObjectPoolManager> pool;
    engine::Ref<AvatarSpawnerPoints> enemyPoints;
    engine::Ref<SceneSpawnerPoints> scenePoints;
    UnitTracker units;
    Zarn events;
    // From the manager's start to the game's end. Before and after it units go without wins, explosions and drops.
    bool isInZarnGame = false;

    ArenaContext();
    static ArenaContext& Get();

    engine::Ref<UnitPlayer> Player() const;
    // Also while there is no manager.
    bool IsPaused() const;
    // The arena's clock, which stands still during a pause, and its last step.
    double Time() const;
    float FrameTime() const;

    // The level's tables; empty ones without a manager.
    const Effect_DB& Effects() const;
    const Ability_DB& Abilities() const;
};

}
