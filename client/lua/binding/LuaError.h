#pragma once

#include <stdexcept>

namespace Ombrin {

// What a script raised while native code called it: the message and the Lua traceback.
class LuaError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

}
