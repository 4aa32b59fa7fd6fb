#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// The running scripts. Their functions are called through Voltis::Util.
class LuaServices : public Neighbour<LuaServices> {
public:
    virtual void InitStart() {}
    virtual void RequireFile(const std::string& /*name*/) {}
    // The packaged corrections, when there are any.
    virtual void LoadFixLua() {}
    virtual void Close() {}
};

}
