#include "client/resources/typed/FxResManager.h"

#include "client/core/base/ComponentPoolManager.h"
#include "client/core/neighbours/CharacterServices.h"
#include "client/core/utilities/LayerUtils.h"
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

engine::TaskHandle FxResManager::LoadRes(const std::string& key, const FxResComplete& callback) {
    // Without a callback nobody would take the instance.
    const Ref<Object> instance = callback ? GetFxResObj(key) : Ref<Object>();
    if (!instance && !key.empty())
        return StartTask(LoadResAsync(key, callback));
    OnLoadResComplete(callback, key, instance);
    return {};
}

engine::Task FxResManager::LoadResAsync(std::string key, FxResComplete callback) {
    const LoadingTaskPtr task = GetLoadingTask(key);
    if (task) {
        while (!task->isDone())
            co_await engine::NextFrame();
        co_await engine::NextFrame();
    }
    if (callback)
        OnLoadResComplete(callback, key, GetFxResObj(key));
}

const LoadingTaskPtr& FxResManager::GetLoadingTask(const std::string& key) {
    LoadingTaskPtr& task = m_FxLoadingTasks[key];
    if (!task)
        task = StartLoading(key, EBundleType::EBundle_Fx, EAssetType::EAsset_Particle,
                            Bind(this, [this, key](AssetResource& main) { OnFxResComplete(key, main); }));
    return task;
}

void FxResManager::OnFxResComplete(const std::string& key, AssetResource& resource) {
    const Ref<Object> made = resource.Instantiate<Object>();
    if (!made)
        return;
    const std::optional<int> level = CharacterServices::Get().FxTemplateLevel();
    const Ref<FxSetting> setting = made->GetComponent<FxSetting>();
    if (level && setting)
        setting->ApplyFx(*level);
    made->SetName("_t_" + key);
    made->GetTransform().SetParent(&GetTransform());
    made->SetActive(false);
    m_FxResTemplates[key] = made;
    AddUseless(key);
}

Ref<Object> FxResManager::GetFxResObj(const std::string& key) {
    if (key.empty())
        return {};
    Ref<Object> instance = m_CacheFxCounter.PopValue(key);
    if (!instance) {
        const auto found = m_FxResTemplates.find(key);
        if (found == m_FxResTemplates.end() || !found->second)
            return {};
        instance = found->second->Copy();
        instance->SetName(key);
    }
    instance->SetActive(true);
    return instance;
}

void FxResManager::OnLoadResComplete(const FxResComplete& callback, const std::string& key, const Ref<Object>& obj) {
    bool isTaken = false;
    const bool isSound = engine::Guarded(callback.Name(), [&] { isTaken = callback(key, obj); });
    if (!isSound && obj)
        m_CacheFxCounter.AddCountRef(key, obj);
    if (!isTaken || !obj)
        return;
    m_ActiveFxCounter.AddCountRef(key, obj);
    std::erase(m_UselessList, key);
}

void FxResManager::AddCache(const std::string& key, const Ref<Object>& obj) {
    if (!obj)
        return;
    if (key.empty()) {
        obj->DestroyNow();
        return;
    }
    if (m_ActiveFxCounter.RemoveValue(obj->Name(), obj) == 0)
        AddUseless(key);
    obj->SetName(key);
    obj->SetActive(false);
    obj->GetTransform().SetParent(&GetTransform());
    obj->SetLayer(std::max<int>(LayerUtils::DefaultLayer, 0));
    constexpr bool DestroyWhenFull = true;
    m_CacheFxCounter.AddCountRef(key, obj, DestroyWhenFull);
}

void FxResManager::AddFxInstanceToCache(const Ref<engine::Component>& fxInstance) {
    StartTask(PoolFxInstance(fxInstance));
}

engine::Task FxResManager::PoolFxInstance(Ref<engine::Component> fxInstance) {
    co_await engine::NextFrame();
    if (fxInstance)
        ComponentPoolManager::GetInstance().AddToCache(fxInstance);
}

void FxResManager::AddUseless(const std::string& key) {
    if (std::find(m_UselessList.begin(), m_UselessList.end(), key) == m_UselessList.end())
        m_UselessList.push_back(key);
}

void FxResManager::ClearAllUselessRes() {
    for (const std::string& key : std::exchange(m_UselessList, {})) {
        if (CharacterServices::Get().IsPreloadedFx(key))
            AddUseless(key);
        else
            ClearUselessRes(key);
    }
}

void FxResManager::ClearUselessRes(const std::string& key) {
    if (const auto entry = m_FxResTemplates.extract(key); entry && entry.mapped())
        entry.mapped()->DestroyNow();
    while (const Ref<Object> cached = m_CacheFxCounter.PopValue(key))
        cached->DestroyNow();
    m_CacheFxCounter.RemoveKey(key);
    if (const auto entry = m_FxLoadingTasks.extract(key); entry && entry.mapped())
        entry.mapped()->Dispose(true, true);
}

void FxResManager::set_cacheFxMaxCnt(int count) {
    if (count <= 0)
        return;
    m_CacheFxMaxCnt = count;
    m_CacheFxCounter.set_maxLimitCnt(count);
}

}
