#pragma once

namespace engine {

namespace detail {
void WhenServicesEnd(std::function<void()> reset);
}

// A public static that others may set by its name, and that has its first value again once the services have ended:
//
//     static inline engine::Setting<int> s_MaxCount{20};
//     static inline engine::Setting<std::string> s_Host{"files.example.com"};
//
// It is used like the T that it is, and read as fast. Where a template has to find out the type, pass s_MaxCount.Get().
template <class T>
class Setting {
public:
    explicit Setting(T first = T()) : m_value(first) {
        // Threads that go on after the services may read it: what nobody has changed is not written.
        detail::WhenServicesEnd([this, first] {
            if (m_value != first)
                m_value = first;
        });
    }
    Setting(const Setting&) = delete;
    Setting& operator=(const Setting& other) { return *this = other.m_value; }
    Setting& operator=(T value) {
        m_value = value;
        return *this;
    }

    operator T&() { return m_value; }
    operator const T&() const { return m_value; }
    T& Get() { return m_value; }

private:
    T m_value;
};

// Texts, lists and other classes keep their functions.
template <class T>
requires std::is_class_v<T>
class Setting<T> : public T {
public:
    Setting() : Setting(T()) {}
    template <class... First>
    explicit Setting(First&&... first) : T{std::forward<First>(first)...} {
        detail::WhenServicesEnd([this, value = Get()] { Get() = value; });
    }
    Setting(const Setting&) = delete;
    template <class Value>
    Setting& operator=(Value&& value) {
        Get() = std::forward<Value>(value);
        return *this;
    }

    T& Get() { return *this; }
};

}
