#include "client/lua/framework/ObjectPoolManager.h"

namespace Voltis {

using engine::Object;
using engine::Ref;

GameObjectPool::GameObjectPool(std::string name, Ref<Object> sample, int initialCount, engine::Transform& root)
    : m_poolName(std::move(name)), m_poolRoot(root) {
    for (int i = 0; i < initialCount; ++i)
        Put(sample->CopyInactive(&root));
}

void GameObjectPool::Put(const Ref<Object>& object) {
    object->SetActive(false);
    object->GetTransform().SetParent(m_poolRoot.Get(), engine::Keep::LocalPlace);
    m_available.push_back(object);
}

Ref<Object> GameObjectPool::NextAvailableObject() {
    while (!m_available.empty()) {
        const Ref<Object> object = m_available.back();
        m_available.pop_back();
        if (!object)
            continue;
        object->SetActive(true);
        return object;
    }
    engine::LogWarning("No object available & cannot grow pool: {0}", m_poolName);
    return {};
}

void GameObjectPool::ReturnObjectToPool(const std::string& pool, const Ref<Object>& object) {
    if (pool != m_poolName)
        engine::LogError("Trying to add object to incorrect pool {0} ", m_poolName);
    else if (std::ranges::find(m_available, object) != m_available.end())
        engine::LogError("{0} is in the pool {1} already", object->Describe(), m_poolName);
    else if (object)
        Put(object);
}

engine::Transform& ObjectPoolManager::PoolRootObject() {
    if (!m_poolRootObject)
        m_poolRootObject = Object::Create("ObjectPool", &GetTransform());
    return m_poolRootObject->GetTransform();
}

GameObjectPool& ObjectPoolManager::CreatePool(const std::string& name, int initialSize, Ref<Object> sample) {
    return m_pools.insert_or_assign(name, GameObjectPool(name, std::move(sample), initialSize, PoolRootObject()))
        .first->second;
}

GameObjectPool* ObjectPoolManager::GetPool(const std::string& name) {
    const auto found = m_pools.find(name);
    return found == m_pools.end() ? nullptr : &found->second;
}

Ref<Object> ObjectPoolManager::Get(const std::string& name) {
    GameObjectPool* const pool = GetPool(name);
    if (!pool) {
        engine::LogError("Invalid pool name specified: {0}", name);
        return {};
    }
    const Ref<Object> object = pool->NextAvailableObject();
    if (!object)
        engine::LogWarning("No object available in pool. Consider setting fixedSize to false.: {0}", name);
    return object;
}

void ObjectPoolManager::Release(const std::string& name, const Ref<Object>& object) {
    if (GameObjectPool* const pool = GetPool(name))
        pool->ReturnObjectToPool(name, object);
    else
        engine::LogWarning("No pool available with name: {0}", name);
}

}
