/*
 * Keeps a cache for each kind of figure resource and counts the users of every key. LoadRes first
 * makes a hold, which adds a user, then calls back at once or starts Wait, which follows the
 * loading task that requests for the same key share. OnActorResComplete puts the result into the
 * cache entry, from where holds take it. LoadDongbuAnim fills the same kind of entry without a
 * task. Dropping a hold removes its user, and ClearAllUselessRes decides by key what a sweep may
 * clear.
 */
#include "client/characters/caches/ActorResManager.h"

#include "client/characters/caches/RecordingReader.h"
#include "client/core/base/RootUtility.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/typed/SharedLoad.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common::Resource {

using engine::Ref;
using enum EActorResType;

namespace {

struct Kind {
    const char* name;
    EBundleType bundle;
    EBundleType itemBundle = EBundleType::EBundle_Invalid;
};

// Indexed by the value of EActorResType, so the rows must keep the order of that enum:
// EActorRes_Prefab is 4 and finds the fifth row. Only that row has an item bundle; items of other
// kinds get EBundle_Invalid.
constexpr Kind Kinds[] = {
    {"", EBundleType::EBundle_Invalid},
    {"ActorBoneResManager", EBundleType::EBundle_CharacterBone},
    {"ActorMeshResManager", EBundleType::EBundle_CharacterMesh},
    {"ActorAnimResManager", EBundleType::EBundle_CharacterAnim},
    {"ActorPrefabResManager", EBundleType::EBundle_CharacterPrefab, EBundleType::EBundle_ItemPrefab},
    {"ActorMatResManager", EBundleType::EBundle_Mat},
};

const Kind& KindOf(EActorResType type) {
    return Kinds[static_cast<std::size_t>(type)];
}

}

ActorResHold::ActorResHold(ActorResManager& cache, std::string key) : m_cache(cache), m_key(std::move(key)) {
    cache.m_cache.AddUser(m_key);
}

ActorResHold::~ActorResHold() {
    // The wait ends first, so that it can't call back for a hold that is gone. A hold that was
    // moved from has no m_cache and removes no user.
    m_loading.Stop();
    if (m_cache)
        m_cache->m_cache.RemoveUser(m_key);
}

Ref<engine::Object> ActorResHold::TakeObject() const {
    return m_cache ? m_cache->m_cache.Take(m_key) : Ref<engine::Object>();
}

void ActorResHold::GiveBack(const Ref<engine::Object>& object) const {
    if (m_cache && object)
        m_cache->m_cache.Park(m_key, object, m_cache->Root());
}

ActorResManager::ActorResManager(EActorResType type) : m_type(type) {}

ActorResManager& ActorResManager::Of(EActorResType type) {
    struct All {
        ActorResManager managers[5]{ActorResManager(EActorRes_Bone), ActorResManager(EActorRes_Mesh),
                                    ActorResManager(EActorRes_Animation), ActorResManager(EActorRes_Prefab),
                                    ActorResManager(EActorRes_Material)};
    };
    // EActorRes_Invalid has no manager and must not be passed, hence the 1 taken off:
    // EActorRes_Bone is 1 and finds index 0.
    return engine::Service<All>::Get().managers[static_cast<int>(type) - 1];
}

ActorResHold ActorResManager::LoadRes(const std::string& key, EActorType actorType, EAssetType assetType,
                                      const engine::Delegate<void()>& loaded) {
    if (key.empty()) {
        loaded();
        return {};
    }
    ActorResHold hold(*this, key);
    // When the entry is loaded, the callback runs before the caller has received the hold, so it
    // can't use the returned one yet.
    if (m_cache[key].isLoaded)
        engine::Guarded(loaded.Name(), [&] { loaded(); });
    else
        hold.m_loading = StartTask(*this, Wait(key, actorType, assetType, loaded));
    return hold;
}

engine::Task ActorResManager::Wait(std::string key, EActorType actorType, EAssetType assetType,
                                   engine::Delegate<void()> loaded) {
    // A copy, since GetLoadingTask returns a reference to the entry's own pointer, which a later
    // request may replace during the wait.
    const LoadingTaskPtr task = GetLoadingTask(key, actorType, assetType);
    if (task) {
        while (!task->isDone())
            co_await engine::NextFrame();
        co_await engine::NextFrame();
    }
    loaded();
}

const LoadingTaskPtr& ActorResManager::GetLoadingTask(const std::string& key, EActorType actorType,
                                                      EAssetType assetType) {
    TemplateCache::Entry& entry = m_cache[key];
    // A finished task that left the entry unloaded is dropped, so that a new one starts. Otherwise
    // the running task is shared, and the types given by its first caller decide what is loaded.
    if (entry.task && entry.task->isDone() && !entry.isLoaded)
        entry.task = nullptr;
    if (!entry.task)
        entry.task = StartLoading(
            key, GetBundleType(actorType), assetType,
            engine::Bind(this, [this, key](AssetResource& resource) { OnActorResComplete(key, resource); }));
    return entry.task;
}

// Without the mini client a missing object still counts as loaded, so later requests are answered
// at once with nothing to give. With it isLoaded stays false, and GetLoadingTask starts over.
void ActorResManager::OnActorResComplete(const std::string& key, AssetResource& resource) {
    resource.LoadAllAssets();
    TemplateCache::Entry& entry = m_cache[key];
    entry.original = resource.mainObject();
    // A package that is still to be downloaded is asked for again.
    entry.isLoaded = entry.original || !MiniClientManager::GetInstance().isMiniClient();
}

EBundleType ActorResManager::GetBundleType(EActorType actorType) const {
    switch (actorType) {
    case EActorType::EActor_User:
    case EActorType::EActor_Character:
        return KindOf(m_type).bundle;
    case EActorType::EActor_Item:
        return KindOf(m_type).itemBundle;
    case EActorType::EActor_Invalid:
        break;
    }
    return EBundleType::EBundle_Invalid;
}

engine::Transform& ActorResManager::Root() {
    if (!m_root)
        m_root = engine::Object::Create(KindOf(m_type).name, &RootUtility::managerRootTrans());
    return m_root->GetTransform();
}

void ActorResManager::PreloadRes(const std::string& key, EActorType actorType, EActorResPreloadType preloadType,
                                 EAssetType assetType) {
    if (key.empty())
        return;
    // Preloading makes no hold, so it adds no user. A normal preload also withdraws an earlier
    // permanent one of the same key.
    if (preloadType == EActorResPreloadType::EActorResPreload_Always)
        m_alwaysKept.insert(key);
    else
        RemovePreloadRes(key);
    if (!m_cache[key].isLoaded)
        GetLoadingTask(key, actorType, assetType);
}

void ActorResManager::RemovePreloadRes(const std::string& key) {
    if (key.empty())
        return;
    m_alwaysKept.erase(key);
    m_cache.MarkUseless(key);
}

ActorResHold ActorResManager::LoadDongbuAnim(const std::string& fileId) {
    ActorResHold hold(*this, fileId);
    TemplateCache::Entry& entry = m_cache[fileId];
    if (!entry.isLoaded) {
        // Take may read the file on the spot. After a failure isLoaded stays false and the next
        // call tries again, while m_missing limits the warning to one for each file.
        if (auto clip = RecordingReader::Take(fileId))
            entry.original = engine::Assets::Keep(std::move(clip));
        entry.isLoaded = static_cast<bool>(entry.original);
        if (!entry.isLoaded && m_missing.insert(fileId).second)
            engine::LogWarning("no sound motion-capture file \"{0}\"", fileId);
    }
    return hold;
}

void ActorResManager::ClearAllUselessRes(bool returnLogin) {
    using enum TemplateCache::Sweep;
    if (returnLogin)
        m_keptTemplates.clear();
    // m_alwaysKept is asked first, so its keys are passed over even at the login. For others the
    // login overrules m_keepsAll and m_keptTemplates: a kept template gives Parked in an ordinary
    // sweep, but Everything at the login.
    m_cache.Clean([&](const std::string& key) {
        if (m_alwaysKept.contains(key))
            return Nothing;
        const bool isSpared = !returnLogin && (m_keepsAll || Contains(m_keptTemplates, key));
        return isSpared ? Parked : Everything;
    });
}

int ActorResManager::UserCount(const std::string& key) const {
    const TemplateCache::Entry* const entry = m_cache.Find(key);
    return entry ? entry->users : 0;
}

std::size_t ActorResManager::ParkedCount(const std::string& key) const {
    const TemplateCache::Entry* const entry = m_cache.Find(key);
    return entry ? entry->parked.size() : 0;
}

}
