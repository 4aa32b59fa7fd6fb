#include "client/platform/services/ChargeManager.h"

#include "client/core/base/TimeManager.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/ServerServices.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/resources/web/WebRequestorManager.h"
#include "engine/base/Address.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Ombrin {

namespace {

constexpr int NotifyTimeout = 1000;

// Nobody buys without a role in the game.
std::optional<UserFacts> BuyerOf(const Purchase& purchase) {
    if (purchase.chargeId == 0) {
        engine::LogInfo("chargeId ++++++++++++  {0}", purchase.chargeId);
        return {};
    }
    return ServerServices::Get().Channel() ? EntityServices::Get().User() : std::nullopt;
}

}

void ChargeManager::Payment(const Purchase& purchase) const {
    const std::optional<UserFacts> buyer = BuyerOf(purchase);
    if (!buyer)
        return;
    const ServerFacts server = ServerServices::Get().ActiveServer();
    ZkPayParams order;
    order.productId = purchase.productId;
    order.productName = order.productDesc = purchase.des;
    order.dcn = purchase.dcn;
    order.price = purchase.price;
    order.buyNum = 1;
    order.coinNum = CallLuaMethodManager::GetYuanBao();
    order.serverId = std::to_string(server.gatewayId);
    order.serverName = server.name;
    order.roleId = std::to_string(buyer->roleId);
    order.roleName = buyer->roleName;
    order.roleLevel = CallLuaMethodManager::GetUserLevel();
    order.payNotifyUrl = ChargePushUrl;
    order.vip = std::to_string(CallLuaMethodManager::GetUserVipLevel());
    order.extension = purchase.extension;
    order.amount = purchase.amount;
    order.fightPower = std::to_string(CallLuaMethodManager::GetUserPower());
    ZkSDKInterface::Instance().Pay(order);
}

void ChargeManager::SetChargeUrl(const std::string& ip, int) {
    const StartUp::ADIDConfig* const channel = ServerServices::Get().Channel();
    if (!channel)
        return;
    ChargeUrl = engine::Format(channel->chargeurl(), ip);
    ChargePushUrl = engine::Format(channel->notifyurl(), ip);
}

void ChargeManager::Paymentoff(const Purchase& purchase) const {
    const std::optional<UserFacts> buyer = BuyerOf(purchase);
    if (!buyer)
        return;
    ServerServices& servers = ServerServices::Get();
    const std::string query = engine::Format("productID={0}&orderId={1}&userID={2}&channelID={3}&gameID={4}"
                                             "&serverID={5}&money={6}&currency=RMB&extension={7}"
                                             "&roleID={8}&signType=MD5&sign=",
                                             purchase.chargeId, TimeManager::cur_time_seconds(), buyer->entityId,
                                             engine::ParseInteger(servers.Channel()->chid()).value_or(0),
                                             servers.GameId(), servers.ActiveServer().gatewayId, purchase.price * 1000,
                                             engine::EncodeComponent(purchase.extension), buyer->roleId);
    engine::LogInfo("Local url ++++ :{0}?{1}", ChargePushUrl, query);
    WebRequestorManager::GetInstance().StartWebRequestByReadyCharge(
        ChargePushUrl + "?" + query + engine::EncodeComponent(NotifySignature),
        engine::Bind<&ChargeManager::OnChargeSucResponse>(), NotifyTimeout, true);
}

void ChargeManager::OnChargeSucResponse(const std::string& response, bool) {
    if (response.empty() || response.find("FAIL") != std::string::npos)
        engine::LogWarning("OnChargeSucResponse FAIL ! ");
}

}
