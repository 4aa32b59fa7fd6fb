#pragma once

#include "client/core/base/SingleManager.h"
#include "schema/protocol/core.pb.h"

namespace Ombrin {

// Proposes names for a new role: those that the server gives out on request, or made from the client's own lists.
class RoleRandomNameManager : public BaseSingle<RoleRandomNameManager> {
public:
    // While roles are made, and only with names of the server.
    void OnInit() override;
    void Clear() override;

    // None while the server has yet to send some; the event 10514 then says when to ask again.
    std::optional<std::string> GetRandomName();
    void OnRandomRoleNameResponse(const PBProto::PBMsgRoleRandomNameResponse* reply);

private:
    // The server has not answered for a while.
    bool IsUseLocalRandomName() const;
    std::optional<std::string> GetRoleRandomName();
    void RequestRoleRandomName(std::int32_t gender);

    std::int32_t m_requestGender = 0;
    // On the game's clock: when the names were asked for that have yet to come, and when the same may be asked again.
    std::optional<double> m_requestTime;
    double m_cdTime = 0;
    std::set<std::string> m_usedNameList;
    // By gender.
    std::map<std::int32_t, std::vector<std::string>> m_randomNameDict;
};

}
