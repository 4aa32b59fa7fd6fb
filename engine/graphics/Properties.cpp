/*
 * Gives each name of a shader value a number on first use, and keeps blocks of values sorted by
 * those numbers. Find and Put share one binary search, which needs that order to hold. A block
 * that changes draws its version from one counter for all blocks, so that a version can stand for
 * contents.
 */
#include "engine/graphics/Properties.h"

#include "engine/graphics/Texture.h"

namespace engine {

namespace {

struct NameTable {
    std::map<std::string, int, std::less<>> numbers;
    // Points at the keys of the map, whose nodes stay in place as it grows; entries must not be
    // erased.
    std::vector<const std::string*> names;
};

NameTable& KnownNames() {
    static NameTable table;
    return table;
}

auto Place(auto& values, Property name) {
    return std::lower_bound(values.begin(), values.end(), name,
                            [](const auto& value, Property wanted) { return value.first < wanted; });
}

}

Property::Property(std::string_view name) {
    NameTable& table = KnownNames();
    const auto known = table.numbers.find(name);
    if (known != table.numbers.end()) {
        m_number = known->second;
        return;
    }
    m_number = static_cast<int>(table.names.size());
    table.names.push_back(&table.numbers.emplace(name, m_number).first->first);
}

const std::string& Property::Name() const {
    return *KnownNames().names[static_cast<std::size_t>(m_number)];
}

void PropertyBlock::Touch() {
    static std::uint64_t lastVersion = 0;
    m_version = ++lastVersion;
}

// An equal value returns before Touch, so setting it again keeps the version.
void PropertyBlock::Put(Property name, PropertyValue value) {
    const auto place = Place(m_values, name);
    if (place == m_values.end() || place->first != name)
        m_values.emplace(place, name, std::move(value));
    else if (place->second == value)
        return;
    else
        place->second = std::move(value);
    Touch();
}

void PropertyBlock::Clear() {
    m_values.clear();
    // Empty blocks share version 0, which Touch does not hand out: it starts at 1.
    m_version = 0;
}

const PropertyValue* PropertyBlock::Find(Property name) const {
    const auto place = Place(m_values, name);
    return place != m_values.end() && place->first == name ? &place->second : nullptr;
}

}
