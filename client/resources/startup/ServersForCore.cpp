#include "client/resources/startup/ServersForCore.h"

#include "client/resources/startup/AccountServer.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/device/Application.h"

namespace Ombrin {

namespace {

ServerManager& Servers() {
    return ServerManager::instance();
}

std::optional<ServerFacts> FactsOf(const StartUp::ServerInfo* server) {
    if (!server)
        return {};
    return ServerFacts{.gatewayId = ServerNumber(server->m_gatewayid()),
                       .serverId = ServerNumber(server->m_serverid()),
                       .name = server->m_servername()};
}

}

void ServersForCore::LoadPlatFromInfo() {
    Servers().LoadPlatFromInfo();
}

void ServersForCore::StartLoadServiceConf(engine::Delegate<void(int)> loaded) {
    Servers().StartLoadServiceConf(std::move(loaded));
}

const ADIDConfig* ServersForCore::Channel() {
    const StartUp::ADIDConfig& record = Servers().adIDConfig();
    m_Channel = {.CHID = record.chid(),
                 .ADID = record.adid(),
                 .Account_from = record.account_from(),
                 .ChannelInfoUrl = record.channelinfourl(),
                 .GameBanhaoInfo = record.gamebanhaoinfo(),
                 .QQ_pushUrl = record.qq_pushurl(),
                 .TavoPushUrl = record.tavopushurl(),
                 .OpenQQPush = record.openqqpush(),
                 .XjUser = record.xjuser(),
                 .OpenSDKUp = record.opensdkup(),
                 .NotPlayMp4 = record.notplaymp4(),
                 .GameInitLog = record.gameinitlog(),
                 .SuperVIPOpen = record.supervipopen(),
                 .HideCustomerBtn = record.hidecustomerbtn()};
    return &m_Channel;
}

std::string ServersForCore::ChannelXml() {
    return Servers().ADIDConfig_xml();
}

VersionFacts ServersForCore::Versions() {
    return {.application = ClientVersion::clientVersion(),
            .resources = ClientVersion::resVersion(),
            .applicationText = engine::Application::Version(),
            .clientText = ClientVersion::clientVersionStr(),
            .resourcesText = ClientVersion::resVersionStr()};
}

std::string ServersForCore::UpdateCheckUrl() {
    return Servers().srvListSetting().updatecheckurl();
}

const std::vector<PbCfgPublishVersionLimit>* ServersForCore::ServerLimits() {
    return Servers().server_limit ? &*Servers().server_limit : nullptr;
}

void ServersForCore::ClearMiniUpdate() {
    Servers().m_miniupdate = 0;
}

ServerFacts ServersForCore::ActiveServer() {
    const ServerManager& servers = Servers();
    return {.gatewayId = servers.activeGatewayID(),
            .serverId = servers.activeServerID(),
            .name = servers.ActiveServerName(),
            .openTime = servers.serverOpenTime};
}

void ServersForCore::SelectServer(std::int32_t serverId, const std::string& name, const std::string& openTime) {
    Servers().serverId = serverId;
    Servers().serverName = name;
    Servers().serverOpenTime = openTime;
}

void ServersForCore::SetGameId(std::uint32_t gameId) {
    Servers().gameId = gameId;
}

std::uint32_t ServersForCore::GameId() {
    return Servers().gameId;
}

bool ServersForCore::IsFirstGame() {
    return Servers().firstGame;
}

std::string ServersForCore::GetLoginSecurityURL(const std::string& token) {
    return AccountServer::GetLoginSecurityURL(token);
}

void ServersForCore::RequestRoleList(const std::string& account, const std::string& channel) {
    Servers().SendURLGetRoleList(account, channel);
}

std::string ServersForCore::ServerListBytes() {
    return Servers().GetServerListInfoBytes();
}

std::string ServersForCore::RoleListBytes() {
    return Servers().GetServerRoleListInfoBytes();
}

void ServersForCore::RequestNotices() {
    Servers().NoticeRequest();
}

std::string ServersForCore::NoticeBytes() {
    return Servers().GetNoticeListInfoBytes();
}

std::optional<ServerFacts> ServersForCore::ServerByGatewayId(std::int32_t id) {
    return FactsOf(Servers().GetServerInfoByGatewayID(id));
}

std::optional<ServerFacts> ServersForCore::ServerById(std::int32_t id) {
    return FactsOf(Servers().GetServerInfoByServerID(id));
}

}
