#include "client/platform/services/ChargeManager.h"

#include "client/core/base/OwnChannel.h"
#include "client/core/base/TimeManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/WebRequestorManager.h"
#include "engine/base/Address.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Ombrin {

namespace {

constexpr int NotifyTimeout = 1000;

// Nobody buys without a role in the game.
const UserEntity* BuyerOf(const Purchase& purchase) {
    if (purchase.chargeId != 0)
        return FindUser();
    engine::LogInfo("chargeId ++++++++++++  {0}", purchase.chargeId);
    return nullptr;
}

}

void ChargeManager::Payment(const Purchase& purchase) const {
    const UserEntity* const buyer = BuyerOf(purchase);
    if (!buyer)
        return;
    const ServerManager& server = ServerManager::instance();
    ZkPayParams order;
    order.productId = purchase.productId;
    order.productName = order.productDesc = purchase.des;
    order.dcn = purchase.dcn;
    order.price = purchase.price;
    order.buyNum = 1;
    order.coinNum = CallLuaMethodManager::GetYuanBao();
    order.serverId = std::to_string(server.activeGatewayID());
    order.serverName = server.serverName;
    order.roleId = std::to_string(buyer->roleID());
    order.roleName = buyer->roleName();
    order.roleLevel = CallLuaMethodManager::GetUserLevel();
    order.payNotifyUrl = ChargePushUrl;
    order.vip = std::to_string(CallLuaMethodManager::GetUserVipLevel());
    order.extension = purchase.extension;
    order.amount = purchase.amount;
    order.fightPower = std::to_string(CallLuaMethodManager::GetUserPower());
    ZkSDKInterface::Instance().Pay(order);
}

void ChargeManager::SetChargeUrl(const std::string& ip, int) {
    ChargeUrl = engine::Format(OwnChannel().chargeurl(), ip);
    ChargePushUrl = engine::Format(OwnChannel().notifyurl(), ip);
}

void ChargeManager::Paymentoff(const Purchase& purchase) const {
    const UserEntity* const buyer = BuyerOf(purchase);
    if (!buyer)
        return;
    const ServerManager& server = ServerManager::instance();
    const std::string query =
        engine::Format("productID={0}&orderId={1}&userID={2}&channelID={3}&gameID={4}"
                       "&serverID={5}&money={6}&currency=RMB&extension={7}"
                       "&roleID={8}&signType=MD5&sign=",
                       purchase.chargeId, TimeManager::cur_time_seconds(), buyer->entityID(),
                       engine::ParseInteger(OwnChannel().chid()).value_or(0), server.gameId, server.activeGatewayID(),
                       purchase.price * 1000, engine::EncodeComponent(purchase.extension), buyer->roleID());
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
