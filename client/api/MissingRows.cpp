#include "client/api/ApiTables.h"
#include "engine/base/Text.h"

namespace Ombrin {

namespace {

// Functions of a module or class, with blanks between them.
struct MissingNames {
    const char* owner;
    const char* functions;
};

// By subject. Whoever builds one takes its lines out of here.
constexpr MissingNames Missing[] = {
    // The screen.
    {"Voltis.CallCorvaneFromLua", "GetScreenOrientation"},
};

LuaRows RowsOf(std::string_view names) {
    LuaRows rows;
    for (const std::string_view name : engine::Split(names, ' ')) {
        if (!name.empty())
            rows.emplace_back(std::string(name).c_str());
    }
    return rows;
}

}

void AddMissingToScripts(LuaModule& globals) {
    for (const MissingNames& each : Missing) {
        LuaModule owner = globals;
        for (const std::string_view part : engine::Split(each.owner, '.'))
            owner = owner.Module(part);
        owner.Add(RowsOf(each.functions));
    }
}

}
