/*
 * Picks servers out of a downloaded zone list and rebuilds the zones that are derived from it.
 * LoadXml makes the list, Hide drops one kind of zone, and the two filling methods copy servers
 * from the ordinary and examiner zones that remain. Hide therefore has to come first, or hidden
 * servers get into the filled zones. The lookups return pointers into the list itself, so hiding
 * or filling afterwards can leave them pointing at something else or at nothing.
 */
#include "client/resources/startup/ServerZones.h"

#include "client/config/XmlCfgManager.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace Ombrin {

using StartUp::ZoneInfo;

namespace {

constexpr std::int32_t MayBeRecommended = 3;

// An empty or unreadable type counts as 0, which is EZone_Ordinary.
int TypeOf(const ZoneInfo& zone) {
    return ServerNumber(zone.m_zonetype());
}

// A copy of every server that matches, in the order of the list; not out of the zones that are made here.
template <class Matches>
std::vector<StartUp::ServerInfo> Collect(const ServerZones::List& list, Matches matches) {
    std::vector<StartUp::ServerInfo> servers;
    for (const ZoneInfo& zone : list.m_zoneinfolist()) {
        // The other zones hold copies, so reading them too would bring the same server in twice.
        if (TypeOf(zone) != EZone_Ordinary && TypeOf(zone) != EZone_Examine)
            continue;
        std::ranges::copy_if(zone.m_serverinfo(), std::back_inserter(servers), matches);
    }
    return servers;
}

void Fill(ServerZones::List& list, int zoneType, const std::vector<StartUp::ServerInfo>& servers) {
    // Replaces what the zones held, and every zone of the type gets the full set. A list without
    // such a zone stays as it is.
    for (ZoneInfo& zone : *list.mutable_m_zoneinfolist()) {
        if (TypeOf(zone) == zoneType)
            *zone.mutable_m_serverinfo() = {servers.begin(), servers.end()};
    }
}

template <class Matches>
const StartUp::ServerInfo* FindServer(const ServerZones::List& list, bool withMine, Matches matches) {
    for (const ZoneInfo& zone : list.m_zoneinfolist()) {
        if (!withMine && TypeOf(zone) == EZone_Mine)
            continue;
        // The first match in list order wins, so with withMine a copy in an own zone is returned
        // if that zone stands earlier.
        if (const auto* server = FindFirst(zone.m_serverinfo(), matches))
            return server;
    }
    return nullptr;
}

auto HasID(std::int32_t serverId) {
    return [serverId](const StartUp::ServerInfo& server) { return ServerNumber(server.m_serverid()) == serverId; };
}

}

std::int32_t ServerNumber(const std::string& text) {
    const auto number = engine::ParseInteger32(text);
    if (!number && !text.empty())
        engine::LogError("\"{0}\" in the server list is no number", text);
    return number.value_or(0);
}

std::optional<ServerZones::List> ServerZones::LoadXml(std::string_view text) {
    return text.empty() ? std::nullopt : Common::XmlCfgManager::GetXmlConfigByText<List>(text);
}

const ServerZones::Server* ServerZones::FirstOfType(const List& list, int zoneType) {
    for (const ZoneInfo& zone : list.m_zoneinfolist()) {
        if (TypeOf(zone) == zoneType && zone.m_serverinfo_size() > 0)
            return &zone.m_serverinfo(0);
    }
    return nullptr;
}

const ServerZones::Server* ServerZones::DefaultServer(const List& list) {
    // Recommended servers win if their zone has any, so the server that FillRecommended puts in
    // front becomes the default.
    for (const int type : {EZone_Recommended, EZone_Ordinary, EZone_Examine}) {
        if (const Server* const server = FirstOfType(list, type))
            return server;
    }
    return nullptr;
}

const ServerZones::Server* ServerZones::Find(const List& list, std::int32_t serverId) {
    return FindServer(list, true, HasID(serverId));
}

const ServerZones::Server* ServerZones::ByGatewayID(const List& list, std::int32_t gatewayId) {
    // Gateways are compared as text: 7 matches "7" but not "07".
    return FindServer(list, false, [text = std::to_string(gatewayId)](const Server& server) {
        return !server.m_mergeflag() && server.m_gatewayid() == text;
    });
}

const ServerZones::Server* ServerZones::ByServerID(const List& list, std::int32_t serverId) {
    return FindServer(list, false, HasID(serverId));
}

void ServerZones::Hide(List& list, bool showsExamineServers) {
    const int hidden = showsExamineServers ? EZone_Ordinary : EZone_Examine;
    auto& zones = *list.mutable_m_zoneinfolist();
    zones.erase(
        std::remove_if(zones.begin(), zones.end(), [hidden](const ZoneInfo& zone) { return TypeOf(zone) == hidden; }),
        zones.end());
}

void ServerZones::FillMine(List& list, const StartUp::UserSrvInfos& roles) {
    std::set<std::string> gateways;
    for (const StartUp::UserSrvRoleInfo& role : roles.m_userserverroleinfolist())
        gateways.insert(std::to_string(role.m_gatewayid()));
    // Servers are copied out before Fill changes the list. Without roles the set is empty, and the
    // own zones are emptied.
    Fill(list, EZone_Mine, Collect(list, [&](const Server& server) {
             return !server.m_mergeflag() && gateways.contains(server.m_gatewayid());
         }));
}

void ServerZones::FillRecommended(List& list) {
    std::vector<Server> servers =
        Collect(list, [](const Server& server) { return ServerNumber(server.m_serverstate()) == MayBeRecommended; });
    // Limits the draw to the servers there are. With a count of 5 and 3 servers, drawn is 3; with
    // 0 or 1 the order stays.
    const int drawn = std::min(ServerNumber(list.m_randrecommendedcount()), static_cast<std::int32_t>(servers.size()));
    if (drawn > 1) {
        const auto chosen = servers.begin() + engine::Random::Range(0, drawn);
        // Only the chosen one moves to the front and the rest keep their order: with the third of
        // A B C D chosen, the result is C A B D.
        std::rotate(servers.begin(), chosen, chosen + 1);
    }
    Fill(list, EZone_Recommended, servers);
}

}
