#include "engine/device/Application.h"

#include <thread>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/device/DeviceValues.h"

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
    std::string opener = DeviceValues::Get().Value("addressOpener").Text(), argument = address;
    char* arguments[] = {opener.data(), argument.data(), nullptr};
    pid_t process = 0;
    const int code = ::posix_spawnp(&process, opener.c_str(), nullptr, nullptr, arguments, environ);
    if (code != 0) {
        LogError("Cannot open {0} with {1}: {2}", WithoutSecrets(address), opener,
                 std::generic_category().message(code));
        return false;
    }
    // Somebody has to take note of its end.
    std::thread([process] { ::waitpid(process, nullptr, 0); }).detach();
    return true;
}

}
