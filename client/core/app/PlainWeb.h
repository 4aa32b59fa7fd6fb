#pragma once

#include <list>

#include "client/core/neighbours/WebServices.h"
#include "engine/web/Web.h"

namespace Ombrin {

// Holds the place of the pooled requestors until they are built.
class PlainWeb : public WebServices {
public:
    bool StartWebRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) override;
    bool StartWebQQPushRequest(const std::string& url, Callback callback, int timeout, bool retryOnce) override;

private:
    struct Request {
        std::string url;
        Callback callback;
        double timeout;
        int attempts;
        bool isPush;
        engine::WebCall call;
    };
    using Requests = std::list<Request>;

    void Send(Requests::iterator request);
    void OnAnswer(Requests::iterator request, const engine::WebResult& result);
    void SendPushes();

    // Those that run, and pushes that wait for their turn.
    Requests m_requests, m_waiting;
    int m_pushes = 0;
};

}
