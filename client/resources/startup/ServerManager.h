#pragma once

#include "client/core/base/OwnChannel.h"
#include "client/resources/startup/ServerZones.h"
#include "engine/life/Delegate.h"
#include "engine/object/Component.h"
#include "schema/startup/update.pb.h"

namespace Ombrin {

enum class EFileSourceType {
    EFileSource_None,
    EFileSource_Web,
    EFileSource_Cache,
    EFileSource_Local,
    EFileSource_Failed
};

// Finds out at the start where the client's servers are, and keeps what it learnt for the whole run.
//
// The small files that say so stand on web servers. Most have a standby address, and a copy came with the application:
// without a network the client starts all the same. What cannot be done without is asked for again when the player
// wants to.
class ServerManager : public engine::Component {
public:
    using ServerDelegate = engine::Delegate<void(int code)>;

    static constexpr int SERVER_INFO_LOADED = 0;
    static constexpr int PLATFORM_INFO_LOADED = 1;

    static ServerManager& instance();

    // StartUpChain.cpp: the channel and its record; ends with OmbrinGame::StartGame.
    bool LoadPlatFromInfo();
    // The addresses and the version of the resources, then the server list. The callback hears PLATFORM_INFO_LOADED,
    // then SERVER_INFO_LOADED.
    bool StartLoadServiceConf(ServerDelegate callback);

    const StartUp::PlatFromURLConfig& platFromConfig() const { return s_PlatFromConfig; }
    const std::string& ADIDConfig_xml() const { return s_ADIDConfig_xml; }
    const StartUp::SrvListSetting& srvListSetting() const { return m_srvListSetting; }
    const StartUp::ResVersion& resVersion() const { return m_resVersion; }
    const std::string& curLang() const { return OwnChannel().lang(); }

    // The server list. Without one, or without an active server, these give 0, nothing and none.
    std::int32_t activeServerID() const { return ServerNumber(m_activeServer.m_serverid()); }
    std::int32_t activeGatewayID() const { return ServerNumber(m_activeServer.m_gatewayid()); }
    std::int32_t activeShardID() const { return ServerNumber(m_activeServer.m_shardid()); }
    const std::string& ActiveServerName() const { return m_activeServer.m_servername(); }
    std::string activeLoginAddr() const;
    // Remembers it. 0 chooses a server for somebody new; an id that is unknown leaves the active one.
    void set_activeServerID(std::int32_t id);
    // Without the player's own servers.
    std::vector<StartUp::ZoneInfo> GetZoneInfoList() const;
    const StartUp::ServerInfo* GetServerInfoByGatewayID(std::int32_t id) const;
    const StartUp::ServerInfo* GetServerInfoByServerID(std::int32_t id) const;
    // Once the update service has answered: hides zones, and fills those of the player's and the recommended servers.
    void UpdateServerInfo(bool showsExamineServers);
    // The last role of the account on the active server.
    void RememberRole(const std::string& account, const StartUp::UserSrvRoleInfo& role);

    // The roles of an account on all servers. The scripts are told when they come.
    void SendURLGetRoleList(const std::string& userName, const std::string& accountSource);
    bool hasChr() const { return m_playerSrvInfos.has_value(); }
    // The notices of the active server, else of the application's. The scripts are told too.
    void NoticeRequest();
    std::string noticeUrl() const;

    // Encoded; empty when there is none.
    std::string GetServerListInfoBytes() const;
    std::string GetServerRoleListInfoBytes() const;
    std::string GetNoticeListInfoBytes() const;

    // The channel list and the channel record are first taken from the application.
    bool use_local_xml = true;
    // As the channel SDK names them; empty and "0" when it does not.
    std::string m_channel = "0";
    std::string m_appId = "0";
    // What the channel list says of this channel, if it lists it.
    std::string m_adidName = "ad_id.xml";
    std::string m_svrlName = "srvlist_url_release.xml";
    bool m_hasConfig = false;
    EFileSourceType s_ServerSourceType = EFileSourceType::EFileSource_None;
    // The active server is nobody's choice.
    bool s_NewAppLaunch = false;

    // Kept here for others. From the login:
    std::int32_t serverId = 0;
    std::string serverName, serverOpenTime;
    std::uint32_t gameId = 0;
    bool firstGame = false;
    std::string ws_port;
    // From the update service:
    std::string m_UpdateNoticeUrl;
    std::optional<std::vector<PBProto::PbCfgPublishVersionLimit>> server_limit;
    std::int32_t m_pingshen = 0, m_miniupdate = 0;

private:
    struct Source;

    engine::Task LoadChannel();
    engine::Task LoadService();
    engine::Task LoadServerList();
    // Takes the first source that answers; the text stays empty when none does.
    engine::Task ReadFirst(std::vector<Source> sources, std::shared_ptr<std::string> text);
    engine::Task ReadRoles(std::string url);
    engine::Task ReadNotices();

    void ReadChannelNumber();
    void MatchChannel(const StartUp::PlatformSetting& channels);
    void TakeChannelRecord(const std::string& xml);
    bool TakeServerList(const std::string& xml, EFileSourceType source);
    bool TakeNotices(const std::string& xml);
    void ReadRememberedServers();

    StartUp::PlatFromURLConfig s_PlatFromConfig;
    std::string s_ADIDConfig_xml;
    StartUp::SrvListSetting m_srvListSetting;
    StartUp::ResVersion m_resVersion;
    ServerDelegate onServiceDelegate;

    std::optional<StartUp::ServerZoneList> m_serverZoneList;
    StartUp::ServerInfo m_activeServer;
    std::optional<StartUp::PlayerSrvInfos> m_playerSrvInfos;
    StartUp::UserSrvInfos m_userSrvInfos;
    std::optional<StartUp::ServerNotice> m_serverNotice;

    static inline engine::Ref<ServerManager> s_instance;
};

}
