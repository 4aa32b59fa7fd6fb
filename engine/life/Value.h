#pragma once

#include "engine/base/Format.h"
#include "engine/life/Ref.h"

namespace engine {

class Value;
using ValueList = std::vector<Value>;

// A value whose kind shows only at run time: an event's argument, the filling of a text, an entry of a script's array.
//
//     ValueList arguments{entityId, "idle", Ref(lamp), FxSetting()};
//     arguments[0].To<int>();
class Value {
public:
    // What is no number, text, list or mortal thing: a vector, a record.
    struct Record {
        std::shared_ptr<void> object;
        const std::type_info* type;
    };
    using Content =
        std::variant<std::monostate, bool, std::int64_t, double, std::string, ValueList, Ref<Mortal>, Record>;

    Value() = default;
    Value(std::nullptr_t) {}
    Value(bool value) : m_content(value) {}
    Value(const char* text);
    Value(std::string_view text) : m_content(std::string(text)) {}
    Value(std::string text) : m_content(std::move(text)) {}
    Value(ValueList values) : m_content(std::move(values)) {}
    template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) Value(T value) : m_content(static_cast<std::int64_t>(value)) {}
    template <std::floating_point T>
    Value(T value) : m_content(static_cast<double>(value)) {}
    template <class T>
    Value(const Ref<T>& thing) : Value(thing.template As<Mortal>()) {}
    Value(const Ref<Mortal>& thing);
    template <class T>
    Value(std::shared_ptr<T> record) : Value(Record{std::move(record), &typeid(T)}) {}
    template <class T>
    requires std::is_class_v<T> Value(T record) : Value(std::make_shared<T>(std::move(record))) {}
    Value(Record record);

    bool IsNone() const { return m_content.index() == 0; }
    // As a T; T's default when the value is of another kind. Numbers turn into one another.
    template <class T>
    T To() const;
    // As a message shows it; none is empty.
    std::string Text() const;
    const Content& Get() const { return m_content; }

private:
    template <class T>
    T Held() const {
        const T* held = std::get_if<T>(&m_content);
        return held ? *held : T();
    }
    template <class T>
    void Give(std::shared_ptr<T>& record) const {
        const auto* held = std::get_if<Record>(&m_content);
        if (held && *held->type == typeid(T))
            record = std::static_pointer_cast<T>(held->object);
    }
    template <class T>
    void Give(Ref<T>& thing) const {
        thing = Held<Ref<Mortal>>().template As<T>();
    }
    template <class T>
    void Give(T& record) const {
        if (const auto shared = To<std::shared_ptr<T>>())
            record = *shared;
    }

    Content m_content;
};

// "{0} killed {1}", filled with the values of a list.
std::string Format(std::string_view pattern, const ValueList& values);

// Toward zero. The nearest that fits for a number too large, 0 for none.
std::int64_t WholeNumber(double number);

template <class T>
T Value::To() const {
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string> || std::is_same_v<T, ValueList>) {
        return Held<T>();
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
        const auto* number = std::get_if<double>(&m_content);
        if constexpr (std::is_floating_point_v<T>)
            return static_cast<T>(number ? *number : static_cast<double>(Held<std::int64_t>()));
        else
            return static_cast<T>(number ? WholeNumber(*number) : Held<std::int64_t>());
    } else {
        T result{};
        Give(result);
        return result;
    }
}

}
