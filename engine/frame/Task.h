#pragma once

#include <coroutine>

#include "engine/life/Ref.h"

// Work that runs over many frames, written as one function:
//
//     Task Door::OpenSlowly(float seconds) {
//         while (m_angle < 90) {
//             m_angle += 90 / seconds * Clock::FrameTime();
//             co_await NextFrame();
//         }
//         co_await Seconds(2);
//         Close();
//     }
//
// Starting a task runs it at once, up to its first wait. It ends with its host: when the host dies or goes inactive.
// A task that is a member function ends with that object too, whatever its host. Dropping the handle does not stop it.
//
// Give a record a name before a `co_await` that uses it: g++ 12 destroys a braced record, or a lambda whose captures
// have destructors, twice when it stands inside the expression.
namespace engine {

class TaskRun;
class TaskPromise;

class [[nodiscard]] Task {
public:
    using promise_type = TaskPromise;

    Task(Task&& other) noexcept : m_run(std::move(other.m_run)) {}
    Task& operator=(Task&&) = delete;
    ~Task();

private:
    friend class TaskPromise;
    friend class TaskHandle;
    explicit Task(std::shared_ptr<TaskRun> run) : m_run(std::move(run)) {}

    std::shared_ptr<TaskRun> m_run;
};

// Harmless to keep, ask and stop after the task has ended.
class TaskHandle {
public:
    TaskHandle() = default;

    bool IsRunning() const;
    // The task makes no further call. One that stops itself runs on to its next wait and ends there.
    void Stop() const;

private:
    friend class TaskPromise;
    friend class TaskWait;
    friend TaskHandle StartTask(Mortal& host, Task task);
    static TaskHandle Start(Task task, Mortal* host);
    std::shared_ptr<TaskRun> m_run;
};

TaskHandle StartTask(Mortal& host, Task task);
// Every task that runs for this host. Member functions of the host that run elsewhere go on.
void StopTasks(Mortal& host);

// Whatever takes a while and tells when it is over, such as a load or a web call; a task can wait for it.
template <class T>
concept Operation = requires(const T& operation) {
    { operation.IsDone() } -> std::same_as<bool>;
};

enum class WaitKind { Nothing, NextFrame, EndOfFrame, ScaledTime, RealTime, Condition, OtherTask };

// What `co_await` takes inside a task. Made by the functions below; trivially destructible, so that it may stand in the
// expression.
class TaskWait {
public:
    bool await_ready() const;
    void await_suspend(std::coroutine_handle<TaskPromise> task);
    void await_resume() const {}

private:
    friend TaskWait NextFrame();
    friend TaskWait EndOfFrame();
    friend TaskWait Seconds(double seconds);
    friend TaskWait RealSeconds(double seconds);
    template <class Condition>
    friend class ConditionWait;
    friend class TaskPromise;

    WaitKind m_kind = WaitKind::Nothing;
    double m_seconds = 0;
    bool (*m_isMet)(const void*) = nullptr;
    const void* m_condition = nullptr;
    TaskRun* m_other = nullptr;
};

TaskWait NextFrame();
TaskWait EndOfFrame();
// Scaled time: stands still at time scale 0.
TaskWait Seconds(double seconds);
TaskWait RealSeconds(double seconds);

// Polls once a frame; goes on at once when the condition is met already.
template <class Condition>
class ConditionWait : public TaskWait {
public:
    explicit ConditionWait(Condition condition) : m_test(condition) {
        m_kind = WaitKind::Condition;
        m_isMet = [](const void* test) { return static_cast<bool>((*static_cast<const Condition*>(test))()); };
    }
    void await_suspend(std::coroutine_handle<TaskPromise> task) {
        m_condition = &m_test;
        TaskWait::await_suspend(task);
    }
    bool await_ready() const { return m_test(); }

private:
    Condition m_test;
};

template <class Condition>
ConditionWait<Condition> Until(Condition condition) {
    static_assert(std::is_trivially_destructible_v<Condition>,
                  "a condition whose captures have destructors breaks inside co_await: write while (!ready()) co_await "
                  "NextFrame();");
    return ConditionWait<Condition>(condition);
}

class TaskPromise {
public:
    template <class... Args>
    TaskPromise(Args&... args) {
        Prepare(Self(args...));
    }
    TaskPromise(const TaskPromise&) = delete;

    Task get_return_object() { return Task(m_run); }
    std::suspend_always initial_suspend() const { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() const;

    template <class Wait>
    requires std::is_base_of_v<TaskWait, Wait> Wait await_transform(Wait wait) { return wait; }
    // Whoever waits for a task that failed or was stopped goes on.
    TaskWait await_transform(const TaskHandle& other);
    // Starts the other task on the same host and waits for it.
    TaskWait await_transform(Task&& other);
    // The operation has to live as long as the wait: keep it in a local of the task.
    template <Operation T>
    TaskWait await_transform(const T& operation) {
        return UntilDone(&operation, [](const void* waited) { return static_cast<const T*>(waited)->IsDone(); });
    }
    template <Operation T>
    TaskWait await_transform(const T&& temporary) = delete;

    const std::shared_ptr<TaskRun>& Run() const { return m_run; }

private:
    static TaskWait UntilDone(const void* operation, bool (*isDone)(const void*));
    static Mortal* Self() { return nullptr; }
    template <class First, class... Rest>
    static Mortal* Self(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Mortal, First>)
            return const_cast<std::remove_const_t<First>*>(&first);
        else
            return nullptr;
    }
    void Prepare(Mortal* self);

    std::shared_ptr<TaskRun> m_run;
};

namespace detail {

// The object of a member function arrives as a reference. A lambda does too, as a type that is incomplete inside its
// own body: whether it captures cannot be asked there, so all lambdas are refused.
template <class Arg>
inline constexpr bool IsSafeSelf = false;
template <class Arg>
requires requires {
    sizeof(std::remove_reference_t<Arg>);
}
inline constexpr bool IsSafeSelf<Arg> = std::is_base_of_v<Mortal, std::remove_reference_t<Arg>>;

template <class... Args>
inline constexpr bool AreTaskParameters = true;
template <class First, class... Rest>
inline constexpr bool AreTaskParameters<First, Rest...> = (!std::is_reference_v<First> ||
                                                           IsSafeSelf<First>)&&(!std::is_reference_v<Rest> && ...);

}

}

template <class... Args>
struct std::coroutine_traits<engine::Task, Args...> {
    static_assert(engine::detail::AreTaskParameters<Args...>,
                  "a task takes its parameters by value, and is a free function or a member of something Mortal: "
                  "references and captures would dangle after the first wait");
    using promise_type = engine::TaskPromise;
};
