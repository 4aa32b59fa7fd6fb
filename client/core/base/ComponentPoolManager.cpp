/*
 * Parks components that are given back and hands them out again by type, or copies a new one from
 * a hidden template when none is left. A returned component is stripped and hidden at once, but
 * waits in m_delayCacheList until the next DoUpdate puts it into its pool, so it cannot be taken
 * again before that. Pools come into being at the first use of their type.
 */
#include "client/core/base/ComponentPoolManager.h"

#include "client/core/base/RootUtility.h"

namespace Ombrin {

using engine::Component;
using engine::Object;
using engine::Ref;

Object& ComponentPool::Root() {
    if (!m_root)
        m_root = Object::Create(m_type->shortName + "_Pool", &RootUtility::poolRootTrans());
    return *m_root;
}

Object& ComponentPool::Template() {
    if (!m_template) {
        m_template = Object::Create(m_type->shortName + "_t", &Root().GetTransform());
        m_template->SetActive(false);
        m_template->AddComponent(*m_type);
    }
    return *m_template;
}

Ref<Component> ComponentPool::GetComponent() {
    // The longest parked goes first. References whose component has died meanwhile are dropped on
    // the way.
    while (!m_componentCacheList.empty()) {
        const Ref<Component> parked = m_componentCacheList.front();
        m_componentCacheList.pop_front();
        if (parked)
            return parked;
    }
    const Ref<Object> copy = Template().Copy();
    copy->SetName(m_type->shortName);
    // The type must be exactly the pool's; a derived one does not count.
    for (const Ref<Component>& component : copy->GetComponents<Component>()) {
        if (&component->Type() == m_type)
            return component;
    }
    return {};
}

bool ComponentPool::IsCached(const Component& instance) const {
    return std::ranges::any_of(m_componentCacheList,
                               [&](const Ref<Component>& parked) { return parked.Get() == &instance; });
}

bool ComponentPool::PrepareAddToCache(Component& instance) {
    Object& object = instance.GetObject();
    // Only parked ones count, not those that wait for DoUpdate. With a limit of 20, a pool that
    // holds 20 still takes one more, and one that holds 21 destroys it.
    if (m_componentCacheList.size() > ComponentPoolManager::s_MaxComponentCacheCount) {
        object.DestroyNow();
        return false;
    }
    const std::vector<Ref<Component>> components = object.GetComponents<Component>();
    // From the last to the first. The transform stays, since the object is hung below the root
    // through it.
    for (auto other = components.rbegin(); other != components.rend(); ++other) {
        if (*other && other->Get() != &instance && !other->As<engine::Transform>())
            (*other)->DestroyNow();
    }
    object.SetActive(false);
    object.SetName(m_type->shortName);
    object.GetTransform().SetParent(&Root().GetTransform());
    object.GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    return !IsCached(instance);
}

void ComponentPool::AddToCache(const Ref<Component>& instance) {
    // A component that was given back twice before one update waits twice in the list, as
    // PrepareAddToCache looks only at the parked ones. It gets in once.
    if (!IsCached(*instance))
        m_componentCacheList.push_back(instance);
}

void ComponentPool::Clear() {
    // The template is a child of the root, as are the parked objects, and goes with it.
    if (m_root)
        m_root->DestroyNow();
    m_componentCacheList.clear();
}

ComponentPool& ComponentPoolManager::PoolOf(const engine::TypeInfo& type) {
    return m_componentPools.try_emplace(&type, type).first->second;
}

void ComponentPoolManager::AddToCache(const Ref<Component>& instance) {
    if (instance && PoolOf(instance->Type()).PrepareAddToCache(*instance))
        m_delayCacheList.push_back(instance);
}

void ComponentPoolManager::DoUpdate(float /*frameTime*/) {
    // The list is emptied before the loop, so each entry is handled once. Those that have died
    // while they waited are skipped.
    for (const Ref<Component>& instance : std::exchange(m_delayCacheList, {})) {
        if (instance)
            PoolOf(instance->Type()).AddToCache(instance);
    }
}

void ComponentPoolManager::ClearPool(const engine::TypeInfo& type) {
    const auto found = m_componentPools.find(&type);
    if (found == m_componentPools.end())
        return;
    found->second.Clear();
    m_componentPools.erase(found);
}

}
