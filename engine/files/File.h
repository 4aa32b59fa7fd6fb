#pragma once

#include "engine/base/Descriptor.h"

// Files and folders, for any thread. Texts and bytes are both std::string.
//
// What fails gives false or none. The reason goes to `error` where the caller passes one, else to the log. Whatever
// writes a file makes its folder first.
namespace engine {

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
std::optional<std::int64_t> FileSize(const std::string& path);
std::optional<std::string> ReadFile(const std::string& path, std::string* error = nullptr);

// The file has its old content or all of the new, whatever cuts the call off: the bytes go to a file beside it, are
// flushed to the disk and take its place.
bool ReplaceFile(const std::string& path, std::string_view bytes, std::string* error = nullptr);
// These two replace the target in the same way but without the flush, which is too slow for thousands of files: call
// SyncFolder once before anything is stored that relies on them.
bool CopyFile(const std::string& from, const std::string& to, std::string* error = nullptr);
bool MoveFile(const std::string& from, const std::string& to, std::string* error = nullptr);
// What was written, moved and deleted on the folder's file system until now survives a power cut.
bool SyncFolder(const std::string& folder, std::string* error = nullptr);

// In place; a cut-off call leaves a part.
bool AppendToFile(const std::string& path, std::string_view bytes, std::string* error = nullptr);

// True when there is none afterwards.
bool DeleteFile(const std::string& path, std::string* error = nullptr);

bool MakeFolder(const std::string& path, std::string* error = nullptr);
// With everything in it. Only for what lies inside the persistent or the temporary folder; links are deleted, never
// followed.
bool DeleteFolder(const std::string& path, std::string* error = nullptr);
// The full paths of the files in a folder, in the order of the file system; nothing when there is no such folder.
std::vector<std::string> ListFiles(const std::string& folder);
// Those of its subfolders too, after its own, depth first.
std::vector<std::string> ListAllFiles(const std::string& folder);
// Bytes that may still be written there; none when that is unknown.
std::optional<std::int64_t> FreeBytes(const std::string& folder);

std::optional<std::uint32_t> Crc32OfFile(const std::string& path, std::string* error = nullptr);
std::optional<std::string> Md5OfFile(const std::string& path, std::string* error = nullptr);

// A file that stays open for reading. It keeps what it opened when the path gets a new file.
class FileReader {
public:
    static std::optional<FileReader> Open(const std::string& path, std::string* error = nullptr);

    std::int64_t Size() const { return m_size; }
    // Fewer bytes than asked where the file ends; none when reading fails.
    std::optional<std::string> Read(std::int64_t position, std::size_t count) const;

private:
    FileReader(Descriptor file, std::int64_t size) : m_file(std::move(file)), m_size(size) {}

    Descriptor m_file;
    std::int64_t m_size;
};

}
