/*
 * Owns the assets by their address and frees them in two steps: Destroy makes every reference
 * absent and moves the asset to the buried ones, and EndFrame releases the memory. A sweep
 * compares the references to each asset with those that other assets and packages account for,
 * marks what can be reached from the rest, and destroys what is left over.
 */
#include "engine/object/Asset.h"

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/object/Object.h"

namespace engine {

struct Assets::State {
    std::unordered_map<const Asset*, std::unique_ptr<Asset>> owned;
    std::vector<std::unique_ptr<Mortal>> buried;
    std::vector<std::shared_ptr<PendingState<std::size_t>>> sweeps;

    // Templates end with the help of the object world, so that has to outlive this.
    State() { Object::Roots(); }

    void EndFrame() {
        // Sweeping comes before the clearing, so the memory of what a sweep ends goes in this same
        // call.
        if (!sweeps.empty()) {
            const std::size_t freed = SweepNow();
            for (const auto& sweep : std::exchange(sweeps, {}))
                sweep->Finish(freed);
        }
        // Destructors may bury more, so this goes on until nothing is left. The list is taken out
        // first, so that they add to a new one and not to the one being cleared.
        while (!buried.empty())
            std::exchange(buried, {}).clear();
    }

    // After the objects that went in this frame, and with them their references.
    PhaseStep destruction{Phase::Destruction, [this] { EndFrame(); }, 1};
};

Asset& Assets::Keep(std::unique_ptr<Asset> asset) {
    Asset& kept = *asset;
    Service<State>::Get().owned.emplace(&kept, std::move(asset));
    return kept;
}

Ref<Asset> Assets::CopyOf(const Asset& asset) {
    std::unique_ptr<Asset> copy = asset.MakeCopy();
    if (!copy)
        return {};
    copy->SetName(asset.Name());
    return Keep(std::move(copy));
}

void Assets::Destroy(const Ref<Asset>& asset) {
    if (!asset)
        return;
    State& state = Service<State>::Get();
    // What is not owned, or was destroyed before, gives an empty node, and nothing happens.
    auto owned = state.owned.extract(asset.Get());
    if (owned.empty())
        return;
    owned.mapped()->Die();
    state.buried.push_back(std::move(owned.mapped()));
}

Pending<std::size_t> Assets::Sweep() {
    auto sweep = std::make_shared<PendingState<std::size_t>>();
    Service<State>::Get().sweeps.push_back(sweep);
    return Pending<std::size_t>(std::move(sweep));
}

// An asset is used when it has references that no other asset holds, and so is all that a used one refers to.
std::size_t Assets::SweepNow() {
    auto& owned = Service<State>::Get().owned;
    for (const auto& [asset, owner] : owned) {
        asset->m_owners.innerReferences = asset->m_owners.isInPackage ? 1 : 0;
        asset->m_owners.isReached = false;
    }
    for (const auto& [asset, owner] : owned)
        asset->VisitAssets([](const Asset& other) { ++other.m_owners.innerReferences; });

    std::vector<const Asset*> reached;
    const auto reach = [&reached](const Asset& asset) {
        if (!std::exchange(asset.m_owners.isReached, true))
            reached.push_back(&asset);
    };
    for (const auto& [asset, owner] : owned) {
        // Two assets that refer only to each other have one reference and one inner reference
        // each, so neither is reached and both go. One in an open package that a scene also holds
        // has two against one and stays.
        if (asset->ReferenceCount() > asset->m_owners.innerReferences)
            reach(*asset);
    }
    while (!reached.empty()) {
        const Asset* const asset = reached.back();
        reached.pop_back();
        asset->VisitAssets(reach);
    }

    // Collected first, since Destroy takes entries out of the map that the loop walks. The
    // references are made only after the counts were compared.
    std::vector<Ref<Asset>> unused;
    for (const auto& [asset, owner] : owned) {
        if (!asset->m_owners.isReached)
            unused.emplace_back(*owner);
    }
    for (const Ref<Asset>& asset : unused)
        Destroy(asset);
    return unused.size();
}

std::size_t Assets::Count() {
    return Service<State>::Get().owned.size();
}

void Assets::EnterPackage(Asset& asset, std::string address) {
    asset.m_owners.isInPackage = true;
    asset.m_owners.address = std::move(address);
}

void Assets::Bury(std::unique_ptr<Mortal> dead) {
    Service<State>::Get().buried.push_back(std::move(dead));
}

}
