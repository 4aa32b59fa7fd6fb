#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/base/Json.h"

namespace Ombrin {

struct ChargeItem {
    int chargeId = 0;
    std::string productId;
    int price = 0, count = 0;
    // For the lobby's dialog: what it is called, and a text about it with a place for that name.
    std::string name, des;
};

// What the charge server says of an order.
struct PlatChargeBillCharging {
    int m_return_code = 0;
    std::string m_charge_bill_detail;
    int m_charge_id = 0;
    std::string m_qr_code;

    // None for a failure, which any text with "error" in it is.
    static std::optional<PlatChargeBillCharging> Read(const std::string& answer);
};

// Orders that are placed with the operator's charge server and paid on a page: for the scripts, for the game lobby on
// the desktop, and for the other platform there. Without a role in the game nothing is ordered.
class ChargeOrders : public SingletonBase<ChargeOrders> {
public:
    // The scripts hear of the answer.
    void ChargeReadyRequest(const ChargeItem& item);
    // Opens the lobby's dialog; where the lobby wants a key of its platform, that is fetched first.
    void ChargeReadyQQRequest(const ChargeItem& item);
    // Opens the platform's page.
    void ChargeReady360Request(const ChargeItem& item);
    // Another dialog of the lobby.
    void OpenBlueDiamond(const std::string& opType) const;

    // The lobby's name for where the player comes from.
    static std::string GetPf();
    // Under which the other platform believes an order.
    static std::string PayInfo(const PlatChargeBillCharging& bill, int amount, const std::string& uid);

private:
    void GetPfKey();
    void OnPfKeyResponse(const std::string& response, bool requestSuc);
    void ChargeReadyQQWDRequest();
    void OnQQWDResponse(const std::string& response, bool requestSuc);
    void OnChargeReadyResponse(const std::string& response, bool requestSuc);
    void On360ChargeReadyResponse(const std::string& response, bool requestSuc);

    // While the platform's key is fetched.
    ChargeItem m_lobbyItem;
    int pay_price = 0;
};

}
