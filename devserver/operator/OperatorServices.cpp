/*
 * Collects the events that clients push, in one list for each receiver, and answers whether a
 * login's token is known. Handlers add to the lists and Copy reads them under the same lock, so
 * both may run on different threads.
 */
#include "devserver/operator/OperatorServices.h"

#include "engine/base/Log.h"

std::vector<EndPoint> OperatorServices::EndPoints() {
    return {
        Receiver("/push/platform", m_platform),
        Receiver("/push/publisher", m_publisher),
        {"/qj/login_security_xiaoq", [this](const HttpRequest& request) { return CheckLogin(request); }},
    };
}

EndPoint OperatorServices::Receiver(const char* path, std::vector<Event>& events) {
    return {path, [this, &events](const HttpRequest& request) {
                Event event = ReadQuery(request.query);
                // The query is read before the lock is taken, which then covers no more than the
                // append.
                const std::lock_guard guard(m_lock);
                events.push_back(std::move(event));
                return HttpAnswer{};
            }};
}

// Takes no lock, since the set of tokens is const and doesn't change after construction.
HttpAnswer OperatorServices::CheckLogin(const HttpRequest& request) const {
    const bool isKnown = m_tokens.contains(ReadQuery(request.query)["token"]);
    if (!isKnown)
        engine::LogWarning("A login is refused: nobody knows its token");
    return {.body = isKnown ? R"({"return_code": 0})" : R"({"return_code": 1})"};
}

std::vector<OperatorServices::Event> OperatorServices::Copy(const std::vector<Event>& events) const {
    const std::lock_guard guard(m_lock);
    return events;
}
