#include "engine/files/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <mutex>

#include "engine/base/Json.h"

namespace engine {

namespace {

std::string BesideProgram(const char* name) {
    std::error_code error;
    return (std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / name).string();
}

std::string InHome(const char* variable, const char* folder) {
    const char* set = std::getenv(variable);
    if (set && *set == '/')
        return std::string(set) + "/ombrin";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : "/tmp") + folder + "/ombrin";
}

struct State {
    std::mutex lock;
    FolderPaths paths;
};

State& Current() {
    static auto* state = new State;
    return *state;
}

std::string Get(std::string FolderPaths::*folder, std::string (*byDefault)()) {
    State& state = Current();
    std::lock_guard guard(state.lock);
    std::string& path = state.paths.*folder;
    if (path.empty())
        path = byDefault();
    return path;
}

}

std::string Folders::Packaged() {
    return Get(&FolderPaths::packaged, [] { return BesideProgram("packaged"); });
}
std::string Folders::BuiltIn() {
    return Get(&FolderPaths::builtIn, [] { return BesideProgram("resources"); });
}
std::string Folders::Persistent() {
    return Get(&FolderPaths::persistent, [] { return InHome("XDG_DATA_HOME", "/.local/share"); });
}
std::string Folders::Temporary() {
    return Get(&FolderPaths::temporary, [] { return InHome("XDG_CACHE_HOME", "/.cache"); });
}

FolderPaths Folders::Use(FolderPaths paths) {
    for (std::string* path : {&paths.packaged, &paths.builtIn, &paths.persistent, &paths.temporary}) {
        while (path->size() > 1 && path->ends_with('/'))
            path->pop_back();
    }
    State& state = Current();
    std::lock_guard guard(state.lock);
    return std::exchange(state.paths, std::move(paths));
}

void Folders::Configure(const Json& settings) {
    const auto read = [&](const char* name) {
        const std::string& path = settings[name].Text();
        std::error_code error;
        return path.empty() ? path : std::filesystem::absolute(path, error).lexically_normal().string();
    };
    Use({read("packaged"), read("builtIn"), read("persistent"), read("temporary")});
}

}
