/*
 * Times the entity layer under load: a crowd that moves, a battle report of a thousand hits, and a
 * hundred wolves that appear and vanish. Each benchmark announces its entities to an EntityWorld
 * as a server would, and then drives the managers directly. The last one watches the heap as well
 * as the time.
 */
#include <benchmark/benchmark.h>

#include <malloc.h>

#include "client/entities/combat/ZhanbaoManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "client/entities/modules/MoveModule.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Codec.h"
#include "tests/support/entities/EntityWorld.h"

using namespace Ombrin;
using namespace PBProto;

namespace {

// The two ranges lie far apart, so players and wolves can be numbered from 0 without sharing an
// id.
constexpr std::int32_t FirstPlayer = 20'000'000, FirstWolf = 30'000'000;

// A place on a spiral, as message text: number 0 stands in the centre and number 10 at a distance
// of 1, so the crowd is spread out without random numbers.
std::string At(int number) {
    const float angle = static_cast<float>(number) * 2.4f, distance = 0.1f * static_cast<float>(number);
    return engine::Format("pos {{ x: {0} z: {1} }", distance * std::cos(angle), distance * std::sin(angle));
}

// Target: 2 ms, without models, animation and drawing.
void Crowd(benchmark::State& state) {
    constexpr int Players = 400, Wolves = 100, Moving = 100, FramesBetweenNews = 10;
    EntityWorld world;
    world.AnnounceUser();
    for (int i = 0; i < Players; ++i)
        world.Announce(FirstPlayer + i, EEntityType::Player, "role_main_data { role_id: 9 } " + At(i));
    for (int i = 0; i < Wolves; ++i)
        world.AnnounceWolf(FirstWolf + i, At(i));
    world.Pass(1);
    int frame = 0;
    for (auto _ : state) {
        // News is spread over ten frames: the first pass tells of players 0, 10, ... 90, the next
        // of 1, 11, ... 91. So ten players get news in each frame, and each of the hundred gets it
        // every tenth.
        for (int i = frame++ % FramesBetweenNews; i < Moving; i += FramesBetweenNews) {
            // A cast to a reference throws if the entity is no character, so a wrong setup can't
            // pass unnoticed.
            auto& player = dynamic_cast<CharacterEntity&>(*world.entities().GetEntity(FirstPlayer + i));
            // The heading shifts a little with each frame, so the news is never a repetition.
            const float angle = static_cast<float>(frame + i) * 0.01f;
            player.moveModule().ServerSetEntityMoveData(player.position(), angle, 5, engine::Vector3(0));
        }
        world.entities().UpdateAllEntities(engine::Clock::Time(), 0.02f);
    }
}
BENCHMARK(Crowd)->Unit(benchmark::kMillisecond);

// Target: 3 ms, without effects, sounds and texts.
void Report(benchmark::State& state) {
    constexpr int Actions = 1000, Wolves = 100;
    EntityWorld world;
    InstallEntities();
    world.AnnounceUser();
    for (int i = 0; i < Wolves; ++i)
        world.AnnounceWolf(FirstWolf + i, At(i));
    PBFightReport report;
    for (int i = 0; i < Actions; ++i) {
        PBFightAction& action = *report.add_fight_action();
        action.set_action_type(EFightAction_Damage);
        action.set_actor_id(EntityWorld::User);
        // The wolves take turns: action 250 hits wolf 50, and each wolf is hit ten times in a
        // report.
        for (const std::int64_t number : {FirstWolf + i % Wolves, std::int32_t(EFightDamage_Normal), 5, 900})
            action.add_action_param(number);
    }
    // Encoded once, outside the timing; each pass decodes it afresh, so decoding is part of the
    // figure.
    const std::string bytes = Encode(report);
    for (auto _ : state) {
        ZhanbaoManager::GetInstance().ZhanbaoReceive(*Decode<PBFightReport>(bytes));
        ZhanbaoManager::GetInstance().DoUpdate(0);
    }
}
BENCHMARK(Report)->Unit(benchmark::kMillisecond);

// Target: the heap stays where it stood.
void ComeAndGo(benchmark::State& state) {
    constexpr int Wolves = 100, FramesToWarmUp = 200;
    EntityWorld world;
    world.AnnounceUser();
    const auto turn = [&] {
        for (int i = 0; i < Wolves; ++i)
            world.AnnounceWolf(FirstWolf + i, At(i));
        world.Pass(0.02, 0.02);
        for (int i = 0; i < Wolves; ++i)
            world.entities().RemoveEntity(FirstWolf + i);
        // The recorded calls are thrown away each turn, or the record itself would grow and look
        // like a leak.
        world.lua().TakeCalls();
    };
    // Lets pools and caches reach their full size before the heap is first read.
    for (int i = 0; i < FramesToWarmUp; ++i)
        turn();
    const std::size_t before = mallinfo2().uordblks;
    for (auto _ : state)
        turn();
    // Both sizes become doubles before the subtraction, so a heap that shrank gives a negative
    // number instead of wrapping round. The figure is for all passes together.
    state.counters["kilobytes more"] = (static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before)) / 1024;
}
BENCHMARK(ComeAndGo)->Unit(benchmark::kMillisecond);

}
