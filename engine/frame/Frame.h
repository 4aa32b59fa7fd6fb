#pragma once

namespace engine {

// What happens in a frame, in this order. The clock advances before the first phase.
enum class Phase {
    Input,     // pointer, touch and key events
    Results,   // what workers posted, finished web requests and sockets
    Started,   // "started" hooks
    FixedStep, // as often as is due: fixed hooks, physics, contacts
    EachFrame, // per-frame hooks
    Tasks,     // tasks that waited for this frame, and timers
    Tweens,
    Animation,
    StartedLate, // "started" hooks of what appeared meanwhile
    Late,        // late hooks: followers, then cameras
    Drawing,
    EndOfFrame,  // tasks that waited for the end of the frame
    Destruction, // what was destroyed during the frame goes
};

class Frame {
public:
    // One frame that lasts so long. Tests call this; the running client goes through Run.
    static void Step(double seconds);
    // Frames in real time, at the target frame rate, while `goesOn` says so.
    static void Run(const std::function<bool()>& goesOn);
    static bool IsRunning();
};

// One service's share of a phase, while this lives. Within a phase a lower order comes first, then who came first.
class PhaseStep {
public:
    PhaseStep(Phase phase, std::function<void()> step, int order = 0);
    ~PhaseStep();
    PhaseStep(const PhaseStep&) = delete;
    PhaseStep& operator=(const PhaseStep&) = delete;

private:
    std::uint64_t m_number;
};

// Hands work from any thread to the main thread, which does it in the results phase.
class MainThread {
public:
    static void Post(std::function<void()> work);
};

}
