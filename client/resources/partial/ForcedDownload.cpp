/*
 * Runs downloads that the player has to wait for, and puts their progress on the loading screen.
 * There are two modes: a given list of packages, or everything that is still lacking. Both raise
 * the download limits and set a state, from which DoUpdate refreshes the text until the state is
 * None again. Downloading everything can instead be handed to UpdateFlow, which reports back
 * through a callback and leaves that state alone.
 */
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/partial/UpdateFlow.h"
#include "client/resources/startup/SystemTexts.h"
#include "engine/frame/Clock.h"

// What the player waits for, and sees the progress of.
namespace Ombrin {

namespace {

constexpr int FramesBetweenTexts = 30;

void Show(std::int64_t done, std::int64_t total, const std::string& text) {
    // A total of 0 shows a full bar and avoids the division.
    LoadingServices::Get().SetLoadingProgress(total > 0 ? static_cast<float>(done) / static_cast<float>(total) : 1);
    LoadingServices::Get().SetLoadingText(text);
}

}

void MiniClientManager::DoUpdate(float) {
    // Writing the text anew in each frame would be wasteful, so it happens in every 30th.
    if (m_miniForceUpdatedState != EMiniForceUpdateState::EMiniForceUpdate_None &&
        engine::Clock::Frame() % FramesBetweenTexts == 0)
        ShowMiniDownloadInfo();
}

void MiniClientManager::SetForceDownloadInfo(FileList::Entries forceDownloadResList, std::int64_t size,
                                             const std::string& tip) {
    if (!isMiniClient())
        return;
    m_miniForceUpdatedState = EMiniForceUpdateState::EMiniForceUpdate_Res;
    m_miniForceDownloadResList = std::move(forceDownloadResList);
    m_miniDownloadSize = size;
    m_miniDownloadTip = tip;
    OpenMiniMaxDownloadSet();
}

void MiniClientManager::ClearForceDownloadInfo() {
    if (!isMiniClient())
        return;
    // Ends either mode, since both use this state and the raised limits.
    m_miniForceUpdatedState = EMiniForceUpdateState::EMiniForceUpdate_None;
    m_miniForceDownloadResList.clear();
    m_miniDownloadSize = 0;
    m_miniDownloadTip.clear();
    RecoverMiniNormalDownloadSet();
}

bool MiniClientManager::ForceDownloadAllRes(ResUpdateComplete callback) {
    if (!isMiniClient())
        return false;
    MiniUpdateController& updater = MiniUpdateController::instance();
    // Both the list of files and the updater must be ready. This failure is shown to the player,
    // while the other returns of false show nothing here.
    if (!UpdateFlow::Get().IsInitFileList() || !updater.isMiniClientReady()) {
        UpdateFlow::Get().ShowMiniError();
        return false;
    }
    MiniClientResManager& settings = MiniClientResManager::GetInstance();
    if (settings.download_all_new()) {
        // True means only that the download has begun; how it ended comes through the callback.
        DownloadAllInForeground(std::move(callback));
        return true;
    }
    // Limits, state and text change only once the updater has accepted, so a refusal leaves
    // nothing to undo.
    if (!updater.ForceDownloadAllRes(std::move(callback)))
        return false;
    OpenMiniMaxDownloadSet();
    m_miniForceUpdatedState = EMiniForceUpdateState::EMiniForceUpdate_All;
    m_miniDownloadTip = settings.miniDownloadAllTip();
    return true;
}

void MiniClientManager::DownloadAllInForeground(ResUpdateComplete callback) {
    const auto ended = engine::Bind(this, [callback = std::move(callback)](int code) {
        MiniUpdateController& updater = MiniUpdateController::instance();
        // The counterpart of HandOver below: after a failure the updater gets back what is still
        // left, after success an empty list. This comes before the callback, which can then rely
        // on the updater's list.
        updater.TakeBack(code == 0 ? FileList::Entries() : UpdateFlow::Get().GetLeftUpdateResList());
        LoadingServices::Get().SetLoadingText("");
        LoadingServices::Get().SetViceLoadingText("");
        if (code != 0)
            updater.PauseUpdate(false);
        callback(code == 0, {});
    });
    UpdateFlow::Get().ForceDownloadRes(MiniUpdateController::instance().HandOver(), ended);
}

void MiniClientManager::ShowMiniDownloadInfo() {
    // The client may have become complete since the state was set; there is nothing more to show
    // then.
    if (!isMiniClient())
        m_miniForceUpdatedState = EMiniForceUpdateState::EMiniForceUpdate_None;
    else if (m_miniForceUpdatedState == EMiniForceUpdateState::EMiniForceUpdate_Res)
        ShowForcedPackages();
    else
        ShowWholeDownload();
}

void MiniClientManager::ShowForcedPackages() {
    // With nothing to count the state ends here, so DoUpdate doesn't come back, and the old text
    // is removed.
    if (m_miniForceDownloadResList.empty() || m_miniDownloadSize == 0) {
        m_miniForceUpdatedState = EMiniForceUpdateState::EMiniForceUpdate_None;
        LoadingServices::Get().SetLoadingText("");
        return;
    }
    std::int64_t shown = 0;
    int arrived = 0;
    for (const BundleInfo& info : m_miniForceDownloadResList) {
        std::int64_t size = 0;
        // The size is filled in by the call and added even for packages that haven't arrived, so
        // the bar can move within a package.
        arrived += MiniUpdateController::instance().IsMiniBundleDownloaded(info, size) ? 1 : 0;
        shown += size;
    }
    // The sizes added up may exceed the size given by the caller; the bar must not pass its end.
    shown = std::min(shown, m_miniDownloadSize);
    // The tip's places are {0} packages arrived, {1} packages in all, {2} size so far and {3} full
    // size. The tip for the whole download has just the two sizes, as {0} and {1}, so the texts
    // can't be swapped.
    Show(shown, m_miniDownloadSize,
         engine::Format(m_miniDownloadTip, arrived, m_miniForceDownloadResList.size(), SizeText(shown),
                        SizeText(m_miniDownloadSize)));
}

void MiniClientManager::ShowWholeDownload() {
    const MiniUpdateController& updater = MiniUpdateController::instance();
    const std::int64_t total = updater.totalDownloadSize();
    // What no longer needs loading plus the part of the current package: of 100 with 40 needed and
    // 5 under way, 65 are shown. The limit keeps it from passing the total.
    const std::int64_t shown = std::min(total - updater.needDownloadSize() + updater.curDownloadBundleSize(), total);
    Show(shown, total, engine::Format(m_miniDownloadTip, SizeText(shown), SizeText(total)));
}

}
