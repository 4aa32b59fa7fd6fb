#include "client/resources/update/ResourcesForCore.h"

#include "client/core/neighbours/ResourceServices.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"

namespace Ombrin {

namespace {

class ResourcesForCore : public ResourceServices {
    static MiniClientManager& Mini() { return MiniClientManager::GetInstance(); }

    bool IsMiniClient() override { return Mini().isMiniClient(); }
    int DownloadAllLevel() override { return MiniClientResManager::GetInstance().download_all_lv(); }
    bool ForceDownloadAllRes(engine::Delegate<void(bool, const engine::ValueList&)> ended) override {
        return Mini().ForceDownloadAllRes(std::move(ended));
    }
    void ClearForceDownloadInfo() override { Mini().ClearForceDownloadInfo(); }
    bool CheckLocalSpaceForDownload() override {
        return !Mini().isMiniClient() || Mini().CheckLocalSpaceEnough(Mini().needDownloadSize(), true);
    }
    bool CheckResExistByPath(const std::string& path, std::vector<std::string>& missing, bool checkDep) override {
        return Mini().CheckResExistByPath(path, missing, checkDep);
    }
    bool CheckFxRes(const std::string& fxName, bool raisePriority) override {
        return MiniClientResManager::GetInstance().CheckFxRes(fxName, raisePriority);
    }
    void RaiseResPriority(const std::vector<std::string>& paths) override { Mini().RaiseResPriority(paths); }
};

}

void InstallResourcesForCore() {
    ResourceServices::Install(std::make_unique<ResourcesForCore>());
}

}
