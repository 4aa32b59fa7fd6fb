#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>

#include "engine/web/Web.h"

namespace engine {

// How a server, or the disk, answers before the first byte of the body. What is unknown is -1.
struct Answer {
    int status = 0;
    std::int64_t length = -1;
    std::int64_t rangeStart = -1, rangeTotal = -1;
};

enum class NextStep {
    Ask,   // make the request
    Check, // all bytes are there: see whether they are right
    End,
};

// One request, as its owner and the web thread share it. The result of this one is a body in memory.
class Transfer {
public:
    Transfer(WebRequest request, Web::Callback done);
    virtual ~Transfer() = default;

    // For the owner.
    bool IsDone() const { return m_isDone.load(std::memory_order_acquire); }
    const WebResult& Result() const;
    void Wait() const;
    void Cancel();
    // Cancels it and waits until nothing that the owner gave with it runs any more.
    void Abandon();
    Web::Callback TakeCallback() { return std::exchange(m_done, {}); }
    std::atomic<std::int64_t> received = 0, length = -1, sent = 0;

    // For the web thread, in this order.
    // Whether it waits while many of its kind are on their way.
    virtual bool HasTurns() const { return false; }
    virtual NextStep Prepare() { return NextStep::Ask; }
    // These two give false once the transfer has failed.
    bool Begin(const Answer& answer);
    virtual bool Take(std::string_view bytes);
    // Once everything came.
    virtual NextStep Finish(const Answer& answer);
    // On the file thread, because it takes its time.
    virtual void Check() {}
    void Complete();

    // The first failure counts. Always false.
    bool Fail(WebFailure failure, std::string error);
    WebFailure Failure() const { return m_result.failure; }
    bool IsCancelled() const { return m_isCancelled; }
    bool HasCallback() const { return m_hasCallback; }

    WebRequest request;
    std::function<bool(std::size_t)> mayTake;

protected:
    virtual bool OnBegin(const Answer& answer);
    virtual void OnComplete() {}

private:
    bool FailTooLarge();

    WebResult m_result;
    Web::Callback m_done;
    const bool m_hasCallback;
    std::atomic<bool> m_isCancelled = false, m_isDone = false;
    mutable std::mutex m_lock;
    mutable std::condition_variable m_ended;
};

}
