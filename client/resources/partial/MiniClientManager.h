#pragma once

#include "client/core/base/SingleManager.h"
#include "client/resources/filelist/FileList.h"
#include "client/resources/loading/BundleNames.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/partial/MiniUpdateDelegate.h"
#include "engine/base/Setting.h"
#include "schema/config/device.pb.h"

namespace Ombrin {

enum class EMiniForceUpdateState { EMiniForceUpdate_None, EMiniForceUpdate_All, EMiniForceUpdate_Res };
enum class EMiniUpdateType { EMiniUpdate_None, EMiniUpdate_OnlyWifi, EMiniUpdate_ShowSelUI };

// A partial installation carries only some of the packages; the rest comes in the background while the player plays.
// Everybody asks here whether something is on the device, moves what is needed soon to the front, and waits for it. On
// a complete installation everything is there and the rest does nothing.
class MiniClientManager : public BaseSingle<MiniClientManager> {
public:
    using CheckMiniClientComplete = engine::Delegate<void(EMiniUpdateType)>;
    using ResUpdateComplete = MiniUpdateDelegate::ResUpdateComplete;
    using Paths = std::vector<std::string>;

    static constexpr const char* MiniClientKey = "MiniClient";

    // The pace of the download: bytes a read and reads a frame, while the player plays and while the player waits.
    static inline engine::Setting<std::int32_t> s_NormalReadStreamSize{512}, s_NormalReadStreamInterval{25};
    static inline engine::Setting<std::int32_t> s_MaxReadStreamSize{512}, s_MaxReadStreamInterval{25};
    // Further attempts for a forced package.
    static inline engine::Setting<std::int32_t> s_TryReDownloadCnt{1};
    // Bytes that stay free, if the free space is looked at.
    static inline engine::Setting<std::int64_t> s_NeedFreeSpaceSize{0};
    static inline engine::Setting<bool> s_IsCheckLocalSpace{true};
    // A scene change waits for the scene's packages; those of a panel are forced rather than moved to the front.
    static inline engine::Setting<bool> s_ForceDownloadSceneRes{true};
    static inline engine::Setting<bool> s_ForceDownloadUIRes{true};

    void OnInit() override { isInited = true; }
    void DoUpdate(float deltaTime) override;
    void Clear() override { ClearForceDownloadInfo(); }

    bool isMiniClient() const { return Common::Resource::ResourceProcessor::s_isPartial; }
    // What the update service allows. A complete installation stays complete.
    void SetMiniClientInfo(bool enableMini, bool lowCloseMini);
    void SetMiniClientState(bool isMini);
    // The callback tells the update how the background download should begin.
    void Init(const std::string& resUrl, const std::string& standbyResUrl, CheckMiniClientComplete callback);
    void StartMiniUpdate();
    void CheckMiniUpdateComplete(EMiniUpdateType type) { m_checkMiniClientComplete(type); }

    // Whether it is on the device, with `checkDep` also all that it needs. What is missing is added to the list, once.
    bool CheckResExistByPath(const std::string& resPath, Paths& miniResList, bool checkDep);
    bool CheckResExistByName(const std::string& bundleName, EBundleType bundleType, Paths& miniResList);
    bool CheckResAndNeedsByName(const std::string& bundleName, EBundleType bundleType, Paths& miniResList);
    bool CheckAllResExistByPaths(const Paths& resPaths, Paths& miniResList);

    void StartupUpdate();
    void PauseUpdate(bool pause);
    bool IsPauseUpdate() const;
    // The last path ends up first.
    void RaiseResPriority(const Paths& resPathList);
    void ForceDownloadRes(const Paths& resPathList);
    // The callback hears once whether all of them arrived. -1 when none is missing.
    std::int64_t RegisterResUpdateDel(const Paths& resPathList, ResUpdateComplete callback,
                                      engine::ValueList args = {});
    void UnRegisterResUpdateDel(std::int64_t uID);
    void OnNetStateChange(int netState);
    void InitSetting(const Common::Config::CfgAdapterMiniSetting& mini_setting);
    static void OpenMiniMaxDownloadSet();
    static void RecoverMiniNormalDownloadSet();

    std::int64_t totalDownloadSize() const;
    std::int64_t needDownloadSize() const;
    // Of what is still missing among the paths, which is also added to the list.
    std::int64_t GetMiniBundleSizeByPaths(const Paths& miniResList, FileList::Entries* miniBundleInfoList = nullptr);
    bool CheckLocalSpaceEnough(std::int64_t size, bool resetSize);

    // ForcedDownload.cpp: the player waits. Shows the progress of packages that the caller has forced, as "{0}" of
    // "{1}" packages and "{2}" of "{3}" bytes.
    void SetForceDownloadInfo(FileList::Entries forceDownloadResList, std::int64_t size, const std::string& tip);
    void ClearForceDownloadInfo();
    // Fetches all that is missing, while the player waits if the configuration wants that. True when it began.
    bool ForceDownloadAllRes(ResUpdateComplete callback);
    // True when nothing can be fetched; the player is told.
    bool ShowMiniClientErrorTips();

    static void CreateLocalTxt(const std::string& path, const std::string& name, const std::string& info);
    static std::optional<std::string> LoadLcoalTxt(const std::string& path, const std::string& name);
    static void DeleteLocalTxt(const std::string& path, const std::string& name);

    // The player lets the background download run.
    bool m_IsSelUpdateDirect = true;

private:
    bool Has(const std::string& path, const char* check, Paths& miniResList) const;
    void DownloadAllInForeground(ResUpdateComplete callback);
    void ShowMiniDownloadInfo();
    void ShowForcedPackages();
    void ShowWholeDownload();

    CheckMiniClientComplete m_checkMiniClientComplete;
    EMiniForceUpdateState m_miniForceUpdatedState = EMiniForceUpdateState::EMiniForceUpdate_None;
    FileList::Entries m_miniForceDownloadResList;
    std::int64_t m_miniDownloadSize = 0;
    std::string m_miniDownloadTip;
};

}
