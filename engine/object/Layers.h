#pragma once

namespace engine {

class Json;

// The 32 layers and their names. The names come from a table of the project, so that content and code agree.
class Layers {
public:
    // One name a layer number; several names may share a number, since some never meet.
    static void SetNames(std::vector<std::pair<std::string, int>> names);
    // -1 when no layer has the name.
    static int Number(std::string_view name);
    // The first name of the number, or its digits.
    static std::string Name(int layer);
};

// The areas that navigation meshes are divided into, and their names, from a table of the project too.
class NavigationAreas {
public:
    static void SetNames(std::vector<std::pair<std::string, int>> names);
    // -1 when no area has the name.
    static int Number(std::string_view name);
};

// Such a table out of content: {"Default": 0, "Water": 4}.
std::vector<std::pair<std::string, int>> ReadNumbers(const Json& names);

struct LayerMask {
    std::uint32_t bits = 0;

    static LayerMask All() { return {~0u}; }
    static LayerMask Of(int layer) { return {layer >= 0 && layer < 32 ? 1u << layer : 0u}; }
    // Unknown names add nothing.
    static LayerMask Of(std::initializer_list<std::string_view> names);

    bool Has(int layer) const { return (bits >> (layer & 31) & 1) != 0; }
    friend LayerMask operator|(LayerMask a, LayerMask b) { return {a.bits | b.bits}; }
    friend bool operator==(LayerMask, LayerMask) = default;
};

}
