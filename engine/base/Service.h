#pragma once

namespace engine {

namespace detail {
void OwnService(void (*end)());
}

// The one T of this run of the engine, made on first use. Services end in the reverse order of their making, when
// EndServices is called: a service that needs another in its destructor uses it in its constructor too. The next use
// makes a new one, so each test starts afresh. Main thread only.
template <class T>
class Service {
public:
    static T& Get() {
        if (!s_instance) [[unlikely]]
            Make();
        return *s_instance;
    }
    static bool Exists() { return s_instance != nullptr; }

private:
    static void Make() {
        T* made = new T;
        s_instance = made;
        detail::OwnService([] {
            delete s_instance;
            s_instance = nullptr;
        });
    }
    static inline T* s_instance = nullptr;
};

// Settings have their first values again afterwards: see Setting.
void EndServices();

}
