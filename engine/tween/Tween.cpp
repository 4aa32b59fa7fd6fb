/*
 * Moves things over time: each tween is a Run that one shared list owns, and the Tween handles
 * only point at it weakly. Prepare adds a Run at rest, and Play sets it going. Once a frame the
 * list advances its Runs: first the delay, then `started`, then the step with the eased part, and
 * at either end `completed` or `rewound`. Handlers may pause or kill a tween midway, so its state
 * is asked for again after they were called.
 */
#include "engine/tween/Tween.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

namespace engine {

// In seconds. Frame times add up to a little less than a duration.
constexpr double Rounding = 1e-6;

struct Tween::Run {
    Ref<Mortal> target;
    TweenPlan plan;
    float delayLeft = 0;
    // An endless one may run for days and still has to move smoothly.
    double elapsed = 0;
    bool isPlaying = false;
    bool isBackwards = false;
    bool hasStarted = false;
    bool isOver = false;

    double Duration() const { return plan.duration; }
    double Length() const { return plan.loops < 1 ? INFINITY : Duration() * plan.loops; }
    // A handler may pause, complete or kill it.
    bool GoesOn() const { return isPlaying && !isOver; }

    void Show() {
        const double lastLoop = plan.loops < 1 ? INFINITY : plan.loops - 1;
        // With a duration of 2 and 3 loops, second 6 would be loop 3 at part 0. Held at loop 2 it
        // is part 1, so the last step shows the end and not the start.
        const double loop = std::min(std::floor(elapsed / Duration()), lastLoop);
        float part = Clamp01(static_cast<float>(elapsed / Duration() - loop));
        if (plan.loopKind == LoopKind::BackAndForth && std::fmod(loop, 2) == 1)
            part = 1 - part;
        const float before = plan.loopKind == LoopKind::GoOn ? static_cast<float>(loop) : 0;
        Tell([&] { plan.step(before + EasedPart(plan.ease, part)); });
    }

    void Advance(float seconds) {
        // Asked before the pause, so that a resting tween whose target is gone leaves the list
        // too.
        if (!target) {
            isOver = true;
            return;
        }
        if (!isPlaying)
            return;
        if (!isBackwards && delayLeft > 0) {
            delayLeft -= seconds;
            if (delayLeft > 0)
                return;
            // The rest of the frame already counts as motion: with 0.04 of the delay left, a frame
            // of 0.06 moves by 0.02.
            seconds = -delayLeft;
        }
        if (!std::exchange(hasStarted, true))
            Tell([this] { plan.started(); });
        if (!GoesOn())
            return;
        elapsed = std::clamp(elapsed + (isBackwards ? -seconds : seconds), 0.0, Length());
        if (elapsed < Rounding)
            elapsed = 0;
        else if (Length() - elapsed < Rounding)
            elapsed = Length();
        Show();
        if (GoesOn() && (isBackwards ? elapsed <= 0 : elapsed >= Length()))
            Finish(true);
    }

    void Finish(bool tellsHandlers) {
        // Done before the handler is told, so that it can set a kept tween going again.
        isPlaying = false;
        isOver |= !plan.isKept;
        if (tellsHandlers)
            Tell([this] { isBackwards ? plan.rewound() : plan.completed(); });
    }

    void Tell(const std::function<void()>& call) {
        if (!Guarded("tween", call))
            isOver = true;
    }
};

class Tween::List {
public:
    std::vector<std::shared_ptr<Run>> runs;

private:
    void Update() {
        // What a step starts waits for the next frame.
        const std::size_t count = runs.size();
        for (std::size_t i = 0; i < count; ++i) {
            // Found by its number and held by a pointer of its own, as a step may start tweens and
            // so move the list's memory.
            const auto run = runs[i];
            if (!run->isOver)
                run->Advance(run->plan.ignoresTimeScale ? Clock::UnscaledFrameTime() : Clock::FrameTime());
        }
        // Kill and Finish only mark a tween as over; the list lets go of it here, after the round.
        std::erase_if(runs, [](const auto& run) { return run->isOver; });
    }

    PhaseStep m_update{Phase::Tweens, [this] { Update(); }};
};

Tween::List& Tween::All() {
    return Service<List>::Get();
}

Tween Tween::Prepare(Mortal& target, TweenPlan plan) {
    const auto run = std::make_shared<Run>();
    run->target = target;
    run->plan = std::move(plan);
    // Show divides by the duration, so it must not be 0.
    run->plan.duration = std::max(run->plan.duration, 1e-4f);
    run->delayLeft = run->plan.delay;
    All().runs.push_back(run);
    Tween tween;
    tween.m_run = run;
    return tween;
}

Tween Tween::Start(Mortal& target, TweenPlan plan) {
    const Tween tween = Prepare(target, std::move(plan));
    tween.Play();
    return tween;
}

Tween Tween::Value(Mortal& target, float from, float to, float seconds, Delegate<void(float)> set, TweenPlan plan) {
    plan.duration = seconds;
    // A part beyond 1 runs past the end: from 10 to 20, 1.1 sets 21.
    plan.step = Bind(&target, [from, to, set = std::move(set)](float part) { set(from + (to - from) * part); });
    return Start(target, std::move(plan));
}

namespace {

// The start is read when the motion begins, after its delay.
template <class Get, class Set>
Tween MoveVector(Transform& target, Vector3 to, float seconds, TweenPlan plan, Get get, Set set) {
    plan.duration = seconds;
    // The start is read once and stays with the step, so a restarted tween sets out from the same
    // place even when the object was moved since.
    plan.step = Bind(
        &target, [target = Ref<Transform>(target), to, get, set, from = std::optional<Vector3>()](float part) mutable {
            if (!from)
                from = get(*target);
            set(*target, *from + (to - *from) * part);
        });
    return Tween::Start(target, std::move(plan));
}

}

Tween Tween::LocalMove(Transform& target, Vector3 to, float seconds, TweenPlan plan) {
    return MoveVector(
        target, to, seconds, std::move(plan), [](const Transform& moved) { return moved.LocalPosition(); },
        [](Transform& moved, Vector3 position) { moved.SetLocalPosition(position); });
}

Tween Tween::Scale(Transform& target, Vector3 to, float seconds, TweenPlan plan) {
    return MoveVector(
        target, to, seconds, std::move(plan), [](const Transform& moved) { return moved.LocalScale(); },
        [](Transform& moved, Vector3 scale) { moved.SetLocalScale(scale); });
}

bool Tween::IsPlaying() const {
    const auto run = m_run.lock();
    return run && run->isPlaying;
}

void Tween::Play() const {
    // A tween does not play when it is already where it is heading: one that has ended and was
    // kept needs PlayBackwards or Restart, and a fresh one cannot play backwards.
    if (const auto run = m_run.lock())
        run->isPlaying = run->isBackwards ? run->elapsed > 0 : run->elapsed < run->Length();
}

void Tween::PlayForward() const {
    if (const auto run = m_run.lock())
        run->isBackwards = false;
    Play();
}

void Tween::PlayBackwards() const {
    if (const auto run = m_run.lock())
        run->isBackwards = true;
    Play();
}

void Tween::Pause() const {
    if (const auto run = m_run.lock())
        run->isPlaying = false;
}

void Tween::Rewind() const {
    const auto run = m_run.lock();
    if (!run)
        return;
    const bool hasMoved = run->elapsed > 0;
    run->isPlaying = run->isBackwards = false;
    run->elapsed = 0;
    run->delayLeft = run->plan.delay;
    // A tween that had not left its start takes no step and tells no handler.
    if (!hasMoved || !run->target)
        return;
    run->Show();
    run->Tell([&] { run->plan.rewound(); });
}

void Tween::Restart() const {
    const auto run = m_run.lock();
    if (!run)
        return;
    // This tells `rewound` when the tween had moved. Clearing hasStarted then lets `started` be
    // told anew, which a Rewind followed by Play would not do.
    Rewind();
    run->hasStarted = false;
    Play();
}

void Tween::SetDelay(float seconds) const {
    const auto run = m_run.lock();
    if (!run)
        return;
    run->plan.delay = seconds;
    // Once the motion is under way, the new delay counts from the next Rewind or Restart.
    if (run->elapsed <= 0)
        run->delayLeft = seconds;
}

void Tween::Complete(bool tellsHandlers) const {
    const auto run = m_run.lock();
    if (!run || !run->target || run->isOver)
        return;
    // Turned forwards first, as Finish would otherwise tell `rewound`.
    run->isBackwards = false;
    run->delayLeft = 0;
    // An endless tween with a duration of 2 that stands at 5 goes to 6.
    const double endOfLoop = (std::floor(run->elapsed / run->Duration()) + 1) * run->Duration();
    run->elapsed = run->plan.loops < 1 ? endOfLoop : run->Length();
    run->Show();
    if (!run->isOver)
        run->Finish(tellsHandlers);
}

void Tween::Kill() const {
    const auto run = m_run.lock();
    if (!run)
        return;
    run->isPlaying = false;
    run->isOver = true;
}

void Tween::ForAll(const std::function<bool(const Run&)>& isMeant, void (*act)(const Tween&)) {
    // A copy, since handlers may start tweens meanwhile. One that an earlier handler ended is
    // passed over.
    const auto runs = All().runs;
    for (const auto& run : runs) {
        if (run->isOver || !isMeant(*run))
            continue;
        Tween tween;
        tween.m_run = run;
        act(tween);
    }
}

void Tween::CompleteAllOf(const Mortal& target, bool tellsHandlers) {
    const auto isMeant = [&](const Run& run) { return run.target.Get() == &target && run.isPlaying; };
    // ForAll takes a plain function pointer, which cannot capture the flag, so each value has its
    // own lambda.
    if (tellsHandlers)
        ForAll(isMeant, [](const Tween& tween) { tween.Complete(true); });
    else
        ForAll(isMeant, [](const Tween& tween) { tween.Complete(false); });
}

// Takes paused tweens too, unlike CompleteAllOf.
void Tween::KillAllOf(const Mortal& target) {
    ForAll([&](const Run& run) { return run.target.Get() == &target; }, [](const Tween& tween) { tween.Kill(); });
}

// Reaches kept tweens that have ended as well as those under way.
void Tween::RestartAll(std::string_view id) {
    ForAll([&](const Run& run) { return run.plan.id == id; }, [](const Tween& tween) { tween.Restart(); });
}

// Includes paused and kept tweens, and those that are over until the next round removes them.
std::size_t Tween::Count() {
    return All().runs.size();
}

}
