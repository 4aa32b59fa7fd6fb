#pragma once

#include <atomic>

namespace XjNetwork {

// A ring between one thread that pushes and one that pops, without a lock. It holds one item less than it has slots.
template <class T>
class SafeQueue {
public:
    explicit SafeQueue(std::size_t size) : m_slots(size) {}

    bool HasIdle() const { return Next(_Tail) != _Head; }
    std::size_t Count() const { return (_Tail + m_slots.size() - _Head) % m_slots.size(); }

    // False when the queue is full.
    bool Push(T item) {
        if (!HasIdle())
            return false;
        m_slots[_Tail] = std::move(item);
        _Tail = Next(_Tail);
        return true;
    }
    // False when it is empty.
    bool Pop(T& item) {
        if (Count() == 0)
            return false;
        item = std::move(m_slots[_Head]);
        _Head = Next(_Head);
        return true;
    }
    bool PopAll(std::vector<T>& items) {
        items.clear();
        for (T item; Pop(item);)
            items.push_back(std::move(item));
        return !items.empty();
    }

private:
    std::size_t Next(std::size_t slot) const { return (slot + 1) % m_slots.size(); }

    std::vector<T> m_slots;
    // The next to take, and the next that is free.
    std::atomic<std::size_t> _Head = 0, _Tail = 0;
};

}
