/*
 * Watches the share of free memory and raises an event when it falls too low. Watch runs Look as a
 * step of the Results phase, and Look measures at most once in two seconds.
 */
#include "engine/device/Memory.h"

#include "engine/base/Service.h"
#include "engine/device/Device.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

constexpr double SecondsBetweenLooks = 2;
// Of all the memory.
constexpr float LowShare = 0.05f, EnoughShare = 0.08f;

}

struct Memory::Watch {
    Event<> runsLow;
    bool isLow = false;
    double nextLook = 0;

    // The systems of phones tell by themselves; here somebody has to look.
    void Look() {
        if (Clock::UnscaledTime() < nextLook)
            return;
        nextLook = Clock::UnscaledTime() + SecondsBetweenLooks;
        const float share = static_cast<float>(Device::FreeMemoryMegabytes()) /
                            static_cast<float>(std::max(Device::MemoryMegabytes(), 1));
        // Two limits keep a share that wavers around one of them from raising the event
        // repeatedly. Of 4096 megabytes, less than about 205 is low, and about 328 ends it.
        if (isLow ? share < EnoughShare : share >= LowShare)
            return;
        isLow = !isLow;
        if (isLow)
            runsLow.Raise();
    }

    PhaseStep look{Phase::Results, [this] { Look(); }};
};

Event<>& Memory::RunsLow() {
    return Service<Watch>::Get().runsLow;
}

}
