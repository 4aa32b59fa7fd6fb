#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/object/Component.h"

namespace Ombrin {

struct ChannelUser {
    std::string userId, userName, token;
};

struct ChannelOrder {
    std::string goodsId, goodsName, goodsDescription, unit;
    std::string cpOrderId, callbackUrl, extraParameters;
    double price = 0, amount = 0;
    std::int32_t count = 0;
};

// The player's role, as the channel's pages show it.
struct ChannelRole {
    std::string serverId, serverName;
    std::string roleId, roleName, roleLevel, roleCreateTime;
    std::string balance = "0", vipLevel;
    std::string partyId = "0", partyName = "0";
    std::string professionId = "-1", profession = "-1", gender = "-1", power = "1";
};

struct ChannelPayResult {
    std::string orderId, cpOrderId, extraParameters;
};

// Hears the channel SDK's answers.
class ChannelSdkListener : public engine::Component {
public:
    virtual void onInitSuccess() = 0;
    virtual void onInitFailed(const std::string& error) = 0;
    virtual void onLoginSuccess(const ChannelUser& user) = 0;
    virtual void onSwitchAccountSuccess(const ChannelUser& user) = 0;
    virtual void onLoginFailed(const std::string& error) = 0;
    virtual void onLogoutSuccess() = 0;
    virtual void onSucceed(const std::string&) {}
    virtual void onFailed(const std::string&) {}
    virtual void onPaySuccess(const ChannelPayResult&) {}
    virtual void onPayFailed(const ChannelPayResult&) {}
    virtual void onPayCancel(const ChannelPayResult&) {}
    virtual void onExitSuccess() = 0;
    virtual void onPrivaceAgree() = 0;
    virtual void onPrivaceRefuse() = 0;
};

// The login and payment SDK of the channel that published the client. It answers through its listener, in a later
// frame. Main thread only. DesktopChannelSdk serves unless something else is installed.
class ChannelSdk : public engine::Mortal, public Neighbour<ChannelSdk> {
public:
    virtual void Init(engine::Ref<ChannelSdkListener> listener) = 0;
    virtual void Login() = 0;
    virtual void Logout() = 0;
    virtual void Pay(const ChannelOrder& order, const ChannelRole& role) = 0;

    virtual void CreateRole(const ChannelRole& role) = 0;
    virtual void EnterGame(const ChannelRole& role) = 0;
    virtual void UpdateRole(const ChannelRole& role) = 0;

    // Whether the channel asks the player itself before the game ends. Then Exit does so, and ExitGame ends it.
    virtual bool HasExitDialog() = 0;
    virtual void Exit() = 0;
    virtual void ExitGame() = 0;
    // The channel's number.
    virtual std::int32_t ChannelType() = 0;

private:
    friend class Neighbour<ChannelSdk>;
    static std::unique_ptr<ChannelSdk> Default();
};

}
