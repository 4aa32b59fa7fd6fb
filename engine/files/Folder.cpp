/*
 * Makes, lists, deletes and flushes folders, and measures the space left for them. Errors come
 * back as codes, not exceptions, from the file system calls that are given one. Listing skips what
 * it can't read, while deleting first proves that the folder lies inside one of the client's own
 * roots.
 */
#include <filesystem>

#include <fcntl.h>
#include <unistd.h>

#include "engine/files/Failure.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Path.h"
#include "engine/files/Replacement.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Subfolders are kept for later, so that a folder's own files come first. An error ends the list
// of that folder and keeps what was found.
void List(const fs::path& folder, bool withSubfolders, std::vector<std::string>& files) {
    std::vector<fs::path> subfolders;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code unknown;
        // A link to a file is listed, but a link to a folder is not entered, as it could lead
        // round in a circle.
        if (entry->is_regular_file(unknown))
            files.push_back(entry->path().string());
        else if (withSubfolders && entry->is_directory(unknown) && !entry->is_symlink(unknown))
            subfolders.push_back(entry->path());
    }
    for (const fs::path& subfolder : subfolders)
        List(subfolder, true, files);
}

}

bool FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

bool MakeFolder(const std::string& path, std::string* error) {
    std::error_code failure;
    fs::create_directories(path, failure);
    // A folder that already exists is no failure.
    return !failure || FailSystem(error, "make the folder", path, failure.value());
}

bool DeleteFolder(const std::string& path, std::string* error) {
    std::string folder = path;
    // With a slash at the end the last name would be empty: "/a/b/" has none, "/a/b" has "b".
    while (folder.ends_with('/'))
        folder.pop_back();
    std::error_code failure;
    // The folder that holds it is asked, so that a link is judged by where it stands, not by where it leads.
    const fs::path name = fs::path(folder).filename();
    const fs::path real = fs::weakly_canonical(FolderOf(folder), failure) / name;
    // Compares whole names, not letters: the root "/data/tmp" holds "/data/tmp/x" but not
    // "/data/tmp2". The root itself is refused.
    const auto isOwn = [&](const std::string& root) {
        const fs::path realRoot = fs::weakly_canonical(root, failure);
        return real != realRoot &&
               std::mismatch(realRoot.begin(), realRoot.end(), real.begin(), real.end()).first == realRoot.end();
    };
    // The last name is not resolved above, so "/root/a/.." would look like something inside the
    // root while it means the root itself.
    if (name.empty() || name == "." || name == ".." || !(isOwn(Folders::Persistent()) || isOwn(Folders::Temporary())))
        return Fail(error, Format("will not delete {0}: it is not in the client's own folders", path));
    fs::remove_all(real, failure);
    return !failure || FailSystem(error, "delete", path, failure.value());
}

bool SyncFolder(const std::string& folder, std::string* error) {
    // The folder only tells which file system is meant; syncfs flushes all of it, so one call
    // covers any number of files.
    const Descriptor opened(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    return (opened && ::syncfs(opened.Number()) == 0) || FailSystem(error, "flush", folder);
}

std::vector<std::string> ListFiles(const std::string& folder) {
    std::vector<std::string> files;
    List(folder, false, files);
    return files;
}

std::vector<std::string> ListAllFiles(const std::string& folder) {
    std::vector<std::string> files;
    List(folder, true, files);
    return files;
}

std::optional<std::int64_t> FreeBytes(const std::string& folder) {
    // A folder that is yet to be made will stand on the file system of the nearest one that exists.
    std::error_code error;
    fs::path existing = fs::absolute(folder, error);
    // With only "/data" there, "/data/a/b" goes up to "/data/a" and then "/data". The second
    // condition ends the climb at the root.
    while (!fs::exists(existing, error) && existing.has_relative_path())
        existing = existing.parent_path();
    // This call sets the code anew, so errors from the search above don't count.
    const fs::space_info space = fs::space(existing, error);
    return error ? std::nullopt : std::optional(static_cast<std::int64_t>(space.available));
}

}
