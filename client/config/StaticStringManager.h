#pragma once

namespace Ombrin::Common {

// Display texts by table, an EStaticStringType, and key. A missing text shows its key, a missing table nothing.
class StaticStringManager {
public:
    static std::string GetStaticString(std::int32_t type, std::string_view key);
};

}
