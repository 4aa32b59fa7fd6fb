#pragma once

namespace engine {

class Json;

// An empty one stands for the default.
struct FolderPaths {
    std::string packaged;   // what came with the application, read only: "packaged" beside the program
    std::string builtIn;    // resources by path: "resources" beside the program
    std::string persistent; // what outlives the run: "ombrin" in the user's data folder
    std::string temporary;  // what does not: "ombrin" in the user's cache folder
};

// Where things are, for any thread. No path ends with "/".
class Folders {
public:
    static std::string Packaged();
    static std::string BuiltIn();
    static std::string Persistent();
    static std::string Temporary();

    // Gives back what was used until now.
    static FolderPaths Use(FolderPaths paths);
    // Reads "packaged", "builtIn", "persistent" and "temporary"; relative ones start at the working folder.
    static void Configure(const Json& settings);
};

}
