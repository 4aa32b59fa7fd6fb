#pragma once

#include "client/platform/android/Android.h"

namespace Ombrin {

// The client's one door to the game's own two Android plugins. Each operation is one named method of theirs; what fails
// there reaches the caller as an exception, unless a comment says otherwise. Packaged paths count from the root of the
// application package: "DataAndroid/newfilelist".
class PluginTool {
public:
    static constexpr const char* PluginName = "com.ombrin.wv.PluginTool";
    static constexpr const char* XjPluginName = "com.lumadrin.xj.xjplugintool.XjPluginTool";

    PluginTool() { InitPlugin(); }
    static PluginTool& instance();
    // False when a plugin could not start.
    bool Init() { return InitPlugin(); }
    bool InitPlugin();

    // The files of the application package.
    bool AssetFileExist(const std::string& srcPath) { return Main<bool>("FileExist", srcPath); }
    bool HasDataFile(const std::string& folder) { return Main<bool>("DataExist", folder); }
    // Lists a folder for GetAssetFileName, which gives the packaged path of each file.
    std::int32_t GetAssetFilesNumber(const std::string& dir) { return Main<std::int32_t>("BeginCopyDataFiles", dir); }
    std::string GetAssetFileName(std::int32_t index) { return Main<std::string>("GetNeedCopyFileName", index); }
    void CopyAFile(const std::string& srcFile, const std::string& destFile) { Main("CopyAFile", srcFile, destFile); }
    void CopyAssets(const std::string& dir, const std::string& destDir) { Main("CopyAssets", dir, destDir); }
    // Hands a downloaded application package to the system.
    void Install(const std::string& file) { Xj("InstallApk", file); }

    // Other files. The lists hold a folder's own files before those of its subfolders.
    std::string GetResPath();
    static void GetAllFilesByRecursion(std::vector<std::string>& list, const std::string& dirPath);
    static void GetAllFilesByRecursion2(std::vector<std::string>& list, const std::string& dirPath);
    // False, with a log line, when it fails.
    bool CopyFile(const std::string& srcPath, const std::string& destFile);
    bool SavePhoto2Album(const std::string& photoPath, const std::string& filename);

    // Bytes. These two give 0 when they fail.
    std::int64_t GetFreeSize();
    std::int64_t GetSDFreeSize();
    // That are free where packages are installed; 0 or less when unknown.
    std::int64_t GetInstallAssetsSDCardSize() { return Main<std::int64_t>("GetInstallAssetsSDCardSize"); }
    // Megabytes; never below the size of the memory.
    std::int32_t GetRomSpace();
    std::string GetSDCardPath() { return Main<std::string>("GetSDCardPath"); }
    std::string GetSysPath() { return Main<std::string>("GetSysPath"); }

    // The device.
    std::string GetMobilePhoneMode() { return Xj<std::string>("GetMobilePhoneMode"); }
    std::string GetMobileCPUInfo();
    std::string GetMobileCPUTemp() { return Xj<std::string>("GetCpuTemp"); }
    // 0 when it is unknown.
    float GetMobileCPUTempNum();
    std::string GetAvailMemory() { return Main<std::string>("GetAvailMemory"); }
    std::string GetTotalMemory() { return Main<std::string>("GetTotalMemory"); }
    std::string GetAllMemoryInfo() { return Main<std::string>("GetMemInfo"); }
    // The bars of the signal; -1 when that fails.
    std::int32_t GetNetState();
    bool IsServiceRunning(const std::string& packageName, bool is_equals);
    bool HasViberator() { return Main<bool>("HasViberator"); }
    void HitHard() { Main("HitHard"); }
    void EnableLockScreen() { Main("EnableLockScreen"); }
    std::int32_t GetScreenBrightness() { return Main<std::int32_t>("getScreenBrightness"); }
    // These three ignore what fails. The last restores the system's own brightness.
    void SetScreenBrightness(std::int32_t brightness);
    void EntryPowerSaving(std::int32_t brightness) { SetScreenBrightness(brightness); }
    void OutPowerSaving(std::int32_t brightness);

    // The application.
    std::int32_t VersionCode = 0;
    std::string GetBundleId() { return Main<std::string>("GetBundleId"); }
    std::string GetBundleVersion() { return Main<std::string>("GetBundleVersion"); }
    // 0 when that fails.
    std::int32_t GetBundleVersionCode();

    // The player. The clipboard's failures are logged.
    void CopyToClipboard(const std::string& text);
    std::string GetFromClipboard();
    void OpenUrl(const std::string& url);
    // The answer is the message "PicCallFunc" with the path.
    void ChoiceVideo() { Xj("ChoiceVideo"); }
    std::string GetVideoPathByAlbum(const std::string& path) { return Xj<std::string>("isExists", path); }
    void AndroidMess(const std::string& title, const std::string& message, const std::string& positiveButton,
                     const std::string& delFun) {
        Main("Mess", title, message, positiveButton, delFun);
    }
    void AndroidMessDoubleButton(const std::string& title, const std::string& message, const std::string& cancelButton,
                                 const std::string& otherButton, const std::string& cancelFun,
                                 const std::string& otherFun) {
        Main("MessDoubleButton", title, message, cancelButton, otherButton, cancelFun, otherFun);
    }
    void AndroidShowProgressDialog(const std::string& title, const std::string& message) {
        Main("ShowProgressDialog", title, message);
    }
    void AndroidCancleProgressDialog() { Main("CancleProgressDialog"); }

private:
    template <class R = void, class... Args>
    static R Main(const char* method, const Args&... args) {
        return Call<R>(PluginName, method, args...);
    }
    template <class R = void, class... Args>
    static R Xj(const char* method, const Args&... args) {
        return Call<R>(XjPluginName, method, args...);
    }
    template <class R, class... Args>
    static R Call(const char* plugin, const char* method, const Args&... args) {
        if constexpr (std::is_void_v<R>)
            Android::Tell(plugin, method, args...);
        else
            return Android::Ask<R>(plugin, method, args...);
    }
};

}
