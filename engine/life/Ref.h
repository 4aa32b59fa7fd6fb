#pragma once

#include <compare>
#include <stdexcept>

#include "engine/life/Mortal.h"

namespace engine {

namespace detail {
[[noreturn]] void ThrowAbsent(const LifeMark* life, const std::type_info& wanted);
}

// A checked reference that can be stored anywhere, also where it outlives its target or the engine. It reads as absent
// once the target is destroyed; using it then throws an error that says what was there.
//
// Two references are equal when they were made to the same thing, dead or alive; comparing with nullptr asks whether
// it lives. T may also be an interface that a Mortal implements.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_target(target), m_life(target ? &LifeOf(*target) : nullptr) { Hold(); }
    Ref(T& target) : Ref(&target) {}
    Ref(const Ref& other) : m_target(other.m_target), m_life(other.m_life) { Hold(); }
    Ref(Ref&& other) noexcept
        : m_target(std::exchange(other.m_target, nullptr)), m_life(std::exchange(other.m_life, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : m_target(other.m_target), m_life(other.m_life) {
        Hold();
    }
    ~Ref() { Drop(); }

    Ref& operator=(Ref other) noexcept {
        std::swap(m_target, other.m_target);
        std::swap(m_life, other.m_life);
        return *this;
    }

    explicit operator bool() const { return m_life && m_life->target; }
    // The target for the time of a call, or none.
    T* Get() const { return *this ? m_target : nullptr; }
    T* operator->() const {
        if (!*this) [[unlikely]]
            detail::ThrowAbsent(m_life, typeid(T));
        return m_target;
    }
    T& operator*() const { return *operator->(); }

    // The same thing seen as a U, or none when it is no U.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    // Stays the same after the target's death; 0 for a reference that never had one.
    std::uint64_t Number() const { return m_life ? m_life->number : 0; }

    // While a tree that holds the target is being copied: the target's copy.
    Mortal* Twin() const { return m_life ? m_life->twin : nullptr; }

    friend bool operator==(const Ref& ref, std::nullptr_t) { return !ref; }
    template <class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a.Number() == b.Number();
    }
    friend std::strong_ordering operator<=>(const Ref& a, const Ref& b) { return a.Number() <=> b.Number(); }

private:
    template <class U>
    friend class Ref;

    static LifeMark& LifeOf(T& target) {
        if constexpr (std::is_base_of_v<Mortal, T>)
            return target.Life();
        else
            return dynamic_cast<const Mortal&>(target).Life();
    }
    void Hold() {
        if (m_life)
            ++m_life->references;
    }
    void Drop() {
        if (m_life && --m_life->references == 0 && m_life->isOrphaned)
            delete m_life;
    }

    T* m_target = nullptr;
    LifeMark* m_life = nullptr;
};

}

template <class T>
struct std::hash<engine::Ref<T>> {
    std::size_t operator()(const engine::Ref<T>& ref) const noexcept {
        return std::hash<std::uint64_t>()(ref.Number());
    }
};
