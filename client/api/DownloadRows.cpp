/*
 * Gives scripts the state and the settings of two downloads: the resources of a mini client and
 * the package of the app. Pause and progress of the mini client ask IsDownloading first and have a
 * fixed answer without a download. The settings are static fields that are written directly, so
 * they can be set whether or not a download is going on.
 */
#include "client/api/ApiTables.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/resources/partial/HttpDownloadFile.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/partial/UpdateFlow.h"
#include "client/resources/update/UpdateController.h"

namespace Ombrin {

namespace {

MiniClientManager& Partial() {
    return MiniClientManager::GetInstance();
}
// Both must hold: the client is a mini client and its update controller exists already.
bool IsDownloading() {
    return Partial().isMiniClient() && MiniUpdateController::Exists();
}

// Pausing goes straight to the manager, while resuming passes two checks first. When
// ShowMiniClientErrorTips returns true, the download stays as it is.
void PauseMiniUpdate(LuaSwitch pause) {
    if (!pause && IsDownloading()) {
        if (Partial().ShowMiniClientErrorTips())
            return;
        // A file list that is not initialised sends a message code but does not end the function,
        // so PauseUpdate(false) still follows.
        if (!UpdateFlow::Get().IsInitFileList())
            CallLuaMethodManager::ParseMsgCode(FileListError_OpenMiniUpdate);
    }
    if (IsDownloading())
        Partial().PauseUpdate(pause);
}

// Without a download the answer is true, so a full client counts as paused too.
LuaSwitch IsMiniUpdatePause() {
    return !IsDownloading() || Partial().IsPauseUpdate();
}

// Bytes that are there, and all of them.
using Progress = std::tuple<std::uint32_t, std::uint32_t>;
// Scripts get counts of 32 bits, so both values must lie between 0 and 4294967295.
Progress ToProgress(std::int64_t done, std::int64_t total) {
    return {static_cast<std::uint32_t>(done), static_cast<std::uint32_t>(total)};
}

// The manager knows what is still needed, not what is there: with a total of 500 and 120 needed,
// scripts get 380 and 500. Without a download they get 0 and 0.
Progress GetMiniUpdateProgress() {
    if (!IsDownloading())
        return {};
    const std::int64_t total = Partial().totalDownloadSize();
    return ToProgress(total - Partial().needDownloadSize(), total);
}

// Needs no subtraction and no check of the mini client, as the updater keeps its position itself.
Progress GetUpdateAppProgress() {
    const UpdateController& updater = UpdateController::instance();
    return ToProgress(updater.curDownloadAppPos(), updater.totalDownloadAppSize());
}

LuaSwitch MiniCheckVideoRes(const std::string& videoName, LuaSwitch raisePriority) {
    return MiniClientResManager::GetInstance().CheckVideoRes(videoName, raisePriority);
}

void SetMiniDownloadSaveVal(int count, int size) {
    engine::LogInfo("SetMiniDownloadSaveVal   {0}    {1}", count, size);
    MiniUpdateController::s_DownloadSaveCount = count;
    MiniUpdateController::s_DownloadSaveSize = size;
}

void SetHttpDownloadFileVal(int size, int interval) {
    engine::LogInfo("SetHttpDownloadFileVal   {0}    {1}", size, interval);
    HttpDownloadFile::s_MaxReadStreamSize = size;
    HttpDownloadFile::s_MaxReadStreamInterval = interval;
}

// Each call writes both flags, so a script that changes one must repeat the other.
void SetMiniResDownloadType(LuaSwitch forceScene, LuaSwitch forceUI) {
    MiniClientManager::s_ForceDownloadSceneRes = forceScene;
    MiniClientManager::s_ForceDownloadUIRes = forceUI;
}

}

void AddDownloadsToScripts(LuaModule& globals) {
    globals.Module("Voltis")
        .Module("CallCorvaneFromLua")
        .Add({
            {"IsMiniClient", [](LuaSwitch& isMiniClient) { isMiniClient = Partial().isMiniClient(); }},
            {"PauseMiniUpdate", &PauseMiniUpdate},
            {"IsMiniUpdatePause", WithOuts(&IsMiniUpdatePause)},
            {"SetMiniResDownloadType", &SetMiniResDownloadType},
            {"GetMiniUpdateProgress", WithOuts(&GetMiniUpdateProgress)},
            {"OpenMiniMaxDownloadSet", &MiniClientManager::OpenMiniMaxDownloadSet},
            {"RecoverMiniNormalDownloadSet", &MiniClientManager::RecoverMiniNormalDownloadSet},
            // Packages arrive one at a time.
            {"SetMiniDownloadedFrameCount", &DoNothing<int>},
            {"SetMiniDownloadSaveVal", &SetMiniDownloadSaveVal},
            {"SetMiniCheckNetInterval", [](int frames) { MiniUpdateController::s_CheckNetInterval = frames; }},
            {"SetHttpDownloadFileVal", &SetHttpDownloadFileVal},
            {"MiniCheckVideoRes", WithOuts(&MiniCheckVideoRes)},
            {"GetUpdateAppProgress", WithOuts(&GetUpdateAppProgress)},
            {"SetUpdateAppMaxReadStreamSize", [](int size) { UpdateAppController::s_MaxReadStreamSize = size; }},
        });
}

}
