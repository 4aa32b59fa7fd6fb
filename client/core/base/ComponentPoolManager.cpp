#include "client/core/base/ComponentPoolManager.h"

#include "client/core/base/RootUtility.h"

namespace Ombrin {

using engine::Component;
using engine::Object;
using engine::Ref;

Object& ComponentPool::Root() {
    if (!m_Root)
        m_Root = Object::Create(m_Type->shortName + "_Pool", &RootUtility::poolRootTrans());
    return *m_Root;
}

Object& ComponentPool::Template() {
    if (!m_Template) {
        m_Template = Object::Create(m_Type->shortName + "_t", &Root().GetTransform());
        m_Template->SetActive(false);
        m_Template->AddComponent(*m_Type);
    }
    return *m_Template;
}

Ref<Component> ComponentPool::GetComponent() {
    while (!m_ComponentCacheList.empty()) {
        const Ref<Component> parked = m_ComponentCacheList.front();
        m_ComponentCacheList.pop_front();
        if (parked)
            return parked;
    }
    const Ref<Object> copy = Template().Copy();
    copy->SetName(m_Type->shortName);
    for (const Ref<Component>& component : copy->GetComponents<Component>()) {
        if (&component->Type() == m_Type)
            return component;
    }
    return {};
}

bool ComponentPool::IsCached(const Component& instance) const {
    return std::any_of(m_ComponentCacheList.begin(), m_ComponentCacheList.end(),
                       [&](const Ref<Component>& parked) { return parked.Get() == &instance; });
}

bool ComponentPool::PrepareAddToCache(Component& instance) {
    Object& object = instance.GetObject();
    if (m_ComponentCacheList.size() > ComponentPoolManager::s_MaxComponentCacheCount) {
        object.DestroyNow();
        return false;
    }
    const std::vector<Ref<Component>> components = object.GetComponents<Component>();
    for (auto other = components.rbegin(); other != components.rend(); ++other) {
        if (*other && other->Get() != &instance && !other->As<engine::Transform>())
            (*other)->DestroyNow();
    }
    object.SetActive(false);
    object.SetName(m_Type->shortName);
    object.GetTransform().SetParent(&Root().GetTransform());
    object.GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    return !IsCached(instance);
}

void ComponentPool::AddToCache(const Ref<Component>& instance) {
    if (!IsCached(*instance))
        m_ComponentCacheList.push_back(instance);
}

void ComponentPool::Clear() {
    if (m_Root)
        m_Root->DestroyNow();
    m_ComponentCacheList.clear();
}

ComponentPool& ComponentPoolManager::PoolOf(const engine::TypeInfo& type) {
    return m_ComponentPools.try_emplace(&type, type).first->second;
}

void ComponentPoolManager::AddToCache(const Ref<Component>& instance) {
    if (instance && PoolOf(instance->Type()).PrepareAddToCache(*instance))
        m_DelayCacheList.push_back(instance);
}

void ComponentPoolManager::DoUpdate(float /*frameTime*/) {
    for (const Ref<Component>& instance : std::exchange(m_DelayCacheList, {})) {
        if (instance)
            PoolOf(instance->Type()).AddToCache(instance);
    }
}

void ComponentPoolManager::ClearPool(const engine::TypeInfo& type) {
    const auto found = m_ComponentPools.find(&type);
    if (found == m_ComponentPools.end())
        return;
    found->second.Clear();
    m_ComponentPools.erase(found);
}

}
