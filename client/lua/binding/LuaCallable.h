#pragma once

#include <cstring>

#include "client/lua/binding/LuaFunction.h"

namespace Ombrin {

// A C++ function as a script calls it.
//
// A parameter of a plain kind by non-const reference is an out parameter: the script passes anything in its place, nil
// by custom, and gets the value as a result, after the function's own.
//
//     [](int panel, int& width, int& height) { ... }      local width, height = f(panel, nil, nil)
struct LuaCallable {
    using Run = int (*)(lua_State* lua, const void* function);
    using Fits = bool (*)(lua_State* lua);

    Run run = nullptr;
    Fits fits = nullptr;
    int arguments = 0;
    // The first argument is the object that it is called on.
    bool isMethod = false;
    // The type of the first argument, if that is an object.
    const std::type_info* firstObject = nullptr;
    // The function itself, or where a closure with captures lies.
    std::array<void*, 2> pointer{};
    std::shared_ptr<const void> closure;
    // What the last arguments are when the script leaves them out.
    engine::ValueList defaults;

    const void* Function() const { return closure ? closure.get() : &pointer; }

    // Of a function, a method or a closure.
    template <class F>
    static LuaCallable Of(F function);
};

namespace detail {

template <class F>
struct Signature : Signature<decltype(&F::operator())> {
    static constexpr bool isMethod = false;
};
template <class R, class... Args>
struct Signature<R (*)(Args...)> {
    using Result = R;
    using Arguments = std::tuple<Args...>*;
    static constexpr bool isMethod = false;
};
template <class R, class C, class... Args>
struct Signature<R (C::*)(Args...)> : Signature<R (*)(Args...)> {
    using Object = C&;
    static constexpr bool isMethod = true;
};
template <class R, class C, class... Args>
struct Signature<R (C::*)(Args...) const> : Signature<R (C::*)(Args...)> {};

template <class T>
concept LuaObjectKind = requires {
    LuaType<T>::isObject;
};

// The argument of one call for a parameter of type P.
template <class P>
class LuaArgument {
    using T = std::remove_cvref_t<P>;
    static constexpr bool isObject = LuaObjectKind<T>;

public:
    static constexpr bool isOut =
        !isObject && std::is_lvalue_reference_v<P> && !std::is_const_v<std::remove_reference_t<P>>;

    static bool Fits(lua_State* lua, int index) {
        if constexpr (isOut)
            return true;
        else
            return LuaType<T>::Fits(lua, index);
    }
    LuaArgument(lua_State* lua, int index) {
        if constexpr (!isOut) {
            if (!LuaType<T>::Fits(lua, index)) [[unlikely]]
                throw LuaMismatch{index, LuaType<T>::Kind(), Describe(lua, index)};
            if constexpr (isObject)
                m_value = &LuaType<T>::Get(lua, index);
            else
                m_value = LuaType<T>::Get(lua, index);
        }
    }
    decltype(auto) Pass() {
        if constexpr (isObject)
            return static_cast<T&>(*m_value);
        else if constexpr (std::is_lvalue_reference_v<P>)
            return static_cast<T&>(m_value);
        else
            return static_cast<T&&>(m_value);
    }
    int PushOut(lua_State* lua) const {
        if constexpr (isOut)
            LuaPush(lua, m_value);
        return isOut ? 1 : 0;
    }

private:
    std::conditional_t<isObject, T*, T> m_value{};
};

template <class T>
int PushResults(lua_State* lua, const T& result) {
    LuaPush(lua, result);
    return 1;
}
template <class... T>
int PushResults(lua_State* lua, const std::tuple<T...>& results) {
    std::apply([lua](const T&... result) { (LuaPush(lua, result), ...); }, results);
    return sizeof...(T);
}

// All arguments of a call, taken from the stack in their order.
template <std::size_t Place, class P>
struct PlacedArgument : LuaArgument<P> {
    explicit PlacedArgument(lua_State* lua) : LuaArgument<P>(lua, Place + 1) {}
};
template <class Places, class... P>
struct LuaArguments;
template <std::size_t... Place, class... P>
struct LuaArguments<std::index_sequence<Place...>, P...> : PlacedArgument<Place, P>... {
    explicit LuaArguments([[maybe_unused]] lua_State* lua) : PlacedArgument<Place, P>(lua)... {}

    template <class R, class F>
    int Call([[maybe_unused]] lua_State* lua, const F& function) {
        int results = 0;
        if constexpr (std::is_void_v<R>)
            std::invoke(function, PlacedArgument<Place, P>::Pass()...);
        else
            results = PushResults(lua, std::invoke(function, PlacedArgument<Place, P>::Pass()...));
        ((results += PlacedArgument<Place, P>::PushOut(lua)), ...);
        return results;
    }
    static bool Fit([[maybe_unused]] lua_State* lua) { return (LuaArgument<P>::Fits(lua, Place + 1) && ...); }
};

template <class F, class R, class... P>
struct LuaThunk {
    using Arguments = LuaArguments<std::index_sequence_for<P...>, P...>;

    static int Run(lua_State* lua, const void* function) {
        return Arguments(lua).template Call<R>(lua, *static_cast<const F*>(function));
    }
    static LuaCallable Make(F function) {
        LuaCallable made;
        made.run = &Run;
        made.fits = &Arguments::Fit;
        made.arguments = sizeof...(P);
        made.isMethod = Signature<F>::isMethod;
        using First = std::remove_cvref_t<std::tuple_element_t<0, std::tuple<P..., std::nullptr_t>>>;
        if constexpr (LuaObjectKind<First>)
            made.firstObject = &typeid(First);
        if constexpr (std::is_class_v<F>)
            made.closure = std::make_shared<F>(std::move(function));
        else
            std::memcpy(&made.pointer, &function, sizeof(function));
        return made;
    }
};

template <class F, class... P>
auto ThunkOf(std::tuple<P...>*) {
    using S = Signature<F>;
    if constexpr (S::isMethod)
        return LuaThunk<F, typename S::Result, typename S::Object, P...>();
    else
        return LuaThunk<F, typename S::Result, P...>();
}

}

template <class F>
LuaCallable LuaCallable::Of(F function) {
    // A closure without captures is a plain function: all of one signature then share their code.
    if constexpr (std::is_class_v<F> && requires { +function; }) {
        return Of(+function);
    } else {
        using Arguments = typename detail::Signature<F>::Arguments;
        return decltype(detail::ThunkOf<F>(Arguments()))::Make(std::move(function));
    }
}

// The same function with its result, or the several of a tuple, as out parameters.
template <class... Results, class... P>
auto WithOuts(std::tuple<Results...> (*function)(P...)) {
    return [function](P... arguments, Results&... results) {
        std::tie(results...) = function(std::forward<P>(arguments)...);
    };
}
template <class Result, class... P>
auto WithOuts(Result (*function)(P...)) {
    return [function](P... arguments, Result& result) { result = function(std::forward<P>(arguments)...); };
}

}
