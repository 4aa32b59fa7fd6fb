#pragma once

#include "client/resources/filelist/FileList.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/update/InstallController.h"
#include "client/resources/update/UpdateAppController.h"
#include "client/resources/update/UpdateManager.h"
#include "client/resources/update/UpdateResController.h"
#include "client/resources/web/WebAnswers.h"
#include "engine/object/Object.h"

namespace Ombrin {

// The update at the start: brings the packaged resources in place, offers a newer application, fetches newer resources,
// and lets the game go on. Every way ends with OmbrinGame::OnUpdateEnd or with the end of the application.
//
// A stored version is always the last thing to change: cut off anywhere, the next start finds the same work to do.
class UpdateController : public engine::Component {
public:
    enum ErrorMsgCodeDefine {
        ERR_DOWNLOAD_FILELIST_TIMEOUT = -1,
        ERR_DOWNLOAD_FILELIST = -2,
        ERR_LOAD_FILELIST = -3,
    };

    static UpdateController& instance();

    void StartUpdate();
    // Downloads a newer application while the player plays, where the update service wants that.
    void CheckNeedBackgroundUpdateApp();
    // A resource update has succeeded.
    bool isInitFileList() const { return m_initFileList; }
    std::int64_t curDownloadAppPos() const {
        return m_updateAppController ? m_updateAppController->curDownloadAppPos() : 0;
    }
    std::int64_t totalDownloadAppSize() const {
        return m_updateAppController ? m_updateAppController->totalDownloadSize() : 0;
    }
    // Whether creatures have a package "batch-..." to be drawn in a crowd with. None of the game world has.
    static bool HasBundle(const std::string& /*name*/) { return false; }
    // Unless packages of an older version are left: then the next start looks for them again.
    void StoreResVersion() const;
    // For the partial-download client.
    void ForceDownloadRes(FileList::Entries downloadList, engine::Delegate<void(int)> onUpdateResComplete);
    FileList::Entries GetLeftUpdateResList();

private:
    // Made on first use.
    template <class Part>
    Part& Get(engine::Ref<Part>& part) {
        if (!part)
            part = GetObject().AddComponent<Part>();
        return *part;
    }

    void CheckUpdate();
    void CheckNeedUpdateEnd(EAppUpdateType type, std::int32_t latestVersion, std::int32_t size);
    bool CheckEnableInstallLocalApp(std::int32_t latestVersion);
    void OnUpdateApp();
    void OpenUpdateURL();
    void OnInstallApp();
    void StartInstallLocalApp();
    void BackgroundUpdateAppComplete();

    // ResourceUpdate.cpp: the resources, once the application is the newest.
    void CheckResVersion();
    void CheckResVersionEnd();
    engine::Task CheckResComplete();
    void CheckResEnd();
    void NeedUpdateRes();
    engine::Task UpdateWithRetries();
    engine::Task StartUpdateRes();
    void LoadFileListConfig(const PackageAnswer& answer);
    void CheckMiniClientComplete(EMiniUpdateType type);
    void UpdateResEnd(int code);
    void UpdateEnd();

    engine::Ref<InstallController> m_installController;
    engine::Ref<UpdateAppController> m_updateAppController;
    engine::Ref<UpdateResController> m_updateResController;
    // The offer that the player sees.
    engine::Delegate<void()> m_offer;
    bool m_initFileList = false;
    // No server had its list, so nobody knows what is new.
    bool m_hasOwnListOnly = false;

    static inline engine::Ref<UpdateController> s_Instance;
};

}
