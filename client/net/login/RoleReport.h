#pragma once

#include "client/platform/sdk/SdkRecords.h"
#include "schema/protocol/core.pb.h"

namespace Ombrin::RoleReport {

// What the channel SDK hears of a role, each time on another occasion. The scripts know what has changed since the role
// entered the game.
ZkExtraGameData CreateRole(const PBProto::PBAccRole4Login& role);
ZkExtraGameData EnterGame(const PBProto::PBAccRole4Login& role, const PBProto::PBMsgEnterGameSceneResponse& entry);
ZkExtraGameData LevelUp(const PBProto::PBAccRole4Login& role, std::int32_t level);
ZkExtraGameData ExitGame(const PBProto::PBAccRole4Login& role, std::int32_t level);

// When the role was made and when this is, for the log.
void LogTimes(const PBProto::PBAccRole4Login& role);

struct Occasion {
    std::int32_t dataType = ZkExtraGameData::TYPE_EVENT;
    std::int32_t level = 0;
    std::int32_t yuanbao = 0;
    std::int32_t charge = 0;
    std::int32_t vip = 0;
    std::string name;
};
ZkExtraGameData Event(const PBProto::PBAccRole4Login& role, const Occasion& occasion);

}
