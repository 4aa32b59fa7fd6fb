/*
 * Tells what the application is and how it was started, and opens addresses outside it. Each
 * answer is looked up in DeviceValues at every call, so a value set there counts from the next
 * call on. Both ways of opening end in Open, which starts the configured opener program with the
 * address as its one argument.
 */
#include "engine/device/Application.h"

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/device/DeviceValues.h"
#include "engine/device/Program.h"

namespace engine {

std::string Application::Version() {
    return DeviceValues::Get().Value("applicationVersion").Text();
}
std::string Application::Identifier() {
    return DeviceValues::Get().Value("applicationIdentifier").Text();
}

std::vector<std::string> Application::CommandLine() {
    const Json line = DeviceValues::Get().Value("commandLine");
    std::vector<std::string> arguments;
    for (const Json& argument : line.Items())
        arguments.push_back(argument.Text());
    return arguments;
}

bool Application::OpenAddress(const std::string& address) {
    if (!IsWebAddress(address)) {
        LogWarning("Will not open {0}: it is no web address", WithoutSecrets(address));
        return false;
    }
    return Open(address);
}

bool Application::OpenWithScheme(const std::string& scheme, const std::string& rest) {
    return Open(scheme + ":" + rest);
}

bool Application::Open(const std::string& address) {
    const std::string opener = DeviceValues::Get().Value("addressOpener").Text();
    std::string error;
    // True means only that the opener has started; whether it can show the address stays unknown
    // here.
    if (StartProgram({opener, address}, error))
        return true;
    LogError("Cannot open {0} with {1}: {2}", WithoutSecrets(address), opener, error);
    return false;
}

}
