/*
 * Reads a range from JSON, a single number or a list of exactly two, and writes one number when
 * both ends are equal.
 */
#include "engine/base/Between.h"

namespace engine {

bool Between::Read(const Json& json) {
    if (json.IsNumber()) {
        from = to = static_cast<float>(json.Number());
        return true;
    }
    if (!json.IsList() || json.Size() != 2)
        return false;
    from = static_cast<float>(json[0].Number());
    to = static_cast<float>(json[1].Number());
    return json[0].IsNumber() && json[1].IsNumber();
}

Json Between::Write() const {
    return from == to ? Json(from) : Json(Json::List{from, to});
}

}
