#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"

namespace Vortak {

// The copies of one template: those that are out, and those that wait below the manager.
class Pool {
public:
    explicit Pool(engine::Ref<engine::Object> templateObj) : m_template(std::move(templateObj)) {}

    const engine::Ref<engine::Object>& Template() const { return m_template; }
    engine::Ref<engine::Object> Spawn(engine::Vector3 place, engine::Quaternion turn, engine::Transform* parent);
    // False for what is none of its copies.
    bool Unspawn(engine::Object& copy, engine::Transform& home);
    // More than `cap` are not made at all.
    void MatchObjectCount(int count, engine::Transform& home);
    int GetTotalObjectCount() const;
    void Clear();

    int cap = 1000;

private:
    engine::Ref<engine::Object> m_template;
    std::vector<engine::Ref<engine::Object>> m_inactive, m_active;
};

// Lends bullets, effects, pick-ups and units, and takes them back. Whoever asks first makes it.
class ObjectPoolManager : public engine::Component {
public:
    // `seconds` of the game's time until it comes back by itself; 0 or less: never. A copy that was given back
    // meanwhile, and lent again, stays with its new user.
    static engine::Ref<engine::Object> Spawn(const engine::Ref<engine::Object>& templateObj, engine::Vector3 place,
                                             engine::Quaternion turn, float seconds = -1,
                                             engine::Transform* parent = nullptr);
    static void Unspawn(const engine::Ref<engine::Object>& copy, float delay = 0);
    // Sees to it that so many copies exist, and tells the number of their pool.
    static int New(const engine::Ref<engine::Object>& templateObj, int count);
    static int GetPoolID(const engine::Object& templateObj);
    static void ClearAll();

private:
    std::vector<Pool> m_pools;
};

}
