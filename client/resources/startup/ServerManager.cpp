#include "client/resources/startup/ServerManager.h"

#include "client/config/XmlCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/base/RootUtility.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/startup/AccountServer.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/web/WebAnswers.h"
#include "engine/base/Address.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/files/Preferences.h"
#include "schema/codec/Codec.h"
#include "schema/codec/JsonText.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::LogInfo;
using engine::Preferences;

namespace {

constexpr int REQUEST_TIMEOUT = 10000;
constexpr const char* SERVERLIST_KEY = "Xj.SERVERLIST";
constexpr const char* ACTIVE_SERVER_ID_KEY = "Qf.Xj.SERVERID";
constexpr const char* USER_ACCOUNT_KEY = "Xj.USER.LAST";
constexpr const char* SERVER_CHAR_KEY = "Xj.MyServer";

// These servers answer with a text that says so when something is wrong.
bool IsAnswer(const std::string& text) {
    return !text.empty() && text.find("error") == std::string::npos;
}

template <class T>
std::string BytesOf(const std::optional<T>& record) {
    return record ? Encode(*record) : std::string();
}

}

ServerManager& ServerManager::instance() {
    return RootUtility::Only(s_instance);
}

engine::Task ServerManager::LoadServerList() {
    const std::string main = m_srvListSetting.srvlisturl(), standby = m_srvListSetting.standbysrvlisturl();
    if (main.empty())
        engine::LogWarning("mSrvListSetting == null");
    const std::size_t slash = main.rfind('/');
    const std::string file =
        slash == 0 || slash == std::string::npos ? "server_list.xml" : "serverlist/" + main.substr(slash + 1);
    StartUpLogUtil::AddTavoLog("n10025");
    const std::vector<std::string> addresses{main, standby};
    for (const std::string& address : addresses) {
        const WebText list = ReadFreshWebText(address, REQUEST_TIMEOUT);
        co_await list;
        if (TakeServerList(list.Result(), EFileSourceType::EFileSource_Web))
            co_return;
    }
    StartUpLogUtil::AddTavoLog("n10030");
    if (TakeServerList(Preferences::Text(SERVERLIST_KEY), EFileSourceType::EFileSource_Cache))
        co_return;
    const std::string packaged = ResourcePath::wwwStreamingAssetsPath() + file;
    LogInfo("m_SrvListXmlPath url ! {0}", packaged);
    const WebText list = ReadWebText(packaged, REQUEST_TIMEOUT);
    co_await list;
    if (TakeServerList(list.Result(), EFileSourceType::EFileSource_Local))
        co_return;
    LogInfo("OnDowloadServerListResponse error ! ");
    s_ServerSourceType = EFileSourceType::EFileSource_Failed;
    const engine::Pending<bool> retry = AskToRetry(ESystemText_NetworkError);
    co_await retry;
    StartTask(LoadService());
}

bool ServerManager::TakeServerList(const std::string& xml, EFileSourceType source) {
    if (xml.empty())
        return false;
    m_serverZoneList = ServerZones::LoadXml(xml);
    if (!m_serverZoneList)
        return false;
    s_ServerSourceType = source;
    Preferences::SetText(SERVERLIST_KEY, xml);
    Preferences::Flush();
    const std::string user = PlayerPrefsManager::ReadLocalDatabase("USER", "");
    if (!user.empty() && OwnChannel().xjuser())
        SendURLGetRoleList(user, OwnChannel().account_from());
    set_activeServerID(ServerNumber(Preferences::Text(ACTIVE_SERVER_ID_KEY)));
    onServiceDelegate(SERVER_INFO_LOADED);
    StartUpLogUtil::AddTavoLog("n30021");
    return true;
}

void ServerManager::set_activeServerID(std::int32_t id) {
    if (!m_serverZoneList)
        return;
    s_NewAppLaunch = id == 0;
    const StartUp::ServerInfo* const server =
        s_NewAppLaunch ? ServerZones::DefaultServer(*m_serverZoneList) : ServerZones::Find(*m_serverZoneList, id);
    if (server) {
        m_activeServer = *server;
        id = ServerNumber(server->m_serverid());
    }
    Preferences::SetText(ACTIVE_SERVER_ID_KEY, std::to_string(id));
    Preferences::Flush();
}

std::string ServerManager::activeLoginAddr() const {
    const bool isOwn = !m_activeServer.m_loginaddr().empty() || !m_activeServer.has_m_serverid();
    return isOwn || !m_serverZoneList ? m_activeServer.m_loginaddr() : m_serverZoneList->m_loginaddr();
}

std::vector<StartUp::ZoneInfo> ServerManager::GetZoneInfoList() const {
    std::vector<StartUp::ZoneInfo> zones;
    if (m_serverZoneList)
        std::ranges::copy_if(
            m_serverZoneList->m_zoneinfolist(), std::back_inserter(zones),
            [](const StartUp::ZoneInfo& zone) { return ServerNumber(zone.m_zonetype()) != EZone_Mine; });
    return zones;
}

const StartUp::ServerInfo* ServerManager::GetServerInfoByGatewayID(std::int32_t id) const {
    return m_serverZoneList ? ServerZones::ByGatewayID(*m_serverZoneList, id) : nullptr;
}

const StartUp::ServerInfo* ServerManager::GetServerInfoByServerID(std::int32_t id) const {
    return m_serverZoneList ? ServerZones::ByServerID(*m_serverZoneList, id) : nullptr;
}

void ServerManager::UpdateServerInfo(bool showsExamineServers) {
    ReadRememberedServers();
    if (!m_serverZoneList)
        return;
    ServerZones::Hide(*m_serverZoneList, showsExamineServers);
    ServerZones::FillMine(*m_serverZoneList, m_userSrvInfos);
    ServerZones::FillRecommended(*m_serverZoneList);
}

void ServerManager::ReadRememberedServers() {
    m_userSrvInfos.Clear();
    const std::string account = Preferences::Text(USER_ACCOUNT_KEY);
    const std::string json = engine::DecodeComponent(Preferences::Text(SERVER_CHAR_KEY + account));
    std::string error;
    if (!json.empty() && !ReadJson(json, m_userSrvInfos, &error))
        engine::LogWarning("the remembered servers cannot be read: {0}", error);
}

void ServerManager::RememberRole(const std::string& account, const StartUp::UserSrvRoleInfo& role) {
    Preferences::SetText(USER_ACCOUNT_KEY, account);
    ReadRememberedServers();
    auto& roles = *m_userSrvInfos.mutable_m_userserverroleinfolist();
    const std::int32_t here = activeGatewayID();
    const auto isHere = [here](const auto& other) { return other.m_gatewayid() == here; };
    roles.erase(std::remove_if(roles.begin(), roles.end(), isHere), roles.end());
    *roles.Add() = role;
    roles.rbegin()->set_m_gatewayid(here);
    Preferences::SetText(SERVER_CHAR_KEY + account, engine::EncodeComponent(WriteJson(m_userSrvInfos)));
    Preferences::Flush();
}

void ServerManager::SendURLGetRoleList(const std::string& userName, const std::string& accountSource) {
    engine::Json account;
    account.Set("account_union_id", userName).Set("account_from", accountSource);
    StartTask(ReadRoles(AccountServer::GetLoginServerURL(account.Dump())));
}

engine::Task ServerManager::ReadRoles(std::string url) {
    const WebText roles = ReadWebText(url, REQUEST_TIMEOUT);
    co_await roles;
    if (!IsAnswer(roles.Result()))
        co_return;
    StartUp::PlayerSrvInfos read;
    std::string error;
    if (!ReadJson(roles.Result(), read, &error)) {
        LogInfo("LoadServerRoleListXml error +  {0}", error);
        co_return;
    }
    m_playerSrvInfos = std::move(read);
    ClientEventManager::RaiseInLua(Common::ClientEvent::CE_RoleLoad_End, {roles.Result()});
}

std::string ServerManager::noticeUrl() const {
    return m_activeServer.m_noticeurl().empty() ? m_UpdateNoticeUrl : m_activeServer.m_noticeurl();
}

void ServerManager::NoticeRequest() {
    StartTask(ReadNotices());
}

engine::Task ServerManager::ReadNotices() {
    const std::string url = noticeUrl();
    LogInfo("NoticeRequest : {0}", engine::WithoutSecrets(url));
    const WebText notices = ReadFreshWebText(url, REQUEST_TIMEOUT);
    co_await notices;
    if (TakeNotices(notices.Result()))
        co_return;
    const WebText packaged = ReadWebText(ResourcePath::wwwStreamingAssetsPath() + "server_notice.xml", REQUEST_TIMEOUT);
    co_await packaged;
    if (!TakeNotices(packaged.Result()))
        LogInfo("OnPackNoticeResponse error ! ");
}

bool ServerManager::TakeNotices(const std::string& xml) {
    if (!IsAnswer(xml))
        return false;
    m_serverNotice = Common::XmlCfgManager::GetXmlConfigByText<StartUp::ServerNotice>(xml);
    ClientEventManager::RaiseInLua(Common::ClientEvent::CE_Notice_Load_Success);
    return true;
}

std::string ServerManager::GetServerListInfoBytes() const {
    return BytesOf(m_serverZoneList);
}

std::string ServerManager::GetServerRoleListInfoBytes() const {
    return BytesOf(m_playerSrvInfos);
}

std::string ServerManager::GetNoticeListInfoBytes() const {
    return BytesOf(m_serverNotice);
}

}
