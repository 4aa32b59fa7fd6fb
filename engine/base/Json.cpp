#include "engine/base/Json.h"

#include <cmath>

#include <nlohmann/json.hpp>

namespace engine {

namespace {

using Library = nlohmann::ordered_json;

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
        return Put(value > INT64_MAX ? Json(static_cast<double>(value)) : Json(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return Put(Json(value)); }
    bool string(string_t& value) override { return Put(Json(std::move(value))); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Json(Json::Members())); }
    bool start_array(std::size_t) override { return Open(Json(Json::List())); }
    bool key(string_t& name) override {
        m_names.back() = std::move(name);
        return true;
    }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& failure) override {
        error = failure.what();
        return false;
    }

private:
    bool Open(Json value) {
        if (m_open.size() >= MaxDepth) {
            error = "nested too deeply";
            return false;
        }
        m_open.push_back(std::move(value));
        m_names.emplace_back();
        return true;
    }
    bool Close() {
        Json value = std::move(m_open.back());
        m_open.pop_back();
        m_names.pop_back();
        return Put(std::move(value));
    }
    bool Put(Json value) {
        if (m_open.empty())
            result = std::move(value);
        else if (m_open.back().IsList())
            m_open.back().Add(std::move(value));
        else
            m_open.back().Set(m_names.back(), std::move(value));
        return true;
    }

    std::vector<Json> m_open;
    std::vector<std::string> m_names;
};

Library ToLibrary(const Json& value) {
    if (value.IsObject()) {
        Library object = Library::object();
        for (const auto& [name, member] : value.Fields())
            object.emplace(name, ToLibrary(member));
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
    return number == std::floor(number) && value == Json(value.Integer()) ? Library(value.Integer()) : Library(number);
}

}

std::optional<Json> Json::Parse(std::string_view text, std::string* error) {
    Builder builder;
    if (Library::sax_parse(text.begin(), text.end(), &builder, Library::input_format_t::json, true, true))
        return std::move(builder.result);
    if (error)
        *error = builder.error;
    return std::nullopt;
}

std::string Json::Dump(int indent) const {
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
    return real && std::abs(*real) < 9.2e18 ? static_cast<std::int64_t>(*real) : fallback;
}

double Json::Number(double fallback) const {
    if (const auto* value = std::get_if<double>(&m_value))
        return *value;
    const auto* whole = std::get_if<std::int64_t>(&m_value);
    return whole ? static_cast<double>(*whole) : fallback;
}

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
    return std::any_of(members.begin(), members.end(), [name](const auto& member) { return member.first == name; });
}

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
