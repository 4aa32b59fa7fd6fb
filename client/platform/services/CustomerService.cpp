/*
 * Opens the customer chat and the payment page in the SDK's customer view. The chat takes two
 * steps: SendURLGetCustomer asks for the player's record, then LoadCustomerResponse reads it and
 * SendUdesk builds a signed address from it. The role and the server's name wait in m_role and
 * m_serverName in between, because the answer doesn't contain them. SendH5URL needs no request and
 * builds its address at once from its arguments, the login and the channel.
 */
#include "client/platform/services/CustomerService.h"

#include <random>

#include "client/config/SettingMgr.h"
#include "client/core/base/Account.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/base/TimeManager.h"
#include "client/core/utilities/JsonText.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/resources/startup/AccountServer.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/WebRequestorManager.h"
#include "engine/base/Address.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/digest/Sha1.h"

namespace Ombrin {

using engine::EncodeComponent;
using engine::Format;
using engine::Json;
using engine::LogInfo;

namespace {

constexpr int Timeout = 10000;

// Ids are kept as text but sent as numbers. Text that is no number becomes 0 and doesn't stop the
// request.
std::int64_t NumberOf(const std::string& text) {
    return engine::ParseInteger(text).value_or(0);
}

// Nobody can guess the next one.
std::string GetRandomNONCE(int size) {
    constexpr std::string_view Letters = "0123456789abcdefghijklmnopqrstuvwxyz";
    // Each letter is drawn from the random device itself, not from a generator seeded once, whose
    // later output would follow from its state.
    std::random_device chance;
    // Both ends belong to the range, hence the minus one: 36 letters have the indices 0 to 35.
    std::uniform_int_distribution<std::size_t> any(0, Letters.size() - 1);
    std::string text;
    for (int i = 0; i < size; ++i)
        text += Letters[any(chance)];
    return text;
}

void OpenPage(const std::string& address) {
    ZkSDKInterface::Instance().OpenCustomer(address, "", "");
}

}

void CustomerService::SendURLGetCustomer(const CustomerRole& role) {
    const auto& login = Account::Get().channelUser;
    if (!login)
        return;
    const ServerManager& servers = ServerManager::instance();
    m_role = role;
    m_serverName = servers.serverName;
    const Json who = Json::Members{{"appId", NumberOf(servers.m_appId)},
                                   {"channelId", NumberOf(servers.m_channel)},
                                   {"userId", NumberOf(login->userID)}};
    WebRequestorManager::GetInstance().StartWebRequest(AccountServer::GetCustomerURL(who.Dump()),
                                                       engine::Bind<&CustomerService::LoadCustomerResponse>(this),
                                                       Timeout, false);
}

std::optional<StartUp::Customer> CustomerService::ReadCustomer(const std::string& text) {
    const std::optional<Json> json = ParseObject(text);
    // Without an object under "data" there is nothing to read, whatever "state" and "msg" say.
    if (!json || !(*json)["data"].IsObject())
        return {};
    const Json& data = (*json)["data"];
    // One flag gathers what the readers below find wrong. They always return some value, so the
    // fields can be set in a row and judged once at the end.
    bool isWhole = true;
    enum Need { MayBeMissing, MayBeNull };
    const auto read = [&isWhole](const Json& from, const char* key, Need need) {
        const Json& value = from[key];
        // The two needs exclude each other. MayBeMissing lets a key be absent but not null;
        // MayBeNull lets it be null but not absent. So "msg": null spoils the record while no
        // "msg" is fine, and "lastOrderTime": null is fine while no "lastOrderTime" spoils it.
        if (value.IsNone() && from.Has(key) != (need == MayBeNull))
            isWhole = false;
        return TextOf(value);
    };
    const auto readNumber = [&](const Json& from, const char* key, Need need) {
        const std::string number = read(from, key, need);
        const auto value = engine::ParseInteger32(number);
        // An empty value was judged by read already and counts as 0 here. Anything else must be a
        // 32-bit integer: "statisMoney": null gives 0, while "12x" or 3000000000 spoils the
        // record.
        isWhole &= value || from[key].IsNone();
        return value.value_or(0);
    };
    StartUp::Customer customer;
    customer.set_state(readNumber(*json, "state", MayBeMissing));
    customer.set_msg(read(*json, "msg", MayBeMissing));
    StartUp::CustomerData& found = *customer.mutable_data();
    found.set_userid(readNumber(data, "userId", MayBeMissing));
    found.set_channelid(readNumber(data, "channelId", MayBeMissing));
    found.set_userlevel(read(data, "userLevel", MayBeMissing));
    found.set_statismoney(readNumber(data, "statisMoney", MayBeNull));
    found.set_lastordertime(read(data, "lastOrderTime", MayBeNull));
    found.set_lastordermoney(readNumber(data, "lastOrderMoney", MayBeNull));
    return isWhole ? std::optional(customer) : std::nullopt;
}

// Without a whole record the chat is not opened. The state and message in it are logged but decide
// nothing.
void CustomerService::LoadCustomerResponse(const std::string& response, bool) {
    const auto customer = ReadCustomer(response);
    if (!customer) {
        engine::LogError("LoadCustomerXml  Fail  {0}", response);
        return;
    }
    LogInfo("LoadCustomerXml  Suc  {0}", customer->ShortDebugString());
    SendUdesk(customer->data());
}

// The order of the fields, the bare key at the end and the capitals all belong to the signature.
// Nonce "ab", timestamp "5", token "t" and key "k" are hashed as
// "nonce=ab&timestamp=5&web_token=t&k". The token goes in unencoded, though the address carries it
// encoded.
std::string CustomerService::Signature(const std::string& nonce, const std::string& timestamp, const std::string& token,
                                       const std::string& key) {
    return engine::ToUpper(
        engine::Sha1Of(Format("nonce={0}&timestamp={1}&web_token={2}&{3}", nonce, timestamp, token, key)));
}

void CustomerService::SendUdesk(const StartUp::CustomerData& customer) const {
    const auto& login = Account::Get().channelUser;
    const StartUp::ADIDConfig& channel = OwnChannel();
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    // Asked again because the login may have ended while the record was on its way.
    if (!login)
        return;
    // Address and key fall back separately, so a channel may name just one of them.
    const std::string& chat = channel.udeskurl().empty() ? s_udeskUrl : channel.udeskurl();
    const std::string& key = channel.udeskkey().empty() ? s_customerKey : channel.udeskkey();

    // The settings' formats take their values by position, so a change of order here needs one
    // there. Texts are encoded before they go in; the numbers need no encoding.
    const std::string record =
        Format(settings.format_str1(), customer.userid(), customer.channelid(), EncodeComponent(customer.userlevel()),
               customer.statismoney(), EncodeComponent(customer.lastordertime()), customer.lastordermoney());
    const std::string role =
        Format(settings.format_str2(), EncodeComponent(channel.chid()), EncodeComponent(m_serverName), m_role.serverId,
               EncodeComponent(m_role.roleName), m_role.roleId, m_role.roleLevel, m_role.vipLevel);
    // The signature and the address must carry the same nonce and timestamp, so both are made once
    // and kept.
    const std::string nonce = GetRandomNONCE(16), timestamp = std::to_string(TimeManager::cur_time_millseconds());
    const std::string signature = Signature(nonce, timestamp, login->token, key);
    // The three parts are joined with nothing between them: any "&" before "role" fields or
    // "nonce" has to come from the settings' formats. The key only enters the signature and is not
    // part of the address.
    const std::string address = Format(chat, record + role +
                                                 Format("nonce={0}&signature={1}&timestamp={2}&web_token={3}", nonce,
                                                        signature, timestamp, EncodeComponent(login->token)));
    LogInfo("udesk  url  {0}", engine::WithoutSecrets(address));
    OpenPage(address);
}

void CustomerService::SendH5URL(const std::string& serverName, const CustomerRole& role) const {
    const Account& account = Account::Get();
    if (!account.channelUser)
        return;
    const ServerManager& servers = ServerManager::instance();
    const StartUp::ADIDConfig& channel = OwnChannel();
    // Unlike the chat, this page has no address to fall back on.
    if (channel.h5chargeurl().empty()) {
        LogInfo(" H5 url is null");
        return;
    }
    const Json who = Json::Members{{"token", account.channelUser->token},
                                   {"roleID", role.roleId},
                                   {"roleName", role.roleName},
                                   {"severName", serverName},
                                   {"serverID", role.serverId},
                                   {"roleLevel", role.roleLevel},
                                   {"account_id", account.id},
                                   {"account_from", channel.account_from()},
                                   {"ch_id", channel.chid()},
                                   {"game_id", servers.gameId}};
    // The whole JSON becomes one encoded value in the channel's address. The login's token is in
    // it, and the address isn't logged.
    OpenPage(Format(channel.h5chargeurl(), EncodeComponent(who.Dump())));
}

}
