#pragma once

#include <deque>

#include "client/core/base/SingleManager.h"
#include "engine/base/Setting.h"
#include "engine/object/Object.h"

namespace Ombrin {

// The parked components of one type, below "<type>_Pool", and the hidden template that new ones are copied from.
class ComponentPool {
public:
    explicit ComponentPool(const engine::TypeInfo& type) : m_type(&type) {}

    // Inactive; the caller places it and switches it on.
    engine::Ref<engine::Component> GetComponent();
    // Takes everything else off the component's object and parks it. False when it was destroyed instead, since the
    // pool is full, and when it is parked already.
    bool PrepareAddToCache(engine::Component& instance);
    void AddToCache(const engine::Ref<engine::Component>& instance);
    // With everything that is parked.
    void Clear();

private:
    bool IsCached(const engine::Component& instance) const;
    engine::Object& Root();
    engine::Object& Template();

    const engine::TypeInfo* m_type;
    engine::Ref<engine::Object> m_root;
    engine::Ref<engine::Object> m_template;
    std::deque<engine::Ref<engine::Component>> m_componentCacheList;
};

// Reuses components that come and go often.
class ComponentPoolManager : public BaseSingle<ComponentPoolManager> {
public:
    // A pool that holds more than this destroys what comes back.
    static inline engine::Setting<std::size_t> s_MaxComponentCacheCount{20};

    void OnInit() override { isInited = true; }
    // From here on what came back since the last frame can be taken again.
    void DoUpdate(float frameTime) override;

    template <class T>
    engine::Ref<T> GetVessor() {
        return PoolOf(engine::TypeOf<T>()).GetComponent().template As<T>();
    }
    void AddToCache(const engine::Ref<engine::Component>& instance);
    // Takes back those of a list that are free by their own account. Who is gone leaves it, too.
    template <class T>
    void AddFreeToCache(std::vector<engine::Ref<T>>& instances) {
        std::erase_if(instances, [this](const engine::Ref<T>& instance) {
            if (!instance || !instance->isFree())
                return !instance;
            instance->Clear();
            AddToCache(instance);
            return true;
        });
    }
    template <class T>
    void ClearComponentPool() {
        ClearPool(engine::TypeOf<T>());
    }

private:
    ComponentPool& PoolOf(const engine::TypeInfo& type);
    void ClearPool(const engine::TypeInfo& type);

    std::map<const engine::TypeInfo*, ComponentPool> m_componentPools;
    std::vector<engine::Ref<engine::Component>> m_delayCacheList;
};

}
