/*
 * Lends out effect instances from a template cache. LoadRes answers at once if the cache can give
 * an instance; otherwise LoadResAsync waits for the template and then asks the cache again.
 * OnLoadResComplete counts the user and offers the instance to the callback, whose result says
 * whether it was taken. What is refused or given back goes through AddCache, which undoes the
 * count and parks it.
 */
#include "client/resources/typed/FxResManager.h"

#include "client/core/base/ComponentPoolManager.h"
#include "client/core/neighbours/CharacterServices.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/typed/FxSetting.h"

namespace Ombrin::Common::Resource {

using engine::Bind;
using engine::Object;
using engine::Ref;

void FxResManager::OnInit() {
    s_IsPlaying = true;
    ResourceManager::SetCacheOwner(ECacheOwner::Effects, Bind(this, [this](bool) { ClearAllUselessRes(); }));
}

// The handle is empty if the answer was given at once. A key without a callback only loads the
// template, ahead of its use.
engine::TaskHandle FxResManager::LoadRes(const std::string& key, const FxResComplete& callback) {
    // Without a callback nobody would take the instance.
    const Ref<Object> instance = callback ? GetFxResObj(key) : Ref<Object>();
    if (!instance && !key.empty()) {
        // What could not be loaded may have come since.
        if (auto& known = m_cache[key]; known.task && known.task->isDone() && !known.original)
            known.task = nullptr;
        return StartTask(LoadResAsync(key, callback));
    }
    OnLoadResComplete(callback, key, instance);
    return {};
}

engine::Task FxResManager::LoadResAsync(std::string key, FxResComplete callback) {
    // Once more when a sweep takes it before anybody could use it.
    for (LoadingTaskPtr task; task != GetLoadingTask(key);) {
        task = GetLoadingTask(key);
        while (!task->isDone())
            co_await engine::NextFrame();
        co_await engine::NextFrame();
    }
    if (callback)
        OnLoadResComplete(callback, key, GetFxResObj(key));
}

const LoadingTaskPtr& FxResManager::GetLoadingTask(const std::string& key) {
    LoadingTaskPtr& task = m_cache[key].task;
    if (!task)
        task = StartLoading(key, EBundleType::EBundle_Fx, EAssetType::EAsset_Particle,
                            Bind(this, [this, key](AssetResource& main) {
                                // Looked up by key again, since the entry of the time of the
                                // request may have been swept.
                                m_cache[key].original = main.mainObject();
                                m_cache.MarkUseless(key);
                            }));
    return task;
}

Ref<Object> FxResManager::GetFxResObj(const std::string& key) {
    const Ref<Object> instance = key.empty() ? Ref<Object>() : m_cache.Take(key);
    if (!instance)
        return {};
    const std::optional<int> level = CharacterServices::Get().FxTemplateLevel();
    const Ref<FxSetting> setting = instance->GetComponent<FxSetting>();
    // Applied while the instance is still inactive, so that it starts with the right level.
    if (level && setting)
        setting->ApplyFx(*level);
    instance->SetActive(true);
    return instance;
}

void FxResManager::OnLoadResComplete(const FxResComplete& callback, const std::string& key, const Ref<Object>& obj) {
    // Counted first: whoever takes it may give it back at once.
    if (obj)
        m_cache.AddUser(key);
    // Stays false if the callback fails, so the instance returns to the cache and is not lost.
    bool isTaken = false;
    engine::Guarded(callback.Name(), [&] { isTaken = callback(key, obj); });
    if (!isTaken)
        AddCache(key, obj);
}

void FxResManager::AddCache(const std::string& key, const Ref<Object>& obj) {
    if (!obj)
        return;
    // Without a key there is no entry to park it under.
    if (key.empty()) {
        obj->DestroyNow();
        return;
    }
    // Undoes the AddUser of OnLoadResComplete. Whoever took an instance has to bring it back with
    // the same key, or the count goes wrong.
    m_cache.RemoveUser(key);
    m_cache.Park(key, obj, GetTransform());
}

void FxResManager::AddFxInstanceToCache(const Ref<engine::Component>& fxInstance) {
    StartTask(PoolFxInstance(fxInstance));
}

engine::Task FxResManager::PoolFxInstance(Ref<engine::Component> fxInstance) {
    co_await engine::NextFrame();
    // Checked after the wait, since the component may be destroyed during that frame.
    if (fxInstance)
        ComponentPoolManager::GetInstance().AddToCache(fxInstance);
}

void FxResManager::ClearAllUselessRes() {
    // Preloaded effects are passed over, or they would have to be loaded again when needed.
    m_cache.Clean([](const std::string& key) {
        return CharacterServices::Get().IsPreloadedFx(key) ? TemplateCache::Sweep::Nothing
                                                           : TemplateCache::Sweep::Everything;
    });
}

void FxResManager::set_cacheFxMaxCnt(int count) {
    // A count of 0 or less is ignored and the earlier limit stays.
    if (count <= 0)
        return;
    m_cacheFxMaxCnt = count;
    m_cache.SetMostParked(static_cast<std::size_t>(count));
}

}
