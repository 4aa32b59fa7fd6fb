/*
 * Checks how the server list is parsed, searched, filtered and filled, how versions turn into
 * numbers and texts, and how values are encoded for a URL. The zone tests share one sample list,
 * parsed anew for each use because hiding and filling change it in place.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/resources/startup/AccountServer.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerZones.h"

namespace Ombrin {

using testing::ElementsAre;

namespace {

// The zone is a position in the list, not a zone_id, so it shifts once Hide() has removed a zone.
std::vector<std::string> ServersOf(const ServerZones::List& list, int zone) {
    std::vector<std::string> names;
    for (const auto& server : list.m_zoneinfolist(zone).m_serverinfo())
        names.push_back(server.m_servername());
    return names;
}

// Zones 1 and 2 start empty and are filled by the code under test. Servers 1 and 2 share gateway
// 9, but server 1 is merged, which sets lookups by gateway apart from lookups by server id.
ServerZones::List Zones() {
    return ServerZones::LoadXml(R"(<svr_list random_cnt="0">
        <server_zone zone_id="1" zone_type="2"/>
        <server_zone zone_id="2" zone_type="3"/>
        <server_zone zone_id="3" zone_type="0">
            <server server_id="1" gateway_id="9" server_state="3" server_name="merged" merge_flag="true"/>
            <server server_id="2" gateway_id="9" server_state="1" server_name="full"/>
            <server server_id="9" gateway_id="3" server_state="3" server_name="new"/>
        </server_zone>
        <server_zone zone_id="4" zone_type="1">
            <server server_id="5" gateway_id="5" server_state="3" server_name="examined"/>
        </server_zone></svr_list>)")
        .value();
}

}

TEST(ServerZonesTest, FindsServers) {
    const ServerZones::List list = Zones();
    EXPECT_EQ(ServerZones::DefaultServer(list)->m_servername(), "merged") << "the recommended zone is empty";
    EXPECT_EQ(ServerZones::ByGatewayID(list, 9)->m_servername(), "full") << "a merged one does not answer";
    EXPECT_EQ(ServerZones::ByServerID(list, 1)->m_servername(), "merged");
    EXPECT_EQ(ServerZones::ByServerID(list, 7), nullptr);
    EXPECT_FALSE(ServerZones::LoadXml("<html>"));
}

TEST(ServerZonesTest, ShowsOneKindOfZonesAndFillsTheOthers) {
    ServerZones::List list = Zones();
    ServerZones::Hide(list, false);
    ASSERT_EQ(list.m_zoneinfolist_size(), 3);
    StartUp::UserSrvInfos roles;
    roles.add_m_userserverroleinfolist()->set_m_gatewayid(9);
    // The role on gateway 9 resolves to "full", as the merged server with the same gateway is
    // passed over.
    ServerZones::FillMine(list, roles);
    // "full" is in state 1 and is not recommended, while the servers in state 3 are, even the
    // merged one.
    ServerZones::FillRecommended(list);
    EXPECT_THAT(ServersOf(list, 0), ElementsAre("merged", "new"));
    EXPECT_THAT(ServersOf(list, 1), ElementsAre("full"));

    list = Zones();
    ServerZones::Hide(list, true);
    EXPECT_THAT(ServersOf(list, 2), ElementsAre("examined"));
}

TEST(ServerZonesTest, DrawsTheFirstAmongAFewAndKeepsTheOthersInOrder) {
    std::set<std::string> drawn;
    // With a count of 2 the first place goes to "merged" or "new", and "examined" stays last. Two
    // hundred attempts make it practically certain that an even draw shows both.
    for (int attempt = 0; attempt < 200; ++attempt) {
        ServerZones::List list = Zones();
        list.set_m_randrecommendedcount("2");
        ServerZones::FillRecommended(list);
        const std::vector<std::string> servers = ServersOf(list, 0);
        ASSERT_EQ(servers.size(), 3u);
        EXPECT_EQ(servers[2], "examined");
        drawn.insert(servers[0]);
    }
    EXPECT_THAT(drawn, ElementsAre("merged", "new"));
}

TEST(ClientVersionTest, VersionsAreNumbersAndTexts) {
    StartUp::ResVersion version;
    version.set_major(1);
    version.set_minor(2);
    version.set_binary(3);
    version.set_resource(4);
    // Minor and binary take two digits each and resource takes three: 1*10000000 + 2*100000 +
    // 3*1000 + 4 = 10203004.
    EXPECT_EQ(ResVersionInt(version), 10203004);
    EXPECT_EQ(VersionInt2String(10203004), "1.2.3.4");
    EXPECT_EQ(AppVersionInt2String(10203), "1.2.3");
    // An app version is 1*10000 + 2*100 + 3 = 10203. A fourth part is ignored; too few parts or a
    // part that is no number give -1.
    for (const auto& [text, number] :
         std::map<std::string, int>{{"1.2.3", 10203}, {"1.2.3.4", 10203}, {"1.2", -1}, {"", -1}, {"1.x.3", -1}})
        EXPECT_EQ(AppVersionInt(text), number) << text;
}

// An account's name must not add parameters of its own.
TEST(AccountServerTest, EncodesWhatWouldEndAValue) {
    // A space becomes %20, not a plus sign, and the tilde stays as it is.
    EXPECT_EQ(AccountServer::UrlEncode(R"({"a":"b c"},@~)"), "%7B%22a%22%3A%22b%20c%22%7D%2C%40~");
    EXPECT_EQ(AccountServer::UrlEncode("x&y=1+2#%"), "x%26y%3D1%2B2%23%25");
    // Characters outside ASCII are escaped byte by byte in UTF-8, here three bytes and then four.
    EXPECT_EQ(AccountServer::UrlEncode("剑😀"), "%E5%89%91%F0%9F%98%80");
}

}
