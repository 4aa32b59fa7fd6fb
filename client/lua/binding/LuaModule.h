#pragma once

#include "client/lua/binding/LuaCallable.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// A value that is computed when a script reads it, and set by a function when it writes it.
template <class Get, class Set = std::nullptr_t>
struct LuaProperty {
    Get get;
    Set set;

    explicit LuaProperty(Get getter, Set setter = {}) : get(getter), set(setter) {}
};

// One name that scripts see in a module or on the objects of a class.
//
//     {"StartTimer", &TimerManager::StartTimer}              a method, called with a colon
//     {"GetServerTime", [] { return ServerSeconds(); }}      a function, called with a dot
//     {"ShowGuide", &ShowGuide, {true, false, 1}}            the defaults of the last arguments
//     {"Interval", &TimerManager::interval}                  a field of the object, written unless it is const
//     {"UserId", &AppConst::UserId}                          a variable of the class, likewise
//     {"DataPath", LuaProperty(&DataPath)}                   a computed value, of the object when it takes one
//     {"AppName", "Voltis"}                                  a constant
//     {"__tostring", &LoginManager::Describe}                a metamethod of the objects
//
// Functions of the same name are overloads: the number of arguments chooses, then their kinds in the order of the rows.
struct LuaRow {
    std::string name;
    LuaCallable call;
    // A value's row: `call` reads it, `set` writes it.
    bool isValue = false;
    LuaCallable set;

    template <class T>
    LuaRow(const char* rowName, T member);
    template <class F>
    LuaRow(const char* rowName, F function, engine::ValueList defaults)
        : LuaRow(rowName, LuaCallable::Of(std::move(function)), std::move(defaults)) {}
    LuaRow(const char* rowName, LuaCallable function, engine::ValueList defaults);
};
using LuaRows = std::vector<LuaRow>;

namespace detail {

template <class T>
concept LuaFunctionLike =
    std::is_member_function_pointer_v<T> || std::is_function_v<std::remove_pointer_t<T>> || requires {
    &T::operator();
};

template <class Get, class Set>
void BindValue(LuaRow& row, LuaProperty<Get, Set> property) {
    row.call = LuaCallable::Of(std::move(property.get));
    if constexpr (!std::is_same_v<Set, std::nullptr_t>)
        row.set = LuaCallable::Of(std::move(property.set));
}
template <class V, class C>
void BindValue(LuaRow& row, V C::*field) {
    row.call = LuaCallable::Of([field](C& object) -> const V& { return object.*field; });
    if constexpr (!std::is_const_v<V>)
        row.set = LuaCallable::Of([field](C& object, const V& value) { object.*field = value; });
}
template <class V>
void BindValue(LuaRow& row, V* variable) {
    if constexpr (std::is_same_v<V, const char>) {
        row.call = LuaCallable::Of([variable] { return variable; });
    } else {
        row.call = LuaCallable::Of([variable]() -> const V& { return *variable; });
        if constexpr (!std::is_const_v<V>)
            row.set = LuaCallable::Of([variable](const V& value) { *variable = value; });
    }
}
template <class V>
void BindValue(LuaRow& row, engine::Setting<V>* setting) {
    row.call = LuaCallable::Of([setting] { return setting->Get(); });
    row.set = LuaCallable::Of([setting](const V& value) { *setting = value; });
}
template <class V>
void BindValue(LuaRow& row, V constant) {
    row.call = LuaCallable::Of([constant] { return constant; });
}

template <auto Find, class R, class F, class... Keys, class Thing, class... Args>
auto Lookup(F, std::tuple<Keys...>*, std::tuple<Thing, Args...>*) {
    static_assert(std::is_empty_v<F>, "a rule holds nothing");
    return [](Keys... keys, Args... args) -> R {
        if (const auto thing = Find(keys...))
            return F()(*thing, std::forward<Args>(args)...);
        return R();
    };
}

}

struct LuaContext;

// A table of names in the scripts' world: the global one, a module, or a class.
class LuaModule {
public:
    // The global names.
    explicit LuaModule(LuaContext& context);

    // The module of that name in this one, made when it is missing.
    LuaModule Module(std::string_view name);
    void Add(const LuaRows& rows);
    // A class whose objects scripts can hold; one that has none is a module with rows. The functions are found on the
    // class, with a dot, and on its objects. More rows for the same class may follow.
    template <class T>
    LuaModule Class(std::string_view name, LuaRows rows = {});

private:
    void BindObjects(const std::type_info& type, bool (*isOne)(const engine::Mortal*),
                     bool (*areEqual)(const void*, const void*));

    LuaContext* m_context;
    // "Voltis.Core", and the table's place in the registry.
    std::string m_name;
    int m_table;
};

// Makes a function of an id out of a rule about a thing. Without the thing nothing happens, and a getter gives its
// default.
//
//     template <class F> auto OnCharacter(F rule) { return LuaLookup<&FindCharacter>(rule); }
//     {"SetSwim", OnCharacter([](CharacterEntity& entity, bool isOn) { entity.SetSwim(isOn); })}
template <auto Find, class F>
auto LuaLookup(F rule) {
    using FindSignature = detail::Signature<decltype(Find)>;
    using RuleSignature = detail::Signature<F>;
    return detail::Lookup<Find, typename RuleSignature::Result>(rule, typename FindSignature::Arguments(),
                                                                typename RuleSignature::Arguments());
}

template <class T>
LuaRow::LuaRow(const char* rowName, T member) : name(rowName) {
    if constexpr (detail::LuaFunctionLike<T>) {
        call = LuaCallable::Of(std::move(member));
    } else {
        isValue = true;
        detail::BindValue(*this, std::move(member));
    }
}

template <class T>
LuaModule LuaModule::Class(std::string_view name, LuaRows rows) {
    LuaModule made = Module(name);
    bool (*isOne)(const engine::Mortal*) = nullptr;
    bool (*areEqual)(const void*, const void*) = nullptr;
    if constexpr (std::is_base_of_v<engine::Mortal, T>)
        isOne = [](const engine::Mortal* thing) { return dynamic_cast<const T*>(thing) != nullptr; };
    else if constexpr (std::equality_comparable<T>)
        areEqual = [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); };
    made.BindObjects(typeid(T), isOne, areEqual);
    // Functions that take the object first are methods too.
    for (LuaRow& row : rows)
        row.call.isMethod |= !row.isValue && row.call.firstObject && *row.call.firstObject == typeid(T);
    made.Add(rows);
    return made;
}

}
