#include "client/platform/sdk/PlatformForCore.h"

#include "client/platform/android/PluginTool.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "engine/device/Device.h"

namespace Ombrin {

void PlatformForCore::AddTavoLog(const std::string& code) {
    StartUpLogUtil::AddTavoLog(code);
}

void PlatformForCore::QQPush(const std::string& action, const std::vector<std::string>& keys,
                             const std::vector<std::string>& values) {
    EventPush::QQPush(action, keys, values);
}

DeviceFacts PlatformForCore::Device() {
    PluginTool& plugin = PluginTool::instance();
    return {.model = plugin.GetMobilePhoneMode(),
            .processor = plugin.GetMobileCPUInfo(),
            .graphics = engine::Device::Graphics(),
            .freeStorage = plugin.GetRomSpace()};
}

}
