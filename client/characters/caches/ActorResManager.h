#pragma once

#include "client/characters/caches/ActorResTypes.h"
#include "client/resources/loading/BundleNames.h"
#include "client/resources/typed/TemplateCache.h"
#include "engine/animation/AnimationClip.h"

namespace Ombrin::Common::Resource {

class ActorResManager;

// Somebody's use of one resource: it stays while this is held. Dropping it also ends the wait for it. An empty one, and
// one that outlives the caches, has nothing to give.
class ActorResHold {
public:
    ActorResHold() = default;
    ActorResHold(ActorResHold&& other) noexcept
        : m_cache(std::exchange(other.m_cache, nullptr)), m_key(std::move(other.m_key)),
          m_loading(std::exchange(other.m_loading, {})) {}
    ActorResHold& operator=(ActorResHold other) noexcept {
        std::swap(m_cache, other.m_cache);
        std::swap(m_key, other.m_key);
        std::swap(m_loading, other.m_loading);
        return *this;
    }
    ~ActorResHold();

    // An object of one's own, switched off.
    engine::Ref<engine::Object> TakeObject() const;
    // For the next who wants one.
    void GiveBack(const engine::Ref<engine::Object>& object) const;
    // What all share: a clip, a material, a bake.
    template <class T>
    engine::Ref<T> GetShared() const;

private:
    friend class ActorResManager;
    ActorResHold(ActorResManager& cache, std::string key);

    engine::Ref<ActorResManager> m_cache;
    std::string m_key;
    engine::TaskHandle m_loading;
};

// The skeletons, meshes, clips, models or materials that figures are made of.
class ActorResManager : public engine::Mortal {
public:
    // Objects that are kept of each name.
    static constexpr std::size_t MAX_CACHE_COUNT = 10;

    explicit ActorResManager(EActorResType type);
    static ActorResManager& Of(EActorResType type);

    EActorResType GetActorResType() const { return m_type; }

    // Calls back once, also when it can't be had; at once when it is there or has failed already.
    [[nodiscard]] ActorResHold LoadRes(const std::string& key, EActorType actorType, EAssetType assetType,
                                       const engine::Delegate<void()>& loaded);
    // Until the next sweep, or for as long as RemovePreloadRes is not called.
    void PreloadRes(const std::string& key, EActorType actorType, EActorResPreloadType preloadType,
                    EAssetType assetType);
    void RemovePreloadRes(const std::string& key);

    // For clips: makes one from a downloaded motion-capture file, now. What is missing or damaged is tried again next
    // time.
    [[nodiscard]] ActorResHold LoadDongbuAnim(const std::string& fileId);

    // Clears what nobody uses. When the player returns to the login nothing is spared.
    void ClearAllUselessRes(bool returnLogin);
    // What a change of scene spares: these models, and the skeletons.
    void KeepTemplates(std::vector<std::string> keys) { m_keptTemplates = std::move(keys); }
    void KeepAllTemplates(bool keep) { m_keepsAll = keep; }

    int UserCount(const std::string& key) const;
    std::size_t ParkedCount(const std::string& key) const;

private:
    friend class ActorResHold;

    engine::Task Wait(std::string key, EActorType actorType, EAssetType assetType, engine::Delegate<void()> loaded);
    const LoadingTaskPtr& GetLoadingTask(const std::string& key, EActorType actorType, EAssetType assetType);
    void OnActorResComplete(const std::string& key, AssetResource& resource);
    EBundleType GetBundleType(EActorType actorType) const;
    engine::Transform& Root();

    const EActorResType m_type;
    TemplateCache m_cache{MAX_CACHE_COUNT};
    std::set<std::string> m_alwaysKept;
    std::vector<std::string> m_keptTemplates;
    bool m_keepsAll = false;
    engine::Ref<engine::Object> m_root;
    // Motion-capture files that were complained of.
    std::set<std::string> m_missing;
};

template <class T>
engine::Ref<T> ActorResHold::GetShared() const {
    const TemplateCache::Entry* const entry = m_cache ? m_cache->m_cache.Find(m_key) : nullptr;
    return entry ? entry->original.As<T>() : engine::Ref<T>();
}

template <EActorResType Type>
struct ActorResManagerOf {
    static ActorResManager& GetInstance() { return ActorResManager::Of(Type); }
};
using ActorBoneResManager = ActorResManagerOf<EActorResType::EActorRes_Bone>;
using ActorMeshResManager = ActorResManagerOf<EActorResType::EActorRes_Mesh>;
using ActorAnimResManager = ActorResManagerOf<EActorResType::EActorRes_Animation>;
using ActorPrefabResManager = ActorResManagerOf<EActorResType::EActorRes_Prefab>;
using ActorMatResManager = ActorResManagerOf<EActorResType::EActorRes_Material>;

}
