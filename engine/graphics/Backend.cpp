/*
 * Finds a shader value for a drawing: the first block that has it wins, an empty texture reference
 * counts as missing, and the shader's defaults come last.
 */
#include "engine/graphics/Backend.h"

namespace engine {

namespace {

bool IsThere(const PropertyValue* value) {
    if (!value)
        return false;
    const auto* const texture = std::get_if<Ref<Texture>>(value);
    return !texture || *texture != nullptr;
}

}

const PropertyValue* DrawCall::Find(Property name) const {
    for (const PropertyBlock* const block : values) {
        if (const PropertyValue* const value = block->Find(name); IsThere(value))
            return value;
    }
    return shader.Defaults().Find(name);
}

}
