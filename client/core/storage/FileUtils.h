#pragma once

#include "client/core/storage/XmlUtils.h"

namespace Ombrin {

// Folders, names and whole files. "\" in a path counts as "/". What fails is logged and gives false, 0 or nothing.
class FileUtils : public XmlUtils {
public:
    static bool CreateDirectory(const std::string& dir);
    // Without ".git" folders and ".meta" files.
    static bool CopyDirectory(const std::string& srcDir, const std::string& destDir);
    // These two delete only inside the client's own data folders.
    static bool ClearDirectory(const std::string& dir);
    static bool DeleteDirectory(const std::string& dir);
    // The full paths of a folder's files, then those of its subfolders.
    static std::vector<std::string> GetAllFileList(const std::string& dir);
    // Adds them to the list.
    static void GetDirAllFiles(const std::string& dir, std::vector<std::string>& list);

    static bool DeleteFile(const std::string& path);
    static std::int64_t GetFileSize(const std::string& path);

    // "a/b/" of "a\b\c.txt"; "c.txt/" of "c.txt".
    static std::string GetFileDir(const std::string& path);
    // "x.tar.gz" of "dir/x.tar.gz".
    static std::string GetFileNameWithSuffix(const std::string& path);
    // "x" of "dir/x.tar.gz".
    static std::string GetFileName(const std::string& path);
    static std::string GetLowerFileNameWithSuffix(const std::string& path);
    static std::string GetLowerFileName(const std::string& path);

    // The old content stays until all of the new is on the disk.
    static bool WriteFile2DirSafely(const std::string& path, std::string_view bytes);
    static bool WriteFileSafely(const std::string& path, std::string_view text);
};

// Check sums of whole files below 50 MiB.
class FileCRC32 {
public:
    static constexpr std::int64_t MAX_SIZE = 52428800;

    // 0 for a file that is missing, empty or too large.
    static std::uint32_t GetIntCrc(const std::string& path);
    // In upper-case hexadecimal; empty for 0.
    static std::string GetStrCrc(const std::string& path);
};

}
