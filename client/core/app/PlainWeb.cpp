#include "client/core/app/PlainWeb.h"

#include "engine/base/Address.h"
#include "engine/base/Log.h"

namespace Ombrin {

namespace {

constexpr int MostPushes = 2;

int Attempts(bool retryOnce) {
    return retryOnce ? 3 : 1;
}

}

bool PlainWeb::StartWebRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) {
    if (url.empty())
        return false;
    m_requests.push_back({url, std::move(callback), timeout * 0.001, Attempts(retryOnce), false, {}});
    Send(std::prev(m_requests.end()));
    return true;
}

bool PlainWeb::StartWebQQPushRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) {
    m_waiting.push_back({url, std::move(callback), timeout * 0.001, Attempts(retryOnce), true, {}});
    SendPushes();
    return true;
}

void PlainWeb::SendPushes() {
    while (m_pushes < MostPushes && !m_waiting.empty()) {
        ++m_pushes;
        m_requests.splice(m_requests.end(), m_waiting, m_waiting.begin());
        Send(std::prev(m_requests.end()));
    }
}

void PlainWeb::Send(Requests::iterator request) {
    request->call = engine::Web::Start({.address = request->url, .timeout = request->timeout},
                                       [this, request](const engine::WebResult& result) { OnAnswer(request, result); });
}

void PlainWeb::OnAnswer(Requests::iterator request, const engine::WebResult& result) {
    if (!result.IsFine() && --request->attempts > 0)
        return Send(request);
    if (!result.IsFine())
        engine::LogError("{0}: {1}", engine::WithoutSecrets(request->url), result.error);
    const Request done = std::move(*request);
    m_requests.erase(request);
    if (done.isPush) {
        --m_pushes;
        SendPushes();
    }
    done.callback(result.IsFine() ? result.body : result.error, result.IsFine());
}

}
