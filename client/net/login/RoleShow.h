#pragma once

#include "engine/life/Mortal.h"
#include "schema/protocol/core.pb.h"

namespace Ombrin {

// The model of the role that is selected before the game. A player may have recorded how it moves: then it shows that,
// once the recording has arrived.
class RoleShow : public engine::Mortal {
public:
    // None takes the wish back for a recording that is still on its way.
    void Show(const PBProto::PBAccRole4Login* role);

private:
    void OnPlayDongbuAnim(int ret, const std::string& file_id);

    std::string m_selRolePlayAnimFileID;
    std::int32_t m_selRoleSimpleAniFsmID = 0;
};

}
