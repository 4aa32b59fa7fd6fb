/*
 * Runs the program frame by frame, each as a fixed row of phases with the steps registered for
 * them. A PhaseStep enters its function into a phase when created and takes it out when destroyed.
 * Run measures real time and calls Step, which can also be called by hand with a time of one's
 * choice. Other threads hand over work through MainThread::Post, and it runs just before the
 * results phase.
 */
#include "engine/frame/Frame.h"

#include <mutex>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"

namespace engine {

namespace {

// Counts on Destruction being the last phase; one added behind it would never run.
constexpr int PhaseCount = static_cast<int>(Phase::Destruction) + 1;
constexpr int PlatformFrameRate = 60;
// A machine that slept must not wake up to one frame of an hour.
constexpr double LongestFrame = 10;

struct Step {
    std::uint64_t number = 0;
    int order = 0;
    // Empty once the step was taken out.
    std::function<void()> run;
};

// A phase that runs holds the list it walks; a change meanwhile goes to a new one.
using StepList = std::vector<std::shared_ptr<Step>>;

// No lock guards these lists, so steps must be made and destroyed on the thread that runs the
// frames.
struct Phases {
    std::shared_ptr<const StepList> steps[PhaseCount];
    bool isRunning = false;
    std::uint64_t lastNumber = 0;

    Phases() { std::ranges::fill(steps, std::make_shared<const StepList>()); }
};

Phases& All() {
    return Service<Phases>::Get();
}

void RunPhase(Phase phase) {
    // This copy of the pointer keeps the list alive while steps replace it. A step added meanwhile
    // first runs the next time the phase does.
    const auto steps = All().steps[static_cast<int>(phase)];
    for (const auto& step : *steps) {
        if (!step->run)
            continue;
        // A step that throws is logged, and those after it still run.
        try {
            step->run();
        } catch (...) {
            LogError("frame step: {0}", CurrentErrorText());
        }
    }
}

struct Posted {
    std::mutex lock;
    std::vector<std::function<void()>> work;
};

// Never destroyed: a worker may post while the program ends.
Posted& Queue() {
    static auto* queue = new Posted;
    return *queue;
}

void RunPosted() {
    std::vector<std::function<void()>> work;
    {
        std::lock_guard guard(Queue().lock);
        // The work is taken out first and run without the lock, so that it can post again without
        // a deadlock. What it posts waits for the next frame.
        work.swap(Queue().work);
    }
    for (const auto& item : work)
        Guarded("posted work", item);
}

}

void Frame::Step(double seconds) {
    // The clock goes first, so that all phases see the times of this frame.
    Clock::Advance(seconds);
    for (int phase = 0; phase < PhaseCount; ++phase) {
        if (phase == static_cast<int>(Phase::Results))
            RunPosted();
        if (phase != static_cast<int>(Phase::FixedStep)) {
            RunPhase(static_cast<Phase>(phase));
            continue;
        }
        // Asked only once a frame, before the first step, because the call itself can move the
        // fixed time. The phase may run several times or not at all.
        for (int due = Clock::FixedStepsDue(); due > 0; --due) {
            Clock::BeginFixedStep();
            RunPhase(Phase::FixedStep);
        }
    }
}

void Frame::Run(const std::function<bool()>& goesOn) {
    All().isRunning = true;
    Clock::FollowRealTime(true);
    double last = Clock::SystemTime();
    while (goesOn()) {
        const int rate = Clock::TargetFrameRate() > 0 ? Clock::TargetFrameRate() : PlatformFrameRate;
        // After a frame that took too long the duration is negative, and the sleep returns at
        // once.
        std::this_thread::sleep_for(std::chrono::duration<double>(last + 1.0 / rate - Clock::SystemTime()));
        const double now = Clock::SystemTime();
        const double passed = now - std::exchange(last, now);
        // After an hour of sleep, 3590 seconds are passed over and the frame gets 10. Unscaled
        // time still counts all of them and so keeps up with real time.
        Clock::PassOver(std::max(passed - LongestFrame, 0.0));
        Step(std::min(passed, LongestFrame));
    }
    Clock::FollowRealTime(false);
    All().isRunning = false;
}

bool Frame::IsRunning() {
    return All().isRunning;
}

PhaseStep::PhaseStep(Phase phase, std::function<void()> run, int order) {
    Phases& phases = All();
    m_number = ++phases.lastNumber;
    auto& current = phases.steps[static_cast<int>(phase)];
    StepList steps = *current;
    // Steps of equal order keep the order in which they were made: among 0, 0 and 5, a new 0 goes
    // before the 5.
    const auto later = std::ranges::find_if(steps, [order](const auto& step) { return step->order > order; });
    steps.insert(later, std::make_shared<Step>(Step{m_number, order, std::move(run)}));
    current = std::make_shared<const StepList>(std::move(steps));
}

// Looks through all phases for the number, since the step's phase is not used here. The function
// is emptied as well as erased, because a phase that is running may still hold the old list and
// would otherwise call it.
PhaseStep::~PhaseStep() {
    for (auto& current : All().steps) {
        StepList steps = *current;
        const auto mine = std::ranges::find_if(steps, [this](const auto& step) { return step->number == m_number; });
        if (mine == steps.end())
            continue;
        (*mine)->run = nullptr;
        steps.erase(mine);
        current = std::make_shared<const StepList>(std::move(steps));
    }
}

// For any thread. Work runs in the order in which it was posted.
void MainThread::Post(std::function<void()> work) {
    std::lock_guard guard(Queue().lock);
    Queue().work.push_back(std::move(work));
}

}
