/*
 * Gives loaded resources back after some time, on request or when memory runs low. Each owner of a
 * cache registers a delegate, and a table of bits says which kinds of unload reach it. All unloads
 * go through one pass that tells the owners, closes packages and sets the time of the next
 * automatic unload. The registered delegates and both times live in one shared service object.
 */
#include "client/resources/loading/ResourceManager.h"

#include "client/config/CurrentScene.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "engine/base/Service.h"
#include "engine/device/Memory.h"
#include "engine/frame/Clock.h"

namespace Ombrin::Common {

using enum EUnloadResType;

namespace {

constexpr int MainCity = 1;
constexpr double FirstUnload = 120;
constexpr double LowMemoryPause = 30;

// One bit for each reason, by its place in the enum: None is 1, Auto 2, UI 4 and Scene 8.
// FullUnload takes the next bit, 16, so another reason in the enum would need that bit moved.
constexpr int On(EUnloadResType type) {
    return 1 << static_cast<int>(type);
}
constexpr int FullUnload = 1 << 4;
constexpr int Always = On(EUnloadRes_Auto) | On(EUnloadRes_UI) | On(EUnloadRes_Scene) | FullUnload;

// Which unloads reach each owner, in the order of ECacheOwner.
constexpr int Reach[] = {
    Always,     Always,     FullUnload, On(EUnloadRes_UI) | FullUnload, Always | On(EUnloadRes_None),
    FullUnload, FullUnload, FullUnload,
};
// A new owner without a row of its own stops the build here, before it could be read past the
// table's end.
static_assert(std::size(Reach) == static_cast<std::size_t>(ECacheOwner::Count));

}

struct ResourceManager::Unloading {
    std::array<engine::Delegate<void(bool)>, std::size(Reach)> owners;
    double nextUnloadTime = FirstUnload;
    double lastLowMemory = 0;

    // Packages go before the owners from `Camera` on, who keep none.
    void Run(int unload, bool returnLogin) {
        constexpr auto AfterPackages = static_cast<std::size_t>(ECacheOwner::Camera);
        // The first six owners let go before packages close, so that what they release can close
        // in this same pass.
        Tell(0, AfterPackages, unload, returnLogin);
        Resource::ResourceProcessor::GetInstance().UnloadUnusedAssets();
        // An unload for whatever reason puts off the automatic one by a full interval.
        ResetNextUnloadResTime();
        Tell(AfterPackages, owners.size(), unload, returnLogin);
    }

private:
    void Tell(std::size_t from, std::size_t to, int unload, bool returnLogin) {
        for (std::size_t i = from; i < to; ++i) {
            if ((Reach[i] & unload) != 0)
                engine::Guarded(owners[i].Name(), [&] { owners[i](returnLogin); });
        }
    }
};

void ResourceManager::SetCacheOwner(ECacheOwner owner, engine::Delegate<void(bool)> clearUseless) {
    // Owners index the array directly; `at` throws for Count or anything beyond.
    engine::Service<Unloading>::Get().owners.at(static_cast<std::size_t>(owner)) = std::move(clearUseless);
}

void ResourceManager::Update() {
    // With unloading switched off the time isn't moved on, so this holds again in each frame and
    // UnloadRes returns early.
    if (engine::Clock::Time() >= engine::Service<Unloading>::Get().nextUnloadTime)
        UnloadRes(EUnloadRes_Auto);
}

void ResourceManager::UnloadRes(EUnloadResType unloadResType) {
    if (!s_EnableUnload || (unloadResType == EUnloadRes_Scene && !s_EnableSameSceneUnLoad))
        return;
    engine::Service<Unloading>::Get().Run(On(unloadResType), false);
    // Looking through all assets is costly: a closed panel pays for it, an automatic unload only
    // with s_DeepUnLoad, a change of scene not at all.
    if (unloadResType == EUnloadRes_UI || (unloadResType == EUnloadRes_Auto && s_DeepUnLoad))
        engine::Assets::Sweep();
}

void ResourceManager::UnLoadAllRes(bool returnLogin) {
    // Goes past the switches that UnloadRes checks, so it works even with s_EnableUnload off.
    engine::Service<Unloading>::Get().Run(FullUnload, returnLogin);
}

void ResourceManager::ResetNextUnloadResTime() {
    const float minutes = CurrentScene().scene_type() == MainCity ? s_CityFixedUnloadTime : s_FixedUnloadTime;
    engine::Service<Unloading>::Get().nextUnloadTime = engine::Clock::Time() + 60 * minutes;
}

void ResourceManager::RegisterLowDel() {
    const engine::Event<>::Handler purge = engine::Bind<&ResourceManager::OnLowMemory>();
    // Repeated calls must not add the handler twice.
    if (!engine::Memory::RunsLow().Has(purge))
        engine::Memory::RunsLow().Add(purge);
}

void ResourceManager::OnLowMemory() {
    engine::LogInfo("OnLowMemory");
    double& last = engine::Service<Unloading>::Get().lastLowMemory;
    const double now = engine::Clock::Time();
    // Counted from the last purge that ran, not from ignored signals: after one at 100, a signal
    // at 129 is dropped and one at 130 runs.
    if (now - last < LowMemoryPause)
        return;
    last = now;
    UnLoadAllRes(false);
    engine::Assets::Sweep();
}

}
