#pragma once

namespace Ombrin {

// Where files lie: those that came with the application ("streaming") and those that were downloaded ("persistent").
// For any thread.
class ResourcePath {
public:
    static std::string streamingAssetsPath();
    static std::string wwwStreamingAssetsPath();
    static std::string streamingBundlePath();
    static std::string wwwStreamingBundlePath();
    static std::string streamingConfPath();
    static std::string streamingLuaPath();
    // Whether this file came with the application.
    static bool IsPackaged(std::string_view streamingFile);

    static std::string persistentDataPath();
    static std::string wwwPersistentDataPath();
    static std::string persistentBundlePath();
    static std::string persistentConfPath();
    static std::string persistentLuaPath();

    // The file of a package: the downloaded one, else the packaged one, else nothing.
    static std::string GetBundleResPath(std::string_view resPath);
    // The same as a web address; without a downloaded file it leads to the packaged one, there or not.
    static std::string GetWWWBundleResPath(std::string_view resPath);
};

}
