#include "engine/object/Asset.h"

#include "engine/base/Service.h"

namespace engine {

namespace {

struct Shelf {
    std::unordered_map<const Asset*, std::unique_ptr<Asset>> assets;
};

Shelf& Kept() {
    return Service<Shelf>::Get();
}

}

void KeptAssets::Keep(std::unique_ptr<Asset> asset) {
    const Asset* const key = asset.get();
    Kept().assets.emplace(key, std::move(asset));
}

void KeptAssets::Destroy(const Ref<Asset>& asset) {
    // Its destructor may come back here for others: take it out first.
    auto node = Kept().assets.extract(asset.Get());
}

std::size_t KeptAssets::Sweep() {
    auto& assets = Kept().assets;
    std::size_t total = 0;
    for (;;) {
        // Those that go may hold the last references to others: look again after them.
        std::vector<std::unique_ptr<Asset>> unused;
        for (auto at = assets.begin(); at != assets.end();) {
            const auto here = at++;
            if (here->second->ReferenceCount() == 0)
                unused.push_back(std::move(assets.extract(here).mapped()));
        }
        if (unused.empty())
            return total;
        total += unused.size();
    }
}

std::size_t KeptAssets::Count() {
    return Kept().assets.size();
}

}
