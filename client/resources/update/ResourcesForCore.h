#pragma once

#include "client/resources/preload/LoadingForCore.h"
#include "engine/frame/Task.h"

namespace Ombrin {

// Lets the core, the network and the platform, which stand below, update the client.
class ResourcesForCore : public LoadingForCore {
public:
    void StartUpdate() override;
    void CheckNeedBackgroundUpdateApp() override;
    std::int32_t UpdatedResVersion() override;
    std::string ConfigFolder() override;

    bool IsMiniClient() override;
    bool IsUpdateDirectChosen() override;
    void TakeMiniClientSetting() override;
    void StartMiniUpdate() override;
    void PauseMiniUpdate(bool pause) override;
    void ClearMiniClient() override;
    int DownloadAllLevel() override;
    bool ForceDownloadAllRes(engine::Delegate<void(bool, const engine::ValueList&)> ended) override;
    void ClearForceDownloadInfo() override;
    bool CheckLocalSpaceForDownload() override;
    bool CheckResExistByPath(const std::string& path, std::vector<std::string>& missing, bool checkDep) override;
    void RaiseResPriority(const std::vector<std::string>& paths) override;

protected:
    void AskToReadManifestAgain(engine::Delegate<void()> again) override;

private:
    engine::Task ReadManifestWhenAsked(engine::Delegate<void()> again);
};

}
