#include "client/ui/game/prompts/EffectText.h"

#include "engine/base/Text.h"

namespace Ombrin {

EffectText EffectText::Parse(std::string_view text) {
    const std::vector<std::string_view> parts = engine::Split(text, ':');
    const auto number = [&parts](std::size_t index) {
        const auto value = index < parts.size() ? engine::ParseInteger(parts[index]) : std::nullopt;
        return value && std::in_range<int>(*value) ? static_cast<int>(*value) : 0;
    };
    return {std::string(parts.front()), number(1), number(2)};
}

}
