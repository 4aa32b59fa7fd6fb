/*
 * Lends out copies of templates and takes them back, so that bullets and effects need not be
 * created and destroyed each time. Spawn takes a waiting copy or makes one, Unspawn puts it back
 * in the queue, and EachFrame gives back those whose time is up. A copy's lease number grows at
 * each hand-out and each return, which lets a Loan notice that its copy has moved on. The manager
 * is found through ArenaContext and made on first need.
 */
#include "client/arena/base/ObjectPoolManager.h"

#include "client/arena/base/ArenaContext.h"
#include "engine/frame/Clock.h"

namespace Vortak {

using engine::Object;
using engine::Ref;

ObjectPoolManager& ObjectPoolManager::Get() {
    // Relies on Created running inside AddComponent: it fills in the context's `pool`, which the
    // next line dereferences.
    if (!ArenaContext::Get().pool)
        Object::Create("ObjectPoolManager")->AddComponent<ObjectPoolManager>();
    return *ArenaContext::Get().pool;
}

void ObjectPoolManager::Created() {
    Ref<ObjectPoolManager>& pool = ArenaContext::Get().pool;
    // The first manager keeps the place; a second one does not replace it.
    if (!pool)
        pool = this;
}

Ref<Object> ObjectPoolManager::Spawn(const Template& templateObj, engine::Vector3 place, engine::Quaternion turn,
                                     float seconds, engine::Transform* parent) {
    if (!templateObj) {
        engine::LogInfo("NullReferenceException: obj unspecified");
        return {};
    }
    ObjectPoolManager& manager = Get();
    const std::shared_ptr<Pool> pool = manager.PoolOf(templateObj);
    // Also true when all copies have been destroyed since, in which case the pool is stocked
    // afresh.
    if (pool->copies.empty())
        New(templateObj, FirstCopies);
    // A copy destroyed while it waited leaves an empty reference in the queue. Those at the front
    // are dropped until a live copy or the end is reached.
    while (!pool->waiting.empty() && !pool->waiting.front())
        pool->waiting.pop_front();
    Ref<PooledCopy> copy;
    if (pool->waiting.empty()) {
        // Growth on demand is not held back by Cap, which only New looks at.
        copy = manager.Make(pool);
    } else {
        copy = std::move(pool->waiting.front());
        pool->waiting.pop_front();
    }
    copy->m_isLent = true;
    // A first hand-out raises the lease from 0 to 1, the return makes it 2 and the next hand-out
    // 3. A Loan taken at 1 therefore no longer matches, though the object is the same.
    ++copy->m_lease;
    const Ref<Object> object = copy->GetObject();
    object->SetActive(true);
    engine::Transform& transform = object->GetTransform();
    transform.SetParent(parent);
    transform.SetPosition(place);
    transform.SetRotation(turn);
    if (seconds > 0)
        manager.m_returns.push_back({LoanOf(*object), seconds});
    return object;
}

int ObjectPoolManager::LeaseOf(const Object& object) {
    const Ref<PooledCopy> copy = object.GetComponent<PooledCopy>();
    return copy ? copy->m_lease : 0;
}

ObjectPoolManager::Loan ObjectPoolManager::LoanOf(Object& object) {
    Loan loan;
    loan.m_object = object;
    loan.m_lease = LeaseOf(object);
    return loan;
}

Ref<Object> ObjectPoolManager::Loan::Object() const {
    // An object from no pool has lease 0 on both sides, so its loan lasts as long as the object
    // does.
    return m_object && LeaseOf(*m_object) == m_lease ? m_object : nullptr;
}

void ObjectPoolManager::Unspawn(const Ref<Object>& object, float delay) {
    if (!object)
        return;
    const Ref<PooledCopy> copy = object->GetComponent<PooledCopy>();
    const Ref<ObjectPoolManager> home = copy ? copy->m_home : nullptr;
    // Already waiting. Queuing it again would let two callers borrow the same copy.
    if (home && !copy->m_isLent)
        return;
    // The loan is noted now, so a copy that is given back early and lent again is not taken from
    // its new borrower when the delay ends. An object without a home waits in the shared manager's
    // list and is destroyed when due.
    if (delay > 0)
        (home ? *home : Get()).m_returns.push_back({LoanOf(*object), delay});
    else if (home)
        home->PutAside(*copy);
    else
        object->Destroy();
}

void ObjectPoolManager::UnspawnBelow(const engine::Transform& tree) {
    for (const auto& child : tree.Children()) {
        if (!child)
            continue;
        // A pooled copy is moved under the manager and so escapes the destruction of the tree. The
        // search does not go on below it, as its children go along with it.
        if (child->GetComponent<PooledCopy>())
            Unspawn(child->GetObject());
        else
            UnspawnBelow(*child);
    }
}

void ObjectPoolManager::PutAside(PooledCopy& copy) {
    // Cleared before the object is switched off, so that an Unspawn called during that step finds
    // it already given back.
    copy.m_isLent = false;
    ++copy.m_lease;
    Object& object = copy.GetObject();
    object.SetActive(false);
    object.GetTransform().SetParent(&GetTransform());
    // Joins at the back while Spawn takes from the front, so the copy that has waited longest is
    // lent first.
    copy.m_pool->waiting.emplace_back(copy);
}

int ObjectPoolManager::New(const Template& templateObj, int count) {
    if (!templateObj)
        return -1;
    ObjectPoolManager& manager = Get();
    const std::shared_ptr<Pool> pool = manager.PoolOf(templateObj);
    // `count` is the total wanted, lent copies included: with 2 present, asking for 5 makes 3
    // more. Asking for 1001 exceeds Cap and makes none, though the pool itself exists by then and
    // its number is returned.
    while (count <= Cap && static_cast<int>(pool->copies.size()) < count)
        pool->waiting.emplace_back(manager.Make(pool));
    return GetPoolID(templateObj);
}

std::shared_ptr<ObjectPoolManager::Pool> ObjectPoolManager::PoolOf(const Template& templateObj) {
    const int id = GetPoolID(templateObj);
    if (id >= 0)
        return m_pools[static_cast<std::size_t>(id)];
    const auto pool = std::make_shared<Pool>();
    pool->templateObj = templateObj;
    m_pools.push_back(pool);
    return pool;
}

// The new copy is inactive and neither lent nor queued; the caller must do one of the two. New
// queues it, Spawn lends it at once.
PooledCopy& ObjectPoolManager::Make(const std::shared_ptr<Pool>& pool) {
    const Ref<Object> object = pool->templateObj->CopyInactive(&GetTransform());
    const Ref<PooledCopy> copy = object->AddComponent<PooledCopy>();
    copy->m_home = this;
    copy->m_pool = pool;
    pool->copies.push_back(copy);
    return *copy;
}

int ObjectPoolManager::GetPoolID(const Template& templateObj) {
    // Asking for a number does not bring a manager into being.
    if (!ArenaContext::Get().pool)
        return -1;
    const auto& pools = Get().m_pools;
    const auto found = std::ranges::find(pools, templateObj, [](const auto& pool) { return pool->templateObj; });
    // The number is the index in `m_pools`. Pools are only appended until Clear drops them all, so
    // a number holds until then.
    return found == pools.end() ? -1 : static_cast<int>(found - pools.begin());
}

int ObjectPoolManager::GetTotalObjectCount(int poolId) {
    // Counts lent and waiting copies alike. The -1 of GetPoolID becomes a huge index here, and
    // `at` throws std::out_of_range.
    return static_cast<int>(Get().m_pools.at(static_cast<std::size_t>(poolId))->copies.size());
}

ObjectPoolManager::Template ObjectPoolManager::TemplateOf(const Object& object) {
    const Ref<PooledCopy> copy = object.GetComponent<PooledCopy>();
    return copy ? copy->m_pool->templateObj : nullptr;
}

void ObjectPoolManager::ClearAll() {
    if (ArenaContext::Get().pool)
        Get().Clear();
}

void ObjectPoolManager::Clear() {
    // Both lists are emptied before anything is destroyed, because PooledCopy::Destroyed erases
    // from `copies` and would otherwise change the list during the loop.
    for (const auto& pool : std::exchange(m_pools, {})) {
        for (const Ref<PooledCopy>& copy : std::exchange(pool->copies, {})) {
            if (copy)
                copy->GetObject().Destroy();
        }
    }
}

void ObjectPoolManager::EachFrame() {
    for (Return& due : m_returns)
        due.seconds -= engine::Clock::FrameTime();
    // Entries still waiting move to the front in their old order, and the rest are due. With 0.05
    // seconds and frames of 0.02, the time left runs 0.03, 0.01, -0.01, so the copy goes back in
    // the third frame.
    const auto firstDue = std::stable_partition(m_returns.begin(), m_returns.end(),
                                                [](const Return& waiting) { return waiting.seconds > 0; });
    // The due entries are copied out and erased first, since giving a copy back can run code that
    // adds to `m_returns` and would upset a loop over it.
    const std::vector<Return> due(firstDue, m_returns.end());
    m_returns.erase(firstDue, m_returns.end());
    for (const Return& one : due)
        one.loan.Return();
}

void PooledCopy::Destroyed() {
    // Keeps the pool's count true, so that New makes up for the lost copy. A reference left in
    // `waiting` stays there until Spawn comes upon it.
    if (m_home)
        std::erase(m_pool->copies, engine::Ref<PooledCopy>(this));
}

}
