/*
 * Decides after the server's reply whether resources must be updated, fetches the server's file
 * list and hands it to the resource controller. CheckResVersion asks, and CheckResVersionEnd
 * either finishes through CheckResEnd, has the files checked, or goes to NeedUpdateRes. From there
 * one of two coroutines reads the list and passes it to LoadFileListConfig, whose failures and
 * download results both arrive in UpdateResEnd. m_initFileList and m_hasOwnListOnly carry the
 * outcome to the last steps. Both ways out end in EndUpdate, which tells the game.
 */
#include "client/config/CfgSaveMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/filelist/PackageDownload.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/partial/ServerLists.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/update/UpdateController.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"

// The half of the update that is about the resources.
namespace Ombrin {

using engine::Bind;
using Requestor = AssetBundleRequestor;

namespace {

constexpr float WWW_REQUEST_TIMEOUT = 30;

// Looked up anew at each use. The steps below rely on CheckResVersion having asked for it first.
const PBProto::PBMsgPublishResUpdateResponse& Reply() {
    return UpdateManager::GetInstance().resources();
}

void EndUpdate() {
    if (OmbrinGame* const game = OmbrinGame::Instance())
        game->OnUpdateEnd();
}

}

void UpdateController::CheckResVersion() {
    LoadingServices::Get().SetLoadingProgress(0.3f);
    UpdateManager::GetInstance().RequestResUpdateInfo(Bind<&UpdateController::CheckResVersionEnd>(this));
}

void UpdateController::CheckResVersionEnd() {
    LoadingServices::Get().SetLoadingProgress(0.6f);
    ServerManager::instance().UpdateServerInfo(Reply().is_show_examine_server());
    const bool isMiniClient = MiniClientManager::GetInstance().isMiniClient();
    const bool needsUpdate = UpdateManager::GetInstance().need_update_res();
    engine::LogInfo(
        "CheckResVersion lcoal resVersion : {0}, server resVersion : {1}, needUpdate={2}, isMiniClient={3}, "
        "luaPath={4}",
        ClientVersion::resVersion(), Reply().res_version(), needsUpdate, isMiniClient,
        ResourceConst::resourceLuaPath());
    StartUpLogUtil::AddTavoLog(needsUpdate ? "n20007" : "n20008");
    // An update that was cut off is completed, also when its release was withdrawn meanwhile.
    if (needsUpdate || (ClientVersion::IsUpdating() && !Reply().res_url().empty()))
        return NeedUpdateRes();
    // Reached when no update is demanded. With version 120 here and 125 on the server the files
    // are checked; with 125 on both a full client is finished at once. A mini client is checked
    // whatever its version.
    if (ClientVersion::resVersion() < Reply().res_version() || isMiniClient) {
        StartTask(CheckResComplete());
        return;
    }
    engine::LogInfo("No need check CheckResComplete!");
    ShowUIInfo(EUpdate_CheckResComplete);
    CheckResEnd();
}

engine::Task UpdateController::CheckResComplete() {
    engine::LogInfo("CheckResComplete!");
    ShowUIInfo(EUpdate_CheckResComplete);
    // Gives the message a frame to appear, as the check below runs in one go.
    co_await engine::NextFrame();
    const auto local = LoadLocalFileList();
    // A local list that cannot be read counts as incomplete and leads to an update.
    if (local && local->IsComplete(ResourcePath::persistentBundlePath()))
        CheckResEnd();
    else
        NeedUpdateRes();
}

// The end without a download. The client has what it needs here, so its mini state is taken back
// before the game goes on.
void UpdateController::CheckResEnd() {
    LoadingServices::Get().SetLoadingProgress(0.8f);
    LoadingServices::Get().SetViceLoadingText("");
    StartUpLogUtil::AddLog("UpdateControllerCheckResEnd");
    MiniClientManager::GetInstance().SetMiniClientState(false);
    EndUpdate();
}

void UpdateController::NeedUpdateRes() {
    StartUpLogUtil::AddTavoLog("n20009");
    engine::LogInfo("StartUpdateRes resUrl:{0}  standbyResUrl:{1}", engine::WithoutSecrets(Reply().res_url()),
                    engine::WithoutSecrets(Reply().standy_res_url()));
    // The server chooses the way: with retry_times of 0 the list is read by StartUpdateRes, from 1
    // on by UpdateWithRetries.
    StartTask(Reply().retry_times() < 1 ? StartUpdateRes() : UpdateWithRetries());
}

// A mini client is checked first, and a result other than 0 ends the attempt with a dialog before
// the list is asked for. Otherwise the list is read from the main address and, after some
// failures, once more from the standby one. Whatever came last goes to LoadFileListConfig, errors
// included.
engine::Task UpdateController::UpdateWithRetries() {
    MiniClientManager& mini = MiniClientManager::GetInstance();
    if (mini.isMiniClient()) {
        StartUpLogUtil::AddTavoLog("n20010");
        mini.Init(Reply().res_url(), Reply().standy_res_url(), Bind<&UpdateController::CheckMiniClientComplete>(this));
        const engine::Pending<int> check = MiniUpdateController::instance().CheckMiniUpdateEx();
        co_await check;
        if (check.Result() != 0) {
            StartUpLogUtil::AddTavoLog("n20040");
            ShowUIInfo(EUpdate_ResFailed, {.number = check.Result(),
                                           .onFirst = Bind<&UpdateController::UpdateEnd>(this),
                                           .onSecond = Bind<&QuitGame>()});
            co_return;
        }
    }
    StartUpLogUtil::AddTavoLog("n20041");
    LoadingServices::Get().SetLoadingProgress(0.8f);
    Requestor::Request request{.url = PackageAddress(Reply().res_url(), ResourceConst::NewFileListName),
                               .timeout = WWW_REQUEST_TIMEOUT,
                               .timeoutRate = 0.2f,
                               .useCache = true};
    const auto main = ReadWebPackage(request, ShowProgress(0.8f, 0.1f));
    co_await main;
    PackageAnswer answer = main.Result();
    // The standby address is tried only if there is one and the failure was not a timeout. A
    // timeout keeps its code, so LoadFileListConfig can report it as such.
    if (answer.code != 0 && answer.code != Requestor::ERR_DOWNLOAD_TIMEOUT && !Reply().standy_res_url().empty()) {
        StartUpLogUtil::AddTavoLog("n20042");
        LoadingServices::Get().SetLoadingProgress(0.9f);
        // Only the address changes; timeout and cache settings stay as for the first request.
        request.url = PackageAddress(Reply().standy_res_url(), ResourceConst::NewFileListName);
        const auto standby = ReadWebPackage(request, ShowProgress(0.9f, 0.1f));
        co_await standby;
        answer = standby.Result();
    }
    StartUpLogUtil::AddTavoLog(answer.code == 0 ? "n20044" : "n20043");
    LoadFileListConfig(answer);
}

// Unlike UpdateWithRetries it goes on whatever the mini check returns, and hands both addresses to
// ReadListPatiently in one call.
engine::Task UpdateController::StartUpdateRes() {
    StartUpLogUtil::AddTavoLog("n20011");
    LoadingServices::Get().SetLoadingProgress(1);
    MiniClientManager& mini = MiniClientManager::GetInstance();
    if (mini.isMiniClient()) {
        mini.Init(Reply().res_url(), Reply().standy_res_url(), Bind<&UpdateController::CheckMiniClientComplete>(this));
        const engine::Pending<int> check = MiniUpdateController::instance().CheckMiniUpdate();
        co_await check;
    }
    // Shared with the reading task, which fills it in; it is read only after the wait.
    const auto answer = std::make_shared<PackageAnswer>();
    engine::Task reading = ReadListPatiently(
        ResourceConst::NewFileListName, {Reply().res_url(), Reply().standy_res_url()}, WWW_REQUEST_TIMEOUT, answer);
    co_await std::move(reading);
    // Remembers that the list is the application's own and not the server's. UpdateResEnd and
    // StoreResVersion then do not treat the server's release as installed.
    m_hasOwnListOnly = answer->isPackaged;
    LoadFileListConfig(*answer);
}

// Turns an answer into a running update or an error code. A failed download and a list that cannot
// be read have different codes, and both go through UpdateResEnd, so failures here end like those
// of the download itself.
void UpdateController::LoadFileListConfig(const PackageAnswer& answer) {
    if (answer.code != 0)
        return UpdateResEnd(answer.code == Requestor::ERR_DOWNLOAD_TIMEOUT ? ERR_DOWNLOAD_FILELIST_TIMEOUT
                                                                           : ERR_DOWNLOAD_FILELIST);
    auto server = TakeFileList(answer.package, ResourceConst::NewFileListName);
    if (!server)
        return UpdateResEnd(ERR_LOAD_FILELIST);
    FileList local = LoadLocalFileList().value_or(FileList());
    // Its packages may be older than those that are there by now.
    if (answer.isPackaged)
        server.emplace(FileList::GetMiniDiff(local, *server));
    // Set before the controller starts, so that a run cut off halfway is noticed by
    // CheckResVersionEnd at the next start. The errors above return earlier and leave the mark as
    // it was.
    ClientVersion::SetUpdating(true);
    Get(m_updateResController).StartUpdateRes(std::move(local), *server, Bind<&UpdateController::UpdateResEnd>(this));
}

// Called by the mini client with the player's choice. It pauses the mini update and remembers
// whether the choice was EMiniUpdate_OnlyWifi.
void UpdateController::CheckMiniClientComplete(EMiniUpdateType type) {
    StartUpLogUtil::AddLog("UpdateControllerCheckMiniClientComplete");
    MiniClientManager& mini = MiniClientManager::GetInstance();
    mini.m_IsSelUpdateDirect = type == EMiniUpdateType::EMiniUpdate_OnlyWifi;
    mini.PauseUpdate(true);
    // The controller may not exist yet, since LoadFileListConfig gets it only after the mini
    // check.
    if (m_updateResController)
        m_updateResController->OnSetBackgroundUpdate(false);
}

void UpdateController::UpdateResEnd(int code) {
    // Unpacking the configuration is part of success: if it fails, code 0 becomes ERR_DOWNLOAD_RES
    // and the failure dialog follows.
    if (code == 0 && !Common::CfgSaveMgr::DecompressFiles(ResourcePath::persistentConfPath()))
        code = UpdateResController::ERR_DOWNLOAD_RES;
    // Set before StoreResVersion and UpdateEnd, which both read it.
    m_initFileList = code == 0;
    StartUpLogUtil::AddTavoLog(m_initFileList ? "n20060" : "n20061");
    MiniClientManager& mini = MiniClientManager::GetInstance();
    if (!m_initFileList) {
        // The list may have been requested with useCache, so kept copies are dropped before
        // another try.
        AssetBundleRequestor::ForgetCopies();
        mini.m_IsSelUpdateDirect = false;
        return ShowUIInfo(
            EUpdate_ResFailed,
            {.number = code, .onFirst = Bind<&UpdateController::UpdateEnd>(this), .onSecond = Bind<&QuitGame>()});
    }
    // A mini client's version is not stored here, so a later start does not take it for complete.
    if (!mini.isMiniClient())
        StoreResVersion();
    // With only the application's own list the mark stays, and the next start goes back to
    // updating once the reply has an address.
    if (!m_hasOwnListOnly)
        ClientVersion::SetUpdating(false);
    UpdateEnd();
}

// Tests the outcome itself, so a call after a failure, or with only the application's own list,
// leaves the stored version unchanged.
void UpdateController::StoreResVersion() const {
    if (m_initFileList && !m_hasOwnListOnly)
        ClientVersion::set_resVersion(Reply().res_version());
}

// Reached after success and from the first choice of the failure dialogs. After success
// UpdateResEnd has already unpacked the configuration, so it is done here only when m_initFileList
// is false, and its result no longer holds up the game.
void UpdateController::UpdateEnd() {
    // After a failure too: what did arrive is used.
    if (!m_initFileList)
        Common::CfgSaveMgr::DecompressFiles(ResourcePath::persistentConfPath());
    LoadingServices::Get().SetViceLoadingText("");
    ShowUIInfo(EUpdate_End);
    EndUpdate();
}

}
