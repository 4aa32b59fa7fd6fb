#pragma once

#include "engine/base/Json.h"

namespace Ombrin {

// A value as peers mean it who write numbers as texts, or the other way round. Nothing for a missing one.
inline std::string TextOf(const engine::Json& value) {
    return value.IsText() || value.IsNone() ? value.Text() : value.Dump();
}

// None for a text that is no object.
inline std::optional<engine::Json> ParseObject(const std::string& text) {
    std::string ignored;
    std::optional<engine::Json> json = engine::Json::Parse(text, &ignored);
    return json && json->IsObject() ? json : std::nullopt;
}

}
