#pragma once

#include "engine/base/Random.h"

namespace Vortak {

// Gives each of its things once before any of them comes again.
template <class T>
struct ShuffleBag {
    std::vector<T> things;
    // Those before it have been drawn.
    std::size_t next = 0;

    void Restart() { next = 0; }
    // Nothing out of an empty one.
    std::optional<T> Draw() {
        if (things.empty())
            return {};
        const auto drawn = static_cast<std::size_t>(
            engine::Random::Range(static_cast<int>(next), static_cast<int>(things.size())));
        std::swap(things[next], things[drawn]);
        const T thing = things[next];
        next = (next + 1) % things.size();
        return thing;
    }
};

}
