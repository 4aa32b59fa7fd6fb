/*
 * Splits a text at its colons into a name and two numbers.
 */
#include "client/ui/game/prompts/EffectText.h"

#include "engine/base/Text.h"

namespace Ombrin {

EffectText EffectText::Parse(std::string_view text) {
    const std::vector<std::string_view> parts = engine::Split(text, ':');
    const auto number = [&parts](std::size_t index) {
        // For "spark:304" index 2 has no part, so the depth is 0.
        return index < parts.size() ? engine::ParseInteger32(parts[index]).value_or(0) : 0;
    };
    return {std::string(parts.front()), number(1), number(2)};
}

}
