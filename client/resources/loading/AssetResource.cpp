#include "client/resources/loading/AssetResource.h"

#include "engine/frame/Clock.h"
#include "engine/graphics/Texture.h"

namespace Ombrin::Common::Resource {

using engine::Ref;
using enum EResStateType;

AssetResource::AssetResource(std::string resourceKey, std::string resName, EAssetType resourceType,
                             AssetPathType pathType)
    : m_ResourceKey(std::move(resourceKey)), m_ResourceName(std::move(resName)), m_ResourceType(resourceType),
      m_AssetPathType(pathType) {}

bool AssetResource::isUnpacked() const {
    return isLoaded() || m_ResourceType == EAssetType::EAsset_Scene || !m_AssetBundle;
}

void AssetResource::RelateAssetBundle(const Ref<engine::Package>& assetBundle) {
    m_LoadProgress = 1;
    m_ResValid = static_cast<bool>(assetBundle);
    if (m_ResValid) {
        m_AssetBundle = assetBundle;
        m_AllAssets.clear();
    }
    if (!m_ResValid || m_ResourceType == EAssetType::EAsset_Scene || m_ResStateType > EResState_Related)
        OnResLoadComplete();
    else
        m_ResStateType = EResState_Related;
}

void AssetResource::RelateAssetObject(const Ref<engine::Asset>& refObject) {
    m_ResValid = static_cast<bool>(refObject);
    if (m_ResValid) {
        m_AllAssets = {refObject};
        m_AssetBundle = nullptr;
    }
    OnResLoadComplete();
}

void AssetResource::OnResLoadComplete() {
    m_ResStateType = EResState_Loaded;
    m_ResLoadedCallback.Raise(*this);
    m_ResLoadedCallback.Clear();
}

const std::vector<Ref<engine::Asset>>& AssetResource::LoadAllAssets() {
    if (m_AllAssets.empty() && m_AssetBundle) {
        m_AllAssets = m_AssetBundle->LoadAll();
        m_LoadAssetProgress = 1;
    }
    return m_AllAssets;
}

engine::Task AssetResource::LoadAllAsync() {
    if (!m_AllAssets.empty() || !m_AssetBundle)
        co_return;
    const std::vector<std::string> names = m_AssetBundle->FileNames();
    m_AllAssets.resize(names.size());
    for (std::size_t i = 0; i < names.size(); ++i) {
        if (!m_AssetBundle)
            co_return;
        m_AllAssets[i] = m_AssetBundle->Load(names[i]);
        m_LoadAssetProgress = static_cast<float>(i) / static_cast<float>(names.size());
        co_await engine::NextFrame();
    }
    m_LoadAssetProgress = 1;
}

void AssetResource::TryUnpack() {
    if (m_ResStateType != EResState_Related)
        return;
    LoadAllAssets();
    OnResLoadComplete();
}

engine::Task AssetResource::TryUnpackAsync() {
    if (m_ResStateType != EResState_Related)
        co_return;
    if (m_AssetBundle) {
        const auto loading = m_AssetBundle->LoadAllAsync();
        const double deadline = engine::Clock::Time() + s_UnpackMaxTime;
        while (!loading.IsDone() && engine::Clock::Time() < deadline)
            co_await engine::NextFrame();
        // It was unloaded meanwhile.
        if (m_ResStateType != EResState_Related)
            co_return;
        if (loading.IsDone())
            m_AllAssets = loading.Result();
        else
            engine::LogError("{0}: its assets did not load in {1} seconds", m_ResourceKey, s_UnpackMaxTime);
    }
    OnResLoadComplete();
}

Ref<engine::Asset> AssetResource::mainObject() const {
    return m_AllAssets.empty() ? Ref<engine::Asset>() : m_AllAssets.front();
}

Ref<engine::Asset> AssetResource::InstantiateAsset() const {
    const Ref<engine::Asset> main = mainObject();
    const bool isShared = m_ResourceType == EAssetType::EAsset_Audio || m_ResourceType == EAssetType::EAsset_Texture ||
                          m_ResourceType == EAssetType::EAsset_Video;
    if (!main || isShared || main.As<engine::Texture>())
        return main;
    const Ref<engine::Asset> copy = engine::Assets::Copy(main);
    return copy ? copy : main;
}

void AssetResource::UnLoad(bool unloadAllLoadedObjects) {
    if (!m_ResValid)
        return;
    if (m_AssetBundle)
        m_AssetBundle->Close(unloadAllLoadedObjects ? engine::LoadedAssets::Destroy : engine::LoadedAssets::Keep);
    m_AssetBundle = nullptr;
    m_AllAssets.clear();
    m_LoadAssetProgress = 0;
    const bool isBeingLoaded = m_ResStateType == EResState_Loading || m_ResStateType == EResState_Cache;
    m_ResStateType = isBeingLoaded ? EResState_Cache : EResState_Indexed;
}

void AssetResource::TryReload() {
    m_ResValid = true;
    UnLoad(true);
}

}
