/*
 * Runs text requests on pooled requestors, in two separate lists. Ordinary requests start at once,
 * or join one with the same address, and OnUpdate offers their list to the pool. Pushes are
 * limited in number; those beyond the limit queue up, and OnUpdate starts them one by one as
 * places become free. Both ways end in Start, which gets the requestor and sets it going.
 */
#include "client/resources/web/WebRequestorManager.h"

#include "client/core/base/ComponentPoolManager.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

template <class Requestors, class Matches>
auto FindIn(const Requestors& list, Matches matches) {
    // Empty references in the list are skipped before matches gets to see the requestor.
    return std::ranges::find_if(list, [&](const auto& requestor) { return requestor && matches(*requestor); });
}

struct WebForCore : WebServices {
    bool StartWebRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) override {
        return WebRequestorManager::GetInstance().StartWebRequest(url, std::move(callback), timeout, retryOnce);
    }
    bool StartWebQQPushRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) override {
        return WebRequestorManager::GetInstance().StartWebQQPushRequest(url, std::move(callback), timeout, retryOnce);
    }
    void ClearQQWebRequest() override { WebRequestorManager::GetInstance().ClearQQWebRequest(); }
};

}

bool WebRequestorManager::Start(Requestors& list, const WaitWebRequestInfo& request) {
    // Checked before a requestor leaves the pool. An empty address is the one thing that
    // WebRequestor::StartWebRequest refuses, so its result can be ignored below.
    if (request.url.empty())
        return false;
    const engine::Ref<WebRequestor> requestor = ComponentPoolManager::GetInstance().GetVessor<WebRequestor>();
    if (!requestor)
        return false;
    requestor->GetObject().SetActive(true);
    // The answer is waited for whatever scene comes next.
    requestor->GetObject().Persist();
    requestor->StartWebRequest(request.url, request.callback, request.timeout, request.retryOnce);
    list.push_back(requestor);
    return true;
}

bool WebRequestorManager::StartWebRequest(const std::string& url, ResponseDelegate callback, int timeout,
                                          bool retryOnce) {
    engine::LogInfo("StartWebRequest {0} --- {1} --- {2}", engine::WithoutSecrets(url), timeout, retryOnce);
    // The address has to be equal in full, query included. Whoever joins shares the time limit and
    // the attempts of the first caller; their own values go no further than the log.
    const auto same = FindIn(m_webRequestorList, [&](const WebRequestor& other) { return other.IsLoading(url); });
    if (same == m_webRequestorList.end())
        return Start(m_webRequestorList, {url, std::move(callback), timeout, retryOnce});
    (*same)->Join(std::move(callback));
    return true;
}

bool WebRequestorManager::StartWebRequestEx(const std::string& url, ResponseDelegate callback, int timeout,
                                            bool retryOnce) {
    // This has to come before the suffix is added, since an empty address with a suffix would pass
    // the check in Start.
    if (url.empty())
        return false;
    // "a" becomes "a?t=..." and "a?x=1" becomes "a?x=1&t=...".
    const char mark = url.find('?') == std::string::npos ? '?' : '&';
    return StartWebRequest(url + mark + CacheBuster(), std::move(callback), timeout, retryOnce);
}

bool WebRequestorManager::StartWebRequestByReadyCharge(const std::string& url, ResponseDelegate callback, int timeout,
                                                       bool retryOnce) {
    // Without the query, "pay?id=1" on its way blocks "pay?id=2". The list is the one for ordinary
    // requests, so those block as well. The refused callback does not join the running request.
    const auto same = FindIn(m_webRequestorList, [&](const WebRequestor& other) { return other.IsLoadingPath(url); });
    if (same == m_webRequestorList.end())
        return StartWebRequest(url, std::move(callback), timeout, retryOnce);
    engine::LogInfo("StartWebRequest IsLoading {0} --- {1} --- {2}", engine::WithoutSecrets(url), timeout, retryOnce);
    return false;
}

bool WebRequestorManager::IsLoading(const std::string& url) const {
    // An empty address counts as loading, although Start lets none into the list.
    return url.empty() || FindIn(m_webRequestorList, [&](const WebRequestor& other) { return other.IsLoading(url); }) !=
                              m_webRequestorList.end();
}

bool WebRequestorManager::StartWebQQPushRequest(const std::string& url, ResponseDelegate callback, int timeout,
                                                bool retryOnce) {
    const WaitWebRequestInfo request{url, std::move(callback), timeout, retryOnce};
    // Nobody overtakes those who wait.
    if (m_webQQRequestorList.size() < s_MaxWebRequestCount && m_waitWebQQRequestInfoList.empty())
        return StartPush(request);
    // True means here that the push is queued, not that it has started. With a limit of 2, the
    // third push lands here.
    m_waitWebQQRequestInfoList.push_back(request);
    return true;
}

bool WebRequestorManager::StartPush(const WaitWebRequestInfo& request) {
    engine::LogInfo("QQ StartWebRequest {0} --- {1} --- {2}", engine::WithoutSecrets(request.url), request.timeout,
                    request.retryOnce);
    return Start(m_webQQRequestorList, request);
}

void WebRequestorManager::ClearQQWebRequest() {
    // This is what makes room for pushes. OnUpdate offers only the ordinary list to the pool, so
    // without this call ended pushes keep counting against the limit and the queue stands still.
    ComponentPoolManager::GetInstance().AddFreeToCache(m_webQQRequestorList);
}

void WebRequestorManager::OnUpdate(float) {
    ComponentPoolManager::GetInstance().AddFreeToCache(m_webRequestorList);
    // One push at most starts per update: with two free places and three waiting, the second place
    // is filled on the next update.
    if (m_webQQRequestorList.size() >= s_MaxWebRequestCount || m_waitWebQQRequestInfoList.empty())
        return;
    // Moved out before the erase, which destroys the front element; StartPush only takes a
    // reference.
    const WaitWebRequestInfo next = std::move(m_waitWebQQRequestInfoList.front());
    m_waitWebQQRequestInfoList.erase(m_waitWebQQRequestInfoList.begin());
    StartPush(next);
}

const std::string& WebRequestorManager::CacheBuster() {
    // Made once and then kept, so the same address gets the same suffix each time. StartWebRequest
    // can therefore still find a running request for it and join the callers.
    if (s_ExtendUrl.empty())
        s_ExtendUrl = "t=" + std::to_string(engine::Clock::LocalTicks());
    return s_ExtendUrl;
}

void InstallWebForCore() {
    WebServices::Install(std::make_unique<WebForCore>());
}

}
