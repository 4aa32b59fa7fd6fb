/*
 * Takes one shared resource from an open package, or a single built-in asset, to a list of loaded
 * assets. A loader reports through RelateAssetBundle or RelateAssetObject. A package then normally
 * rests in EResState_Related until TryUnpack or TryUnpackAsync fills m_allAssets, while scenes,
 * failures and built-in assets go straight to EResState_Loaded. OnResLoadComplete ends each of
 * these paths and raises the waiting callbacks.
 */
#include "client/resources/loading/AssetResource.h"

#include "client/resources/loading/ResourceProcessor.h"
#include "engine/frame/Clock.h"
#include "engine/graphics/Texture.h"

namespace Ombrin::Common::Resource {

using engine::Ref;
using enum EResStateType;

AssetResource::AssetResource(std::string resourceKey, EAssetType resourceType)
    : m_resourceKey(std::move(resourceKey)), m_resourceType(resourceType) {}

// True also where there is nothing to unpack: for a scene, and as long as no package is open.
bool AssetResource::isUnpacked() const {
    return isLoaded() || m_resourceType == EAssetType::EAsset_Scene || !m_assetBundle;
}

void AssetResource::RelateAssetBundle(const Ref<engine::Package>& assetBundle) {
    m_loadProgress = 1;
    m_resValid = static_cast<bool>(assetBundle);
    if (m_resValid) {
        m_assetBundle = assetBundle;
        // Otherwise LoadAllAssets would find the list filled and return the assets of an earlier
        // package.
        m_allAssets.clear();
    }
    // A failure ends as loaded too, so that waiting tasks go on; isInvalid tells the two apart.
    if (!m_resValid || m_resourceType == EAssetType::EAsset_Scene || m_resStateType > EResState_Related)
        OnResLoadComplete();
    else
        m_resStateType = EResState_Related;
}

void AssetResource::RelateAssetObject(const Ref<engine::Asset>& refObject) {
    m_resValid = static_cast<bool>(refObject);
    if (m_resValid) {
        m_allAssets = {refObject};
        m_assetBundle = nullptr;
    }
    OnResLoadComplete();
}

void AssetResource::OnResLoadComplete() {
    // Set before the callbacks run, so that they find the resource loaded.
    m_resStateType = EResState_Loaded;
    m_resLoadedCallback.Raise(*this);
    m_resLoadedCallback.Clear();
}

const std::vector<Ref<engine::Asset>>& AssetResource::LoadAllAssets() {
    if (m_allAssets.empty() && m_assetBundle) {
        m_allAssets = m_assetBundle->LoadAll();
        m_loadAssetProgress = 1;
    }
    return m_allAssets;
}

engine::Task AssetResource::LoadAllAsync() {
    if (!m_allAssets.empty() || !m_assetBundle)
        co_return;
    const std::vector<std::string> names = m_assetBundle->FileNames();
    m_allAssets.resize(names.size());
    for (std::size_t i = 0; i < names.size(); ++i) {
        // UnLoad may have come during the wait. It empties the list, so index i would lie outside
        // it.
        if (!m_assetBundle)
            co_return;
        m_allAssets[i] = m_assetBundle->Load(names[i]);
        // Counts the assets before this one: with four of them it gives 0, 0.25, 0.5 and 0.75, and
        // 1 only after the loop.
        m_loadAssetProgress = static_cast<float>(i) / static_cast<float>(names.size());
        co_await engine::NextFrame();
    }
    m_loadAssetProgress = 1;
}

void AssetResource::TryUnpack() {
    if (m_resStateType != EResState_Related)
        return;
    LoadAllAssets();
    OnResLoadComplete();
}

engine::Task AssetResource::TryUnpackAsync() {
    if (m_resStateType != EResState_Related)
        co_return;
    if (m_assetBundle) {
        const auto loading = m_assetBundle->LoadAllAsync();
        const double deadline = engine::Clock::Time() + s_UnpackMaxTime;
        while (!loading.IsDone() && engine::Clock::Time() < deadline)
            co_await engine::NextFrame();
        // It was unloaded meanwhile.
        if (m_resStateType != EResState_Related)
            co_return;
        if (loading.IsDone())
            m_allAssets = loading.Result();
        else
            engine::LogError("{0}: its assets did not load in {1} seconds", m_resourceKey, s_UnpackMaxTime);
    }
    // Reached after a timeout as well, with the list as it was, so that the task that waits can
    // still finish.
    OnResLoadComplete();
}

Ref<engine::Asset> AssetResource::mainObject() const {
    return m_allAssets.empty() ? Ref<engine::Asset>() : m_allAssets.front();
}

Ref<engine::Asset> AssetResource::InstantiateAsset() const {
    const Ref<engine::Asset> main = mainObject();
    const bool isShared = m_resourceType == EAssetType::EAsset_Audio || m_resourceType == EAssetType::EAsset_Texture ||
                          m_resourceType == EAssetType::EAsset_Video;
    // The last test catches textures that were requested as another kind, such as EAsset_Icon.
    if (!main || isShared || main.As<engine::Texture>())
        return main;
    const Ref<engine::Asset> copy = engine::Assets::Copy(main);
    return copy ? copy : main;
}

void AssetResource::UnLoad() {
    // A failed resource stays in EResState_Loaded, so no loader takes it up again.
    if (!m_resValid)
        return;
    if (m_assetBundle) {
        m_assetBundle->Close(engine::LoadedAssets::Keep);
        // The last packages may close after it has ended.
        if (ResourceProcessor::Exists())
            ResourceProcessor::GetInstance().SweepSoon();
    }
    m_assetBundle = nullptr;
    m_allAssets.clear();
    m_loadAssetProgress = 0;
    // With a loader still at work the state must not become Indexed, or StartLoaders would give
    // the resource a second one.
    const bool isBeingLoaded = m_resStateType == EResState_Loading || m_resStateType == EResState_Cache;
    m_resStateType = isBeingLoaded ? EResState_Cache : EResState_Indexed;
}

void AssetResource::TryReload() {
    // Must come first, as UnLoad returns at once for an invalid resource.
    m_resValid = true;
    UnLoad();
}

}
