#pragma once

#include "client/core/base/BaseManager.h"
#include "client/resources/web/WebRequestor.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Texts from the web: configuration files, server lists, version checks, reports. Whoever asks for an address that is
// being asked already is told with the others.
class WebRequestorManager : public Singleton<WebRequestorManager> {
public:
    using ResponseDelegate = WebServices::Callback;

    // The most pushes at a time.
    static inline engine::Setting<std::size_t> s_MaxWebRequestCount{2};

    // The time is in milliseconds; `retryOnce` gives two further attempts. False when it is refused, and then nobody is
    // told.
    bool StartWebRequest(const std::string& url, ResponseDelegate callback, int timeout, bool retryOnce);
    // Past every cache on the way.
    bool StartWebRequestEx(const std::string& url, ResponseDelegate callback, int timeout, bool retryOnce);
    // For payments: refused while one to the same place is on its way, whatever its query says.
    bool StartWebRequestByReadyCharge(const std::string& url, ResponseDelegate callback, int timeout, bool retryOnce);
    bool IsLoading(const std::string& url) const;

    // For reports: a few run at a time, the others wait in their order. An ended one keeps its place until
    // ClearQQWebRequest.
    bool StartWebQQPushRequest(const std::string& url, ResponseDelegate callback, int timeout, bool retryOnce);
    void ClearQQWebRequest();

    void OnUpdate(float frameTime) override;

private:
    using Requestors = std::vector<engine::Ref<WebRequestor>>;
    struct WaitWebRequestInfo {
        std::string url;
        ResponseDelegate callback;
        int timeout;
        bool retryOnce;
    };

    static bool Start(Requestors& list, const WaitWebRequestInfo& request);
    bool StartPush(const WaitWebRequestInfo& request);
    const std::string& CacheBuster();

    Requestors m_webRequestorList, m_webQQRequestorList;
    std::vector<WaitWebRequestInfo> m_waitWebQQRequestInfoList;
    std::string s_ExtendUrl;
};

// Lets everybody who stands below ask through these requestors.
void InstallWebForCore();

}
