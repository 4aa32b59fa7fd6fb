#include "engine/object/Layers.h"

namespace engine {

namespace {

std::vector<std::pair<std::string, int>>& Names() {
    static std::vector<std::pair<std::string, int>> names{
        {"Default", 0}, {"Water", 4}, {"Terrain", 13}, {"Fly", 19}, {"User", 29}};
    return names;
}

}

void Layers::SetNames(std::vector<std::pair<std::string, int>> names) {
    Names() = std::move(names);
}

int Layers::Number(std::string_view name) {
    for (const auto& [known, number] : Names()) {
        if (known == name)
            return number;
    }
    return -1;
}

std::string Layers::Name(int layer) {
    for (const auto& [known, number] : Names()) {
        if (number == layer)
            return known;
    }
    return std::to_string(layer);
}

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (const std::string_view name : names)
        mask = mask | Of(Layers::Number(name));
    return mask;
}

}
