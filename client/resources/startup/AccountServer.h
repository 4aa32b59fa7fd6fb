#pragma once

#include "engine/base/Address.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Addresses of the web service that knows the accounts.
class AccountServer {
public:
    // The project's settings change them. {0} is the channel's server, and the last number what is asked.
    static inline engine::Setting<std::string> s_roleList{"https://{0}/qj/role_list?json_data={1}"};
    static inline engine::Setting<std::string> s_loginSecurity{"https://{0}/qj/login_security_xiaoq?token={1}"};
    static inline engine::Setting<std::string> s_customer{"http://{0}:{1}/zksdk/user/get_user_info?json_data={2}"};

    // Empty without something to ask.
    static std::string GetLoginServerURL(const std::string& json);
    static std::string GetLoginSecurityURL(const std::string& token);
    static std::string GetCustomerURL(const std::string& json);

    // For one value of a query, as everywhere.
    static std::string UrlEncode(std::string_view text) { return engine::EncodeComponent(text); }
};

}
