/*
 * Plays the client for SOAK_MINUTES and compares what the process holds early on with what it
 * holds at the end. The test logs in, makes a role, sends robots, then walks and strikes in
 * rounds; Count runs once after a settling time and once when the time is up. Kinds pairs each
 * field of Holdings with a label, so that one loop can compare them all.
 */
#include <filesystem>
#include <fstream>

#include <unistd.h>

#include "Journey.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/object/ObjectWorld.h"

using namespace Ombrin;

namespace {

// What a client that runs for days must not gather, and how much more of it is chance.
struct Holdings {
    std::size_t objects, assets, packages, threads, files, megabytes;
};
// The allowance does not grow with the run: one object left behind every ten seconds adds 24
// between the two counts of a six-minute run, which passes, and 330 in an hour's, which fails.
constexpr Holdings Chance{150, 150, 10, 2, 8, 20};
constexpr std::pair<const char*, std::size_t Holdings::*> Kinds[] = {
    {"objects", &Holdings::objects}, {"assets", &Holdings::assets}, {"packages", &Holdings::packages},
    {"threads", &Holdings::threads}, {"files", &Holdings::files},   {"megabytes", &Holdings::megabytes}};

std::size_t CountIn(const char* folder) {
    const std::filesystem::directory_iterator entries(folder);
    return static_cast<std::size_t>(std::distance(begin(entries), end(entries)));
}

Holdings Count() {
    std::size_t pages = 0, resident = 0;
    // Both numbers are in pages, the second being what is resident. With pages of 4096 bytes,
    // 51200 of them give 200 after the shift.
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return {engine::ObjectWorld::ObjectCount(),
            engine::Assets::Count(),
            engine::PackageStore::All().size(),
            CountIn("/proc/self/task"),
            CountIn("/proc/self/fd"),
            resident * static_cast<std::size_t>(::sysconf(_SC_PAGESIZE)) >> 20};
}

}

// Robots and a player in one scene for SOAK_MINUTES: ./test soak
TEST_F(Journey, Soak) {
    const char* const wish = std::getenv("SOAK_MINUTES");
    const auto minutes = engine::ParseNumber(wish ? wish : "");
    if (!minutes)
        GTEST_SKIP() << "only when it is asked for";
    Play({
        {"the login", nullptr, Sees("LoginPanel/Form/Enter")},
        {"the channel knows him", Click("LoginPanel/Form/Enter"), Sees("CreatePlayerPanel/Window/Create")},
        {"a role is made", Click("CreatePlayerPanel/Window/Create"), IsInGame},
    });
    SendRobots(8);

    // After a third of the time, at most five minutes, everything was there once.
    const double begin = engine::Clock::UnscaledTime(), end = begin + *minutes * 60;
    // Six minutes settle for 120 seconds; from 15 minutes on the limit of 300 holds.
    const double settled = begin + std::min(*minutes * 20, 300.0);
    const auto playUntil = [this](double time) {
        // The time is looked at between rounds, so the last round may run past it. W and S
        // alternate to lead him back and forth.
        for (int round = 0; engine::Clock::UnscaledTime() < time; ++round) {
            const double next = engine::Clock::UnscaledTime() + 2;
            const engine::Key key = round % 2 == 0 ? engine::Key::W : engine::Key::S;
            Play({{"he walks and strikes", Hold(key),
                   Pressing("MainWindowPanel/skillbar_panel/root/skill_root/item_skill_atk/Button",
                            [next] { return engine::Clock::UnscaledTime() > next; })},
                  {"he stands", LetGo(key), nullptr}});
        }
    };
    playUntil(settled);
    const Holdings before = Count();
    playUntil(end);
    const Holdings after = Count();
    for (const auto& [name, kind] : Kinds) {
        std::cerr << name << ": " << before.*kind << " and then " << after.*kind << '\n';
        EXPECT_LE(after.*kind, before.*kind + Chance.*kind) << name << " gather";
    }
}
