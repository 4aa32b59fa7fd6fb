/*
 * Turns JSON text into values and back, and reads and changes those values. Parse has the library
 * send its events to a Builder, which hangs each finished value into the innermost open object or
 * list; Dump goes the other way and copies the value into a library tree that is then written. The
 * readers look for their kind in the variant and otherwise hand out a fallback or an empty static.
 */
#include "engine/base/Json.h"

#include <cmath>
#include <numeric>

#include <nlohmann/json.hpp>

namespace engine {

namespace {

using Library = nlohmann::ordered_json;

// Also bounds the recursion over a parsed value, as in ToLibrary: 256 levels may be open, one more
// ends the parse. Values built with Set and Add have no such limit.
constexpr int MaxDepth = 256;

// Builds our own value while the library reads, so that no second tree is made and hostile nesting ends early.
class Builder : public nlohmann::json_sax<Library> {
public:
    Json result;
    std::string error;

    bool null() override { return Put(Json()); }
    bool boolean(bool value) override { return Put(Json(value)); }
    bool number_integer(number_integer_t value) override { return Put(Json(value)); }
    bool number_unsigned(number_unsigned_t value) override {
        // The constructor casts to a signed 64-bit integer, where anything above INT64_MAX would
        // turn negative; 9223372036854775808 is kept as a double instead.
        return Put(value > INT64_MAX ? Json(static_cast<double>(value)) : Json(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return Put(Json(value)); }
    bool string(string_t& value) override { return Put(Json(std::move(value))); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(true); }
    bool start_array(std::size_t) override { return Open(false); }
    bool key(string_t& name) override {
        // The None is a placeholder that the Put of the member's value overwrites.
        m_open.back().members.emplace_back(std::move(name), Json());
        return true;
    }
    bool end_object() override {
        Json::Members members = std::move(m_open.back().members);
        // The level must be gone before Put, which would otherwise store the object in itself and
        // not in its parent.
        m_open.pop_back();
        Unite(members);
        return Put(Json(std::move(members)));
    }
    bool end_array() override {
        Json::List items = std::move(m_open.back().items);
        m_open.pop_back();
        return Put(Json(std::move(items)));
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& failure) override {
        const std::string_view text = failure.what();
        // Errors are logged, and what was read last can be a secret.
        error = text.substr(0, text.find("; last read"));
        return false;
    }

private:
    // One of the two is filled.
    struct Level {
        bool isObject;
        Json::Members members;
        Json::List items;
    };

    bool Open(bool isObject) {
        if (m_open.size() >= MaxDepth) {
            error = "nested too deeply";
            return false;
        }
        m_open.push_back({isObject, {}, {}});
        return true;
    }
    bool Put(Json value) {
        if (m_open.empty())
            result = std::move(value);
        else if (m_open.back().isObject)
            m_open.back().members.back().second = std::move(value);
        else
            m_open.back().items.push_back(std::move(value));
        return true;
    }
    // Of several members with one name the last counts, at the place of the first.
    static void Unite(Json::Members& members) {
        // Sorting indexes brings equal names together without moving members, and the stable order
        // keeps the earliest first. For a:1, b:2, a:3 byName becomes 0, 2, 1; the 3 moves into
        // member 0, index 2 is dropped, and a:3, b:2 remains.
        std::vector<std::size_t> byName(members.size());
        std::iota(byName.begin(), byName.end(), 0);
        std::ranges::stable_sort(byName,
                                 [&](std::size_t a, std::size_t b) { return members[a].first < members[b].first; });
        std::vector<std::size_t> doubles;
        for (std::size_t first = 0, i = 1; i < byName.size(); ++i) {
            if (members[byName[i]].first != members[byName[first]].first) {
                first = i;
                continue;
            }
            // Later values overwrite earlier ones in turn, so the last stays. Only the value
            // moves, since the names are still compared.
            members[byName[first]].second = std::move(members[byName[i]].second);
            doubles.push_back(byName[i]);
        }
        if (doubles.empty())
            return;
        // They were found in order of name, but the loop below passes them by position with a
        // single cursor.
        std::ranges::sort(doubles);
        Json::Members united;
        for (std::size_t i = 0, next = 0; i < members.size(); ++i) {
            if (next < doubles.size() && doubles[next] == i)
                ++next;
            else
                united.push_back(std::move(members[i]));
        }
        members = std::move(united);
    }

    std::vector<Level> m_open;
};

Library ToLibrary(const Json& value) {
    if (value.IsObject()) {
        Library object = Library::object();
        // Its own way of adding one looks at all others first.
        auto& members = object.get_ref<Library::object_t&>();
        // Appending skips the check for equal names; Builder and Set see to it that there are
        // none.
        for (const auto& [name, member] : value.Fields())
            members.emplace_back(name, ToLibrary(member));
        return object;
    }
    if (value.IsList()) {
        Library list = Library::array();
        for (const Json& item : value.Items())
            list.push_back(ToLibrary(item));
        return list;
    }
    if (value.IsText())
        return value.Text();
    if (value.IsNone())
        return nullptr;
    if (!value.IsNumber())
        return value.Bool();
    const double number = value.Number();
    // Comparing with Json(value.Integer()) also compares the kind held: an integer 3 is written as
    // 3, a double 3.0 as 3.0. Large integers go out exactly, not by way of the rounded `number`.
    return number == std::floor(number) && value == Json(value.Integer()) ? Library(value.Integer()) : Library(number);
}

}

std::optional<Json> Json::Parse(std::string_view text, std::string* error) {
    Builder builder;
    // The last two flags refuse text after the value and skip comments. `error` is written on
    // failure only.
    if (Library::sax_parse(text.begin(), text.end(), &builder, Library::input_format_t::json, true, true))
        return std::move(builder.result);
    if (error)
        *error = builder.error;
    return std::nullopt;
}

std::string Json::Dump(int indent) const {
    // Bytes that aren't valid UTF-8 become the replacement character; the library's default
    // handler would throw.
    return ToLibrary(*this).dump(indent, ' ', false, Library::error_handler_t::replace);
}

bool Json::Bool(bool fallback) const {
    const bool* value = std::get_if<bool>(&m_value);
    return value ? *value : fallback;
}

std::int64_t Json::Integer(std::int64_t fallback) const {
    if (const auto* value = std::get_if<std::int64_t>(&m_value))
        return *value;
    const auto* real = std::get_if<double>(&m_value);
    // Cuts towards zero, so -2.9 gives -2. The limit lies just below 2^63, as casting a double out
    // of range is undefined; NaN fails the comparison and gives the fallback too.
    return real && std::abs(*real) < 9.2e18 ? static_cast<std::int64_t>(*real) : fallback;
}

double Json::Number(double fallback) const {
    if (const auto* value = std::get_if<double>(&m_value))
        return *value;
    const auto* whole = std::get_if<std::int64_t>(&m_value);
    return whole ? static_cast<double>(*whole) : fallback;
}

// May return `fallback` itself, so the reference must not outlive a temporary that is passed here.
const std::string& Json::Text(const std::string& fallback) const {
    const auto* value = std::get_if<std::string>(&m_value);
    return value ? *value : fallback;
}

const Json::List& Json::Items() const {
    static const List none;
    const auto* value = std::get_if<List>(&m_value);
    return value ? *value : none;
}

const Json::Members& Json::Fields() const {
    static const Members none;
    const auto* value = std::get_if<Members>(&m_value);
    return value ? *value : none;
}

std::size_t Json::Size() const {
    return IsObject() ? Fields().size() : Items().size();
}

bool Json::Has(std::string_view name) const {
    const Members& members = Fields();
    return std::ranges::any_of(members, [name](const auto& member) { return member.first == name; });
}

// A missing member and one that is None look alike here; Has tells them apart.
const Json& Json::operator[](std::string_view name) const {
    static const Json none;
    for (const auto& [key, value] : Fields()) {
        if (key == name)
            return value;
    }
    return none;
}

const Json& Json::Item(std::size_t index) const {
    static const Json none;
    const List& items = Items();
    // A negative index arrives as a huge unsigned one and so gives none.
    return index < items.size() ? items[index] : none;
}

Json& Json::Set(std::string_view name, Json value) {
    if (!IsObject())
        m_value = Members();
    auto& members = std::get<Members>(m_value);
    for (auto& [key, old] : members) {
        if (key == name) {
            old = std::move(value);
            return *this;
        }
    }
    members.emplace_back(std::string(name), std::move(value));
    return *this;
}

Json& Json::Add(Json value) {
    if (!IsList())
        m_value = List();
    std::get<List>(m_value).push_back(std::move(value));
    return *this;
}

const std::string& Json::EmptyText() {
    static const std::string empty;
    return empty;
}

}
