#pragma once

#include "engine/assets/Package.h"

namespace engine {

class AssetLoading;

// The packages that are open. A missing or broken one is absent, with a log line.
class PackageStore {
public:
    // Reads only the index; a packaged file is read in place.
    static Ref<Package> Open(const std::string& path);
    static Ref<Package> OpenBytes(std::string bytes);
    // In the background. What nobody waits for any more is not opened.
    static Pending<Ref<Package>> OpenAsync(const std::string& path);
    static Pending<Ref<Package>> OpenBytesAsync(std::string bytes);

    // By its own name; the one that was opened last when there are several.
    static Ref<Package> Find(std::string_view name);
    static std::vector<Ref<Package>> All();

    // How much of each frame may go into making assets that load in the background. Less keeps the frames even.
    static void SetTimeInFrame(std::chrono::milliseconds time);

private:
    friend class Package;
    struct State;

    static Ref<Package> Add(std::shared_ptr<const PackageFile> file);
    static Pending<Ref<Package>> AddLater(std::function<std::shared_ptr<const PackageFile>()> open);
    static void Remove(Package& package);
    // Tells of the loading after each step.
    static void Run(AssetLoading loading, std::function<void(const AssetLoading&)> tell);
};

}
