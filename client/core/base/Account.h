#pragma once

#include "engine/base/Service.h"
#include "schema/protocol/core.pb.h"

namespace Ombrin {

struct ZkLoginResult {
    bool isSuc = false;
    bool isSwitchAccount = false;
    std::string userID, sdkUserID, username, sdkUsername, token;
};

// Who has logged in, as far as others than the login ask. It keeps this up to date.
struct Account {
    // 0 before the login. The second is for voices.
    std::int32_t id = 0, voiceId = 0;
    // The last login at the channel SDK.
    std::optional<ZkLoginResult> channelUser;
    PBProto::PBAccRoleList4Login roles;
    // 1 for who may give game-master commands.
    std::int32_t isDebug = 0;

    static Account& Get() { return engine::Service<Account>::Get(); }
};

}
