#pragma once

#include "client/core/base/SingleManager.h"
#include "schema/protocol/condition.pb.h"

namespace Ombrin {

// What the server keeps for the client, such as the cutscenes that were played. Until it has sent its record nothing is
// added, which would replace it.
class ClientDataManager : public SingletonBase<ClientDataManager> {
public:
    void InitializeServerData(const PBProto::PBFrontData& data) { m_Data = data; }

    bool IsCinemaPlayed(std::int32_t cinema_id) const;
    // Tells the server.
    void SetCinemaData(std::int32_t cinema_id);
    void SendClientData() const;

private:
    std::optional<PBProto::PBFrontData> m_Data;
};

}
