#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/base/Json.h"

namespace Ombrin {

// Tells the platform on the desktop that the game was opened, who logged in, and how the role is. Each report is signed.
// The answers name the visit and the user, which the later ones repeat. Only the Windows client reports.
class PCReportManager : public Singleton<PCReportManager> {
public:
    void OpenGame();
    void UserLogin();
    // Level 0 is the role's own.
    void UpdateUser(int op_type, int level);
    void UpdateUserEx(int op_type, int roleId, const std::string& roleName, int occ, int level);

    // Empty without a channel record, as all of these then.
    std::string GetBaseParamsUrl();
    // The first interface that has an address. All zeros is that of the machine itself.
    static std::string GetMacAddress();

private:
    struct Role;

    void Send(const char* report, const std::string& path, const std::string& query,
              void (PCReportManager::*take)(const engine::Json& data));
    void Send(int op_type, const Role& role);
    void TakeVisit(const engine::Json& data);
    void TakeUser(const engine::Json& data);
    void TakeUpdate(const engine::Json& data);

    // Of the first report. A device is one for the whole visit, whatever its network does.
    std::string mac_str;
    std::string pc_sid;
    std::int32_t pc_userId = 0;
};

}
