/*
 * Builds the records about a role that are submitted to the channel SDK. Begin fills the fields
 * common to all occasions from three sources: the role as the login lists it, the current server,
 * and the scripts for money, VIP level, party and power. The function for an occasion then
 * overwrites what it knows better or what doesn't apply yet. Nothing is sent from here; the caller
 * submits the returned record.
 */
#include "client/net/login/RoleReport.h"

#include "client/core/base/TimeManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/base/Log.h"

namespace Ombrin::RoleReport {

namespace {

// The level is a parameter because the one in the login's role record can be older than the level
// the caller knows. All numbers become text, as the record holds strings.
ZkExtraGameData Begin(std::int32_t dataType, const PBProto::PBAccRole4Login& role, std::int32_t level) {
    const ServerManager& server = ServerManager::instance();
    ZkExtraGameData report;
    report.dataType = dataType;
    report.roleID = std::to_string(role.role_id());
    report.roleName = role.role_name();
    report.roleLevel = std::to_string(level);
    report.roleCreateTime = std::to_string(role.create_sec());
    // Now stands for the time of the level-up, which fits a report made at that moment. CreateRole
    // and EnterGame replace it by -1.
    report.roleLevelUpTime = std::to_string(TimeManager::cur_time_seconds());
    report.serverID = std::to_string(server.activeGatewayID());
    report.serverName = server.serverName;
    report.moneyNum = std::to_string(CallLuaMethodManager::GetYuanBao());
    report.vip = std::to_string(CallLuaMethodManager::GetUserVipLevel());
    report.partyName = CallLuaMethodManager::GetUserBangPaiName();
    report.fightPower = std::to_string(CallLuaMethodManager::GetUserPower());
    return report;
}

}

ZkExtraGameData CreateRole(const PBProto::PBAccRole4Login& role) {
    ZkExtraGameData report = Begin(ZkExtraGameData::TYPE_CREATE_ROLE, role, role.role_lv());
    report.serverTime = ServerManager::instance().serverOpenTime;
    // A role just made has no party, VIP level or power, so what the scripts returned is
    // overwritten. The money stays as Begin read it.
    report.partyName.clear();
    report.vip = report.fightPower = "0";
    report.roleLevelUpTime = "-1";
    return report;
}

ZkExtraGameData EnterGame(const PBProto::PBAccRole4Login& role, const PBProto::PBMsgEnterGameSceneResponse& entry) {
    const PBProto::PBRoleMainData& data = entry.user_entity().role_main_data();
    ZkExtraGameData report = Begin(ZkExtraGameData::TYPE_ENTER_GAME, role, role.role_lv());
    report.serverTime = ServerManager::instance().serverOpenTime;
    // The server's reply to the entry takes precedence over the login's role record and the
    // scripts for ID, name, money, VIP level and creation time. Level, party and power remain
    // those of Begin.
    report.roleID = std::to_string(entry.role_id());
    report.roleName = data.role_name();
    report.moneyNum = std::to_string(entry.num_data().yuanbao());
    report.vip = std::to_string(data.vip_level());
    report.roleCreateTime = std::to_string(entry.role_create_sec());
    report.roleLevelUpTime = "-1";
    return report;
}

ZkExtraGameData LevelUp(const PBProto::PBAccRole4Login& role, std::int32_t level) {
    ZkExtraGameData report = Begin(ZkExtraGameData::TYPE_LEVEL_UP, role, level);
    report.serverTime = ServerManager::instance().serverOpenTime;
    return report;
}

ZkExtraGameData ExitGame(const PBProto::PBAccRole4Login& role, std::int32_t level) {
    return Begin(ZkExtraGameData::TYPE_EXIT_GAME, role, level);
}

void LogTimes(const PBProto::PBAccRole4Login& role) {
    engine::LogInfo("role created {0}, now {1}", role.create_sec(), TimeManager::cur_time_seconds());
}

// Money and VIP level come from the occasion instead of the scripts, so the caller has to fill
// them in: a field left out is reported as 0, the level included.
ZkExtraGameData Event(const PBProto::PBAccRole4Login& role, const Occasion& occasion) {
    ZkExtraGameData report = Begin(occasion.dataType, role, occasion.level);
    report.moneyNum = std::to_string(occasion.yuanbao);
    report.vip = std::to_string(occasion.vip);
    report.totalCharge = std::to_string(occasion.charge);
    report.eventName = occasion.name;
    return report;
}

}
