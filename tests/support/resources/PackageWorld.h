#pragma once

#include "client/resources/loading/ResourceProcessor.h"
#include "engine/assets/PackageFile.h"
#include "tests/support/ScratchFolder.h"

// A run of the engine whose downloaded packages are what the test writes.
//
//     PackageWorld world;
//     world.Write("prefab/fx/hit.bundle", {{"hit.object", "{}"}}, {"prefab/mat/fire.bundle"});
//     world.Start();
class PackageWorld {
public:
    PackageWorld();
    ~PackageWorld();

    void Write(const std::string& name, const std::vector<engine::PackageContent>& files,
               std::vector<std::string> needs = {});
    // With one object called like the package.
    void WriteObject(const std::string& name, const std::string& components = {}, std::vector<std::string> needs = {});
    void WriteManifest();
    // Writes the manifest and reads it, as the client's start does.
    void Start();

    static void Step(int frames = 1, double seconds = 0.02);
    static bool IsOpen(const std::string& package);

private:
    ScratchFolder m_folder;
    std::map<std::string, std::vector<std::string>> m_needs;
};
