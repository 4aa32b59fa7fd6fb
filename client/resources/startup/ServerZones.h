#pragma once

#include "schema/startup/servers.pb.h"

namespace Ombrin {

enum EZoneType { EZone_Ordinary = 0, EZone_Examine = 1, EZone_Recommended = 2, EZone_Mine = 3 };

// A number of the server list. 0 for an empty text, and with a log line for one that is no number.
std::int32_t ServerNumber(const std::string& text);

// The rules of the server list.
class ServerZones {
public:
    using List = StartUp::ServerZoneList;
    using Server = StartUp::ServerInfo;

    static std::optional<List> LoadXml(std::string_view text);

    // The first server of the first zone of that type that has any.
    static const Server* FirstOfType(const List& list, int zoneType);
    // The one to choose for somebody who has never chosen.
    static const Server* DefaultServer(const List& list);
    // In all zones.
    static const Server* Find(const List& list, std::int32_t serverId);
    // These two leave out the player's own servers. One that was merged into another does not answer for its gateway.
    static const Server* ByGatewayID(const List& list, std::int32_t gatewayId);
    static const Server* ByServerID(const List& list, std::int32_t serverId);

    // Only one of the two kinds is shown: ordinary zones, or those for examiners.
    static void Hide(List& list, bool showsExamineServers);
    // Fills the zones of the player's own servers with those that the player has roles on.
    static void FillMine(List& list, const StartUp::UserSrvInfos& roles);
    // Fills the zones of the recommended servers. The first is drawn among a few.
    static void FillRecommended(List& list);
};

}
