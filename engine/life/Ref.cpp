/*
 * Turns the use of an absent reference into an exception whose text tells an empty reference from
 * a destroyed target.
 */
#include "engine/life/Ref.h"

#include "engine/base/Text.h"

namespace engine {

void detail::ThrowAbsent(const LifeMark* life, const std::type_info& wanted) {
    const std::string type = ReadableTypeName(wanted);
    if (!life)
        throw std::runtime_error("used an empty reference to " + type);
    throw std::runtime_error("used a destroyed " + type + (life->epitaph.empty() ? "" : " (" + life->epitaph + ")"));
}

}
