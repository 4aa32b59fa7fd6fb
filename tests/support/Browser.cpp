/*
 * Installs a shell script that writes its first argument under a temporary name and then renames
 * it, so Opened finds the whole address or nothing.
 */
#include "tests/support/Browser.h"

#include <filesystem>

#include "engine/files/File.h"

Browser::Browser(const std::string& folder) : m_program(folder + "/browser") {
    engine::ReplaceFile(m_program, "#!/bin/sh\nprintf '%s' \"$1\" >\"$0.temp\" && mv \"$0.temp\" \"$0.opened\"\n");
    std::filesystem::permissions(m_program, std::filesystem::perms::owner_all);
}

std::string Browser::Opened() const {
    return engine::ReadFile(m_program + ".opened").value_or("");
}
