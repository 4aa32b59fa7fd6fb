/*
 * Turns two folder macros from the build into strings, each made at first use.
 */
#include "tests/support/folders/Folders.h"

const std::string& SourceFolder() {
    static const std::string folder = OMBRIN_SOURCE_FOLDER;
    return folder;
}

const std::string& BuildFolder() {
    static const std::string folder = OMBRIN_BUILD_FOLDER;
    return folder;
}
