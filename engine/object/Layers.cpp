/*
 * Translates between names and numbers of layers and navigation areas by searching two small
 * tables in order. SetNames replaces a whole table, so the built-in entries vanish, and masks
 * built earlier keep the bits they had.
 */
#include "engine/object/Layers.h"

#include "engine/base/Json.h"

namespace engine {

namespace {

using NameTable = std::vector<std::pair<std::string, int>>;

NameTable& Names() {
    // Made on first use, so a call during static initialisation finds it ready.
    static NameTable names{{"Default", 0}, {"Water", 4}, {"Terrain", 13}, {"Fly", 19}, {"User", 29}};
    return names;
}

NameTable& AreaNames() {
    static NameTable names{{"Walkable", 0}};
    return names;
}

int NumberIn(const NameTable& names, std::string_view name) {
    for (const auto& [known, number] : names) {
        if (known == name)
            return number;
    }
    return -1;
}

}

void Layers::SetNames(std::vector<std::pair<std::string, int>> names) {
    Names() = std::move(names);
}

int Layers::Number(std::string_view name) {
    return NumberIn(Names(), name);
}

std::string Layers::Name(int layer) {
    // Where names share a number, table order decides which one is given.
    for (const auto& [known, number] : Names()) {
        if (number == layer)
            return known;
    }
    return std::to_string(layer);
}

void NavigationAreas::SetNames(std::vector<std::pair<std::string, int>> names) {
    AreaNames() = std::move(names);
}

int NavigationAreas::Number(std::string_view name) {
    return NumberIn(AreaNames(), name);
}

std::vector<std::pair<std::string, int>> ReadNumbers(const Json& names) {
    std::vector<std::pair<std::string, int>> numbers;
    for (const auto& [name, number] : names.Fields())
        numbers.emplace_back(name, static_cast<int>(number.Integer()));
    return numbers;
}

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    // With the built-in table, "Water" and "Terrain" give bits 4 and 13, which is 16 + 8192 =
    // 8208. An unknown name arrives as -1 and adds 0.
    for (const std::string_view name : names)
        mask = mask | Of(Layers::Number(name));
    return mask;
}

}
