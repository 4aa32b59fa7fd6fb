#include "client/platform/reports/PCReportManager.h"

#include "client/core/base/OwnChannel.h"
#include "client/core/base/TimeManager.h"
#include "client/core/utilities/DeviceInfo.h"
#include "client/core/utilities/JsonText.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/WebRequestorManager.h"
#include "engine/base/Address.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/digest/Digest.h"
#include "schema/protocol/common.pb.h"

namespace Ombrin {

using engine::EncodeComponent;
using engine::LogInfo;

namespace {

constexpr int Timeout = 10000;

}

struct PCReportManager::Role {
    int id;
    std::string name;
    int level;
    std::string career;
};

std::string PCReportManager::GetMacAddress() {
    for (const engine::NetworkInterface& each : engine::Device::NetworkInterfaces())
        if (each.hardwareAddress.find_first_not_of('0') != std::string::npos)
            return each.hardwareAddress;
    return {};
}

std::string PCReportManager::GetBaseParamsUrl() {
    if (mac_str.empty())
        mac_str = GetMacAddress();
    const std::pair<const char*, std::string> values[] = {
        {"appID", OwnChannel().pc_appid()},
        {"channelID", OwnChannel().pc_channelid()},
        {"deviceID", mac_str},
        {"deviceOS", "5"},
        {"deviceType", DeviceInfo::getOSInfo()},
        {"mac", mac_str},
        {"openID", ""},
        {"sid", pc_sid},
        {"time", std::to_string(TimeManager::cur_time_seconds())},
    };
    // What is signed is the text itself, not how it travels.
    std::string query, toSign;
    for (const auto& [key, value] : values) {
        query += std::string(key) + "=" + EncodeComponent(value) + "&";
        toSign += std::string(key) + "=" + value + "&";
    }
    return query + "sign=" + engine::Md5Of(toSign + "key=" + OwnChannel().pc_appkey());
}

void PCReportManager::Send(const char* report, const std::string& path, const std::string& query,
                           void (PCReportManager::*take)(const engine::Json& data)) {
    const std::string url = OwnChannel().pc_reporturl() + path + "?" + GetBaseParamsUrl() + query;
    LogInfo("{0} url + {1}", report, engine::WithoutSecrets(url));
    const auto answered = [this, report, take](const std::string& response, bool) {
        const std::optional<engine::Json> json = ParseObject(response);
        if (!json)
            return;
        // It can hold the player's login, so the rest is not logged.
        LogInfo("{0} return_code ++  {1} msg ++  {2}", report, TextOf((*json)["code"]), TextOf((*json)["message"]));
        if (json->Has("data"))
            (this->*take)((*json)["data"]);
    };
    WebRequestorManager::GetInstance().StartWebRequest(url, engine::Bind(this, answered), Timeout, false);
}

void PCReportManager::OpenGame() {
    Send("OpenGame", "micro/data/startup", {}, &PCReportManager::TakeVisit);
}

void PCReportManager::UserLogin() {
    Send("UserLogin", "micro/data/login", {}, &PCReportManager::TakeUser);
}

void PCReportManager::UpdateUser(int op_type, int level) {
    if (const UserEntity* const user = FindUser())
        Send(op_type, {user->roleID(), user->roleName(), level == 0 ? user->roleLevel() : level,
                       PBProto::EOccupationType_Name(user->Occupation())});
}

void PCReportManager::UpdateUserEx(int op_type, int roleId, const std::string& roleName, int occ, int level) {
    Send(op_type, {roleId, roleName, level, std::to_string(occ)});
}

void PCReportManager::Send(int op_type, const Role& role) {
    const ServerManager& server = ServerManager::instance();
    Send("UpdateUser", "micro/data/roleinfo",
         engine::Format("&dataType={0}&userID={1}&serverID={2}&serverName={3}&roleID={4}&roleName={5}&roleLevel={6}"
                        "&roleCareer={7}",
                        op_type, pc_userId, server.activeServerID(), EncodeComponent(server.serverName), role.id,
                        EncodeComponent(role.name), role.level, EncodeComponent(role.career)),
         &PCReportManager::TakeUpdate);
}

void PCReportManager::TakeVisit(const engine::Json& data) {
    if (data.Has("sid"))
        pc_sid = TextOf(data["sid"]);
}

void PCReportManager::TakeUser(const engine::Json& data) {
    if (const auto id = engine::ParseInteger(TextOf(data["userId"])))
        pc_userId = static_cast<std::int32_t>(*id);
}

void PCReportManager::TakeUpdate(const engine::Json& data) {
    LogInfo("{0}", engine::ToLower(TextOf(data)) == "true" ? " Update User Suc" : " Update User fal");
}

}
