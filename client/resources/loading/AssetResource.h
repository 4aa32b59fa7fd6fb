#pragma once

#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/Package.h"
#include "engine/base/Setting.h"
#include "engine/life/Event.h"

namespace Ombrin::Common::Resource {

// What a request is for. It is the request's priority too: lower values are loaded first.
enum class EAssetType {
    EAsset_Default,
    EAsset_LoadingTexture,
    EAsset_Icon,
    EAsset_Cinema,
    EAsset_PostProcess,
    EAsset_UI,
    EAsset_User,
    EAsset_UserOwn,
    EAsset_Npc,
    EAsset_Boss,
    EAsset_Player,
    EAsset_Actor,
    EAsset_SceneDynamic,
    EAsset_Audio,
    EAsset_Particle,
    EAsset_UITexture,
    EAsset_Texture,
    EAsset_TextAsset,
    EAsset_Atlas,
    EAsset_Manifest,
    EAsset_Shader,
    EAsset_Scene,
    EAsset_Video,
    EAsset_All,
};

enum class EResStateType {
    EResState_None,
    EResState_Invalid,
    // Waits for a loader.
    EResState_Indexed,
    EResState_Loading,
    // Was unloaded while a loader worked on it.
    EResState_Cache,
    // The package is open.
    EResState_Related,
    // Its assets are there, or it failed.
    EResState_Loaded,
};

class AssetResource;
using ResourceLoadedCallback = engine::Delegate<void(AssetResource&)>;

// One package, or in resource-folder mode one built-in asset, shared by everybody who needs it. ResourceProcessor keeps
// the only one of each path.
class AssetResource : public engine::Mortal {
public:
    // Seconds that it may take to load the assets in the background.
    static inline engine::Setting<int> s_UnpackMaxTime{5};

    AssetResource(std::string resourceKey, EAssetType resourceType);

    // The path of the package.
    const std::string& ResourceKey() const { return m_resourceKey; }
    // What the last one calls it who wanted it for itself.
    const std::string& ResourceName() const { return m_resourceName; }
    void SetResourceName(std::string name) { m_resourceName = std::move(name); }
    EAssetType assetType() const { return m_resourceType; }
    void SetAssetType(EAssetType type) { m_resourceType = type; }

    EResStateType resStateType() const { return m_resStateType; }
    void SetResStateType(EResStateType state) { m_resStateType = state; }
    bool isLoaded() const { return m_resStateType == EResStateType::EResState_Loaded; }
    // The load failed. It stays so until TryReload.
    bool isInvalid() const { return !m_resValid; }
    bool isUnpacked() const;

    // Of opening the package, and of loading its assets; 0 to 1.
    float loadProgress() const { return m_loadProgress; }
    void SetLoadProgress(float progress) { m_loadProgress = progress; }
    float loadAssetProgress() const { return m_loadAssetProgress; }

    // How many tasks hold it.
    int refCount() const { return m_refCount; }
    void ChangeRefCount(int change) { m_refCount += change; }

    // What a loader brought; absent when it failed.
    void RelateAssetBundle(const engine::Ref<engine::Package>& assetBundle);
    void RelateAssetObject(const engine::Ref<engine::Asset>& refObject);
    // Called once, when it is loaded or has failed.
    void AddResLoadedCallback(const ResourceLoadedCallback& callback) { m_resLoadedCallback.Add(callback); }

    // The assets of the open package, loaded now if need be.
    const std::vector<engine::Ref<engine::Asset>>& LoadAllAssets();
    // One in each frame.
    engine::Task LoadAllAsync();
    // Completes an open package with its assets: at once, or read and decoded in the background.
    void TryUnpack();
    engine::Task TryUnpackAsync();

    engine::Ref<engine::Asset> mainObject() const;
    // The main asset as a T, which may be Object. What is shared is given as it is: textures, clips, fonts. Of all else
    // each call gives a new copy.
    template <class T>
    engine::Ref<T> Instantiate() const {
        if constexpr (std::is_same_v<T, engine::Object>) {
            const engine::Ref<engine::ObjectTemplate> main = mainObject().As<engine::ObjectTemplate>();
            return main ? main->Copy() : engine::Ref<T>();
        } else {
            return InstantiateAsset().template As<T>();
        }
    }

    // Closes the package, so that the next task loads it again. What came out of it stays with whoever refers to it. A
    // failed one stays as it is.
    void UnLoad();
    // Gives a failed one another chance.
    void TryReload();
    // Whether packages were still to come when somebody last asked for it.
    bool wasPartial() const { return m_wasPartial; }
    void SetWasPartial(bool partial) { m_wasPartial = partial; }

private:
    void OnResLoadComplete();
    engine::Ref<engine::Asset> InstantiateAsset() const;

    const std::string m_resourceKey;
    std::string m_resourceName;
    EAssetType m_resourceType;
    EResStateType m_resStateType = EResStateType::EResState_Indexed;
    engine::Ref<engine::Package> m_assetBundle;
    std::vector<engine::Ref<engine::Asset>> m_allAssets;
    bool m_resValid = true;
    engine::Event<AssetResource&> m_resLoadedCallback;
    float m_loadProgress = 0;
    float m_loadAssetProgress = 0;
    int m_refCount = 0;
    bool m_wasPartial = false;
};

}
