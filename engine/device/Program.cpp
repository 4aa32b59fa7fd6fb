/*
 * Starts a program and waits for its end on a detached thread, so the caller is not held up and no
 * zombie process remains.
 */
#include "engine/device/Program.h"

#include <thread>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace engine {

bool StartProgram(std::vector<std::string> line, std::string& error) {
    std::vector<char*> arguments;
    for (std::string& argument : line)
        arguments.push_back(argument.data());
    // The argument list has to end with null. Its pointers lead into line, which this function
    // owns.
    arguments.push_back(nullptr);
    pid_t process = 0;
    const int code = ::posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ);
    if (code != 0) {
        error = std::generic_category().message(code);
        return false;
    }
    // Somebody has to take note of its end.
    std::thread([process] { ::waitpid(process, nullptr, 0); }).detach();
    return true;
}

}
