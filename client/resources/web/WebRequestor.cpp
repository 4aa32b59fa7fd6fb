/*
 * Drives one text request from frame to frame. StartWebRequest only records it; EachFrame opens
 * the call, then watches for its end or its time limit and leaves the outcome to TakeResult. That
 * either goes back to waiting for another attempt or lets End free the requestor and tell the
 * callbacks.
 */
#include "client/resources/web/WebRequestor.h"

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;

namespace {

constexpr int FurtherAttempts = 2;

// "a?x=1" and "a?x=2" both give "a". Without a question mark find returns npos, and substr keeps
// the whole address.
std::string_view PathOf(std::string_view url) {
    return url.substr(0, url.find('?'));
}

}

bool WebRequestor::StartWebRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) {
    if (url.empty())
        return false;
    m_webUrl = url;
    m_responseCallbacks = {std::move(callback)};
    // From milliseconds to the seconds of the clock: 5000 becomes 5.
    m_timeout = timeout * 0.001;
    m_retryTimes = retryOnce ? FurtherAttempts : 0;
    m_webReqStateType = EWebReqStateType::EWebReqState_Waiting;
    return true;
}

void WebRequestor::Join(Callback callback) {
    if (std::ranges::find(m_responseCallbacks, callback) == m_responseCallbacks.end())
        m_responseCallbacks.push_back(std::move(callback));
}

bool WebRequestor::IsLoadingPath(std::string_view url) const {
    return !isFree() && PathOf(m_webUrl) == PathOf(url);
}

void WebRequestor::Clear() {
    m_webUrl.clear();
    m_responseCallbacks.clear();
    m_retryTimes = 0;
    m_call = {};
    m_webReqStateType = EWebReqStateType::EWebReqState_Free;
}

void WebRequestor::EachFrame() {
    if (m_webReqStateType == EWebReqStateType::EWebReqState_Waiting) {
        // Every attempt gets the full time again. With 5 seconds and two further attempts, a
        // silent server is given up after about 15.
        m_requestTimeout = Clock::UnscaledTime() + m_timeout;
        m_webReqStateType = EWebReqStateType::EWebReqState_Downloading;
        m_call = engine::Web::Start({.address = m_webUrl});
    } else if (!isFree() && (m_call.IsDone() || Clock::UnscaledTime() > m_requestTimeout)) {
        TakeResult();
    }
}

void WebRequestor::TakeResult() {
    // The member is emptied first, so a further attempt starts without the old call. The call may
    // be unfinished here, when the time ran out, so IsDone is asked before Result.
    const engine::WebCall call = std::exchange(m_call, {});
    if (call.IsDone() && call.Result().IsFine())
        return End(call.Result().body, true);
    if (m_retryTimes > 0) {
        m_retryTimes -= 1;
        m_webReqStateType = EWebReqStateType::EWebReqState_Waiting;
        return;
    }
    const std::string error = engine::Format("error : {0} {1}", s_useWebRequest ? "web" : "www",
                                             call.IsDone() ? call.Result().error : "request time out!");
    engine::LogError("{0} --- {1}------------ {2} ---- {3}", engine::WithoutSecrets(m_webUrl), error, Clock::Time(),
                     Clock::Frame());
    End(error, false);
}

void WebRequestor::End(const std::string& response, bool requestSuc) {
    // The state and the list are reset before anybody is told. A callback that asks for the same
    // address again then finds this requestor no longer loading and gets a new request instead of
    // joining an ended one.
    m_webReqStateType = EWebReqStateType::EWebReqState_Free;
    for (const Callback& callback : std::exchange(m_responseCallbacks, {}))
        engine::Guarded("web answer", [&] { callback(response, requestSuc); });
}

}
