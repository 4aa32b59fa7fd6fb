#pragma once

#include <cerrno>

#include "engine/base/Log.h"

namespace engine {

// The reason goes to the caller who asked for it, else to the log. Always false.
inline bool Fail(std::string* error, std::string reason) {
    if (error)
        *error = std::move(reason);
    else
        LogError("{0}", reason);
    return false;
}

// "cannot read /a/b: No such file or directory"
inline bool FailSystem(std::string* error, std::string_view what, std::string_view path, int code = errno) {
    return Fail(error, Format("cannot {0} {1}: {2}", what, path, std::generic_category().message(code)));
}

}
