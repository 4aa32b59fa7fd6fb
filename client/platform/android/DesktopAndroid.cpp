#include "client/platform/android/DesktopAndroid.h"

#include "client/platform/android/PhoneFile.h"
#include "client/platform/android/PluginTool.h"
#include "engine/base/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Path.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Picture.h"
#include "engine/input/TextInput.h"
#include "engine/runtime/Runtime.h"

namespace Ombrin {

using engine::Device;
using engine::Folders;
using engine::Value;
using engine::ValueList;

namespace {

constexpr const char* Main = PluginTool::PluginName;
constexpr const char* Xj = PluginTool::XjPluginName;
constexpr int AllBars = 3;

// What a desktop has no part for, or knows only from the file.
constexpr std::pair<const char*, const char*> FromFile[] = {
    {Main, "HasViberator"},
    {Main, "HitHard"},
    {Main, "GetBundleVersionCode"},
    {Main, "GetSysPath"},
    {Main, "EnableLockScreen"},
    {Main, "Mess"},
    {Main, "MessDoubleButton"},
    {Main, "ShowProgressDialog"},
    {Main, "CancleProgressDialog"},
    {Xj, "GetCpuTemp"},
    {Xj, "IsRunning"},
    {Android::Activity, "getGID"},
    {Android::Activity, "getNotchSize"},
    {Android::Activity, "getLoginType"},
    {Android::Activity, "screenShot"},
    {Android::Activity, "securityPassBack"},
    {Android::Activity, "showReview"},
};

// Empty, which is no path, for one that leads out of the package.
std::string InPackage(const Value& path) {
    return engine::SafePath(Folders::Packaged(), path.To<std::string>()).value_or("");
}

constexpr const char* PortraitPath = "/head/image.jpg";

// What a player would choose of it: as much of its middle as a square can hold.
bool CutOut(const std::string& from, const std::string& to) {
    const std::optional<engine::Picture> picture =
        from.empty() ? std::nullopt : engine::DecodePicture(engine::ReadFile(from).value_or(""));
    if (!picture)
        return false;
    const int side = std::min(picture->width, picture->height);
    const int left = (picture->width - side) / 2, low = (picture->height - side) / 2;
    engine::Picture portrait(side, side);
    for (int y = 0; y < side; ++y)
        std::copy_n(&picture->pixels[static_cast<std::size_t>((low + y) * picture->width + left)], side,
                    &portrait.At(0, y));
    return engine::ReplaceFile(to, engine::EncodeJpeg(portrait, 95));
}

void Copy(const std::string& from, const std::string& to) {
    std::string error;
    if (!engine::CopyFile(from, to, &error))
        throw AndroidError(error);
}

std::int64_t FreeBytes(const std::string& folder) {
    return engine::FreeBytes(folder).value_or(0);
}

Value ValueOf(const engine::Json& answer) {
    if (answer.IsText())
        return answer.Text();
    if (answer.IsNumber())
        return answer.Number();
    return answer.IsNone() ? Value() : Value(answer.Bool());
}

}

DesktopAndroid::DesktopAndroid() {
    for (const auto& [object, method] : FromFile)
        m_methods.emplace(std::string(object) + "." + method, nullptr);
    for (const char* plugin : {Main, Xj})
        Set(plugin, "Init", [] { return true; });
    AddFileMethods();
    AddDeviceMethods();
    AddActivityMethods();
    AddStorageMethods();
}

Value DesktopAndroid::Call(const std::string& object, const std::string& method, const ValueList& arguments) {
    const auto found = m_methods.find(object + "." + method);
    if (found == m_methods.end())
        throw AndroidError("the Android side has no " + object + "." + method);
    // It may be replaced while it runs.
    const Method answer = found->second;
    return answer ? answer(arguments) : ValueOf(PhoneAnswers(object)[method]);
}

void DesktopAndroid::AddFileMethods() {
    Set(Main, "FileExist", [](const ValueList& path) { return engine::FileExists(InPackage(path.at(0))); });
    Set(Main, "DataExist", [](const ValueList& folder) { return engine::FolderExists(InPackage(folder.at(0))); });
    Set(Main, "BeginCopyDataFiles", [this](const ValueList& folder) {
        m_listed = engine::ListFiles(InPackage(folder.at(0)));
        for (std::string& path : m_listed)
            path.erase(0, Folders::Packaged().size() + 1);
        return m_listed.size();
    });
    Set(Main, "GetNeedCopyFileName",
        [this](const ValueList& index) { return m_listed.at(index.at(0).To<std::size_t>()); });
    Set(Main, "CopyAFile", [](const ValueList& paths) { Copy(InPackage(paths.at(0)), paths.at(1).To<std::string>()); });
    Set(Main, "CopyAssets", [](const ValueList& folders) {
        const std::string from = InPackage(folders.at(0));
        for (const std::string& path : engine::ListAllFiles(from))
            Copy(path, folders.at(1).To<std::string>() + path.substr(from.size()));
    });
    Set(Xj, "InstallApk", [](const ValueList& file) {
        engine::LogInfo("This is where the system would install {0}", file.at(0).To<std::string>());
    });
    Set(Xj, "isExists", [](const ValueList& path) {
        return engine::FileExists(path.at(0).To<std::string>()) ? path.at(0) : Value("");
    });

    Set(Main, "GetSDCardPath", &Folders::Persistent);
    Set(Main, "GetSDFreeSize", [](const ValueList& folder) { return FreeBytes(folder.at(0).To<std::string>()); });
    Set(Main, "GetFreeSize", [] { return FreeBytes(Folders::Persistent()); });
    Set(Main, "GetInstallAssetsSDCardSize", [] { return FreeBytes(Folders::Persistent()); });
    Set(Xj, "GetRomSpace", [] { return FreeBytes(Folders::Persistent()); });
}

void DesktopAndroid::AddDeviceMethods() {
    Set(Main, "GetCpuInfo", &Device::Processor);
    Set(Xj, "GetCpuInfo", &Device::Processor);
    Set(Xj, "GetMobilePhoneMode", &Device::Model);
    for (const char* method : {"GetTotalMemory", "GetAvailMemory", "GetMemInfo"})
        Set(Main, method, [] { return std::to_string(Device::MemoryMegabytes()) + " MB"; });
    Set(Main, "GetNetState", [] { return Device::Network() == engine::Reachability::None ? 0 : AllBars; });
    Set(Main, "GetBundleId", &engine::Application::Identifier);
    Set(Main, "GetBundleVersion", &engine::Application::Version);

    Set(Main, "getScreenBrightness", [this] { return m_brightness; });
    Set(Main, "setBrightness", [this](const ValueList& value) { m_brightness = value.at(0).To<std::int32_t>(); });
    Set(Main, "resetBrightness", [this] { m_brightness = SystemBrightness; });
    Set(Main, "CopyTextToClipboard",
        [](const ValueList& text) { engine::TextInput::Get().SetClipboard(text.at(0).To<std::string>()); });
    Set(Main, "GetTextFromClipboard", [] { return engine::TextInput::Get().Clipboard(); });
}

void DesktopAndroid::AddActivityMethods() {
    Set(Activity, "scanFile", [this](const ValueList& picture) {
        m_newestPicture =
            engine::SafePath(Folders::Persistent() + "/album", picture.at(1).To<std::string>()).value_or("");
        return !m_newestPicture.empty() && engine::CopyFile(picture.at(0).To<std::string>(), m_newestPicture);
    });
    Set(Activity, "StartVibrator", &Device::Vibrate);
    // The file names what the player would choose. Without a photo there he takes the newest picture of his album.
    Set(Xj, "ChoiceVideo", [] { Send("PicCallFunc", PhoneAnswers("chosen")["video"].Text()); });
    for (const char* method : {"TakePhoto", "PickFromAlbum"}) {
        Set(Activity, method, [this] {
            const std::string photo = PhoneAnswers("chosen")["photo"].Text(),
                              path = Folders::Persistent() + PortraitPath;
            if (photo.empty() ? CutOut(m_newestPicture, path) : engine::CopyFile(photo, path))
                Send("HeadImageCallBack");
        });
    }
    // Nobody is asked. The game hears of it in time to say goodbye.
    Set(Activity, "quitGame", [] {
        Send("OnSDKQuitGame");
        engine::MainThread::Post(&engine::Runtime::Quit);
    });
}

}
