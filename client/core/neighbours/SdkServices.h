#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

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

struct ZkLoginResult {
    bool isSuc = false;
    bool isSwitchAccount = false;
    std::string userID, sdkUserID, username, sdkUsername, token;
};

// The channel SDK.
class SdkServices : public Neighbour<SdkServices> {
public:
    virtual void Login() {}
    virtual bool Logout() { return false; }
    // Each replaces the one before.
    virtual void SetOnLoginSuc(engine::Delegate<void(const ZkLoginResult&)>) {}
    virtual void SetOnSwitchLogout(engine::Delegate<void()>) {}
    virtual void SetOnLogout(engine::Delegate<void()>) {}
    virtual void SubmitGameData(const ZkExtraGameData&) {}

    virtual std::int32_t getAppID() { return 0; }
    virtual std::string getGID() { return {}; }
    virtual std::string getPID() { return {}; }

    // Milliseconds of rest and of motion in turn; the index is where it repeats, -1 for nowhere.
    virtual void triggerVibrate(const std::vector<std::int64_t>& /*pattern*/, int /*index*/) {}
};

}
