#pragma once

namespace engine {

// An empty one stands for the default, which the environment variable behind it can change.
struct FolderPaths {
    // What came with the application, read only: "packaged" beside the program. OMBRIN_PACKAGED
    std::string packaged;
    // Resources by path: "resources" beside the program. OMBRIN_RESOURCES
    std::string builtIn;
    // What outlives the run: "ombrin" in the user's data folder. OMBRIN_DATA
    std::string persistent;
    // What does not: "ombrin" in the user's cache folder. OMBRIN_TEMPORARY
    std::string temporary;
};

// Where things are, for any thread. No path ends with "/".
class Folders {
public:
    static std::string Packaged();
    static std::string BuiltIn();
    static std::string Persistent();
    static std::string Temporary();
    // In the persistent one: what only the client itself writes. No download goes there.
    static std::string Own() { return Persistent() + "/client"; }

    // Gives back what was used until now.
    static FolderPaths Use(FolderPaths paths);
};

}
