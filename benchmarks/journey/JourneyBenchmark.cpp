/*
 * Measures the whole client on a player's way: from the start to the login, from the click on a
 * role to the garden, and single frames among other characters. Trip's methods hand Play steps of
 * a name, an action and a condition to wait for, and each counts on the panel that the one before
 * has reached: SeeLogin first, then MakeRole for a new player, or ChooseRole and EnterGarden for
 * one who has a role. MeasureGarden goes this way untimed, and then times Frame::Step.
 */
#include <fstream>

#include <benchmark/benchmark.h>
#include <unistd.h>

#include "Journey.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/resources/typed/SceneResManager.h"
#include "engine/device/Device.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/opengl/OpenGl.h"

using namespace Ombrin;

namespace {

// A player's way, without a test around it.
class Trip : public Journey {
public:
    Trip() : Journey(60) {}
    // GoogleTest leaves this pure virtual; the empty body lets a Trip be made as a plain object.
    void TestBody() override {}

    void BeginAnew() {
        End();
        Begin();
    }
    void SeeLogin() { Play({{"the login", nullptr, [] { return Hand::CanReach("LoginPanel/Form/Enter"); }}}); }
    void MakeRole() {
        Play({{"the channel knows him", Click("LoginPanel/Form/Enter"), Sees("CreatePlayerPanel/Window/Create")},
              {"a role is made", Click("CreatePlayerPanel/Window/Create"), IsInGame},
              {"he has seen enough", Click("CinemaPanel/Skip"), Sees("MainInterfacePanel/Menu/Bag")}});
    }
    void ChooseRole() {
        Play({{"the channel knows him", Click("LoginPanel/Form/Enter"), [] { return Hand::CanReach("SelectPlayerPanel/Window/Enter"); }}});
    }
    // Until it is loaded. The loading screen stays for 2 s more, as it always does.
    void EnterGarden() {
        Play({{"the garden", Click("SelectPlayerPanel/Window/Enter"), [] {
                   // May still be null while the scene loads, so it is tested before its display
                   // is asked for.
                   const UserEntity* const user = EntityManager::GetInstance().userEntity();
                   return IsInGame() && Common::Resource::SceneResManager::GetInstance().cur_progress() == 1 && user &&
                          user->entityDisplay().isReady() && Hand::Find("MainInterfacePanel/Menu/Bag");
               }}});
    }
    void WaitForCompany(int count) {
        SendRobots(count);
        Play({{"company", nullptr, [=] {
                   int ready = 0;
                   // Weak devices show only some of them.
                   EntityManager::GetInstance().ForEach<PlayerEntity>([&](const PlayerEntity& player) {
                       // A fake counts as ready without a look at its display.
                       ready += player.isUseFake() || player.entityDisplay().isReady() ? 1 : 0;
                   });
                   // Strictly more than the robots: with 27 of them the wait ends at 28 ready
                   // players.
                   return ready > count;
               }}});
    }
};

void FromStartToLogin(benchmark::State& state) {
    state.SetLabel("target: 3 s with everything installed");
    Trip trip;
    for (auto _ : state) {
        state.PauseTiming();
        trip.BeginAnew();
        state.ResumeTiming();
        trip.SeeLogin();
    }
}
BENCHMARK(FromStartToLogin)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

void FromClickToGarden(benchmark::State& state) {
    state.SetLabel("target: 2 s");
    Trip trip;
    trip.SeeLogin();
    // The role must exist before the loop: ChooseRole waits for SelectPlayerPanel, while a player
    // without a role is led to CreatePlayerPanel.
    trip.MakeRole();
    for (auto _ : state) {
        state.PauseTiming();
        trip.BeginAnew();
        trip.SeeLogin();
        trip.ChooseRole();
        state.ResumeTiming();
        trip.EnterGarden();
    }
}
BENCHMARK(FromClickToGarden)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

// 30 characters with their bars, and the HUD; drawn in 1280 x 720, or only worked out.
void MeasureGarden(benchmark::State& state, bool isDrawn, std::string graphics = {}) {
    Trip trip;
    // What draws decides from the start how much is shown.
    auto backend = isDrawn ? engine::MakeOffscreenOpenGl() : nullptr;
    // A name given by the caller goes before the backend's own. It changes what the client takes
    // the device for, not what draws.
    if (isDrawn)
        engine::Device::SetGraphics(graphics.empty() ? backend->DeviceName() : graphics);
    trip.SeeLogin();
    trip.MakeRole();
    trip.WaitForCompany(27);
    // Only from here on does this backend draw. The move leaves the pointer empty, so its
    // DeviceName had to be read before.
    if (isDrawn)
        engine::Graphics::Use(std::move(backend));
    const auto step = [=] {
        engine::Frame::Step(1.0 / 30);
        // OpenGL may put drawing off. Reading back a single pixel waits until the frame is done,
        // so its cost falls into the iteration that caused it.
        if (isDrawn)
            engine::Screen::Frame().ReadPixels({0, 0, 1, 1});
    };
    // One second of game time goes by untimed, at 30 frames of 1/30 s.
    for (int frame = 0; frame < 30; ++frame)
        step();
    for (auto _ : state)
        step();
    std::size_t pages = 0, resident = 0;
    // The second number of statm is the resident memory in pages: 25,600 pages of 4096 bytes come
    // to 100 MB of 1 << 20 bytes.
    std::ifstream("/proc/self/statm") >> pages >> resident;
    state.counters["MB, target 600"] =
        static_cast<double>(resident) * static_cast<double>(::sysconf(_SC_PAGESIZE)) / (1 << 20);
}

void FrameOfTheGarden(benchmark::State& state) {
    const bool isDrawn = state.range(0) != 0;
    state.SetLabel(isDrawn ? "target: 50 ms" : "target: 4 ms of processor time");
    MeasureGarden(state, isDrawn);
}
BENCHMARK(FrameOfTheGarden)->Arg(0)->Unit(benchmark::kMillisecond);
// Drawing is measured in real time, as waiting for it takes no processor time of this thread.
BENCHMARK(FrameOfTheGarden)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

// As each level of devices shows it, from the strongest to the weakest.
void GardenByLevel(benchmark::State& state) {
    // The benchmark's argument is the index here, so DenseRange below has to end at the last name.
    constexpr const char* Devices[] = {"GeForce RTX", "Radeon", "llvmpipe", "SwiftShader", "softpipe"};
    const char* const graphics = Devices[state.range(0)];
    state.SetLabel(graphics);
    MeasureGarden(state, /*isDrawn=*/true, graphics);
}
BENCHMARK(GardenByLevel)->DenseRange(0, 4)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

}
