#pragma once

#include "engine/assets/Package.h"

// How files become assets. Only for this folder.
namespace engine {

// A file on its way: decoded on whatever thread, to be made into an asset on the main thread.
struct DecodedAsset {
    std::unique_ptr<Asset> asset;
    // What describes an object, a scene or a data asset.
    Json content;
    // The addresses in it.
    std::vector<std::string> references;

    static DecodedAsset From(const PackageFile& file, std::size_t index);
};

// Loads some files of a package over frames, together with everything that they refer to: all are decoded in the
// background and then made, those first that others need.
class AssetLoading {
public:
    AssetLoading(Package& package, std::vector<std::size_t> files);

    // Goes on until the deadline, but makes at least one asset when that is due.
    void Update(std::chrono::steady_clock::time_point deadline);
    bool IsDone() const { return m_isDone; }
    float Progress() const;
    // One for each file that was asked for.
    const std::vector<Ref<Asset>>& Results() const { return m_results; }

private:
    using Place = std::pair<Ref<Package>, std::size_t>;

    void Want(const Ref<Package>& package, std::size_t index);
    bool AreAllDecoded();

    const Ref<Package> m_package;
    const std::vector<std::size_t> m_files;
    std::vector<Place> m_wanted;
    std::set<Place> m_known;
    std::size_t m_decodedCount = 0;
    // From the back of the wanted ones. Held, since a sweep may come before others refer to them.
    std::vector<Ref<Asset>> m_made;
    std::vector<Ref<Asset>> m_results;
    bool m_isDone = false;
};

}
