#pragma once

#include "engine/life/Ref.h"

namespace engine {

namespace detail {

// "LoginManager::OnConnected" out of what the compiler calls this very function.
template <auto Method>
constexpr std::string_view MethodName() {
    const std::string_view name = __PRETTY_FUNCTION__;
    const auto start = name.find("Method = ") + 9;
    const auto end = name.find_first_of(";]", start);
    const std::string_view method = name.substr(start, end - start);
    return method.substr(method.find_first_not_of("&("));
}

template <class T>
struct MethodTraits;
template <class R, class C, class... Args>
struct MethodTraits<R (C::*)(Args...)> {
    using Target = C;
};
template <class R, class C, class... Args>
struct MethodTraits<R (C::*)(Args...) const> {
    using Target = const C;
};

template <auto Method, class Target>
struct Binding {
    Target* target;
};
template <auto Function>
struct FunctionBinding {};
template <class Function>
struct OwnedFunction {
    Mortal* owner;
    Function function;
};

}

template <class Signature>
class Delegate;

// A callback with an identity: target and method. It compares, says its name and dies with its target: calling it then
// does nothing and gives the result's default.
//
//     Bind<&LoginManager::OnConnected>(this)    a method; two of these are equal
//     Bind<&OnConnected>()                      a function
//     Bind(owner, [=] { ... })                  a closure that dies with its owner; equal to its own copies only
template <class R, class... Args>
class Delegate<R(Args...)> {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <auto Method, class Target>
    Delegate(detail::Binding<Method, Target> binding)
        : m_target(const_cast<std::remove_const_t<Target>*>(binding.target)), m_hasTarget(true),
          m_object(const_cast<std::remove_const_t<Target>*>(binding.target)), m_name(detail::MethodName<Method>()),
          m_call([](const Delegate& self, Args... args) -> R {
              return static_cast<R>((static_cast<Target*>(self.m_object)->*Method)(std::forward<Args>(args)...));
          }) {}

    template <auto Function>
    Delegate(detail::FunctionBinding<Function>)
        : m_name(detail::MethodName<Function>()), m_call([](const Delegate&, Args... args) -> R {
              return static_cast<R>(Function(std::forward<Args>(args)...));
          }) {}

    template <class Function>
    Delegate(detail::OwnedFunction<Function> owned) : Delegate(std::move(owned.function)) {
        m_target = owned.owner;
        m_hasTarget = true;
    }

    // A closure without an owner lives as long as somebody holds the delegate.
    template <class Function>
    requires(std::is_invocable_v<Function&, Args...> &&
             !std::is_base_of_v<Delegate, std::decay_t<Function>>) explicit Delegate(Function function)
        : m_closure(std::make_shared<Function>(std::move(function))), m_object(m_closure.get()), m_name("closure"),
          m_call([](const Delegate& self, Args... args) -> R {
              return static_cast<R>((*static_cast<Function*>(self.m_object))(std::forward<Args>(args)...));
          }) {}

    R operator()(Args... args) const {
        if (!*this)
            return R();
        if (!m_closure)
            return m_call(*this, std::forward<Args>(args)...);
        // A closure may drop the delegate that holds it while it runs.
        const Delegate kept = *this;
        return kept.m_call(kept, std::forward<Args>(args)...);
    }

    explicit operator bool() const { return m_call && (!m_hasTarget || m_target); }
    Mortal* Target() const { return m_target.Get(); }
    std::string Name() const { return std::string(m_name); }

    friend bool operator==(const Delegate& a, const Delegate& b) {
        return a.m_call == b.m_call && a.m_object == b.m_object && a.m_target == b.m_target;
    }
    friend bool operator==(const Delegate& a, std::nullptr_t) { return !a; }

private:
    Ref<Mortal> m_target;
    bool m_hasTarget = false;
    std::shared_ptr<void> m_closure;
    void* m_object = nullptr;
    std::string_view m_name;
    R (*m_call)(const Delegate&, Args...) = nullptr;
};

template <auto Method, class Target>
requires std::is_member_function_pointer_v<decltype(Method)>
auto Bind(Target* target) {
    using Declared = typename detail::MethodTraits<decltype(Method)>::Target;
    static_assert(std::is_base_of_v<Mortal, Target>, "a target has to tell its death: derive it from Mortal");
    return detail::Binding<Method, Declared>{target};
}

template <auto Function>
auto Bind() {
    return detail::FunctionBinding<Function>();
}

template <class Function>
auto Bind(Mortal* owner, Function function) {
    return detail::OwnedFunction<Function>{owner, std::move(function)};
}

}
