/*
 * Wraps the engine's file calls for paths written with either slash, which WithSlashes makes
 * uniform. CopyDirectory and GetDirAllFiles build on GetAllFileList, ClearDirectory on
 * DeleteDirectory and CreateDirectory, and the name methods cut texts without touching the disk.
 * WriteFileSafely, which XmlUtils uses too, ends in WriteFile2DirSafely. FileCRC32 asks for the
 * size before it computes a sum.
 */
#include "client/core/storage/FileUtils.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"

namespace Ombrin {

namespace {

std::string WithSlashes(std::string path) {
    std::ranges::replace(path, '\\', '/');
    return path;
}

}

bool FileUtils::CreateDirectory(const std::string& dir) {
    return !dir.empty() && engine::MakeFolder(WithSlashes(dir));
}

bool FileUtils::CopyDirectory(const std::string& srcDir, const std::string& destDir) {
    if (srcDir.empty() || destDir.empty())
        return false;
    // One failed copy makes the result false, but &= still calls CopyFile for the files that
    // follow.
    bool isCopied = true;
    for (const std::string& file : GetAllFileList(srcDir)) {
        // Changing slashes keeps the length, so the size of srcDir still fits the listed path:
        // "a/b/" and "a/b/c/d.txt" give "/c/d.txt".
        const std::string name = "/" + file.substr(srcDir.size());
        // Only the folder part is searched for ".git", so a file named ".gitignore" is still
        // copied.
        if (!file.ends_with(".meta") && !engine::ContainsIgnoringCase(GetFileDir(name), ".git"))
            isCopied &= engine::CopyFile(file, WithSlashes(destDir) + name);
    }
    return isCopied;
}

bool FileUtils::ClearDirectory(const std::string& dir) {
    return DeleteDirectory(dir) && CreateDirectory(dir);
}

bool FileUtils::DeleteDirectory(const std::string& dir) {
    const std::string path = WithSlashes(dir);
    std::string error;
    // A folder that is not there counts as deleted, which lets ClearDirectory make a new one.
    if (!engine::FolderExists(path) || engine::DeleteFolder(path, &error))
        return true;
    engine::LogError("该目录无法删除 ： {0} ({1})", dir, error);
    return false;
}

std::vector<std::string> FileUtils::GetAllFileList(const std::string& dir) {
    return engine::ListAllFiles(WithSlashes(dir));
}

void FileUtils::GetDirAllFiles(const std::string& dir, std::vector<std::string>& list) {
    const std::vector<std::string> files = GetAllFileList(dir);
    list.insert(list.end(), files.begin(), files.end());
}

bool FileUtils::DeleteFile(const std::string& path) {
    return engine::DeleteFile(WithSlashes(path));
}

std::int64_t FileUtils::GetFileSize(const std::string& path) {
    return engine::FileSize(WithSlashes(path)).value_or(0);
}

std::string FileUtils::GetFileDir(const std::string& path) {
    const std::string slashed = WithSlashes(path);
    const std::size_t last = slashed.rfind('/');
    if (slashed.empty())
        return {};
    return last == std::string::npos ? slashed + "/" : slashed.substr(0, last + 1);
}

std::string FileUtils::GetFileNameWithSuffix(const std::string& path) {
    const std::string slashed = WithSlashes(path);
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole text is the name.
    return slashed.substr(slashed.rfind('/') + 1);
}

std::string FileUtils::GetFileName(const std::string& path) {
    const std::string name = GetFileNameWithSuffix(path);
    // The first dot ends the name, so ".bytes" gives an empty one; without a dot the name stays
    // whole.
    return name.substr(0, name.find('.'));
}

std::string FileUtils::GetLowerFileNameWithSuffix(const std::string& path) {
    return engine::ToLower(GetFileNameWithSuffix(path));
}

std::string FileUtils::GetLowerFileName(const std::string& path) {
    return engine::ToLower(GetFileName(path));
}

bool FileUtils::WriteFile2DirSafely(const std::string& path, std::string_view bytes) {
    if (path.empty())
        return false;
    std::string error;
    if (engine::ReplaceFile(WithSlashes(path), bytes, &error))
        return true;
    engine::LogError("Write file failed! {0}", error);
    return false;
}

bool FileUtils::WriteFileSafely(const std::string& path, std::string_view text) {
    return WriteFile2DirSafely(path, text);
}

std::uint32_t FileCRC32::GetIntCrc(const std::string& path) {
    const std::int64_t size = FileUtils::GetFileSize(path);
    // The limit itself is excluded: 52428800 bytes already give 0, as does a file that cannot be
    // read.
    return size > 0 && size < MAX_SIZE ? engine::Crc32OfFile(WithSlashes(path)).value_or(0) : 0;
}

std::string FileCRC32::GetStrCrc(const std::string& path) {
    const std::uint32_t crc = GetIntCrc(path);
    return crc ? engine::FormatValue(crc).Text("X") : std::string();
}

}
