#pragma once

#include "client/core/framework/Facade.h"
#include "engine/base/Log.h"

namespace Voltis {

// Idle copies of one object. They stand inactive below the root.
class GameObjectPool {
public:
    GameObjectPool(std::string name, engine::Ref<engine::Object> sample, int initialCount, engine::Transform& root);

    const std::string& Name() const { return m_poolName; }
    // Absent, with a log line, when none is idle.
    engine::Ref<engine::Object> NextAvailableObject();
    void ReturnObjectToPool(const std::string& pool, const engine::Ref<engine::Object>& object);

private:
    void Put(const engine::Ref<engine::Object>& object);

    std::string m_poolName;
    engine::Ref<engine::Transform> m_poolRoot;
    std::vector<engine::Ref<engine::Object>> m_available;
};

// Plain objects. One that is asked for while none is idle is made.
template <class T>
class ObjectPool {
public:
    using Action = std::function<void(T&)>;

    explicit ObjectPool(Action onGet = {}, Action onRelease = {})
        : m_actionOnGet(std::move(onGet)), m_actionOnRelease(std::move(onRelease)) {}

    std::shared_ptr<T> Get() {
        if (m_stack.empty()) {
            m_stack.push_back(std::make_shared<T>());
            ++m_countAll;
        }
        const std::shared_ptr<T> element = m_stack.back();
        m_stack.pop_back();
        if (m_actionOnGet)
            m_actionOnGet(*element);
        return element;
    }
    // One that is here already is not taken a second time.
    void Release(const std::shared_ptr<T>& element) {
        if (std::ranges::find(m_stack, element) != m_stack.end()) {
            engine::LogError("Internal error. Trying to destroy object that is already released to pool.");
            return;
        }
        if (m_actionOnRelease)
            m_actionOnRelease(*element);
        m_stack.push_back(element);
    }
    // Those that it made, those of them that are in use, and the idle ones.
    int countAll() const { return m_countAll; }
    int countActive() const { return m_countAll - countInactive(); }
    int countInactive() const { return static_cast<int>(m_stack.size()); }

private:
    int m_countAll = 0;
    std::vector<std::shared_ptr<T>> m_stack;
    Action m_actionOnGet, m_actionOnRelease;
};

// Pools of scene objects by name.
class ObjectPoolManager : public Core::Manager {
public:
    // Replaces an earlier one of the name.
    GameObjectPool& CreatePool(const std::string& name, int initialSize, engine::Ref<engine::Object> sample);
    GameObjectPool* GetPool(const std::string& name);
    // Absent, with a log line, when nothing is idle or there is no such pool.
    engine::Ref<engine::Object> Get(const std::string& name);
    void Release(const std::string& name, const engine::Ref<engine::Object>& object);

private:
    engine::Transform& PoolRootObject();

    engine::Ref<engine::Object> m_poolRootObject;
    std::map<std::string, GameObjectPool> m_pools;
};

}
