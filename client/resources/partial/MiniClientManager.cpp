/*
 * Answers whether packages are on the device, collects the names of those that are not, and hands
 * requests for them to the update controller. The checks and requests look at isMiniClient()
 * first, so on a complete installation checks pass and requests fall away. Init() has to run
 * before StartMiniUpdate(), which calls the callback stored there. The pace has two levels here,
 * filled by InitSetting(); OpenMiniMaxDownloadSet() and RecoverMiniNormalDownloadSet() copy one of
 * them to HttpDownloadFile, where the running download reads it.
 */
#include "client/resources/partial/MiniClientManager.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/partial/HttpDownloadFile.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/partial/UpdateFlow.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "engine/files/Preferences.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using Common::Resource::ResourceProcessor;
using engine::LogInfo;
using engine::Preferences;

namespace {

// OnNetStateChange() gets the state as a number and pauses below this one, so it relies on the
// order of the enumerators.
constexpr int LocalNetwork = static_cast<int>(engine::Reachability::LocalNetwork);

// Looked up for each call rather than kept, because the controller destroys its object once
// nothing is left to download.
MiniUpdateController& Updater() {
    return MiniUpdateController::instance();
}

}

// Without permission the installation counts as complete for this run, and the stored choice stays
// untouched. Otherwise a stored value decides: 1 is partial, anything else complete. With nothing
// stored, SetMiniClientState(true) writes a 1, but just where the installation is partial already.
void MiniClientManager::SetMiniClientInfo(bool enableMini, bool lowCloseMini) {
    LogInfo("SetMiniClientInfo enableMini:{0} lowCloseMini:{1}", enableMini, lowCloseMini);
    if (!enableMini)
        ResourceProcessor::s_isPartial = false;
    else if (Preferences::Has(MiniClientKey))
        ResourceProcessor::s_isPartial = Preferences::Integer(MiniClientKey, 1) == 1;
    else
        SetMiniClientState(true);
}

// Because of the early return, passing true cannot make a complete installation partial again, and
// nothing is stored for it either.
void MiniClientManager::SetMiniClientState(bool isMini) {
    LogInfo("SetMiniClientState : {0}", isMini ? "True" : "False");
    if (!isMiniClient())
        return;
    ResourceProcessor::s_isPartial = isMini;
    Preferences::SetInteger(MiniClientKey, isMini ? 1 : 0);
    // Written out at once, so that the next start finds the new state even if the process ends
    // abruptly.
    Preferences::Flush();
}

void MiniClientManager::Init(const std::string& resUrl, const std::string& standbyResUrl,
                             CheckMiniClientComplete callback) {
    Updater().Init(resUrl, standbyResUrl);
    m_checkMiniClientComplete = std::move(callback);
}

// Downloads nothing itself. The network state picks the type, and the callback from Init() decides
// how to go on: the local network gives EMiniUpdate_OnlyWifi, any other state
// EMiniUpdate_ShowSelUI.
void MiniClientManager::StartMiniUpdate() {
    const bool isFree = engine::Device::Network() == engine::Reachability::LocalNetwork;
    CheckMiniUpdateComplete(isFree ? EMiniUpdateType::EMiniUpdate_OnlyWifi : EMiniUpdateType::EMiniUpdate_ShowSelUI);
}

// An empty path counts as present, so optional resources need no test by the caller. `check` goes
// to the log alone, to tell which caller found the gap.
bool MiniClientManager::Has(const std::string& path, const char* check, Paths& miniResList) const {
    if (path.empty() || !ResourcePath::GetBundleResPath(path).empty())
        return true;
    LogInfo("使用默认资源 {0} 缺失资源:{1}", check, path);
    if (!Contains(miniResList, path))
        miniResList.push_back(path);
    return false;
}

bool MiniClientManager::CheckResExistByPath(const std::string& resPath, Paths& miniResList, bool checkDep) {
    if (!isMiniClient() || resPath.empty())
        return true;
    bool exists = Has(resPath, "CheckResExistByPath 1", miniResList);
    if (checkDep) {
        // `&=` calls Has() for each dependency even after a miss, where `&&` would stop. With the
        // package present and two of three dependencies missing, the result is false and the list
        // gains both.
        for (const std::string& need : ResourceProcessor::GetInstance().GetAllDependencies(resPath))
            exists &= Has(need, "CheckResExistByPath 2", miniResList);
    }
    return exists;
}

bool MiniClientManager::CheckResExistByName(const std::string& bundleName, EBundleType bundleType, Paths& miniResList) {
    return !isMiniClient() || bundleName.empty() ||
           CheckResExistByPath(BundleNames::GetResPath(bundleName, bundleType), miniResList, false);
}

// Passes `checkDep` as true, so the list also holds missing dependencies and can go straight to
// RaiseResPriority() or ForceDownloadRes().
bool MiniClientManager::CheckResAndNeedsByName(const std::string& bundleName, EBundleType bundleType,
                                               Paths& miniResList) {
    return !isMiniClient() || bundleName.empty() ||
           CheckResExistByPath(BundleNames::GetResPath(bundleName, bundleType), miniResList, true);
}

// Looks at the given paths without their dependencies. After a miss the player is told, provided
// the controller is not ready, since then nothing would fetch the packages.
bool MiniClientManager::CheckAllResExistByPaths(const Paths& resPaths, Paths& miniResList) {
    if (!isMiniClient())
        return true;
    bool exists = true;
    for (const std::string& path : resPaths)
        exists &= Has(path, "CheckAllResExistByPaths 1", miniResList);
    if (!exists)
        ShowMiniClientErrorTips();
    return exists;
}

void MiniClientManager::StartupUpdate() {
    if (isMiniClient())
        Updater().StartupUpdate();
}

void MiniClientManager::PauseUpdate(bool pause) {
    if (isMiniClient())
        Updater().PauseUpdate(pause);
}

// A complete installation counts as paused, as nothing is being fetched there.
bool MiniClientManager::IsPauseUpdate() const {
    return !isMiniClient() || Updater().IsPauseUpdate();
}

void MiniClientManager::RaiseResPriority(const Paths& resPathList) {
    // On a complete installation the loop runs over an empty list. The conditional yields a
    // temporary copy, which the range-for keeps alive until the loop ends.
    for (const std::string& path : isMiniClient() ? resPathList : Paths())
        Updater().RaiseResPriority(path);
}

void MiniClientManager::ForceDownloadRes(const Paths& resPathList) {
    for (const std::string& path : isMiniClient() ? resPathList : Paths())
        Updater().ForceDownloadRes(path);
}

// On a complete installation the callback is dropped without being called, so at -1 the caller has
// to go on by itself.
std::int64_t MiniClientManager::RegisterResUpdateDel(const Paths& resPathList, ResUpdateComplete callback,
                                                     engine::ValueList args) {
    return isMiniClient() ? Updater().RegisterResUpdateDel(resPathList, std::move(callback), std::move(args)) : -1;
}

void MiniClientManager::UnRegisterResUpdateDel(std::int64_t uID) {
    if (isMiniClient())
        MiniUpdateDelegate::GetInstance().RemoveResUpdateDelegate(uID);
}

void MiniClientManager::OnNetStateChange(int netState) {
    if (!isMiniClient())
        return;
    LogInfo("OnNetStateChange : {0}", netState);
    // A usable network lifts the pause once the file list has been set up. The scripts hear of the
    // change in either case, after the pause has been dealt with.
    if (netState < LocalNetwork)
        PauseUpdate(true);
    else if (UpdateFlow::Get().IsInitFileList())
        PauseUpdate(false);
    CallLuaMethodManager::OnMiniClientNetStateChange(netState);
}

void MiniClientManager::InitSetting(const Common::Config::CfgAdapterMiniSetting& mini_setting) {
    if (!isMiniClient())
        return;
    s_NormalReadStreamSize = mini_setting.normal_read_size();
    s_MaxReadStreamSize = mini_setting.max_read_size();
    s_NormalReadStreamInterval = mini_setting.normal_read_cnt();
    s_MaxReadStreamInterval = mini_setting.max_read_cnt();
    // HttpDownloadFile has its own copy of the pace, so new settings take effect through this
    // call. A download at the higher pace falls back to the normal one.
    RecoverMiniNormalDownloadSet();
    MiniUpdateController::s_DownloadSaveCount = mini_setting.down_save_cnt();
    MiniUpdateController::s_DownloadSaveSize = mini_setting.down_save_size();
    MiniUpdateController::s_CheckNetInterval = mini_setting.check_net_interval();
    LogInfo("mini client s_normal_read_size = {0}, s_normal_read_interval = {1}, s_max_read_size = {2}, "
            "s_max_read_interval = {3} s_download_save_cnt = {4} s_download_save_size = {5}",
            s_NormalReadStreamSize, s_NormalReadStreamInterval, s_MaxReadStreamSize, s_MaxReadStreamInterval,
            mini_setting.down_save_cnt(), mini_setting.down_save_size());
}

// HttpDownloadFile::Update() gives size * (interval + 1) bytes a frame: 512 and 25 make 512 * 26 =
// 13312.
void MiniClientManager::OpenMiniMaxDownloadSet() {
    HttpDownloadFile::s_MaxReadStreamSize = s_MaxReadStreamSize;
    HttpDownloadFile::s_MaxReadStreamInterval = s_MaxReadStreamInterval;
}

void MiniClientManager::RecoverMiniNormalDownloadSet() {
    HttpDownloadFile::s_MaxReadStreamSize = s_NormalReadStreamSize;
    HttpDownloadFile::s_MaxReadStreamInterval = s_NormalReadStreamInterval;
}

std::int64_t MiniClientManager::totalDownloadSize() const {
    return Updater().totalDownloadSize();
}

std::int64_t MiniClientManager::needDownloadSize() const {
    return Updater().needDownloadSize();
}

// Paths without an entry in the controller add nothing; a path listed twice counts twice. Sizes of
// 300 and 200 and one unknown path give 500. The list receives copies, which stay valid when the
// controller drops its entries.
std::int64_t MiniClientManager::GetMiniBundleSizeByPaths(const Paths& miniResList,
                                                         FileList::Entries* miniBundleInfoList) {
    std::int64_t size = 0;
    for (const std::string& path : miniResList) {
        const BundleInfo* const info = Updater().GetMiniBundleInfo(path);
        if (!info)
            continue;
        size += info->size;
        if (miniBundleInfoList)
            miniBundleInfoList->push_back(*info);
    }
    return size;
}

bool MiniClientManager::CheckLocalSpaceEnough(std::int64_t size, bool resetSize) {
    return !isMiniClient() || Updater().CheckLocalSpaceEnough(size, resetSize);
}

bool MiniClientManager::ShowMiniClientErrorTips() {
    if (Updater().isMiniClientReady())
        return false;
    UpdateFlow::Get().ShowMiniError();
    return true;
}

// Writes nothing when SafePath() yields no file. The text gets a line break at its end, which
// LoadLcoalTxt() does not strip: "abc" is read back as "abc\n".
void MiniClientManager::CreateLocalTxt(const std::string& path, const std::string& name, const std::string& info) {
    const auto file = engine::SafePath(path, name);
    if (file && engine::ReplaceFile(*file, info + "\n"))
        LogInfo("Write data: path: {0}, data: {1}", path, info);
}

// Empty both when SafePath() yields no file and when the file cannot be read; the caller cannot
// tell the two apart.
std::optional<std::string> MiniClientManager::LoadLcoalTxt(const std::string& path, const std::string& name) {
    const auto file = engine::SafePath(path, name);
    auto text = file ? engine::ReadFile(*file) : std::nullopt;
    if (text)
        LogInfo("Read data: path: {0}, data: {1}", path, *text);
    return text;
}

void MiniClientManager::DeleteLocalTxt(const std::string& path, const std::string& name) {
    const auto file = engine::SafePath(path, name);
    if (file && engine::DeleteFile(*file))
        LogInfo("Delete: {0}/{1}", path, name);
}

}
