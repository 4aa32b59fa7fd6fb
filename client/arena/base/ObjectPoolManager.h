#pragma once

#include <deque>

#include "engine/assets/ObjectTemplate.h"

namespace Vortak {

class PooledCopy;

// Lends copies of templates: bullets, effects, pick-ups and units. Each template has a pool of its own, which grows on
// demand; copies that wait stand below the manager's object. Whoever asks first makes the manager.
class ObjectPoolManager : public engine::Component {
public:
    using Template = engine::Ref<engine::ObjectTemplate>;

    // `New` does nothing at all when it is asked for more.
    static constexpr int Cap = 1000;
    // What a pool has after its first hand-out.
    static constexpr int FirstCopies = 2;

    // One hand-out of a copy. It is over when the copy goes back, whoever gives it.
    class Loan {
    public:
        // None when it is over.
        engine::Ref<engine::Object> Object() const;
        void Return() const { Unspawn(Object()); }

    private:
        friend class ObjectPoolManager;
        engine::Ref<engine::Object> m_object;
        int m_lease = 0;
    };
    static Loan LoanOf(engine::Object& copy);

    // With `seconds` above 0 it comes back by itself after so much of the game's time, unless it was given back and
    // lent again meanwhile. It is active before it comes to its place: what starts in it sees the old one.
    static engine::Ref<engine::Object> Spawn(const Template& templateObj, engine::Vector3 place,
                                             engine::Quaternion turn = engine::NoRotation, float seconds = -1,
                                             engine::Transform* parent = nullptr);
    // What came from no pool is destroyed. Giving back twice is harmless.
    static void Unspawn(const engine::Ref<engine::Object>& copy, float delay = 0);
    // All that hangs on a thing which is about to be destroyed.
    static void UnspawnBelow(const engine::Transform& tree);

    // Sees to it that so many copies exist, and tells the number of their pool.
    static int New(const Template& templateObj, int count);
    // -1 when it has none.
    static int GetPoolID(const Template& templateObj);
    static int GetTotalObjectCount(int poolId);
    // None for what came from no pool.
    static Template TemplateOf(const engine::Object& copy);
    static void ClearAll();

    void Created() override;
    void EachFrame() override;
    // What is still lent goes with it.
    void Destroyed() override { Clear(); }

private:
    friend class PooledCopy;

    struct Pool {
        Template templateObj;
        std::deque<engine::Ref<PooledCopy>> waiting;
        // Those that are lent too.
        std::vector<engine::Ref<PooledCopy>> copies;
    };
    struct Return {
        Loan loan;
        float seconds = 0;
    };

    static ObjectPoolManager& Get();
    // 0 for what came from no pool.
    static int LeaseOf(const engine::Object& object);
    std::shared_ptr<Pool> PoolOf(const Template& templateObj);
    PooledCopy& Make(const std::shared_ptr<Pool>& pool);
    void PutAside(PooledCopy& copy);
    void Clear();

    std::vector<std::shared_ptr<Pool>> m_pools;
    std::vector<Return> m_returns;
};

// Notes on a copy which pool it belongs to.
class PooledCopy final : public engine::Component {
public:
    void Destroyed() override;

private:
    friend class ObjectPoolManager;

    // None for a copy of a copy, which belongs to nobody.
    engine::Ref<ObjectPoolManager> m_home;
    std::shared_ptr<ObjectPoolManager::Pool> m_pool;
    bool m_isLent = false;
    // Grows whenever it is handed out or given back.
    int m_lease = 0;
};

}
