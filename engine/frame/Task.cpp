/*
 * Runs coroutines as tasks that a scheduler carries from frame to frame. Starting a task resumes
 * it up to its first co_await, which files its run in one of the scheduler's lists or queues, or
 * among the waiters of another run. The tasks phase resumes what has come due, and the
 * end-of-frame phase those that asked for it. The promise inside a coroutine's frame owns the run,
 * so a run lasts until End destroys that frame. A list may still hold a run that has ended; Resume
 * passes over it.
 */
#include "engine/frame/Task.h"

#include <queue>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

namespace engine {

using RunRef = std::shared_ptr<TaskRun>;

// One task from its start to its end. The coroutine's frame goes as soon as the task ends and is not running.
class TaskRun : public std::enable_shared_from_this<TaskRun> {
public:
    std::coroutine_handle<TaskPromise> frame;
    Ref<Mortal> host;
    Ref<Mortal> self;
    std::vector<RunRef> waiters;
    // Set while the coroutine is executing, when its frame must not be destroyed: a Stop then only
    // sets isStopped, and Resume ends the run once the coroutine has suspended.
    bool isResumed = false;
    bool isStopped = false;

    bool IsEnded() const { return !frame; }
    void Resume();
    void Stop();
    // The one that is being handled.
    void LogError() const;

private:
    void End();
};

namespace {

struct DueTask {
    double time;
    std::uint64_t number;
    RunRef run;

    // Turned round, because priority_queue keeps the greatest on top: the earliest time comes out
    // first and, at equal times, the lower number. Time 2.0 number 5, 1.5 number 7 and 2.0 number
    // 6 come out as 7, 5, 6.
    bool operator<(const DueTask& other) const {
        return time != other.time ? time > other.time : number > other.number;
    }
};

struct PolledTask {
    RunRef run;
    bool (*isMet)(const void*);
    const void* condition;
};

class Scheduler {
public:
    std::vector<RunRef> nextFrame, endOfFrame;
    // Waited for a task that has ended. They go on in the tasks phase, not inside the call that ended it.
    std::vector<RunRef> released;
    std::vector<PolledTask> polled;
    std::priority_queue<DueTask> scaled, real;
    std::uint64_t lastNumber = 0;

    ~Scheduler() {
        for (auto* list : {&nextFrame, &endOfFrame})
            StopAll(*list);
        for (const PolledTask& task : std::exchange(polled, {}))
            task.run->Stop();
        for (auto* queue : {&scaled, &real}) {
            for (; !queue->empty(); queue->pop())
                queue->top().run->Stop();
        }
        while (!released.empty())
            StopAll(released);
    }

private:
    static void StopAll(std::vector<RunRef>& list) {
        for (const RunRef& run : std::exchange(list, {}))
            run->Stop();
    }

    static void ResumeAll(std::vector<RunRef>& list) {
        for (const RunRef& run : std::exchange(list, {}))
            run->Resume();
    }

    static void ResumeDue(std::priority_queue<DueTask>& queue, double now) {
        // What a resumed task waits for begins with the next frame, also when it is no time at all.
        std::vector<RunRef> due;
        for (; !queue.empty() && queue.top().time <= now; queue.pop())
            due.push_back(queue.top().run);
        ResumeAll(due);
    }

    // A condition that throws ends its task. Update then finds the run ended and does not poll it
    // again.
    static bool IsMet(const PolledTask& task) {
        try {
            return task.isMet(task.condition);
        } catch (...) {
            task.run->LogError();
            task.run->Stop();
            return false;
        }
    }

    void Update() {
        // Taken out first: what a resumed task waits for begins with the next frame.
        const auto conditions = std::exchange(polled, {});
        ResumeAll(nextFrame);
        ResumeDue(scaled, Clock::Time());
        ResumeDue(real, Clock::UnscaledTime());
        for (const PolledTask& task : conditions) {
            // Has to come before IsMet: the condition may lie in the coroutine's frame, which is
            // gone once the run has ended.
            if (task.run->IsEnded())
                continue;
            if (IsMet(task))
                task.run->Resume();
            else if (!task.run->IsEnded())
                polled.push_back(task);
        }
        // A task that ends here releases its own waiters in turn. If A waits for B and B for C,
        // the end of C can carry all three through in this phase.
        while (!released.empty())
            ResumeAll(released);
    }

    PhaseStep m_update{Phase::Tasks, [this] { Update(); }};
    PhaseStep m_end{Phase::EndOfFrame, [this] { ResumeAll(endOfFrame); }};
};

Scheduler& Tasks() {
    return Service<Scheduler>::Get();
}

// Ends the tasks of a host, and the member functions of an object, when it dies.
class TaskCompanion : public LifeCompanion {
public:
    std::vector<std::weak_ptr<TaskRun>> runs;

    void Add(const RunRef& run) {
        // Clears out ended runs just when the vector would have to grow. If 6 of 8 have ended, 2
        // stay and the new one fits without an allocation.
        if (runs.size() >= 8 && runs.size() == runs.capacity())
            std::erase_if(runs, [](const auto& other) { return other.expired() || other.lock()->IsEnded(); });
        runs.push_back(run);
    }
    void TargetDied() override {
        // The list is emptied first, as stopping a run calls destructors that may add to it during
        // the walk.
        for (const auto& weak : std::exchange(runs, {})) {
            if (const RunRef run = weak.lock())
                run->Stop();
        }
    }
};

TaskCompanion& CompanionOf(Mortal& target) {
    auto& companion = target.Life().companion;
    if (!companion)
        companion = std::make_unique<TaskCompanion>();
    // The cast relies on nobody else putting another kind of companion into this slot.
    return static_cast<TaskCompanion&>(*companion);
}

}

void TaskRun::Resume() {
    if (IsEnded())
        return;
    const RunRef kept = shared_from_this();
    isResumed = true;
    frame.resume();
    isResumed = false;
    // Also done after an exception: unhandled_exception logs it, and the coroutine goes on to its
    // final suspend, where its frame stays until End destroys it.
    if (isStopped || frame.done())
        End();
}

void TaskRun::Stop() {
    isStopped = true;
    if (!isResumed && !IsEnded())
        End();
}

void TaskRun::LogError() const {
    engine::LogError("task of {0}: {1}", host ? host->Describe() : "nobody", CurrentErrorText());
}

// The handle is cleared before the frame is destroyed, so a destructor in there that stops this
// task again finds it ended. The frame's promise may be the last owner of this run, hence `kept`,
// as the waiters are still needed afterwards.
void TaskRun::End() {
    const RunRef kept = shared_from_this();
    std::exchange(frame, nullptr).destroy();
    for (const RunRef& waiter : std::exchange(waiters, {})) {
        if (!waiter->IsEnded())
            Tasks().released.push_back(waiter);
    }
}

Task::~Task() {
    // Never started: nobody else will free its frame.
    if (m_run)
        m_run->Stop();
}

bool TaskHandle::IsRunning() const {
    return m_run && !m_run->IsEnded() && !m_run->isStopped;
}

void TaskHandle::Stop() const {
    if (const RunRef run = m_run)
        run->Stop();
}

TaskHandle TaskHandle::Start(Task task, Mortal* host) {
    TaskHandle handle;
    handle.m_run = std::move(task.m_run);
    if (host) {
        handle.m_run->host = host;
        CompanionOf(*host).Add(handle.m_run);
    }
    // Both companions know the run before its first Resume, so a death during that first stretch
    // already stops it. A free function has no self.
    if (Mortal* self = handle.m_run->self.Get(); self && self != host)
        CompanionOf(*self).Add(handle.m_run);
    handle.m_run->Resume();
    return handle;
}

TaskHandle StartTask(Mortal& host, Task task) {
    return TaskHandle::Start(std::move(task), &host);
}

void StopTasks(Mortal& host) {
    // Each of its tasks holds one.
    if (host.ReferenceCount() == 0)
        return;
    auto& companion = host.Life().companion;
    if (!companion)
        return;
    // The walk goes by a copy: ending a task runs destructors that may start or stop others.
    const auto runs = static_cast<TaskCompanion&>(*companion).runs;
    for (const auto& weak : runs) {
        const RunRef run = weak.lock();
        if (run && run->host == Ref<Mortal>(host))
            run->Stop();
    }
}

bool TaskWait::await_ready() const {
    return m_kind == WaitKind::Nothing;
}

void TaskWait::await_suspend(std::coroutine_handle<TaskPromise> task) {
    const RunRef& run = task.promise().Run();
    Scheduler& tasks = Tasks();
    switch (m_kind) {
    case WaitKind::NextFrame:
        tasks.nextFrame.push_back(run);
        break;
    case WaitKind::EndOfFrame:
        tasks.endOfFrame.push_back(run);
        break;
    case WaitKind::ScaledTime:
        // A wait of 2 seconds begun at time 10 is due at 12, and ends in the first tasks phase
        // whose clock shows 12 or more.
        tasks.scaled.push({Clock::Time() + m_seconds, ++tasks.lastNumber, run});
        break;
    case WaitKind::RealTime:
        tasks.real.push({Clock::UnscaledTime() + m_seconds, ++tasks.lastNumber, run});
        break;
    case WaitKind::Condition:
        tasks.polled.push_back({run, m_isMet, m_condition});
        break;
    case WaitKind::OtherTask:
        // The bare pointer holds: between await_transform and here nothing runs that could end the
        // other task, and until its end its own promise keeps it.
        m_other->waiters.push_back(run);
        break;
    case WaitKind::Nothing:
        break;
    }
}

TaskWait NextFrame() {
    TaskWait wait;
    wait.m_kind = WaitKind::NextFrame;
    return wait;
}

TaskWait EndOfFrame() {
    TaskWait wait;
    wait.m_kind = WaitKind::EndOfFrame;
    return wait;
}

TaskWait Seconds(double seconds) {
    TaskWait wait;
    wait.m_kind = WaitKind::ScaledTime;
    wait.m_seconds = seconds;
    return wait;
}

TaskWait RealSeconds(double seconds) {
    TaskWait wait;
    wait.m_kind = WaitKind::RealTime;
    wait.m_seconds = seconds;
    return wait;
}

void TaskPromise::Prepare(Mortal* self) {
    m_run = std::make_shared<TaskRun>();
    m_run->frame = std::coroutine_handle<TaskPromise>::from_promise(*this);
    m_run->self = self;
}

void TaskPromise::unhandled_exception() const {
    m_run->LogError();
}

// For a task that is over the kind stays Nothing, so the caller goes on without suspending.
TaskWait TaskPromise::await_transform(const TaskHandle& other) {
    TaskWait wait;
    if (other.IsRunning()) {
        wait.m_kind = WaitKind::OtherTask;
        wait.m_other = other.m_run.get();
    }
    return wait;
}

// The started task has a life of its own: stopping just the one that waits leaves it running,
// while the death of their common host stops both.
TaskWait TaskPromise::await_transform(Task&& other) {
    return await_transform(TaskHandle::Start(std::move(other), m_run->host.Get()));
}

TaskWait TaskPromise::UntilDone(const void* operation, bool (*isDone)(const void*)) {
    TaskWait wait;
    if (!isDone(operation)) {
        wait.m_kind = WaitKind::Condition;
        wait.m_isMet = isDone;
        wait.m_condition = operation;
    }
    return wait;
}

}
