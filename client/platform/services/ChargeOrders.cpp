/*
 * Places purchase orders with the charge server and brings the player to a page where they are
 * paid. Each request builds its order with OrderOf, which yields none without a user entity, and
 * the order then travels as JSON in a query, through Send or in the address of a lobby dialog.
 * With a lobby pID the way is longer: ChargeReadyQQRequest, GetPfKey, OnPfKeyResponse and
 * ChargeReadyQQWDRequest follow one another. Answers arrive later and don't repeat what was asked,
 * so m_lobbyItem and pay_price hold it meanwhile.
 */
#include "client/platform/services/ChargeOrders.h"

#include "client/core/base/Account.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/utilities/JsonText.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/lobby/LaunchInfo.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/services/ChargeManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/WebRequestorManager.h"
#include "engine/base/Address.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/digest/Base64.h"
#include "engine/digest/Digest.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Bind;
using engine::EncodeComponent;
using engine::Format;
using engine::Json;
using engine::LogInfo;
using QQGameMsg::QQGameInfo;

namespace {

constexpr int Timeout = 10000;
constexpr const char* LobbyScheme = "qqgameprotocol";
constexpr const char* LobbyDialog = "///openembedwebdialog Caption=支付 Width=800 Height=500 New=1 Url={0}";

// What all orders say. None without a role.
std::optional<Json::Members> OrderOf(const ChargeItem& item) {
    const UserEntity* const user = FindUser();
    if (!user)
        return {};
    const ServerManager& server = ServerManager::instance();
    // Read afresh on every call: an order that is built once the pfkey has come carries the
    // gateway and level of that moment, not those of the click.
    return Json::Members{{"account_id", Account::Get().id},
                         {"role_id", user->roleID()},
                         {"game_id", server.gameId},
                         {"gateway_id", server.activeGatewayID()},
                         {"product_price", item.price},
                         {"product_num", item.count},
                         {"product_id", item.productId},
                         {"charge_id", item.chargeId},
                         {"currency", "RMB"},
                         {"role_level", CallLuaMethodManager::GetUserLevel()},
                         {"account_from", OwnChannel().account_from()},
                         {"ch_id", OwnChannel().chid()}};
}

// For charge 7 and a count of 2, payitem is "7*2*1". In goodsmeta the description is itself a
// format: "Buy {0}" with the name "Gems" becomes "Buy Gems", and that is put into Base64.
void AddLobbyItem(Json::Members& order, const ChargeItem& item) {
    order.emplace_back("payitem", Format("{0}*{1}*1", item.chargeId, item.count));
    order.emplace_back("goodsmeta", engine::ToBase64(Format(item.des, item.name)));
}

// Values in the query must be encoded by the caller, because it is joined to the address as it is.
// A refused start ends in a warning, and Send returns nothing that would tell its caller.
void Send(const std::string& query, WebRequestorManager::ResponseDelegate answer) {
    const std::string url =
        ChargeManager::GetInstance().GetChargeUrl() + "?" + query + Format("&time={0}", engine::Clock::LocalTicks());
    // The lobby's query holds openkey and pfkey, so the address is filtered before it reaches the
    // log.
    LogInfo("url  ++++   {0}", engine::WithoutSecrets(url));
    // Twice at once would buy it twice.
    if (!WebRequestorManager::GetInstance().StartWebRequestByReadyCharge(url, std::move(answer), Timeout, true))
        engine::LogWarning("No order was placed: the one before it is still on its way, or there is no charge server");
}

// Two formats are nested: the channel's address takes the app id as {0} and the payload as {1},
// and the finished page is the {0} of LobbyDialog. Only the app id is encoded here, so the payload
// has to come encoded.
void OpenLobbyDialog(const std::string& payload) {
    const std::string page = Format(OwnChannel().qq_canurl(), EncodeComponent(ChargeManager::QQPC_AppId), payload);
    LogInfo("url  ++++   {0}", engine::WithoutSecrets(page));
    engine::Application::OpenWithScheme(LobbyScheme, Format(LobbyDialog, page));
}

}

std::optional<PlatChargeBillCharging> PlatChargeBillCharging::Read(const std::string& answer) {
    const std::optional<Json> json =
        answer.find("error") == std::string::npos ? ParseObject(answer) : std::optional<Json>();
    if (!json)
        return {};
    PlatChargeBillCharging bill;
    for (const auto& [key, number] :
         {std::pair("return_code", &bill.m_return_code), {"charge_id", &bill.m_charge_id}}) {
        // A number that is absent keeps its 0, but one that is there and is no 32-bit integer
        // spoils the whole answer: {"return_code":1} gives the code 1 and the charge id 0,
        // {"return_code":"x"} gives none.
        if (!json->Has(key))
            continue;
        const auto value = engine::ParseInteger32(TextOf((*json)[key]));
        if (!value)
            return {};
        *number = *value;
    }
    // Neither text is checked, so a bill can be returned without a usable detail or QR code.
    bill.m_charge_bill_detail = TextOf((*json)["charge_bill_detail"]);
    bill.m_qr_code = TextOf((*json)["qr_code"]);
    return bill;
}

// The channel's list has the form "id,name;id,name", and the first entry whose id equals pID wins:
// in "3,alpha;5,beta" the pID "5" gives "beta". Entries without a comma are skipped, and "qqgame"
// stands in when none fits.
std::string ChargeOrders::GetPf() {
    const std::string& lobby = QQGameInfo::Instance().pID;
    const std::string list = OwnChannel().qq_pflist();
    for (const std::string_view entry : engine::Split(list, ';')) {
        const auto parts = engine::Split(entry, ',');
        if (parts.size() > 1 && parts[0] == lobby)
            return std::string(parts[1]);
    }
    return "qqgame";
}

void ChargeOrders::ChargeReadyRequest(const ChargeItem& item) {
    if (const auto order = OrderOf(item))
        Send("json_data=" + EncodeComponent(Json(*order).Dump()), Bind<&ChargeOrders::OnChargeReadyResponse>(this));
}

// The success flag is ignored, as the text alone decides. The return code goes to the scripts
// without being judged here; an answer that can't be read is only logged, and they hear nothing.
void ChargeOrders::OnChargeReadyResponse(const std::string& response, bool) {
    if (const auto bill = PlatChargeBillCharging::Read(response))
        CallLuaMethodManager::ChargeReadySuc(bill->m_return_code, bill->m_charge_bill_detail, bill->m_charge_id);
    else
        engine::LogError("OnChargeReadyResponse error ! ------ response = {0}", response);
}

void ChargeOrders::ChargeReadyQQRequest(const ChargeItem& item) {
    auto order = OrderOf(item);
    if (!order)
        return;
    // With a pID the order built above serves only as a test that there is a role. It is dropped,
    // and ChargeReadyQQWDRequest builds another.
    if (!QQGameInfo::Instance().pID.empty()) {
        // Must be stored before the key is asked for, since the order is made from it when the
        // answer arrives.
        m_lobbyItem = item;
        GetPfKey();
        return;
    }
    AddLobbyItem(*order, item);
    // Nothing is sent to the charge server on this path. Its address goes along inside the order
    // for the page that the dialog opens.
    order->emplace_back("new_bill_url", ChargeManager::GetInstance().GetChargeUrl());
    order->emplace_back("cmd", "charge");
    OpenLobbyDialog("json_" + EncodeComponent(Json(*order).Dump()));
}

void ChargeOrders::GetPfKey() {
    const QQGameInfo& lobby = QQGameInfo::Instance();
    // The channel's address has four places, filled in this order: openID, openKey, app id, pf.
    const std::string url =
        Format(OwnChannel().qq_pfkey_url(), EncodeComponent(lobby.openID), EncodeComponent(lobby.openKey),
               EncodeComponent(ChargeManager::QQPC_AppId), EncodeComponent(GetPf()));
    WebRequestorManager::GetInstance().StartWebRequest(url, Bind<&ChargeOrders::OnPfKeyResponse>(this), Timeout, false);
}

void ChargeOrders::OnPfKeyResponse(const std::string& response, bool) {
    if (response.empty()) {
        engine::LogError("pfkey is null");
        return;
    }
    LogInfo("pfkey is   : ");
    const std::optional<Json> json = ParseObject(response);
    // An answer without "ret" passes if it has a pfkey. A "ret" that is no number parses to an
    // empty optional, which is unequal to 0 and so counts as a refusal.
    if (!json || (json->Has("ret") && engine::ParseInteger(TextOf((*json)["ret"])) != 0) || !json->Has("pfkey"))
        return;
    // Stored first, because the request on the next line reads the key from QQGameInfo and not
    // from an argument.
    QQGameInfo::Instance().pfKey = TextOf((*json)["pfkey"]);
    ChargeReadyQQWDRequest();
}

void ChargeOrders::ChargeReadyQQWDRequest() {
    // The role may have gone while the key was fetched; then the purchase ends here.
    auto order = OrderOf(m_lobbyItem);
    if (!order)
        return;
    AddLobbyItem(*order, m_lobbyItem);
    const QQGameInfo& lobby = QQGameInfo::Instance();
    Send(Format("openid={0}&openkey={1}&pfkey={2}&pf={3}&json_data={4}", EncodeComponent(lobby.openID),
                EncodeComponent(lobby.openKey), EncodeComponent(lobby.pfKey), EncodeComponent(GetPf()),
                EncodeComponent(Json(*order).Dump())),
         Bind<&ChargeOrders::OnQQWDResponse>(this));
}

void ChargeOrders::OnQQWDResponse(const std::string& response, bool) {
    // The lobby's own program goes on from here. What it is given belongs to the player's login.
    const std::optional<Json> json = ParseObject(response);
    LogInfo("OnQQWDResponse + {0}", json ? TextOf((*json)["return_code"]) : "");
}

void ChargeOrders::ChargeReady360Request(const ChargeItem& item) {
    const auto order = OrderOf(item);
    if (!order)
        return;
    // Kept for On360ChargeReadyResponse, as the bill brings a charge id but no price.
    pay_price = item.price;
    Send("json_data=" + EncodeComponent(Json(*order).Dump()), Bind<&ChargeOrders::On360ChargeReadyResponse>(this));
}

// The sign is the MD5 of charge id, amount and uid written one after the other with nothing
// between: 12, 600 and "88" give the text "1260088". The uid is no field of its own, so whoever
// checks the sign has to know it already.
std::string ChargeOrders::PayInfo(const PlatChargeBillCharging& bill, int amount, const std::string& uid) {
    return Json(Json::Members{{"item_id", bill.m_charge_id},
                              {"amount", amount},
                              {"detail_id", bill.m_charge_bill_detail},
                              {"sign", engine::Md5Of(Format("{0}{1}{2}", bill.m_charge_id, amount, uid))}})
        .Dump();
}

void ChargeOrders::On360ChargeReadyResponse(const std::string& response, bool) {
    LogInfo("On360ChargeReadyResponse ++ {0}", response);
    const auto bill = PlatChargeBillCharging::Read(response);
    if (!bill) {
        engine::LogError("OnChargeReadyResponse error ! ------ response = {0}", response);
        return;
    }
    // The scripts' price for the charge id in the bill goes first. A 0 means they have none, and
    // the price of the request is used: 0 with a pay_price of 600 signs 600.
    const int known = CallLuaMethodManager::GetChargePrice(bill->m_charge_id);
    const std::string info = PayInfo(*bill, known != 0 ? known : pay_price, QhGameMsg::QhGameInfo::Instance().uid);
    LogInfo("payinfo ++ {0}", info);
    ZkPayParams page;
    // Base64 can contain "+", "/" and "=", which mean something else in an address, so it is
    // encoded once more.
    page.payNotifyUrl = Format(OwnChannel().qh_payurl(), ServerManager::instance().activeGatewayID(),
                               EncodeComponent(engine::ToBase64(info)));
    LogInfo("360 pay_url + {0}", engine::WithoutSecrets(page.payNotifyUrl));
    ZkSDKInterface::Instance().Pay(page);
}

// No order is made, so this works without a role too. The payload is the bare opType, without the
// "json_" that marks an order.
void ChargeOrders::OpenBlueDiamond(const std::string& opType) const {
    OpenLobbyDialog(EncodeComponent(opType));
}

}
