/*
 * Reads, replaces, copies, moves and deletes single files through the system's own calls. Reading
 * goes through FileReader, either whole or in pieces that keep memory small for copies and
 * checksums. New content goes through a Replacement, which takes the target's place only once
 * everything is written. Errors are built from errno, so the report has to follow the failed call
 * before another one changes it.
 */
#include "engine/files/File.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/digest/Digest.h"
#include "engine/files/Failure.h"
#include "engine/files/Replacement.h"

namespace engine {

namespace {

constexpr std::size_t PieceSize = 256 * 1024;

// Links are followed, so a link to a regular file counts as one. A path that can't be looked at
// gives false, just like a missing one.
bool HasKind(const std::string& path, mode_t kind) {
    struct stat found;
    return ::stat(path.c_str(), &found) == 0 && (found.st_mode & S_IFMT) == kind;
}

// Hands on the file piece by piece, until `take` gives false.
bool ReadPieces(const std::string& path, std::string* error, const std::function<bool(std::string_view)>& take) {
    // When opening fails, the reason is already reported and the loop is skipped, which leads to
    // the false at the end.
    const auto file = FileReader::Open(path, error);
    std::string piece;
    for (std::int64_t position = 0; file; position += static_cast<std::int64_t>(piece.size())) {
        auto read = file->Read(position, PieceSize);
        if (!read)
            return FailSystem(error, "read", path);
        // An empty piece is the sign of the end, so an empty file succeeds without a call of
        // `take`.
        if (read->empty())
            return true;
        piece = std::move(*read);
        if (!take(piece))
            return false;
    }
    return false;
}

}

bool FileExists(const std::string& path) {
    return HasKind(path, S_IFREG);
}

std::optional<std::int64_t> FileSize(const std::string& path) {
    struct stat found;
    if (::stat(path.c_str(), &found) != 0 || !S_ISREG(found.st_mode))
        return std::nullopt;
    return found.st_size;
}

std::optional<std::string> ReadFile(const std::string& path, std::string* error) {
    const auto file = FileReader::Open(path, error);
    if (!file)
        return std::nullopt;
    std::string content;
    // One byte more than the size tells the end from a file that grew; some files of the system state no size.
    while (true) {
        // Asks for at least 4096 bytes, or a file that states size 0 would be read byte by byte. A
        // file of 10000 bytes is asked for 10001, gives 10000, and the next read finds the end.
        const std::size_t rest = static_cast<std::size_t>(std::max<std::int64_t>(file->Size(), 0)) + 1;
        auto piece = file->Read(static_cast<std::int64_t>(content.size()), std::max(rest, PieceSize / 64));
        if (!piece) {
            FailSystem(error, "read", path);
            return std::nullopt;
        }
        if (piece->empty())
            return content;
        // The first piece is usually the whole file, and moving it avoids a second copy in memory.
        if (content.empty())
            content = std::move(*piece);
        else
            content += *piece;
    }
}

bool ReplaceFile(const std::string& path, std::string_view bytes, std::string* error) {
    Replacement file(path, error);
    return file.Write(bytes) && file.Land(true);
}

bool CopyFile(const std::string& from, const std::string& to, std::string* error) {
    Replacement file(to, error);
    // Lands only after the last piece is written; a failure on the way leaves the target as it
    // was.
    return ReadPieces(from, error, [&](std::string_view piece) { return file.Write(piece); }) && file.Land(false);
}

bool MoveFile(const std::string& from, const std::string& to, std::string* error) {
    const auto move = [&] { return ::rename(from.c_str(), to.c_str()) == 0; };
    // ENOENT can mean a missing source or a missing target folder. Only when the source exists is
    // the folder made and the move tried again.
    if (move() || (errno == ENOENT && FileExists(from) && MakeFolder(FolderOf(to), error) && move()))
        return true;
    // A rename can't cross file systems. The source is deleted after the copy has landed, so a
    // failure in between leaves both files but loses none.
    if (errno == EXDEV)
        return CopyFile(from, to, error) && DeleteFile(from, error);
    return FailSystem(error, "move", from + " to " + to);
}

bool AppendToFile(const std::string& path, std::string_view bytes, std::string* error) {
    const Descriptor file = OpenForWriting(path, O_APPEND);
    return (file && WriteAll(file.Number(), bytes)) || FailSystem(error, "write", path);
}

bool DeleteFile(const std::string& path, std::string* error) {
    // A file that was already gone counts as deleted.
    return ::unlink(path.c_str()) == 0 || errno == ENOENT || FailSystem(error, "delete", path);
}

std::optional<std::uint32_t> Crc32OfFile(const std::string& path, std::string* error) {
    Crc32 sum;
    // The comma gives true whatever Add returns, so reading goes on to the end.
    const auto add = [&](std::string_view piece) { return sum.Add(piece), true; };
    return ReadPieces(path, error, add) ? std::optional(sum.Value()) : std::nullopt;
}

std::optional<std::string> Md5OfFile(const std::string& path, std::string* error) {
    Md5 sum;
    const auto add = [&](std::string_view piece) { return sum.Add(piece), true; };
    return ReadPieces(path, error, add) ? std::optional(sum.Text()) : std::nullopt;
}

std::optional<FileReader> FileReader::Open(const std::string& path, std::string* error) {
    Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat found;
    // The size is asked of the open file, not of the path, so both belong to the same file even if
    // the path is replaced meanwhile.
    if (!file || ::fstat(file.Number(), &found) != 0) {
        FailSystem(error, "read", path);
        return std::nullopt;
    }
    return FileReader(std::move(file), found.st_size);
}

std::optional<std::string> FileReader::Read(std::int64_t position, std::size_t count) const {
    std::string bytes(count, 0);
    std::size_t length = 0;
    // One call may give fewer bytes than asked, so it is repeated until the count is reached or
    // the file ends. pread takes its own position and moves no shared one, so several threads can
    // read from one reader.
    while (length < count) {
        const ssize_t read = ::pread(m_file.Number(), bytes.data() + length, count - length,
                                     position + static_cast<std::int64_t>(length));
        if (read < 0 && errno == EINTR)
            continue;
        if (read < 0)
            return std::nullopt;
        if (read == 0)
            break;
        length += static_cast<std::size_t>(read);
    }
    bytes.resize(length);
    return bytes;
}

}
