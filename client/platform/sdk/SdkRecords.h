#pragma once

#include "engine/base/Json.h"

namespace Ombrin {

// A role as the channel SDK wants to hear of it. What stays empty is not reported.
struct ZkExtraGameData {
    enum Type {
        TYPE_SELECT_SERVER = 1,
        TYPE_CREATE_ROLE,
        TYPE_ENTER_GAME,
        TYPE_LEVEL_UP,
        TYPE_EXIT_GAME,
        TYPE_EVENT,
    };

    std::int32_t dataType = 0;
    std::string roleID, roleName, roleLevel;
    std::string serverID, serverName, serverTime;
    std::string moneyNum, roleCreateTime, roleLevelUpTime, vip, partyName, totalCharge, eventName, fightPower;
};

// One payment that the channel SDK is asked for.
struct ZkPayParams {
    std::string productId, productName, productDesc;
    // An extra code of the caller.
    std::string dcn;
    double price = 0;
    std::int32_t buyNum = 0;
    std::int32_t coinNum = 0;
    std::string serverId, serverName;
    std::string roleId, roleName;
    std::int32_t roleLevel = 0;
    std::string payNotifyUrl;
    std::string vip;
    // Comes back from the payment server.
    std::string extension;
    std::int32_t amount = 0;
    std::string fightPower;

    // All but the fight power.
    engine::Json::Members toDict() const {
        return {{"productId", productId},
                {"productName", productName},
                {"productDesc", productDesc},
                {"price", price},
                {"buyNum", buyNum},
                {"coinNum", coinNum},
                {"serverId", serverId},
                {"serverName", serverName},
                {"roleId", roleId},
                {"roleName", roleName},
                {"roleLevel", roleLevel},
                {"payNotifyUrl", payNotifyUrl},
                {"vip", vip},
                {"extension", extension},
                {"dcn", dcn},
                {"amount", amount}};
    }
};

// Who asks the customer service.
struct UdeskInfo {
    std::string token, nick_name, email, cellphone, des, custom_token;
};

}
