#pragma once

// Paths are texts with "/" between their parts.
namespace engine {

// Where `name` lies inside `folder`; none when it could lie elsewhere: ".." parts, absolute paths, drive letters and
// backslashes are refused, and so is a name for the folder itself. Every name that comes from a server, a list, a
// script or an archive passes here before it touches a file. Only the text is looked at, not the disk.
std::optional<std::string> SafePath(std::string_view folder, std::string_view name);

}
