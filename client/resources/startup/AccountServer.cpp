#include "client/resources/startup/AccountServer.h"

#include "client/resources/startup/ServerManager.h"

namespace Ombrin {

namespace {

const StartUp::ADIDConfig& Channel() {
    return ServerManager::instance().adIDConfig();
}

bool StaysAsItIs(char character) {
    return std::isalnum(static_cast<unsigned char>(character)) ||
           std::string_view("@!$()*,-./:;?[\\]_~").find(character) != std::string_view::npos;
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

std::string AccountServer::UrlEncode(std::string_view text) {
    std::string encoded;
    for (const char character : text)
        encoded += StaysAsItIs(character) ? std::string(1, character)
                                          : engine::Format("%{0:X2}", static_cast<unsigned char>(character));
    return encoded;
}

}
