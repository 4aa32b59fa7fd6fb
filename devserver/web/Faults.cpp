/*
 * Spoils the answers of a wrapped end point on demand. The handler from Orders() turns a query
 * into a Fault and queues it; the one from Over() takes the first queued fault that fits the path
 * and bends the answer by it, or passes the request through. Both run on the server's connection
 * threads, so the queue is touched only under m_lock.
 */
#include "devserver/web/Faults.h"

#include "engine/base/Text.h"

void Faults::Add(Fault fault) {
    const std::lock_guard guard(m_lock);
    m_faults.push_back(std::move(fault));
}

void Faults::Mend() {
    const std::lock_guard guard(m_lock);
    m_faults.clear();
}

// Spends one use of the first fault that fits, in the order they were added. Used-up ones stay in
// the list and are skipped until Mend(). The caller gets a copy, so it can sleep and answer
// without the lock.
std::optional<Faults::Fault> Faults::Take(const std::string& path) {
    const std::lock_guard guard(m_lock);
    for (Fault& fault : m_faults) {
        if (fault.times <= 0 || !path.starts_with(fault.path))
            continue;
        fault.times -= 1;
        return fault;
    }
    return {};
}

EndPoint Faults::Over(EndPoint good) {
    const auto answer = [this, rightly = std::move(good.answer)](const HttpRequest& request) {
        const std::optional<Fault> fault = Take(request.path);
        if (!fault)
            return rightly(request);
        std::this_thread::sleep_for(std::chrono::seconds(fault->delay));
        HttpAnswer given = fault->answer;
        // The real handler runs only if the fault has no body of its own, and only its body is
        // kept: status and headers are the fault's.
        if (given.body.empty())
            given.body = rightly(request).body;
        // Flips one bit and keeps the length: of 10 bytes, the one at index 5 changes.
        if (fault->isDamaged && !given.body.empty())
            given.body[given.body.size() / 2] ^= 1;
        return given;
    };
    return {std::move(good.path), answer};
}

EndPoint Faults::Orders() {
    return {"/fault", [this](const HttpRequest& request) { return TakeOrder(request); }};
}

HttpAnswer Faults::TakeOrder(const HttpRequest& request) {
    auto values = ReadQuery(request.query);
    const auto number = [&](const char* key) { return engine::ParseInteger(values[key]); };
    Fault fault{.path = values["path"], .times = static_cast<int>(number("times").value_or(INT_MAX))};
    fault.isDamaged = number("damaged").value_or(0) != 0;
    fault.delay = static_cast<int>(number("delay").value_or(0));
    fault.answer.status = static_cast<int>(number("status").value_or(200));
    fault.answer.body = values["body"];
    fault.answer.ignoresRange = number("ignoresRange").value_or(0) != 0;
    fault.answer.cutAfter = number("cutAfter");
    fault.answer.stallAfter = number("stallAfter");
    fault.answer.bytesPerSecond = static_cast<std::size_t>(number("bytesPerSecond").value_or(0));
    if (fault.times == 0)
        Mend();
    else
        Add(std::move(fault));
    return {};
}
