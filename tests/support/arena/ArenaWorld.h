#pragma once

#include "client/arena/base/ArenaContext.h"
#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/bullets/BulletTrigger.h"
#include "client/arena/bullets/ShootParticle.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/UnitAI.h"

namespace Vortak {

// An arena without a level: its manager with tables to fill, a level floor, and the player in the middle of it.
class ArenaWorld {
public:
    ArenaWorld();
    ~ArenaWorld();

    // The first place of the table is taken. What is filled in afterwards counts, too.
    Effect& AddEffect(int id);
    AbilityData& AddAbility(int id);
    // Out of its description.
    static ObjectPoolManager::Template Template(std::string_view content);
    // A volley of bullets, all with these fields and a trigger of one unit.
    static ObjectPoolManager::Template Volley(int bullets, const std::string& volleyFields,
                                              const std::string& bulletFields);

    // Started, as the spawner does it, and on its way to the player.
    engine::Ref<UnitAI> AddEnemy(engine::Vector3 place, int hitPoints = 100);
    // What it does before it starts.
    template <class Prepare>
    engine::Ref<UnitAI> AddEnemy(engine::Vector3 place, Prepare prepare) {
        const engine::Ref<UnitAI> enemy = MakeEnemy(place);
        prepare(*enemy);
        enemy->DoStart();
        return enemy;
    }
    static void Pass(double seconds, double frame = 0.02);

    ArenaContext& arena = ArenaContext::Get();
    engine::Ref<ZarnSceneManager> manager;
    engine::Ref<UnitPlayer> player;

private:
    engine::Ref<UnitAI> MakeEnemy(engine::Vector3 place);
};

}
