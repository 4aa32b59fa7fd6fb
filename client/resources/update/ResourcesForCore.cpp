#include "client/resources/update/ResourcesForCore.h"

#include "client/core/base/RootUtility.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/startup/AccountServer.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/update/UpdateController.h"
#include "engine/device/Application.h"

namespace Ombrin {

namespace {

ServerManager& Servers() {
    return ServerManager::instance();
}

MiniClientManager& Mini() {
    return MiniClientManager::GetInstance();
}

std::optional<ServerFacts> FactsOf(const StartUp::ServerInfo* server) {
    if (!server)
        return {};
    return ServerFacts{.gatewayId = ServerNumber(server->m_gatewayid()),
                       .serverId = ServerNumber(server->m_serverid()),
                       .name = server->m_servername()};
}

}

void ResourcesForCore::LoadPlatFromInfo() {
    Servers().LoadPlatFromInfo();
}

void ResourcesForCore::StartLoadServiceConf(engine::Delegate<void(int)> loaded) {
    Servers().StartLoadServiceConf(std::move(loaded));
}

const ADIDConfig* ResourcesForCore::Channel() {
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

std::string ResourcesForCore::ChannelXml() {
    return Servers().ADIDConfig_xml();
}

VersionFacts ResourcesForCore::Versions() {
    return {.application = ClientVersion::clientVersion(),
            .resources = ClientVersion::resVersion(),
            .applicationText = engine::Application::Version(),
            .clientText = ClientVersion::clientVersionStr(),
            .resourcesText = ClientVersion::resVersionStr()};
}

std::string ResourcesForCore::UpdateCheckUrl() {
    return Servers().srvListSetting().updatecheckurl();
}

const std::vector<PbCfgPublishVersionLimit>* ResourcesForCore::ServerLimits() {
    return Servers().server_limit ? &*Servers().server_limit : nullptr;
}

void ResourcesForCore::StartUpdate() {
    UpdateController::instance().StartUpdate();
}

void ResourcesForCore::CheckNeedBackgroundUpdateApp() {
    UpdateController::instance().CheckNeedBackgroundUpdateApp();
}

std::int32_t ResourcesForCore::UpdatedResVersion() {
    return UpdateManager::GetInstance().resources().res_version();
}

void ResourcesForCore::ClearMiniUpdate() {
    Servers().m_miniupdate = 0;
}

std::string ResourcesForCore::ConfigFolder() {
    return ResourcePath::persistentConfPath();
}

bool ResourcesForCore::IsMiniClient() {
    return Mini().isMiniClient();
}

bool ResourcesForCore::IsUpdateDirectChosen() {
    return Mini().m_IsSelUpdateDirect;
}

void ResourcesForCore::TakeMiniClientSetting() {
    MiniClientResManager& settings = MiniClientResManager::GetInstance();
    MiniClientManager::s_IsCheckLocalSpace = settings.isCheckLocalSpace();
    MiniClientManager::s_NeedFreeSpaceSize = settings.needFreeSpaceSize();
    MiniClientManager::s_TryReDownloadCnt = settings.reDownloadCnt();
}

void ResourcesForCore::StartMiniUpdate() {
    Mini().StartupUpdate();
}

void ResourcesForCore::PauseMiniUpdate(bool pause) {
    Mini().PauseUpdate(pause);
}

void ResourcesForCore::ClearMiniClient() {
    Mini().Clear();
}

int ResourcesForCore::DownloadAllLevel() {
    return MiniClientResManager::GetInstance().download_all_lv();
}

bool ResourcesForCore::ForceDownloadAllRes(engine::Delegate<void(bool, const engine::ValueList&)> ended) {
    return Mini().ForceDownloadAllRes(std::move(ended));
}

void ResourcesForCore::ClearForceDownloadInfo() {
    Mini().ClearForceDownloadInfo();
}

bool ResourcesForCore::CheckLocalSpaceForDownload() {
    return !Mini().isMiniClient() || Mini().CheckLocalSpaceEnough(Mini().needDownloadSize(), true);
}

bool ResourcesForCore::CheckResExistByPath(const std::string& path, std::vector<std::string>& missing, bool checkDep) {
    return Mini().CheckResExistByPath(path, missing, checkDep);
}

void ResourcesForCore::RaiseResPriority(const std::vector<std::string>& paths) {
    Mini().RaiseResPriority(paths);
}

void ResourcesForCore::AskToReadManifestAgain(engine::Delegate<void()> again) {
    engine::StartTask(CoroutineManager::Instance(), ReadManifestWhenAsked(std::move(again)));
}

engine::Task ResourcesForCore::ReadManifestWhenAsked(engine::Delegate<void()> again) {
    const engine::Pending<bool> retry = AskToRetry(ESystemText_UpdateFailed);
    co_await retry;
    again();
}

ServerFacts ResourcesForCore::ActiveServer() {
    const ServerManager& servers = Servers();
    return {.gatewayId = servers.activeGatewayID(),
            .serverId = servers.activeServerID(),
            .name = servers.ActiveServerName(),
            .openTime = servers.serverOpenTime};
}

void ResourcesForCore::SelectServer(std::int32_t serverId, const std::string& name, const std::string& openTime) {
    Servers().serverId = serverId;
    Servers().serverName = name;
    Servers().serverOpenTime = openTime;
}

void ResourcesForCore::SetGameId(std::uint32_t gameId) {
    Servers().gameId = gameId;
}

std::uint32_t ResourcesForCore::GameId() {
    return Servers().gameId;
}

bool ResourcesForCore::IsFirstGame() {
    return Servers().firstGame;
}

std::string ResourcesForCore::GetLoginSecurityURL(const std::string& token) {
    return AccountServer::GetLoginSecurityURL(token);
}

void ResourcesForCore::RequestRoleList(const std::string& account, const std::string& channel) {
    Servers().SendURLGetRoleList(account, channel);
}

std::string ResourcesForCore::ServerListBytes() {
    return Servers().GetServerListInfoBytes();
}

std::string ResourcesForCore::RoleListBytes() {
    return Servers().GetServerRoleListInfoBytes();
}

void ResourcesForCore::RequestNotices() {
    Servers().NoticeRequest();
}

std::string ResourcesForCore::NoticeBytes() {
    return Servers().GetNoticeListInfoBytes();
}

std::optional<ServerFacts> ResourcesForCore::ServerByGatewayId(std::int32_t id) {
    return FactsOf(Servers().GetServerInfoByGatewayID(id));
}

std::optional<ServerFacts> ResourcesForCore::ServerById(std::int32_t id) {
    return FactsOf(Servers().GetServerInfoByServerID(id));
}

}
