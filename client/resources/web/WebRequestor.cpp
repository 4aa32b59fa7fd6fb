#include "client/resources/web/WebRequestor.h"

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;

namespace {

constexpr int FurtherAttempts = 2;

std::string_view PathOf(std::string_view url) {
    return url.substr(0, url.find('?'));
}

}

bool WebRequestor::StartWebRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) {
    if (url.empty())
        return false;
    m_WebUrl = url;
    m_ResponseCallbacks = {std::move(callback)};
    m_Timeout = timeout * 0.001;
    m_RetryTimes = retryOnce ? FurtherAttempts : 0;
    m_WebReqStateType = EWebReqStateType::EWebReqState_Waiting;
    return true;
}

void WebRequestor::Join(Callback callback) {
    if (std::find(m_ResponseCallbacks.begin(), m_ResponseCallbacks.end(), callback) == m_ResponseCallbacks.end())
        m_ResponseCallbacks.push_back(std::move(callback));
}

bool WebRequestor::IsLoadingPath(std::string_view url) const {
    return !isFree() && PathOf(m_WebUrl) == PathOf(url);
}

void WebRequestor::Clear() {
    m_WebUrl.clear();
    m_ResponseCallbacks.clear();
    m_RetryTimes = 0;
    m_Call = {};
    m_WebReqStateType = EWebReqStateType::EWebReqState_Free;
}

void WebRequestor::EachFrame() {
    if (m_WebReqStateType == EWebReqStateType::EWebReqState_Waiting) {
        m_RequestTimeout = Clock::UnscaledTime() + m_Timeout;
        m_WebReqStateType = EWebReqStateType::EWebReqState_Downloading;
        m_Call = engine::Web::Start({.address = m_WebUrl});
    } else if (!isFree() && (m_Call.IsDone() || Clock::UnscaledTime() > m_RequestTimeout)) {
        TakeResult();
    }
}

void WebRequestor::TakeResult() {
    const engine::WebCall call = std::exchange(m_Call, {});
    if (call.IsDone() && call.Result().IsFine())
        return End(call.Result().body, true);
    if (m_RetryTimes > 0) {
        m_RetryTimes -= 1;
        m_WebReqStateType = EWebReqStateType::EWebReqState_Waiting;
        return;
    }
    const std::string error = engine::Format("error : {0} {1}", s_useWebRequest ? "web" : "www",
                                             call.IsDone() ? call.Result().error : "request time out!");
    engine::LogError("{0} --- {1}------------ {2} ---- {3}", engine::WithoutSecrets(m_WebUrl), error, Clock::Time(),
                     Clock::Frame());
    End(error, false);
}

void WebRequestor::End(const std::string& response, bool requestSuc) {
    m_WebReqStateType = EWebReqStateType::EWebReqState_Free;
    for (const Callback& callback : std::exchange(m_ResponseCallbacks, {}))
        engine::Guarded("web answer", [&] { callback(response, requestSuc); });
}

}
