/*
 * Turns values of run-time kind into text and fills patterns with them. Text() visits the content
 * with an overload for its kind, and a list calls Text() again for its entries. A null pointer, an
 * absent thing or a record without an object leaves the content at none.
 */
#include "engine/life/Value.h"

#include <cmath>
#include <limits>

#include "engine/base/Text.h"

namespace engine {

namespace {

struct TextOf {
    std::string operator()(std::monostate) const { return {}; }
    std::string operator()(const std::string& text) const { return text; }
    std::string operator()(const ValueList& values) const {
        std::vector<std::string> texts;
        for (const Value& value : values)
            texts.push_back(value.Text());
        return "{" + Join(texts, ", ") + "}";
    }
    std::string operator()(const Ref<Mortal>& thing) const { return thing ? thing->Describe() : std::string(); }
    std::string operator()(const Value::Record& record) const { return ReadableTypeName(*record.type); }
    std::string operator()(auto plain) const { return FormatValue(plain).Text(); }
};

}

Value::Value(const char* text) {
    if (text)
        m_content = std::string(text);
}

Value::Value(const Ref<Mortal>& thing) {
    if (thing)
        m_content = thing;
}

Value::Value(Record record) {
    if (record.object)
        m_content = std::move(record);
}

std::string Value::Text() const {
    return std::visit(TextOf(), m_content);
}

std::string Format(std::string_view pattern, const ValueList& values) {
    // Numbers go in as numbers, so that "{0:F1}" works; all else as its text.
    std::vector<std::string> texts(values.size());
    // `texts` has its full size before the loop, so no string in it moves while the fillings are
    // built from them.
    std::vector<FormatValue> fillings;
    for (std::size_t i = 0; i < values.size(); ++i) {
        if (const auto* whole = std::get_if<std::int64_t>(&values[i].Get()))
            fillings.emplace_back(*whole);
        else if (const auto* number = std::get_if<double>(&values[i].Get()))
            fillings.emplace_back(*number);
        else
            fillings.emplace_back(texts[i] = values[i].Text());
    }
    return FormatValues(pattern, fillings.data(), fillings.size());
}

std::int64_t WholeNumber(double number) {
    // This is 2^63, one more than the largest std::int64_t and exact as a double. Casting a number
    // outside the range is undefined, so both ends are cut off first; NaN fails both comparisons
    // and is caught at the end. 1e19 gives the maximum, -2.7 gives -2.
    constexpr double limit = 9223372036854775808.0;
    if (number >= limit)
        return std::numeric_limits<std::int64_t>::max();
    if (number <= -limit)
        return std::numeric_limits<std::int64_t>::min();
    return std::isnan(number) ? 0 : static_cast<std::int64_t>(number);
}

}
