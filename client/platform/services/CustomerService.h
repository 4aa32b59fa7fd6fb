#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/base/Setting.h"
#include "schema/startup/servers.pb.h"

namespace Ombrin {

// What the scripts know of who asks.
struct CustomerRole {
    int serverId = 0;
    std::string roleName;
    int roleId = 0, roleLevel = 0, vipLevel = 0;
};

// Opens two pages for the player: a chat with the customer service, which has to know whom it talks to, and the
// operator's page for payments. Without a login nothing happens.
class CustomerService : public SingletonBase<CustomerService> {
public:
    // What stands in while the channel names none: the chat, with a place for its query, and the key that signs it.
    static inline engine::Setting<std::string> s_udeskUrl, s_customerKey;

    // Asks the operator for the player's record first.
    void SendURLGetCustomer(const CustomerRole& role);
    void SendH5URL(const std::string& serverName, const CustomerRole& role) const;

    // None when something is missing that has to be there.
    static std::optional<StartUp::Customer> ReadCustomer(const std::string& json);
    static std::string Signature(const std::string& nonce, const std::string& timestamp, const std::string& token,
                                 const std::string& key);

private:
    void LoadCustomerResponse(const std::string& response, bool requestSuc);
    void SendUdesk(const StartUp::CustomerData& customer) const;

    CustomerRole m_role;
    std::string m_serverName;
};

}
