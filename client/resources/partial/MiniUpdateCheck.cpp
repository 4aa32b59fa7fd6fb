#include "client/core/neighbours/InterfaceServices.h"
#include "client/platform/android/PluginTool.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/web/WebAnswers.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/object/Object.h"

// Finding out what is missing.
namespace Ombrin {

using Requestor = AssetBundleRequestor;

namespace {

constexpr float ListTimeout = 10;

std::string ListAddress(const std::string& resUrl) {
    return engine::Format("{0}/{1}/{2}", resUrl, ResourceConst::PkgBundleFolder, ResourceConst::NewMiniFileListName);
}

// Shows the request's progress as a part of the whole.
Requestor::UpdateProgressDelegate ShowProgress(float from, float share) {
    return Requestor::UpdateProgressDelegate(
        [=](float progress) { InterfaceServices::Get().SetLoadingProgress(from + share * progress); });
}

}

void MiniUpdateController::BeginCheck() {
    Clear();
    MiniUpdateDelegate::GetInstance().Clear();
}

engine::Pending<int> MiniUpdateController::CheckMiniUpdate() {
    const auto result = std::make_shared<engine::PendingState<int>>();
    StartTask(RunCheck(result));
    return engine::Pending<int>(result);
}

engine::Task MiniUpdateController::RunCheck(std::shared_ptr<engine::PendingState<int>> result) {
    BeginCheck();
    const std::vector<std::string> addresses{ListAddress(m_ResUpdateUrl), ListAddress(m_ResUpdateUrl),
                                             ListAddress(m_StandbyResUpdateUrl), ListAddress(m_StandbyResUpdateUrl),
                                             ListAddress(ResourcePath::streamingAssetsPath())};
    for (std::size_t attempt = 0; attempt < addresses.size(); ++attempt) {
        engine::LogInfo("Start loadServerMiniFileList : {0} - {1}", engine::WithoutSecrets(addresses[attempt]),
                        attempt);
        const auto answer =
            ReadWebPackage({.url = addresses[attempt], .timeout = ListTimeout, .useCache = true}, ShowProgress(0, 1));
        co_await answer;
        if (answer.Result().code == Requestor::ERR_DOWNLOAD_TIMEOUT)
            continue;
        const int code = answer.Result().code == 0 ? TakeServerList(answer.Result().package) : ERR_DOWNLOAD_FILELIST1;
        result->Finish(EndCheck(code));
        co_return;
    }
    InterfaceServices::Get().SetLoadingProgress(1);
    StartUpLogUtil::AddTavoLog("n20028");
    result->Finish(EndCheck(ERR_DOWNLOAD_FILELIST1_TIMEOUT));
}

engine::Pending<int> MiniUpdateController::CheckMiniUpdateEx() {
    const auto result = std::make_shared<engine::PendingState<int>>();
    StartTask(RunCheckEx(result));
    return engine::Pending<int>(result);
}

engine::Task MiniUpdateController::RunCheckEx(std::shared_ptr<engine::PendingState<int>> result) {
    BeginCheck();
    StartUpLogUtil::AddTavoLog("n20020");
    Requestor::Request request{
        .url = ListAddress(m_ResUpdateUrl), .timeout = ListTimeout, .timeoutRate = 0.5f, .useCache = true};
    const auto main = ReadWebPackage(request, ShowProgress(0.6f, 0.1f));
    co_await main;
    PackageAnswer answer = main.Result();
    StartUpLogUtil::AddTavoLog(answer.code == 0 ? "n20025" : "n20021");
    if (answer.code != 0 && answer.code != Requestor::ERR_DOWNLOAD_TIMEOUT && !m_StandbyResUpdateUrl.empty()) {
        InterfaceServices::Get().SetLoadingProgress(0.7f);
        request.url = ListAddress(m_StandbyResUpdateUrl);
        const auto standby = ReadWebPackage(request, ShowProgress(0.7f, 0.1f));
        co_await standby;
        answer = standby.Result();
        if (answer.code == 0)
            m_ResUpdateUrl = m_StandbyResUpdateUrl;
        else
            StartUpLogUtil::AddTavoLog("n20023");
    }
    int code = answer.code == 0 ? TakeServerList(answer.package) : ERR_DOWNLOAD_FILELIST1;
    if (answer.code == Requestor::ERR_DOWNLOAD_TIMEOUT)
        code = ERR_DOWNLOAD_FILELIST1_TIMEOUT;
    if (code == 0)
        InterfaceServices::Get().SetLoadingProgress(0.8f);
    else
        StartUpLogUtil::AddTavoLog("n20027");
    result->Finish(EndCheck(code));
}

int MiniUpdateController::EndCheck(int code) {
    if (code != 0) {
        engine::LogError("MiniClient update failed! : {0}", code);
        MiniUpdateDelegate::GetInstance().Clear();
    }
    return code;
}

int MiniUpdateController::TakeServerList(const engine::Ref<engine::Package>& package) {
    const auto server = TakeFileList(package, ResourceConst::NewMiniFileListName);
    if (!server)
        return ERR_LOAD_FILELIST1;
    AnalysisMiniResUpdate(*server, LoadLocalFileList().value_or(FileList()));
    return 0;
}

void MiniUpdateController::AnalysisMiniResUpdate(const FileList& server, const FileList& local) {
    m_TotalDownloadSize = FileList::GetListSize(server.List());
    m_DownloadList.Assign(FileList::GetMiniDiff(local, server));
    engine::LogInfo("Check miniClient downloadRes count : {0}", m_DownloadList.Count());
    m_IsMiniClientReady = !m_DownloadList.IsEmpty();
    if (m_IsMiniClientReady)
        return;
    engine::LogInfo("MiniClient no res need download!");
    MiniClientManager::GetInstance().SetMiniClientState(false);
    GetObject().Destroy();
}

}
