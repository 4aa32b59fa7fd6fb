#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// What the player buys in the game, as the scripts name it.
struct Purchase {
    int chargeId = 0;
    int amount = 0;
    double price = 0;
    std::string des, extension, productId, dcn;
};

// Buys things through the channel's SDK, and knows where the charge server is.
class ChargeManager : public SingletonBase<ChargeManager> {
public:
    // The game at the lobby on the desktop.
    static inline engine::Setting<std::string> QQPC_AppId;
    // 32 hexadecimal digits under which notifications are believed.
    static inline engine::Setting<std::string> NotifySignature;

    // How it ends the game server tells.
    void Payment(const Purchase& purchase) const;
    // A notification as if the SDK's server had sent it.
    void Paymentoff(const Purchase& purchase) const;

    // Once the game server has named the charge server. The channel's addresses have a port of their own.
    void SetChargeUrl(const std::string& ip, int port);
    const std::string& GetChargeUrl() const { return ChargeUrl; }
    const std::string& GetLocalChargeUrl() const { return ChargePushUrl; }

private:
    static void OnChargeSucResponse(const std::string& response, bool requestSuc);

    std::string ChargeUrl, ChargePushUrl;
};

}
