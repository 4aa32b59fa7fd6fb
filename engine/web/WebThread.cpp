/*
 * Carries the transfers on one thread that drives libcurl, and passes disk work to the file
 * thread. Start queues a transfer and wakes the loop in Run, where Begin sorts it: cancelled,
 * local, waiting for a turn, or sent at once. GoOn acts on each NextStep until Complete ends the
 * transfer and, if it has a callback, queues it for TakeDone. m_lock guards m_new and m_done;
 * m_calls, m_waiting and m_turnCount are used by the web thread alone, without a lock.
 */
#include "engine/web/WebThread.h"

#include <pthread.h>

#include "engine/base/Address.h"
#include "engine/web/CurlCall.h"
#include "engine/web/LocalFile.h"

namespace engine {

constexpr std::size_t MostTurns = 40;

WebThread& WebThread::Get() {
    static WebThread thread;
    return thread;
}

WebThread::WebThread() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    m_multi = curl_multi_init();
    s_hasStarted = true;
    m_thread = std::thread([this] { Run(); });
    ::pthread_setname_np(m_thread.native_handle(), "web");
}

WebThread::~WebThread() {
    // The flag comes before the wake, or the loop could go back to sleep. The multi handle may be
    // cleaned up only after the join, since Run still uses it.
    m_isEnding = true;
    Wake();
    m_thread.join();
    curl_multi_cleanup(m_multi);
}

void WebThread::Start(std::shared_ptr<Transfer> transfer) {
    {
        const std::lock_guard guard(m_lock);
        m_new.push_back(std::move(transfer));
    }
    Wake();
}

void WebThread::Wake() {
    curl_multi_wakeup(m_multi);
}

std::vector<std::shared_ptr<Transfer>> WebThread::TakeDone() {
    if (!m_hasDone.exchange(false))
        return {};
    const std::lock_guard guard(m_lock);
    return std::exchange(m_done, {});
}

void WebThread::Run() {
    while (!m_isEnding) {
        StartNew();
        int running = 0;
        curl_multi_perform(m_multi, &running);
        ReadMessages();
        LookAfterCalls();
        StartWaiting();
        curl_multi_poll(m_multi, nullptr, 0, MillisecondsToWait(), nullptr);
    }
    // Whoever is in Wait would otherwise wait for ever: each transfer still here is marked as
    // cancelled, and the three calls below complete it.
    for (const auto& call : m_calls)
        call->Request()->Cancel();
    for (const auto& transfer : m_waiting)
        transfer->Cancel();
    StartNew();
    LookAfterCalls();
    StartWaiting();
}

void WebThread::StartNew() {
    std::vector<std::shared_ptr<Transfer>> started;
    {
        const std::lock_guard guard(m_lock);
        started.swap(m_new);
    }
    for (const auto& transfer : started)
        Begin(transfer);
}

void WebThread::Begin(const std::shared_ptr<Transfer>& transfer) {
    const std::string& address = transfer->request.address;
    const auto path = IsWebAddress(address) ? std::nullopt : LocalPath(address);
    if (transfer->IsCancelled() || m_isEnding) {
        transfer->Fail(WebFailure::Cancelled, "cancelled");
        Complete(transfer);
    } else if (path) {
        // What lies here is no larger than whoever put it here wanted.
        transfer->request.largest = std::numeric_limits<std::int64_t>::max();
        m_files.Post([this, transfer, path] {
            NextStep next = transfer->Prepare();
            while (next == NextStep::Ask)
                next = AnswerFromFile(*transfer, *path);
            if (next == NextStep::Check)
                transfer->Check();
            Complete(transfer);
        });
    } else if (IsWebAddress(address) && transfer->HasTurns()) {
        m_waiting.push_back(transfer);
    } else if (IsWebAddress(address)) {
        GoOn(transfer, transfer->Prepare());
    } else {
        transfer->Fail(WebFailure::Address, "not an address that may be asked");
        Complete(transfer);
    }
}

void WebThread::StartWaiting() {
    // Prepare runs only when a turn is free, so a waiting download has no file open yet. Cancelled
    // ones leave even when all turns are taken. GoOn must not touch m_waiting, which is being
    // erased from here.
    std::erase_if(m_waiting, [this](const auto& transfer) {
        const bool isCancelled = transfer->IsCancelled();
        if (!isCancelled && m_turnCount == MostTurns)
            return false;
        if (isCancelled)
            transfer->Fail(WebFailure::Cancelled, "cancelled");
        GoOn(transfer, isCancelled ? NextStep::End : transfer->Prepare());
        return true;
    });
}

void WebThread::GoOn(const std::shared_ptr<Transfer>& transfer, NextStep next) {
    if (next == NextStep::Ask) {
        m_turnCount += transfer->HasTurns();
        m_calls.push_back(std::make_unique<CurlCall>(transfer));
        curl_multi_add_handle(m_multi, m_calls.back()->Handle());
    } else if (next == NextStep::Check) {
        // Reading a large file for its checksum on the web thread would hold up the other
        // requests.
        m_files.Post([this, transfer] {
            transfer->Check();
            Complete(transfer);
        });
    } else {
        Complete(transfer);
    }
}

void WebThread::ReadMessages() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
        CurlCall* call = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &call);
        // A copy, because Drop destroys the call that the reference points into. Drop also makes
        // the message invalid, so its result is read before.
        const auto transfer = call->Request();
        const NextStep next = call->Finish(message->data.result);
        Drop(*call);
        // Asking again takes back the turn that Drop has just given up, so the count does not pass
        // MostTurns.
        GoOn(transfer, next);
    }
}

void WebThread::LookAfterCalls() {
    const auto now = SteadyClock::now();
    // Backwards, because Drop moves the last call into the gap. Of 5 calls, dropping index 2 puts
    // index 4 there, which has been looked at already.
    for (std::size_t index = m_calls.size(); index-- > 0;) {
        CurlCall& call = *m_calls[index];
        if (call.IsOver(now)) {
            const auto transfer = call.Request();
            Drop(call);
            Complete(transfer);
        } else {
            call.TryAgain(now);
        }
    }
}

void WebThread::Drop(CurlCall& call) {
    m_turnCount -= call.Request()->HasTurns();
    // The handle has to leave the multi handle before pop_back destroys the call.
    curl_multi_remove_handle(m_multi, call.Handle());
    const auto found = std::ranges::find_if(m_calls, [&](const auto& each) { return each.get() == &call; });
    std::swap(*found, m_calls.back());
    m_calls.pop_back();
}

void WebThread::Complete(const std::shared_ptr<Transfer>& transfer) {
    transfer->Complete();
    if (!transfer->HasCallback())
        return;
    const std::lock_guard guard(m_lock);
    m_done.push_back(transfer);
    m_hasDone = true;
}

int WebThread::MillisecondsToWait() const {
    auto next = SteadyClock::now() + std::chrono::seconds(60);
    for (const auto& call : m_calls)
        next = std::min(next, call->NextLook());
    // Rounded up: 0.4 ms left gives 1, where 0 would make the loop spin until the time comes.
    const auto wait = std::chrono::ceil<std::chrono::milliseconds>(next - SteadyClock::now()).count();
    return static_cast<int>(std::max<std::int64_t>(wait, 0));
}

}
