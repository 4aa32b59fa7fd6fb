/*
 * Keeps the state of one request between its owner and the thread that carries it. That thread
 * fills m_result through Begin, Take, Finish and Fail, and Complete publishes it; until then the
 * owner sees an empty result. Cancel only raises a flag and wakes the web thread; the transfer
 * still ends through Complete.
 */
#include "engine/web/Transfer.h"

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/web/WebThread.h"

namespace engine {

Transfer::Transfer(WebRequest asked, Web::Callback done)
    : request(std::move(asked)), m_done(std::move(done)), m_hasCallback(m_done != nullptr) {}

const WebResult& Transfer::Result() const {
    static const WebResult none;
    return IsDone() ? m_result : none;
}

void Transfer::Wait() const {
    std::unique_lock guard(m_lock);
    m_ended.wait(guard, [this] { return IsDone(); });
}

void Transfer::Cancel() {
    m_isCancelled = true;
    if (!IsDone())
        WebThread::Get().Wake();
}

void Transfer::Abandon() {
    Cancel();
    TakeCallback();
    // Without these two nothing of the owner's runs on another thread, so there is no need to
    // wait.
    if (!request.source && !mayTake)
        return;
    Wait();
    // Frees what they hold now, while the owner is still there, and not when the last pointer to
    // the transfer goes.
    request.source = {};
    mayTake = {};
}

bool Transfer::Begin(const Answer& answer) {
    m_result.status = answer.status;
    length = answer.length;
    return OnBegin(answer);
}

bool Transfer::OnBegin(const Answer& answer) {
    return answer.length <= request.largest || FailTooLarge();
}

bool Transfer::FailTooLarge() {
    return Fail(WebFailure::Damaged, Format("more than {0} bytes", request.largest));
}

bool Transfer::Take(std::string_view bytes) {
    if (static_cast<std::int64_t>(m_result.body.size() + bytes.size()) > request.largest)
        return FailTooLarge();
    m_result.body += bytes;
    received = static_cast<std::int64_t>(m_result.body.size());
    return true;
}

NextStep Transfer::Finish(const Answer& answer) {
    if (answer.status >= 400)
        Fail(WebFailure::Status, Format("HTTP status {0}", answer.status));
    return NextStep::End;
}

bool Transfer::Fail(WebFailure failure, std::string error) {
    if (m_result.IsFine()) {
        m_result.failure = failure;
        m_result.error = std::move(error);
    }
    return false;
}

void Transfer::Complete() {
    OnComplete();
    if (!m_result.IsFine() && m_result.failure != WebFailure::Cancelled)
        LogWarning("{0}: {1}", WithoutSecrets(request.address), m_result.error);
    // Under the lock, or a Wait that has just found IsDone false could miss the notice and sleep
    // on.
    const std::lock_guard guard(m_lock);
    m_isDone.store(true, std::memory_order_release);
    m_ended.notify_all();
}

}
