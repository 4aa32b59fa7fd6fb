/*
 * Fills patterns with values and turns each value into text by its format. `FormatValues` walks
 * the pattern once and calls `Text` for each placeholder, which sends numbers on to `NumberText`.
 * That tries the integer formats first and then those with decimals, which build on
 * `FixedDecimals`. A format that nothing matches gives the plain number instead of an error.
 */
#include "engine/base/Format.h"

#include <charconv>
#include <cmath>

#include <fmt/format.h>

namespace engine {

namespace {

bool IsZeros(std::string_view text) {
    return !text.empty() && text.find_first_not_of('0') == std::string_view::npos;
}

// `from_chars` leaves `width` alone when no number follows, so "D" gets the fallback and "X02"
// gives 2. The clamp keeps a pattern from asking for endless padding.
int WidthAfterLetter(std::string_view format, int fallback) {
    int width = fallback;
    std::from_chars(format.data() + 1, format.data() + format.size(), width);
    return std::clamp(width, 0, 60);
}

std::string GroupThousands(std::string number) {
    const auto point = std::min(number.find('.'), number.size());
    const std::size_t first = number.front() == '-' ? 1 : 0;
    // Goes from the point to the left, so the places still to come do not shift: "-1234567.5"
    // becomes "-1234,567.5" and then "-1,234,567.5".
    for (std::size_t at = point; at > first + 3; at -= 3)
        number.insert(at - 3, ",");
    return number;
}

std::string FixedDecimals(double value, int decimals) {
    // Scaling first rounds a half away from zero, as people expect of 0.125 with two decimals.
    const double scale = std::pow(10.0, decimals);
    // 0.125 with two decimals becomes 12.5, then 13, then "0.13". If the scaled value is not
    // finite, the value is written plainly.
    const double scaled = std::round(value * scale);
    std::string text =
        std::isfinite(scaled) ? fmt::format("{:.{}f}", scaled / scale, decimals) : fmt::format("{}", value);
    // -0.001 with two decimals would read "-0.00"; the sign is dropped.
    const bool isNegativeZero = text.front() == '-' && text.find_first_not_of("-0.") == std::string::npos;
    return isNegativeZero ? text.substr(1) : text;
}

// "0.0#": digits that are always there are 0, digits that are there when needed are #.
std::string PictureDecimals(double value, std::string_view picture) {
    const auto point = picture.find('.');
    const std::string_view decimals = point == std::string_view::npos ? std::string_view() : picture.substr(point + 1);
    std::string text = FixedDecimals(value, static_cast<int>(decimals.size()));
    // Counts the decimals from the first "#" on. With "0.0#" that is one, so 2.50 becomes "2.5"
    // while 2.00 keeps "2.0".
    std::size_t optional = decimals.size() - std::min(decimals.find('#'), decimals.size());
    while (optional-- > 0 && text.back() == '0')
        text.pop_back();
    // With "0.##", 3 has lost both zeros and stands as "3." here.
    if (text.back() == '.')
        text.pop_back();
    const std::size_t whole = std::min(text.find('.'), text.size());
    const std::size_t wanted = point == std::string_view::npos ? picture.size() : point;
    const std::size_t sign = text.front() == '-' ? 1 : 0;
    // Zeros go behind the sign: "00.0" makes 5 into "05.0" and -5 into "-05.0".
    if (whole - sign < wanted)
        text.insert(sign, wanted - (whole - sign), '0');
    return text;
}

template <class T>
std::string NumberText(T value, std::string_view format) {
    if (format.empty() || format[0] == 'G' || format[0] == 'g')
        return fmt::format("{}", value);
    if constexpr (std::is_integral_v<T>) {
        // Negative numbers show their bits: -1 has sixteen F, as signed values are held in 64
        // bits.
        if (format[0] == 'X')
            return fmt::format("{:0{}X}", static_cast<std::make_unsigned_t<T>>(value), WidthAfterLetter(format, 1));
        if (format[0] == 'x')
            return fmt::format("{:0{}x}", static_cast<std::make_unsigned_t<T>>(value), WidthAfterLetter(format, 1));
        // The width of fmt includes the sign, so a negative number gets one more: -5 with "D3" is
        // "-005".
        if (format[0] == 'D' || format[0] == 'd')
            return fmt::format("{:0{}d}", value, WidthAfterLetter(format, 1) + (value < T(0) ? 1 : 0));
        if (IsZeros(format))
            return fmt::format("{:0{}d}", value, format.size() + (value < T(0) ? 1 : 0));
    }
    const double number = static_cast<double>(value);
    if (format[0] == 'F' || format[0] == 'f')
        return FixedDecimals(number, WidthAfterLetter(format, 2));
    if (format[0] == 'N' || format[0] == 'n')
        return GroupThousands(FixedDecimals(number, WidthAfterLetter(format, 2)));
    if (format.find_first_not_of("0#.") == std::string_view::npos)
        return PictureDecimals(number, format);
    return fmt::format("{}", value);
}

}

// Truth values and texts ignore the format.
std::string FormatValue::Text(std::string_view format) const {
    return std::visit(
        [format](const auto& value) -> std::string {
            using T = std::decay_t<decltype(value)>;
            if constexpr (std::is_same_v<T, bool>)
                return value ? "True" : "False";
            else if constexpr (std::is_same_v<T, std::string_view>)
                return std::string(value);
            else
                return NumberText(value, format);
        },
        m_value);
}

std::string FormatValues(std::string_view pattern, const FormatValue* values, std::size_t count) {
    std::string text;
    text.reserve(pattern.size() + count * 8);
    for (std::size_t at = 0; at < pattern.size();) {
        const char sign = pattern[at];
        // Doubled braces come before placeholders, so "{{0}}" gives "{0}".
        if ((sign == '{' || sign == '}') && at + 1 < pattern.size() && pattern[at + 1] == sign) {
            text.push_back(sign);
            at += 2;
            continue;
        }
        // Any other character leaves `end` at `npos`, fails as a placeholder and is copied below.
        const std::size_t end = sign == '{' ? pattern.find('}', at) : std::string_view::npos;
        std::size_t number = 0;
        const char* const first = pattern.data() + at + 1;
        const auto parsed = end == std::string_view::npos ? std::from_chars_result{first, std::errc::invalid_argument}
                                                          : std::from_chars(first, pattern.data() + end, number);
        // The number must reach the closing brace or a colon, so "{}", "{name}" and "{0 }" stay as
        // text.
        const bool isPlaceholder =
            parsed.ec == std::errc() && (parsed.ptr == pattern.data() + end || *parsed.ptr == ':');
        if (!isPlaceholder) {
            text.push_back(sign);
            ++at;
            continue;
        }
        std::string_view format(parsed.ptr, static_cast<std::size_t>(pattern.data() + end - parsed.ptr));
        // Drops the colon, so ":F1" becomes "F1".
        if (!format.empty())
            format.remove_prefix(1);
        if (number < count)
            text += values[number].Text(format);
        // Goes on behind the placeholder in the pattern; braces within an inserted value are not
        // looked at.
        at = end + 1;
    }
    return text;
}

}
