#pragma once

#include <limits>

#include "engine/object/Object.h"

namespace Ombrin::Common::Utility {

// Lists of values by key, for caches that count and pool what they hold. A key whose last value is taken out is gone.
// An absent value, such as a reference to something destroyed, is never added.
template <class TType, class TValue>
class CommonCounter {
public:
    using List = std::vector<TValue>;

    void set_maxLimitCnt(int limit) { m_maxLimitCnt = limit; }

    std::vector<TType> GetAllKeys() const {
        std::vector<TType> keys;
        for (const auto& [key, list] : m_objectPool)
            keys.push_back(key);
        return keys;
    }

    // How many the key has afterwards. Above the limit a scene thing is destroyed instead when `autoDestroy`; all else
    // is added all the same.
    int AddCountRef(const TType& key, const TValue& value, bool autoDestroy = false, bool autoRemoveRepeat = true) {
        if (IsAbsent(value))
            return 0;
        List& list = m_objectPool[key];
        if (autoRemoveRepeat && std::ranges::find(list, value) != list.end())
            return static_cast<int>(list.size());
        if (static_cast<int>(list.size()) < m_maxLimitCnt || !autoDestroy || !Destroy(value))
            list.push_back(value);
        return static_cast<int>(list.size());
    }

    // The list itself; none when the key is absent and not to be made.
    List* GetObjListByKey(const TType& key, bool addIfNoExist = false) {
        if (addIfNoExist)
            return &m_objectPool[key];
        const auto found = m_objectPool.find(key);
        return found == m_objectPool.end() ? nullptr : &found->second;
    }

    int GetKeyCount(const TType& key) const {
        const auto found = m_objectPool.find(key);
        return found == m_objectPool.end() ? 0 : static_cast<int>(found->second.size());
    }
    int GetKeyCount(const std::vector<TType>& keys) const {
        int count = 0;
        for (const TType& key : keys)
            count += GetKeyCount(key);
        return count;
    }
    int GetTotalCount() const {
        int count = 0;
        for (const auto& [key, list] : m_objectPool)
            count += static_cast<int>(list.size());
        return count;
    }

    // The last value of the key; the default when there is none.
    TValue PopValue(const TType& key) {
        const auto found = m_objectPool.find(key);
        if (found == m_objectPool.end() || found->second.empty())
            return TValue();
        TValue value = std::move(found->second.back());
        found->second.pop_back();
        if (found->second.empty())
            m_objectPool.erase(found);
        return value;
    }
    // How many are left.
    int RemoveValue(const TType& key, const TValue& value) {
        const auto found = m_objectPool.find(key);
        if (found == m_objectPool.end())
            return 0;
        List& list = found->second;
        const auto place = std::ranges::find(list, value);
        if (place != list.end())
            list.erase(place);
        const int left = static_cast<int>(list.size());
        if (left == 0)
            m_objectPool.erase(found);
        return left;
    }
    void RemoveKey(const TType& key) { m_objectPool.erase(key); }

private:
    static bool IsAbsent(const TValue& value) {
        if constexpr (std::is_constructible_v<bool, TValue> && !std::is_arithmetic_v<TValue>)
            return !static_cast<bool>(value);
        else
            return false;
    }
    // False for what the engine does not own.
    static bool Destroy(const TValue& value) {
        if constexpr (requires { value->Destroy(); })
            value->Destroy();
        return requires {
            value->Destroy();
        };
    }

    int m_maxLimitCnt = std::numeric_limits<int>::max();
    std::map<TType, List> m_objectPool;
};

}
