#pragma once

#include <concepts>

namespace engine {

// A JSON value that keeps the order of its members. Reading what is not there, or is of another kind, gives the
// fallback or the shared "none" value, so that content with gaps can be read without a test at every step.
class Json {
public:
    using List = std::vector<Json>;
    using Members = std::vector<std::pair<std::string, Json>>;

    Json() = default;
    Json(bool value) : m_value(value) {}
    template <std::integral T>
    Json(T value) : m_value(static_cast<std::int64_t>(value)) {}
    template <std::floating_point T>
    Json(T value) : m_value(static_cast<double>(value)) {}
    Json(std::string value) : m_value(std::move(value)) {}
    Json(std::string_view value) : m_value(std::string(value)) {}
    Json(const char* value) : m_value(std::string(value)) {}
    Json(List items) : m_value(std::move(items)) {}
    Json(Members members) : m_value(std::move(members)) {}

    // None, with the reason in `error`, when the text is no JSON. A byte-order mark and comments are allowed.
    static std::optional<Json> Parse(std::string_view text, std::string* error = nullptr);
    // Compact without an indent, else one member a line.
    std::string Dump(int indent = -1) const;

    bool IsNone() const { return std::holds_alternative<std::monostate>(m_value); }
    bool IsNumber() const { return Is<std::int64_t>() || Is<double>(); }
    bool IsText() const { return Is<std::string>(); }
    bool IsList() const { return Is<List>(); }
    bool IsObject() const { return Is<Members>(); }

    bool Bool(bool fallback = false) const;
    std::int64_t Integer(std::int64_t fallback = 0) const;
    double Number(double fallback = 0) const;
    const std::string& Text(const std::string& fallback = EmptyText()) const;

    const List& Items() const;
    const Members& Fields() const;
    std::size_t Size() const;

    bool Has(std::string_view name) const;
    const Json& operator[](std::string_view name) const;
    const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    template <std::integral T>
    const Json& operator[](T index) const {
        return Item(static_cast<std::size_t>(index));
    }

    // Turn the value into an object or a list when it is neither.
    Json& Set(std::string_view name, Json value);
    Json& Add(Json value);

    friend bool operator==(const Json&, const Json&) = default;

private:
    template <class T>
    bool Is() const {
        return std::holds_alternative<T>(m_value);
    }
    const Json& Item(std::size_t index) const;
    static const std::string& EmptyText();

    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> m_value;
};

}
