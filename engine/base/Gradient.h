#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Json.h"

namespace engine {

// Colours over time, evenly mixed between the keys. Written as [[time, red, green, blue, alpha], ...].
class Gradient {
public:
    struct Key {
        float time = 0;
        Colour colour;

        friend bool operator==(const Key&, const Key&) = default;
    };

    Gradient() = default;
    explicit Gradient(std::vector<Key> keys);

    // White without keys.
    Colour At(float time) const;
    const std::vector<Key>& Keys() const { return m_keys; }

    bool Read(const Json& json);
    Json Write() const;
    static std::string What() { return "colours, [[time, red, green, blue, alpha], ...]"; }

    friend bool operator==(const Gradient&, const Gradient&) = default;

private:
    std::vector<Key> m_keys;
};

}
