/*
 * Times one 0.02 step of a fight between a player and 300 enemies that spiral out around him, with
 * about 500 bullets in flight. Everything is set up and run in before the timing, and the counters
 * then tell how many bullets and enemies were really there.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Random.h"
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using engine::Ref;

namespace {

constexpr int Enemies = 300, Bullets = 500, Volley = 20;

// The player stands in a horde and shoots round about. Nobody ever dies.
void Fight(benchmark::State& state) {
    ArenaWorld world;
    engine::Random::Seed(1);
    world.player->hitPointFull = 1000000000;
    world.player->DoStart();
    AbilityData& ability = world.AddAbility(1);
    ability.type = _AbilityType::Bullet;
    ability.skillCDOnEnd = false;
    ability.bulletCount = Volley;
    ability.bulletTime = 2;
    // 2 * 20 / 500 = 0.08 between volleys, so 25 volleys of 20 overlap within a bullet time of 2.
    ability.cooldown = ability.bulletTime * Volley / Bullets;
    ability.aStats.damage = 1;
    ability.shootObject =
        ArenaWorld::Volley(1, R"("initType": 1, "randomAngle": 180)", R"("moveType": 2, "speed": 12, "hitCD": 0.2)");
    for (int i = 0; i < Enemies; ++i) {
        // Distances grow from 3 to 32.9.
        const float angle = static_cast<float>(i) * 2.4f, distance = 3 + 0.1f * static_cast<float>(i);
        world.AddEnemy({distance * std::cos(angle), 0, distance * std::sin(angle)}, [](UnitAI& enemy) {
            enemy.hitPointFull = 1000000000;
            enemy.enableContactAttack = true;
            enemy.contactAttackStats.damage = 1;
        });
    }
    world.player->AddAbility(1);
    // Longer than the bullet time, so old bullets already go as new ones come.
    world.Pass(3);
    for (auto _ : state)
        world.Pass(0.02);
    state.counters["bullets"] = static_cast<double>(engine::Object::FindComponents<Bullet>().size());
    state.counters["enemies"] = world.arena.units.GetUnitCount();
    state.SetLabel("target: 2 ms with 300 enemies and 500 bullets");
}
BENCHMARK(Fight)->Unit(benchmark::kMillisecond);

}
