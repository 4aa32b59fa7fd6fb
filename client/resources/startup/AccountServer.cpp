#include "client/resources/startup/AccountServer.h"

#include "client/resources/startup/ServerManager.h"
#include "engine/base/Format.h"

namespace Ombrin {

namespace {

const StartUp::ADIDConfig& Channel() {
    return ServerManager::instance().adIDConfig();
}

}

std::string AccountServer::GetLoginServerURL(const std::string& json) {
    return json.empty() ? "" : engine::Format(s_roleList, Channel().loginserverip(), UrlEncode(json));
}

std::string AccountServer::GetLoginSecurityURL(const std::string& token) {
    return token.empty() ? "" : engine::Format(s_loginSecurity, Channel().loginserverip(), UrlEncode(token));
}

std::string AccountServer::GetCustomerURL(const std::string& json) {
    return json.empty()
               ? ""
               : engine::Format(s_customer, Channel().loginserverip(), Channel().loginserverport(), UrlEncode(json));
}

}
