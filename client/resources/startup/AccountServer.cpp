#include "client/resources/startup/AccountServer.h"

#include "client/core/base/OwnChannel.h"
#include "engine/base/Format.h"

namespace Ombrin {

std::string AccountServer::GetLoginServerURL(const std::string& json) {
    return json.empty() ? "" : engine::Format(s_roleList, OwnChannel().loginserverip(), UrlEncode(json));
}

std::string AccountServer::GetLoginSecurityURL(const std::string& token) {
    return token.empty() ? "" : engine::Format(s_loginSecurity, OwnChannel().loginserverip(), UrlEncode(token));
}

std::string AccountServer::GetCustomerURL(const std::string& json) {
    return json.empty() ? ""
                        : engine::Format(s_customer, OwnChannel().loginserverip(), OwnChannel().loginserverport(),
                                         UrlEncode(json));
}

}
