/*
 * Reports single events by putting them into the query of a web request. Query joins the facts
 * about device, account, role and server with the caller's pairs. Try runs both the building and
 * the start of the request, so an exception in either is logged and does not reach the caller. The
 * channel's settings decide whether an event goes out, except where the caller names the address.
 */
#include "client/platform/telemetry/EventPush.h"

#include "client/core/base/Account.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/ServerServices.h"
#include "client/core/neighbours/WebServices.h"
#include "client/core/utilities/DeviceInfo.h"
#include "client/platform/lobby/LaunchInfo.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

constexpr int Timeout = 10000;

// The result has no mark in front. With "&_" a pair goes out as &_level=5, with "&" as &level=5.
std::string Query(const std::string& action, std::string_view keyMark, const EventPush::Texts& keys,
                  const EventPush::Texts& values) {
    ServerServices& servers = ServerServices::Get();
    // There may be no player yet, and role_id is then 0.
    const auto user = EntityServices::Get().User();
    const std::pair<const char*, std::string> facts[] = {
        {"action_id", action},
        {"dev_identity", DeviceInfo::GetDeviceIdentifier()},
        {"account_id", std::to_string(Account::Get().id)},
        {"role_id", std::to_string(user ? user->roleId : 0)},
        {"client_second", std::to_string(engine::Clock::UnixMilliseconds() / 1000)},
        {"game_id", std::to_string(servers.GameId())},
        {"gateway_id", std::to_string(servers.GatewayId())},
        {"ch_id", OwnChannel().chid()},
        // Of players that come from a lobby on the desktop.
        {"openid", QQGameMsg::QQGameInfo::Instance().openID},
        {"os", DeviceInfo::getOSInfo()},
        {"bit", DeviceInfo::getOSBit()},
    };
    std::string query;
    for (const auto& [key, value] : facts)
        query += (query.empty() ? "" : "&") + std::string(key) + "=" + engine::EncodeComponent(value);
    // The values set the count. With fewer keys at() throws, and the event ends in the log of Try;
    // keys left over are ignored.
    for (std::size_t i = 0; i < values.size(); ++i) {
        query += keyMark;
        query += engine::EncodeComponent(keys.at(i)) + "=" + engine::EncodeComponent(values[i]);
    }
    return query;
}

// A report that fails is logged and forgotten.
void Try(const char* push, const std::function<void()>& send) {
    try {
        send();
    } catch (...) {
        engine::LogError("{0} + {1}", push, engine::CurrentErrorText());
    }
}

// Neither argument is used; the end of the request is enough to clear it.
void OnServerOpenQQPush(const std::string&, bool) {
    WebServices::Get().ClearQQWebRequest();
}

}

void EventPush::QQPush(const std::string& action_id, const Texts& keys, const Texts& values) {
    if (OwnChannel().openqqpush() && !OwnChannel().qq_pushurl().empty())
        QQPush(action_id, OwnChannel().qq_pushurl(), keys, values);
}

void EventPush::QQPush(const std::string& action_id, const std::string& url, const Texts& keys, const Texts& values) {
    // The address brings its own question mark, unlike in TavoPush, which adds one.
    Try("QQPush", [&] {
        WebServices::Get().StartWebQQPushRequest(url + Query(action_id, "&_", keys, values),
                                                 engine::Bind<&OnServerOpenQQPush>(), Timeout, false);
    });
}

void EventPush::TavoPush(const std::string& action_id, const Texts& keys, const Texts& values) {
    if (OwnChannel().tavopushurl().empty())
        return;
    Try("TavoPush", [&] {
        WebServices::Get().StartWebRequest(OwnChannel().tavopushurl() + "?" + Query(action_id, "&", keys, values), {},
                                           Timeout, false);
    });
}

}
