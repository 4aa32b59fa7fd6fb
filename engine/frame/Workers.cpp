/*
 * Hands jobs to a few threads and brings their results back to the main thread. Run files each job
 * twice: in `waiting`, from which a thread takes it, and in `begun`, from which Deliver collects
 * it once it is done. The lock guards `waiting` and the done flags.
 */
#include "engine/frame/Workers.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

constexpr unsigned MostThreads = 4;

struct Job {
    std::function<void()> work;
    std::function<void()> then;
    // Guarded by the lock.
    bool isDone = false;
};

}

struct Workers::State {
    std::mutex lock;
    std::condition_variable_any hasWork;
    std::condition_variable hasResult;
    std::deque<std::shared_ptr<Job>> waiting;
    // In the order in which they were asked for; results are delivered in it as far as they are there.
    std::vector<std::shared_ptr<Job>> begun;
    // Declared after what Work uses: the threads are stopped and joined in their destructors,
    // before the lock and the queue go.
    std::vector<std::jthread> threads;

    State() {
        // Between 1 and 4, leaving a core to the main thread where it can: 8 cores give 4 threads,
        // 4 give 3, and an unknown number, reported as 0, gives 1.
        const unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, MostThreads + 1) - 1;
        for (unsigned i = 0; i < count; ++i)
            threads.emplace_back([this](std::stop_token stop) { Work(stop); });
    }

    void Work(const std::stop_token& stop) {
        std::unique_lock guard(lock);
        // The wait also returns true when a stop is asked for while jobs are left; the second test
        // leaves those undone.
        while (hasWork.wait(guard, stop, [this] { return !waiting.empty(); }) && !stop.stop_requested()) {
            const std::shared_ptr<Job> job = std::move(waiting.front());
            waiting.pop_front();
            guard.unlock();
            Guarded("background work", job->work);
            // Frees the captures on this thread, before the job counts as done.
            job->work = nullptr;
            guard.lock();
            job->isDone = true;
            hasResult.notify_one();
        }
    }

    void Deliver() {
        if (begun.empty())
            return;
        std::vector<std::shared_ptr<Job>> done;
        {
            std::unique_lock guard(lock);
            const auto isDone = [](const auto& job) { return job->isDone; };
            if (!Frame::IsRunning())
                hasResult.wait(guard, [&] { return std::ranges::all_of(begun, isDone); });
            // With A and C done out of A, B, C, the list becomes B, A, C: A and C are delivered in
            // that order and B stays.
            const auto firstDone = std::stable_partition(begun.begin(), begun.end(), std::not_fn(isDone));
            done.assign(firstDone, begun.end());
            begun.erase(firstDone, begun.end());
        }
        // Outside the lock, because `then` may call Run, which takes it.
        for (const auto& job : done)
            Guarded("result of background work", job->then);
    }

    PhaseStep results{Phase::Results, [this] { Deliver(); }};
};

void Workers::Run(std::function<void()> work, std::function<void()> then) {
    State& state = Service<State>::Get();
    auto job = std::make_shared<Job>(Job{std::move(work), std::move(then)});
    // Touched without the lock, so Run has to be called on the thread that delivers.
    state.begun.push_back(job);
    {
        std::lock_guard guard(state.lock);
        state.waiting.push_back(std::move(job));
    }
    state.hasWork.notify_one();
}

}
