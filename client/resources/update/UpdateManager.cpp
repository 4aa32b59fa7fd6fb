#include "client/resources/update/UpdateManager.h"

#include "client/core/base/OwnChannel.h"
#include "client/core/base/RootUtility.h"
#include "client/core/utilities/DeviceInfo.h"
#include "client/platform/android/PluginTool.h"
#include "client/resources/filelist/FileList.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/AssetBundleRequestorManager.h"
#include "engine/base/Address.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "schema/codec/JsonText.h"

namespace Ombrin {

using engine::LogInfo;
using PBProto::PBMsgPublishResUpdateResponse;
using PBProto::PBMsgPublishUpdateInfoResponse;

namespace {

constexpr std::int64_t Reserve = 200 << 20;

engine::Task RequestUpdateInfo(std::string url, engine::Delegate<void(const std::string&)> callback) {
    const engine::WebCall call = engine::Web::Start({.address = url, .timeout = UpdateManager::REQUEST_TIMEOUT});
    while (!call.IsDone())
        co_await engine::NextFrame();
    if (!call.Result().IsFine())
        engine::LogError("{0}: {1}", engine::WithoutSecrets(url), call.Result().error);
    callback(call.Result().IsFine() ? call.Result().body : std::string());
}

PBMsgPublishUpdateInfoResponse DefaultReply() {
    PBMsgPublishUpdateInfoResponse reply;
    reply.set_client_url(UpdateManager::s_defaultAppUrl);
    reply.set_real_latest_client_url(UpdateManager::s_defaultAppUrl);
    reply.set_enable_mini(true);
    reply.set_version_limit(R"([{"update_ctl_id": "default"}, {"update_ctl_id": "qiangxian"}])");
    reply.set_mini_update(1);
    return reply;
}

void TakeVersionLimits(const std::string& text) {
    if (text.empty())
        return;
    std::string error;
    const auto json = engine::Json::Parse(text, &error);
    if (!json || !json->IsList()) {
        engine::LogError("the version limits cannot be read: {0}", error);
        return;
    }
    std::vector<PBProto::PbCfgPublishVersionLimit> limits;
    const auto number = [](const engine::Json& value) { return static_cast<std::int32_t>(value.Integer()); };
    for (const engine::Json& entry : json->Items()) {
        PBProto::PbCfgPublishVersionLimit& limit = limits.emplace_back();
        limit.set_update_ctl_id(entry["update_ctl_id"].Text());
        limit.set_min_client_version(number(entry["min_client_version"]));
        limit.set_max_client_version(number(entry["max_client_version"]));
        limit.set_min_res_version(number(entry["min_res_version"]));
        limit.set_max_res_version(number(entry["max_res_version"]));
    }
    ServerManager::instance().server_limit = std::move(limits);
}

}

void UpdateManager::LoadServerInfo() {
    const ServerManager& servers = ServerManager::instance();
    if (const auto* const server = servers.GetServerInfoByServerID(servers.activeServerID())) {
        mActiveServerGid = ServerNumber(server->m_gatewayid());
        mActiveServerType = server->m_servertype();
    }
}

void UpdateManager::RequestAppUpdateInfo(AppUpdateInfoCallback callback) {
    ShowUIInfo(EUpdate_CheckAppUpdate);
    LoadServerInfo();
    const ServerManager& servers = ServerManager::instance();
    OnRequestUpdateInfo(servers.srvListSetting().clientupdateinfourl(),
                        {{"platformKey", m_PlatformKey},
                         {"chId", OwnChannel().chid()},
                         {"clientVersion", std::to_string(ClientVersion::clientVersion())},
                         {"resVersion", std::to_string(ClientVersion::resVersion())},
                         {"updateCtlId", mActiveServerType},
                         {"gatewayId", std::to_string(servers.s_NewAppLaunch ? 0 : mActiveServerGid)},
                         {"devModel", DeviceInfo::deviceModel()},
                         {"devIdentity", DeviceInfo::GetDeviceIdentifier()}},
                        engine::Bind(this, [this, callback = std::move(callback)](const std::string& result) {
                            OnAppUpdateInfoResponse(result, callback);
                        }));
}

void UpdateManager::RequestResUpdateInfo(engine::Delegate<void()> callback) {
    ShowUIInfo(EUpdate_CheckResUpdate);
    const ServerManager& servers = ServerManager::instance();
    OnRequestUpdateInfo(servers.srvListSetting().resupdateinfourl(),
                        {{"platformKey", m_PlatformKey},
                         {"chId", OwnChannel().chid()},
                         {"clientVersion", std::to_string(ClientVersion::clientVersion())},
                         {"resVersion", std::to_string(ClientVersion::resVersion())},
                         {"gatewayId", std::to_string(servers.s_NewAppLaunch ? 0 : servers.activeGatewayID())},
                         {"updateCtlId", mActiveServerType},
                         {"devModel", DeviceInfo::deviceModel()},
                         {"devIdentity", DeviceInfo::GetDeviceIdentifier()}},
                        engine::Bind(this, [this, callback = std::move(callback)](const std::string& result) {
                            OnResUpdateInfoResponse(result);
                            callback();
                        }));
}

void UpdateManager::OnRequestUpdateInfo(const std::string& url, const Query& query, TextCallback callback) {
    if (url.empty()) {
        engine::LogError("the update service has no address");
        return callback({});
    }
    std::string address = url;
    for (const auto& [key, value] : query)
        address += (address.size() == url.size() ? "?" : "&") + key + "=" + engine::EncodeComponent(value);
    LogInfo("{0}", engine::WithoutSecrets(url));
    engine::StartTask(CoroutineManager::Instance(), RequestUpdateInfo(std::move(address), std::move(callback)));
}

void UpdateManager::OnAppUpdateInfoResponse(const std::string& result, const AppUpdateInfoCallback& callback) {
    LogInfo("OnAppUpdateInfoResponse result:{0}", result);
    PBMsgPublishUpdateInfoResponse reply;
    std::string error;
    if (result.empty()) {
        reply = DefaultReply();
    } else if (!ReadJson(result, reply, &error)) {
        engine::LogError("OnAppUpdateInfoResponse ToObject is error : {0}", error);
        return callback(EAppUpdateType::EAppUpdate_None, 0, 0);
    }
    m_Application = reply;
    LogInfo("InitClientUpdateInfo appVersion : {0} appUrl : {1}", reply.client_version(), reply.client_url());
    LogInfo("InitBackgroundUpdateAppInfo realLatestVersion : {0} appUrl : {1}", reply.real_latest_version(),
            reply.real_latest_client_url());
    MiniClientManager::GetInstance().SetMiniClientInfo(reply.enable_mini(), reply.close_mini());
    ServerManager& servers = ServerManager::instance();
    servers.m_UpdateNoticeUrl = reply.notice_url();
    TakeVersionLimits(reply.version_limit());
    servers.m_pingshen = reply.pingshen();
    servers.m_miniupdate = reply.mini_update();
    LogInfo("pingshen : {0} mini_update : {1}", reply.pingshen(), reply.mini_update());
    callback(static_cast<EAppUpdateType>(reply.update_type()), reply.client_version(), reply.update_size());
}

void UpdateManager::OnResUpdateInfoResponse(const std::string& result) {
    LogInfo("OnResUpdateInfoResponse result:{0}", result);
    PBMsgPublishResUpdateResponse reply;
    std::string error;
    if (result.empty())
        return;
    if (!ReadJson(result, reply, &error)) {
        engine::LogError("OnResUpdateInfoResponse ToObject is error : {0}", error);
        return;
    }
    m_Resources = reply;
    FileListUtils::s_updateMode = reply.update_mode();
    AssetBundleRequestorManager::s_ResVersion = reply.res_version();
    LogInfo("InitResUpdateInfo resVersion : {0}, resUpdateUrl:{1}, standbyResUpdateUrl:{2}, "
            "FileListUtils.s_updateMode:{3}, isShowExamineServer:{4}",
            reply.res_version(), reply.res_url(), reply.standy_res_url(), FileListUtils::ModeName(),
            reply.is_show_examine_server());
}

bool UpdateManager::IsLocalSpaceEnough(std::int64_t size) {
    const std::int64_t free = PluginTool::instance().GetInstallAssetsSDCardSize();
    return free <= 0 || free > size + Reserve;
}

}
