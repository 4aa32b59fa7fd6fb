#include "client/core/base/ClientDataManager.h"

#include "client/core/neighbours/NetworkServices.h"
#include "schema/protocol/core.pb.h"
#include "schema/protocol/message_ids.pb.h"

namespace Ombrin {

bool ClientDataManager::IsCinemaPlayed(std::int32_t cinema_id) const {
    return std::ranges::find(m_data.cinema_data(), cinema_id) != m_data.cinema_data().end();
}

void ClientDataManager::SetCinemaData(std::int32_t cinema_id) {
    m_data.add_cinema_data(cinema_id);
    SendClientData();
}

void ClientDataManager::SendClientData() const {
    PBProto::PBMsgFrontDataReport report;
    *report.mutable_front_data() = m_data;
    NetworkServices::Get().Send(PBProto::MSGID_CORE_FRONT_DATA_REPORT, report);
}

}
