/*
 * Fetches the server's list of packages, compares it with the local one and fills the controller's
 * download list with the difference. CheckMiniUpdate() and CheckMiniUpdateEx() each start a task
 * and return a pending code, 0 for success. Both clear the old state first and end with
 * TakeAnswer() and EndCheck(). The first leaves the choice between the two addresses to
 * ReadListPatiently(); the second does it itself and moves the loading bar. A check that finds
 * nothing missing makes the installation complete and destroys the controller's object.
 */
#include "client/core/neighbours/LoadingServices.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/filelist/PackageDownload.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/partial/ServerLists.h"
#include "engine/base/Log.h"
#include "engine/object/Object.h"

// Finding out what is missing.
namespace Ombrin {

using Requestor = AssetBundleRequestor;

namespace {

constexpr float ListTimeout = 10;

}

void MiniUpdateController::BeginCheck() {
    Clear();
    MiniUpdateDelegate::GetInstance().Clear();
}

engine::Pending<int> MiniUpdateController::CheckMiniUpdate() {
    // Shared between the task and the caller's handle, so it lives until both have let go.
    const auto result = std::make_shared<engine::PendingState<int>>();
    StartTask(RunCheck(result));
    return engine::Pending<int>(result);
}

engine::Task MiniUpdateController::RunCheck(std::shared_ptr<engine::PendingState<int>> result) {
    BeginCheck();
    const auto answer = std::make_shared<PackageAnswer>();
    engine::Task reading = ReadListPatiently(ResourceConst::NewMiniFileListName,
                                             {m_resUpdateUrl, m_standbyResUpdateUrl}, ListTimeout, answer);
    co_await std::move(reading);
    if (answer->code == Requestor::ERR_DOWNLOAD_TIMEOUT)
        StartUpLogUtil::AddTavoLog("n20028");
    // The packages would hang there too.
    if (answer->code == 0 && !answer->isPackaged)
        m_resUpdateUrl = answer->place;
    result->Finish(EndCheck(TakeAnswer(*answer)));
}

engine::Pending<int> MiniUpdateController::CheckMiniUpdateEx() {
    const auto result = std::make_shared<engine::PendingState<int>>();
    StartTask(RunCheckEx(result));
    return engine::Pending<int>(result);
}

engine::Task MiniUpdateController::RunCheckEx(std::shared_ptr<engine::PendingState<int>> result) {
    BeginCheck();
    StartUpLogUtil::AddTavoLog("n20020");
    // The same request serves for the standby address later, with just the url replaced.
    Requestor::Request request{.url = PackageAddress(m_resUpdateUrl, ResourceConst::NewMiniFileListName),
                               .timeout = ListTimeout,
                               .timeoutRate = 0.5f,
                               .useCache = true};
    // The bar starts at 0.6 for the main address and at 0.7 for the standby one, and is set to 0.8
    // on success, so it does not run backwards when the standby is tried.
    const auto main = ReadWebPackage(request, ShowProgress(0.6f, 0.1f));
    co_await main;
    PackageAnswer answer = main.Result();
    StartUpLogUtil::AddTavoLog(answer.code == 0 ? "n20025" : "n20021");
    // A timeout does not lead to the standby address; other failures do, if there is one. When the
    // standby answers, it becomes m_resUpdateUrl, so the packages come from there as well.
    if (answer.code != 0 && answer.code != Requestor::ERR_DOWNLOAD_TIMEOUT && !m_standbyResUpdateUrl.empty()) {
        LoadingServices::Get().SetLoadingProgress(0.7f);
        request.url = PackageAddress(m_standbyResUpdateUrl, ResourceConst::NewMiniFileListName);
        const auto standby = ReadWebPackage(request, ShowProgress(0.7f, 0.1f));
        co_await standby;
        answer = standby.Result();
        if (answer.code == 0)
            m_resUpdateUrl = m_standbyResUpdateUrl;
        else
            StartUpLogUtil::AddTavoLog("n20023");
    }
    // Can still fail after a good download, when the list cannot be read.
    const int code = TakeAnswer(answer);
    if (code == 0)
        LoadingServices::Get().SetLoadingProgress(0.8f);
    else
        StartUpLogUtil::AddTavoLog("n20027");
    result->Finish(EndCheck(code));
}

// Hands the code through unchanged, so that cleaning up after a failure fits into the call that
// finishes the result.
int MiniUpdateController::EndCheck(int code) {
    if (code != 0) {
        engine::LogError("MiniClient update failed! : {0}", code);
        Requestor::ForgetCopies();
        MiniUpdateDelegate::GetInstance().Clear();
    }
    return code;
}

int MiniUpdateController::TakeAnswer(const PackageAnswer& answer) {
    if (answer.code != 0)
        return answer.code == Requestor::ERR_DOWNLOAD_TIMEOUT ? ERR_DOWNLOAD_FILELIST1_TIMEOUT : ERR_DOWNLOAD_FILELIST1;
    const auto server = TakeFileList(answer.package, ResourceConst::NewMiniFileListName);
    if (!server)
        return ERR_LOAD_FILELIST1;
    // An absent local list is no failure: an empty one is compared instead.
    AnalysisMiniResUpdate(*server, LoadLocalFileList().value_or(FileList()));
    return 0;
}

void MiniUpdateController::AnalysisMiniResUpdate(const FileList& server, const FileList& local) {
    // Counts the whole server list, also what is on the device already; needDownloadSize() is the
    // figure for what is left.
    m_totalDownloadSize = FileList::GetListSize(server.List());
    m_downloadList.Assign(FileList::GetMiniDiff(local, server));
    engine::LogInfo("Check miniClient downloadRes count : {0}", m_downloadList.Count());
    // EachFrame() and PauseUpdate() do nothing without this flag, so it is set after the download
    // list is filled.
    m_isMiniClientReady = !m_downloadList.IsEmpty();
    if (m_isMiniClientReady)
        return;
    engine::LogInfo("MiniClient no res need download!");
    MiniClientManager::GetInstance().SetMiniClientState(false);
    GetObject().Destroy();
}

}
