#pragma once

#include <concepts>
#include <type_traits>

namespace engine {

template <class T>
class Setting;

// One value of a pattern, whatever its kind.
class FormatValue {
public:
    FormatValue(bool value) : m_value(value) {}
    template <std::signed_integral T>
    FormatValue(T value) : m_value(static_cast<std::int64_t>(value)) {}
    template <std::unsigned_integral T>
    FormatValue(T value) : m_value(static_cast<std::uint64_t>(value)) {}
    FormatValue(float value) : m_value(value) {}
    FormatValue(double value) : m_value(value) {}
    FormatValue(const char* value) : m_value(std::string_view(value ? value : "")) {}
    FormatValue(std::string_view value) : m_value(value) {}
    FormatValue(const std::string& value) : m_value(std::string_view(value)) {}
    template <class T>
    requires std::is_enum_v<T> FormatValue(T value) : m_value(static_cast<std::int64_t>(value)) {}
    template <class T>
    FormatValue(const Setting<T>& setting) : FormatValue(static_cast<const T&>(setting)) {}

    // Formats: none or "G"; "D3" and "000" pad with zeros; "X", "x", "X2" and "X02" are hexadecimal; "F1", "0.0" and
    // "0.##" fix the decimals, halves away from zero; "N0" groups thousands.
    std::string Text(std::string_view format = {}) const;

private:
    std::variant<bool, std::int64_t, std::uint64_t, float, double, std::string_view> m_value;
};

// Fills "{0}" and "{0:F1}" with the values by number; "{{" and "}}" stand for one brace. A number that no value has
// leaves nothing, and a brace that is no placeholder stays as it is: texts come from translators and servers.
std::string FormatValues(std::string_view pattern, const FormatValue* values, std::size_t count);

template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) {
        return FormatValues(pattern, nullptr, 0);
    } else {
        const FormatValue values[] = {FormatValue(args)...};
        return FormatValues(pattern, values, sizeof...(Args));
    }
}

}
