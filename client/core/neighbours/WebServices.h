#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// Texts from web servers. The callback comes once, unless the request was refused.
class WebServices : public Neighbour<WebServices> {
public:
    using Callback = engine::Delegate<void(const std::string& response, bool requestSuc)>;

    // The time is in milliseconds. False when it is refused, as for an address that is being asked already.
    virtual bool StartWebRequest(const std::string& /*url*/, Callback, int /*timeout*/, bool /*retryOnce*/) {
        return false;
    }
    // For reports: only a few run at a time, the others wait in their order. Whoever made one calls ClearQQWebRequest
    // when it has ended.
    virtual bool StartWebQQPushRequest(const std::string& /*url*/, Callback, int /*timeout*/, bool /*retryOnce*/) {
        return false;
    }
    virtual void ClearQQWebRequest() {}
};

}
