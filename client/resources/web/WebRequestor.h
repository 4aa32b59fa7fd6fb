#pragma once

#include "client/core/neighbours/WebServices.h"
#include "engine/base/Setting.h"
#include "engine/object/Component.h"
#include "engine/web/Web.h"

namespace Ombrin {

enum class EWebReqStateType { EWebReqState_Free, EWebReqState_Waiting, EWebReqState_Downloading };

// One request for a text, with its attempts. Everybody who asked for it is told.
class WebRequestor : public engine::Component {
public:
    using Callback = WebServices::Callback;

    // Which of the platform's two ways to the web serves. There is one left; it still names itself in error texts.
    static inline engine::Setting<bool> s_useWebRequest{true};

    bool isFree() const { return m_webReqStateType == EWebReqStateType::EWebReqState_Free; }
    // The time is in milliseconds. False for an empty address.
    bool StartWebRequest(const std::string& url, Callback callback, int timeout, bool retryOnce);
    // Tells one more caller; the same callback is told once.
    void Join(Callback callback);
    bool IsLoading(std::string_view url) const { return !isFree() && m_webUrl == url; }
    // Whatever the query is.
    bool IsLoadingPath(std::string_view url) const;
    void Clear();

    void EachFrame() override;

private:
    void TakeResult();
    void End(const std::string& response, bool requestSuc);

    std::vector<Callback> m_responseCallbacks;
    std::string m_webUrl;
    int m_retryTimes = 0;
    double m_timeout = 0;
    double m_requestTimeout = 0;
    EWebReqStateType m_webReqStateType = EWebReqStateType::EWebReqState_Free;
    engine::WebCall m_call;
};

}
