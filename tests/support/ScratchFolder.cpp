/*
 * Makes a uniquely named folder and points the client's folders into it; the destructor puts the
 * previous ones back before it deletes the tree.
 */
#include "tests/support/ScratchFolder.h"

#include <filesystem>
#include <stdexcept>

#include <stdlib.h>

ScratchFolder::ScratchFolder() : m_path((std::filesystem::temp_directory_path() / "ombrin-test-XXXXXX").string()) {
    if (!::mkdtemp(m_path.data()))
        throw std::runtime_error("no folder for the test in " + m_path);
    m_previous = engine::Folders::Use({*this / "packaged", *this / "resources", *this / "data", *this / "temporary"});
    for (const char* name : {"packaged", "resources", "data", "temporary"})
        std::filesystem::create_directory(*this / name);
}

ScratchFolder::~ScratchFolder() {
    engine::Folders::Use(std::move(m_previous));
    // With an error code a failed deletion is ignored instead of throwing out of the destructor.
    std::error_code error;
    std::filesystem::remove_all(m_path, error);
}
