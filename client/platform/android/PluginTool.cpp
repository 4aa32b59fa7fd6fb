#include "client/platform/android/PluginTool.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"

namespace Ombrin {

namespace {

// What `call` gives; `fallback`, with a log line, when it fails.
template <class Call, class R>
R Or(R fallback, const char* complaint, Call call) {
    try {
        return call();
    } catch (...) {
        engine::LogError("{0}{1}", complaint, engine::CurrentErrorText());
        return fallback;
    }
}

// False when it fails, without a word.
template <class Call>
bool Try(Call call) {
    try {
        call();
        return true;
    } catch (...) {
        return false;
    }
}

}

PluginTool& PluginTool::instance() {
    return engine::Service<PluginTool>::Get();
}

bool PluginTool::InitPlugin() {
    bool isReady = false;
    Try([&] {
        Xj("Init");
        isReady = Main<bool>("Init");
    });
    return isReady;
}

std::string PluginTool::GetResPath() {
    return engine::Folders::Persistent() + "/";
}

void PluginTool::GetAllFilesByRecursion(std::vector<std::string>& list, const std::string& dirPath) {
    if (dirPath.empty())
        return;
    for (std::string& file : engine::ListAllFiles(dirPath))
        list.push_back(std::move(file));
}

void PluginTool::GetAllFilesByRecursion2(std::vector<std::string>& list, const std::string& dirPath) {
    GetAllFilesByRecursion(list, dirPath);
}

bool PluginTool::CopyFile(const std::string& srcPath, const std::string& destFile) {
    std::string error;
    const bool isCopied = engine::CopyFile(srcPath, destFile, &error);
    if (!isCopied)
        engine::LogWarning("{0}", error);
    return isCopied;
}

bool PluginTool::SavePhoto2Album(const std::string& photoPath, const std::string& filename) {
    return Or(false, "PluginTool:SavePhoto2Album Ex is ",
              [&] { return Android::Ask<bool>(Android::Activity, "scanFile", photoPath, filename); });
}

std::int64_t PluginTool::GetFreeSize() {
    return Or(std::int64_t(0), "exception===", [] { return Main<std::int64_t>("GetFreeSize"); });
}

std::int64_t PluginTool::GetSDFreeSize() {
    return Or(std::int64_t(0), "exception===", [this] {
        const std::string card = GetSDCardPath();
        return card.empty() ? 0 : Main<std::int64_t>("GetSDFreeSize", card);
    });
}

std::int32_t PluginTool::GetRomSpace() {
    constexpr std::int64_t Megabyte = 1 << 20;
    const auto storage = static_cast<std::int32_t>(Xj<std::int64_t>("GetRomSpace") / Megabyte);
    return std::max(storage, engine::Device::MemoryMegabytes());
}

std::string PluginTool::GetMobileCPUInfo() {
    const auto processor = Main<std::string>("GetCpuInfo");
    return processor.empty() ? Xj<std::string>("GetCpuInfo") : processor;
}

float PluginTool::GetMobileCPUTempNum() {
    return static_cast<float>(engine::ParseNumber(GetMobileCPUTemp()).value_or(0));
}

std::int32_t PluginTool::GetNetState() {
    return Or(-1, "", [] { return Main<std::int32_t>("GetNetState"); });
}

bool PluginTool::IsServiceRunning(const std::string& packageName, bool is_equals) {
    const bool isRunning = Xj<bool>("IsRunning", packageName, is_equals);
    engine::LogInfo("IsServiceRunning {0} {1} ------ {2}", packageName, is_equals, isRunning);
    return isRunning;
}

void PluginTool::SetScreenBrightness(std::int32_t brightness) {
    Try([&] { Main("setBrightness", brightness); });
}

void PluginTool::OutPowerSaving(std::int32_t) {
    Try([] { Main("resetBrightness"); });
}

std::int32_t PluginTool::GetBundleVersionCode() {
    std::int32_t code = 0;
    Try([&] { code = Main<std::int32_t>("GetBundleVersionCode"); });
    return code;
}

void PluginTool::CopyToClipboard(const std::string& text) {
    if (!text.empty())
        engine::Guarded("clipboard", [&] { Main("CopyTextToClipboard", text); });
}

std::string PluginTool::GetFromClipboard() {
    return Or(std::string(), "", [] { return Main<std::string>("GetTextFromClipboard"); });
}

void PluginTool::OpenUrl(const std::string& url) {
    engine::Application::OpenAddress(url);
}

}
