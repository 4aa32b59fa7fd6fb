/*
 * Builds the paths of packaged and downloaded files from two root folders, and picks between the
 * two copies of a package. Each longer path is put together from a shorter one, so a changed root
 * or folder name reaches all that lie below it. Nothing is kept between calls: a file that has
 * just been downloaded is found by the next lookup.
 */
#include "client/resources/loading/ResourcePath.h"

#include "client/resources/loading/ResourceConst.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Path.h"

namespace Ombrin {

namespace {

// Takes the folder by value, so the caller's temporary can be extended in place.
std::string Below(std::string folder, std::string_view name) {
    return folder.append("/").append(name);
}

// Empty when there is no such file in the folder.
std::string FileIn(const std::string& folder, std::string_view name) {
    // A name for which SafePath gives no path counts as a missing file, so callers have one case
    // to handle.
    const std::optional<std::string> path = engine::SafePath(folder, name);
    return path && engine::FileExists(*path) ? *path : std::string();
}

}

std::string ResourcePath::streamingAssetsPath() {
    return engine::Folders::Packaged();
}

std::string ResourcePath::wwwStreamingAssetsPath() {
    // No scheme is added here, unlike in wwwPersistentDataPath; the slash lets callers append a
    // name directly.
    return streamingAssetsPath() + "/";
}

std::string ResourcePath::streamingBundlePath() {
    return Below(streamingAssetsPath(), ResourceConst::PkgBundleFolder);
}

std::string ResourcePath::wwwStreamingBundlePath() {
    return streamingBundlePath() + "/";
}

std::string ResourcePath::streamingConfPath() {
    return Below(streamingBundlePath(), ResourceConst::ConfigFolder);
}

std::string ResourcePath::streamingLuaPath() {
    return Below(streamingBundlePath(), ResourceConst::resourceLuaPath());
}

bool ResourcePath::IsPackaged(std::string_view streamingFile) {
    return !FileIn(streamingAssetsPath(), streamingFile).empty();
}

std::string ResourcePath::persistentDataPath() {
    return engine::Folders::Persistent();
}

std::string ResourcePath::wwwPersistentDataPath() {
    return "file://" + persistentDataPath() + "/";
}

std::string ResourcePath::persistentBundlePath() {
    return Below(persistentDataPath(), ResourceConst::PkgBundleFolder);
}

std::string ResourcePath::persistentConfPath() {
    return Below(persistentBundlePath(), ResourceConst::ConfigFolder);
}

std::string ResourcePath::persistentLuaPath() {
    return Below(persistentBundlePath(), ResourceConst::resourceLuaPath());
}

std::string ResourcePath::GetBundleResPath(std::string_view resPath) {
    // The downloaded copy comes first, so that an update replaces what was packaged.
    const std::string downloaded = FileIn(persistentBundlePath(), resPath);
    return downloaded.empty() ? FileIn(streamingBundlePath(), resPath) : downloaded;
}

std::string ResourcePath::GetWWWBundleResPath(std::string_view resPath) {
    // Without this an empty name could come back as the address of the bare folder.
    if (resPath.empty())
        return {};
    const std::string downloaded = FileIn(persistentBundlePath(), resPath);
    // Only the downloaded file is checked. The packaged address is returned untested, so the
    // caller learns of a missing file when the load fails.
    return downloaded.empty() ? wwwStreamingBundlePath().append(resPath) : "file://" + downloaded;
}

}
