#include "client/platform/sdk/SDKInterfaceDefault.h"

#include "engine/base/Log.h"
#include "engine/device/Application.h"

namespace Ombrin {

void SDKInterfaceDefault::OpenCustomer(const std::string& url, const std::string&, const std::string&) {
    engine::Application::OpenAddress(url);
}

bool SDKInterfaceDefault::Refuse(const char* operation) {
    engine::LogError("{0}: not implemented", operation);
    return false;
}

}
