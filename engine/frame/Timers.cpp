/*
 * Keeps a list of timers on the scaled clock and fires the due ones in the tasks phase. Callbacks
 * may set and cancel timers while Update runs, so it works from a sorted list of numbers and looks
 * each timer up again before Fire calls it. One-shot and repeating timers share one record, told
 * apart by whether the interval is above 0.
 */
#include "engine/frame/Timers.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

struct Timer {
    Timers::Callback callback, end;
    double start = 0, due = 0, interval = 0;
    double lasts = 0;
    std::uint64_t number = 0;
};

class TimerList {
public:
    std::vector<Timer> timers;

    void Add(Timer timer) {
        timer.start = Clock::Time();
        // After leaves a delay in `due`, which becomes a point in time here. At time 10, After(2)
        // is due at 12 and Every(0.5) at 10.5.
        timer.due = timer.start + (timer.interval > 0 ? timer.interval : timer.due);
        timer.number = ++m_lastNumber;
        timers.push_back(std::move(timer));
    }

    void Cancel(const std::function<bool(const Timer&)>& isMeant) { std::erase_if(timers, isMeant); }

private:
    void Update() {
        const double now = Clock::Time();
        const std::uint64_t newest = m_lastNumber;
        // One set or repeated by a callback waits for the next frame, so a short interval cannot hold the frame up.
        std::vector<std::pair<double, std::uint64_t>> due;
        for (const Timer& timer : timers) {
            if (timer.due <= now)
                due.emplace_back(timer.due, timer.number);
        }
        std::ranges::sort(due);
        for (const auto& [time, number] : due) {
            // Looked up by number, since an earlier callback may have cancelled this timer or
            // moved the others in the vector.
            const auto found = std::ranges::find(timers, number, &Timer::number);
            if (found != timers.end() && number <= newest)
                Fire(found, now);
        }
    }

    void Fire(std::vector<Timer>::iterator at, double now) {
        // A copy, because the callback may change the list; for the same reason the list is
        // brought up to date before the call.
        const Timer timer = *at;
        const bool isOver = timer.interval <= 0 || (timer.lasts > 0 && now >= timer.start + timer.lasts);
        // Repeats keep their rhythm: due at 10.5 with interval 0.5 and fired at 10.6, the next is
        // 11.0. After a long frame that ends at 12 it is 12, so missed calls are not made up one
        // by one.
        if (isOver || !timer.callback)
            timers.erase(at);
        else
            at->due = std::max(timer.due + timer.interval, now);
        const auto elapsed = static_cast<float>(now - timer.start);
        Guarded(timer.callback.Name(), [&] { timer.callback(elapsed); });
        if (isOver && timer.end)
            Guarded(timer.end.Name(), [&] { timer.end(elapsed); });
    }

    std::uint64_t m_lastNumber = 0;
    PhaseStep m_update{Phase::Tasks, [this] { Update(); }};
};

TimerList& List() {
    return Service<TimerList>::Get();
}

}

void Timers::After(double seconds, Callback callback) {
    Timer timer;
    timer.callback = std::move(callback);
    timer.due = std::max(0.0, seconds);
    List().Add(std::move(timer));
}

void Timers::Every(double interval, Callback callback, double total, Callback end) {
    Timer timer;
    timer.callback = std::move(callback);
    timer.end = std::move(end);
    // Kept above 0, as an interval of 0 would make this a one-shot timer.
    timer.interval = std::max(0.001, interval);
    timer.lasts = total;
    List().Add(std::move(timer));
}

void Timers::Cancel(const Callback& callback) {
    List().Cancel([&](const Timer& timer) { return timer.callback == callback; });
}

void Timers::CancelAllOf(const Mortal& target) {
    List().Cancel([&](const Timer& timer) { return timer.callback.Target() == &target; });
}

}
