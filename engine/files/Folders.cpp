/*
 * Works out four folders and hands them out as texts. Get looks a path up in one shared State
 * under its lock, and when the path is empty fills it from the environment or a default place. A
 * path is therefore worked out on first demand and then kept, until Use swaps the whole set.
 */
#include "engine/files/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <mutex>

namespace engine {

namespace {

// "/a//" becomes "/a", while "/" stays as it is.
std::string WithoutEndingSlash(std::string path) {
    while (path.size() > 1 && path.ends_with('/'))
        path.pop_back();
    return path;
}

// A relative value is resolved against the working directory of that moment. Unset and empty both
// give "", which callers take as not chosen.
std::string FromEnvironment(const char* variable) {
    const char* value = std::getenv(variable);
    std::error_code error;
    return value && *value ? WithoutEndingSlash(std::filesystem::absolute(value, error).lexically_normal()) : "";
}

std::string BesideProgram(const char* variable, const char* name) {
    std::error_code error;
    const std::string chosen = FromEnvironment(variable);
    return chosen.empty() ? (std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / name).string()
                          : chosen;
}

// The application's own variable is taken as it stands; the other two get "/ombrin" added. With
// only HOME=/home/a, data goes to "/home/a/.local/share/ombrin".
std::string OfUser(const char* variable, const char* systemVariable, const char* inHome) {
    std::string chosen = FromEnvironment(variable);
    if (!chosen.empty())
        return chosen;
    const std::string system = FromEnvironment(systemVariable);
    return (system.empty() ? FromEnvironment("HOME") + inHome : system) + "/ombrin";
}

struct State {
    std::mutex lock;
    FolderPaths paths;
};

State& Current() {
    static auto* state = new State;
    return *state;
}

// `byDefault` runs with the lock held, so it must not call Folders itself.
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
    return Get(&FolderPaths::packaged, [] { return BesideProgram("OMBRIN_PACKAGED", "packaged"); });
}
std::string Folders::BuiltIn() {
    return Get(&FolderPaths::builtIn, [] { return BesideProgram("OMBRIN_RESOURCES", "resources"); });
}
std::string Folders::Persistent() {
    return Get(&FolderPaths::persistent, [] { return OfUser("OMBRIN_DATA", "XDG_DATA_HOME", "/.local/share"); });
}
std::string Folders::Temporary() {
    return Get(&FolderPaths::temporary, [] { return OfUser("OMBRIN_TEMPORARY", "XDG_CACHE_HOME", "/.cache"); });
}

// The old set may hold empty paths that nobody asked for yet; given back to Use, they still stand
// for the defaults.
FolderPaths Folders::Use(FolderPaths paths) {
    for (std::string* path : {&paths.packaged, &paths.builtIn, &paths.persistent, &paths.temporary})
        *path = WithoutEndingSlash(std::move(*path));
    State& state = Current();
    std::lock_guard guard(state.lock);
    return std::exchange(state.paths, std::move(paths));
}

}
