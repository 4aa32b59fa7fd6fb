#pragma once

#include "client/core/base/SingleManager.h"
#include "schema/protocol/condition.pb.h"

namespace Ombrin {

// What the server keeps of a role for the client, such as the cutscenes that were played. It begins empty: a server
// that has nothing yet sends no record.
class ClientDataManager : public SingletonBase<ClientDataManager> {
public:
    void InitializeServerData(const PBProto::PBFrontData& data) { m_data = data; }
    // Another role may come.
    void ForgetRole() { m_data.Clear(); }

    bool IsCinemaPlayed(std::int32_t cinema_id) const;
    // Tells the server.
    void SetCinemaData(std::int32_t cinema_id);
    void SendClientData() const;

private:
    PBProto::PBFrontData m_data;
};

}
