#pragma once

#include <deque>
#include <mutex>
#include <stdexcept>

namespace Ombrin {

// First in, first out, between threads. Each call is whole by itself; two calls together are not.
template <class T>
class ThreadSafeQueue {
public:
    ThreadSafeQueue() = default;
    template <class Values>
    static ThreadSafeQueue InitFromArray(const Values& values) {
        return ThreadSafeQueue(std::deque<T>(std::begin(values), std::end(values)));
    }

    int Count() const {
        const std::lock_guard lock(m_lock);
        return static_cast<int>(m_queue.size());
    }
    void Enqueue(T item) {
        const std::lock_guard lock(m_lock);
        m_queue.push_back(std::move(item));
    }
    // T's default when the queue is empty.
    T Dequeue() {
        const std::lock_guard lock(m_lock);
        if (m_queue.empty())
            return T();
        T item = std::move(m_queue.front());
        m_queue.pop_front();
        return item;
    }
    // Throws when the queue is empty.
    T Peek() const {
        const std::lock_guard lock(m_lock);
        if (m_queue.empty())
            throw std::out_of_range("the queue is empty");
        return m_queue.front();
    }
    void Clear() {
        const std::lock_guard lock(m_lock);
        m_queue.clear();
    }
    std::vector<T> CopyToArray() const {
        const std::lock_guard lock(m_lock);
        return {m_queue.begin(), m_queue.end()};
    }

private:
    explicit ThreadSafeQueue(std::deque<T> items) : m_queue(std::move(items)) {}

    mutable std::mutex m_lock;
    std::deque<T> m_queue;
};

}
