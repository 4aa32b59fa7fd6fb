#include "client/platform/sdk/PlatformForCore.h"

#include "client/platform/telemetry/EventPush.h"
#include "client/platform/telemetry/StartUpLogUtil.h"

namespace Ombrin {

void PlatformForCore::AddTavoLog(const std::string& code) {
    StartUpLogUtil::AddTavoLog(code);
}

void PlatformForCore::QQPush(const std::string& action, const std::vector<std::string>& keys,
                             const std::vector<std::string>& values) {
    EventPush::QQPush(action, keys, values);
}

}
