/*
 * Holds the open packages and moves background loading forward. Each way of opening ends in Add;
 * the asynchronous ones read the index on a worker first. Package hands its loadings to Run, and
 * State steps them in the frame's Results phase until they are done. A package leaves through
 * Remove, which Package::Close calls as its last step.
 */
#include "engine/assets/PackageStore.h"

#include "engine/assets/AssetLoading.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Service.h"
#include "engine/files/Folders.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Workers.h"

namespace engine {

namespace {

constexpr std::string_view BuiltIn = "resources";

}

struct PackageStore::State {
    // Packages may share a name. Equal keys keep the order in which they were added, and Find
    // relies on that.
    std::multimap<std::string, std::unique_ptr<Package>, std::less<>> open;
    struct Load {
        AssetLoading loading;
        std::function<void(const AssetLoading&)> tell;
    };
    // Held by pointer, since making an asset may start another load: the vector may then move its
    // elements, but the Load that Update works on stays in place.
    std::vector<std::unique_ptr<Load>> loads;
    std::chrono::milliseconds timeInFrame{4};

    // Packages end with the help of the assets' owner, so that has to outlive this.
    State() { Assets::Count(); }

    void Update() {
        using Clock = std::chrono::steady_clock;
        // Frames that are stepped by hand see the same every time.
        const auto deadline = Frame::IsRunning() ? Clock::now() + timeInFrame : Clock::time_point::max();
        // By index: what is made may start to load more.
        for (std::size_t i = 0; i < loads.size(); ++i) {
            Load& load = *loads[i];
            // All loads share one deadline, so the earlier ones use up the time first; the later
            // ones still get their call.
            load.loading.Update(deadline);
            load.tell(load.loading);
        }
        // Done only after the loop, when each finished load has told its result.
        std::erase_if(loads, [](const auto& load) { return load->loading.IsDone(); });
    }

    // After the results of the workers.
    PhaseStep update{Phase::Results, [this] { Update(); }, 1};
};

void PackageStore::SetTimeInFrame(std::chrono::milliseconds time) {
    Service<State>::Get().timeInFrame = time;
}

Ref<Package> PackageStore::Open(const std::string& path) {
    return Add(PackageFile::Open(path));
}

Ref<Package> PackageStore::OpenBytes(std::string bytes) {
    return Add(PackageFile::FromBytes(std::move(bytes)));
}

Pending<Ref<Package>> PackageStore::OpenAsync(const std::string& path) {
    return AddLater([path] { return PackageFile::Open(path); });
}

Pending<Ref<Package>> PackageStore::OpenBytesAsync(std::string bytes) {
    const auto shared = std::make_shared<std::string>(std::move(bytes));
    // Moves the shared bytes out, so this function may run only once.
    return AddLater([shared] { return PackageFile::FromBytes(std::move(*shared)); });
}

Pending<Ref<Package>> PackageStore::AddLater(std::function<std::shared_ptr<const PackageFile>()> open) {
    const auto state = std::make_shared<PendingState<Ref<Package>>>();
    const auto file = std::make_shared<std::shared_ptr<const PackageFile>>();
    Workers::Run([open = std::move(open), file] { *file = open(); },
                 [state, file] {
                     // This function holds one share of the state; another means that somebody
                     // still keeps the Pending. Otherwise the package would be open with nobody
                     // who knows of it.
                     const bool isAwaited = state.use_count() > 1;
                     state->Finish(isAwaited ? Add(*file) : Ref<Package>());
                 });
    return Pending(state);
}

Ref<Package> PackageStore::Add(std::shared_ptr<const PackageFile> file) {
    if (!file)
        return {};
    // The constructor is private, and make_unique is no friend of Package.
    std::unique_ptr<Package> package(new Package(std::move(file)));
    const std::string& name = package->Name();
    return *Service<State>::Get().open.emplace(name, std::move(package))->second;
}

Ref<Package> PackageStore::Find(std::string_view name) {
    auto& open = Service<State>::Get().open;
    // One step back from the upper bound is the last of the equal names: of two packages called
    // "fx", the second one opened.
    const auto after = open.upper_bound(name);
    if (after != open.begin() && std::prev(after)->first == name)
        return *std::prev(after)->second;
    // The built-in package is opened by the first search for it; later searches find it among the
    // open ones.
    return name == BuiltIn ? Add(PackageFile::FromFolder(std::string(name), Folders::BuiltIn())) : Ref<Package>();
}

std::vector<Ref<Package>> PackageStore::All() {
    std::vector<Ref<Package>> all;
    for (const auto& [name, package] : Service<State>::Get().open)
        all.emplace_back(*package);
    return all;
}

void PackageStore::Remove(Package& package) {
    auto& open = Service<State>::Get().open;
    auto [at, end] = open.equal_range(package.Name());
    // Searched by address, as the name may be shared. The package must still be in the store.
    at = std::find_if(at, end, [&](const auto& item) { return item.second.get() == &package; });
    // Moved out before the erase, which would otherwise delete the package in the middle of its
    // own Close.
    Assets::Bury(std::move(at->second));
    open.erase(at);
}

void PackageStore::Run(AssetLoading loading, std::function<void(const AssetLoading&)> tell) {
    Service<State>::Get().loads.push_back(
        std::make_unique<State::Load>(State::Load{std::move(loading), std::move(tell)}));
}

}
