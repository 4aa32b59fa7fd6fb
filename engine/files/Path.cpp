/*
 * Joins a folder and a name part by part, and gives nothing as soon as a part could lead
 * elsewhere.
 */
#include "engine/files/Path.h"

#include <filesystem>

#include "engine/base/Text.h"

namespace engine {

std::optional<std::string> SafePath(std::string_view folder, std::string_view name) {
    if (name.starts_with('/') || name.find('\\') != std::string_view::npos || name.find('\0') != std::string_view::npos)
        return std::nullopt;
    std::string path(folder);
    while (path.ends_with('/'))
        path.pop_back();
    const std::size_t folderLength = path.size();
    // Empty and "." parts are dropped: "a//./b" in "/x/" gives "/x/a/b".
    for (std::string_view part : Split(name, '/')) {
        if (part.empty() || part == ".")
            continue;
        if (part == ".." || (part.size() > 1 && part[1] == ':'))
            return std::nullopt;
        path.append("/").append(part);
    }
    return path.size() > folderLength ? std::optional(std::move(path)) : std::nullopt;
}

}
