/*
 * Replaces a file in one step: the new bytes go to a ".temp" file beside it, which a rename then
 * puts in its place. A lock on the ".temp" file makes writers take turns; the constructor takes
 * it, Write appends and Land renames. An open m_file means that all went well so far, and Failed
 * closes it, which stops the later calls.
 */
#include "engine/files/Replacement.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/files/Failure.h"
#include "engine/files/File.h"

namespace engine {

std::string FolderOf(const std::string& path) {
    // "a" gives ".", "/a" gives "/" and "/x/a" gives "/x".
    const std::size_t end = path.find_last_of('/');
    return end == std::string::npos ? "." : end == 0 ? "/" : path.substr(0, end);
}

Descriptor OpenForWriting(const std::string& path, int flags, Readers readers) {
    const mode_t mode = readers == Readers::Owner ? 0600 : 0644;
    const auto open = [&] { return Descriptor(::open(path.c_str(), flags | O_CREAT | O_WRONLY | O_CLOEXEC, mode)); };
    Descriptor file = open();
    std::string error;
    if (!file && errno == ENOENT && MakeFolder(FolderOf(path), &error))
        return open();
    return file;
}

Descriptor OpenAlone(const std::string& path, bool waits, Readers readers) {
    while (true) {
        // With O_NOFOLLOW a symbolic link under this name makes the opening fail instead of being
        // written through.
        Descriptor file = OpenForWriting(path, O_NOFOLLOW, readers);
        if (!file)
            return file;
        while (::flock(file.Number(), waits ? LOCK_EX : LOCK_EX | LOCK_NB) != 0) {
            if (errno == EWOULDBLOCK)
                return Descriptor();
            if (errno != EINTR)
                break;
        }
        // Until the lock came, its owner may have moved the file into place or deleted it.
        struct stat opened, named;
        // The lock holds the opened file, not its name. If the name now leads to another inode, or
        // to none, the loop opens it anew.
        if (::fstat(file.Number(), &opened) == 0 && ::lstat(path.c_str(), &named) == 0 &&
            opened.st_ino == named.st_ino && opened.st_dev == named.st_dev)
            return file;
    }
}

bool Empty(int file) {
    struct stat found;
    if (::fstat(file, &found) == 0 && found.st_size == 0)
        return true;
    return ::ftruncate(file, 0) == 0 && ::lseek(file, 0, SEEK_SET) == 0;
}

bool WriteAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        // A write may take only some of the bytes; the rest goes into the next round.
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

Replacement::Replacement(std::string path, std::string* error, Readers readers)
    : m_path(std::move(path)), m_beside(m_path + ".temp"), m_error(error) {
    m_file = OpenAlone(m_beside, true, readers);
    // One that a run left when it was cut off may still be open to all.
    const auto isForReaders = [&] { return readers == Readers::All || ::fchmod(m_file.Number(), 0600) == 0; };
    if (!m_file || !isForReaders() || !Empty(m_file.Number()))
        Failed("write");
}

Replacement::~Replacement() {
    if (m_file)
        ::unlink(m_beside.c_str());
}

bool Replacement::Failed(std::string_view what) {
    // Saved first, since the calls below may change errno. The file is deleted before it is
    // closed, while the lock still keeps the next writer out.
    const int code = errno;
    if (m_file)
        ::unlink(m_beside.c_str());
    m_file.Close();
    return FailSystem(m_error, what, m_path, code);
}

bool Replacement::Write(std::string_view bytes) {
    return m_file && (WriteAll(m_file.Number(), bytes) || Failed("write"));
}

bool Replacement::Land(bool flushed) {
    if (!m_file)
        return false;
    // The content must be on the disk before the rename, or a crash could leave the name on an
    // incomplete file.
    if (flushed && ::fsync(m_file.Number()) != 0)
        return Failed("flush");
    if (::rename(m_beside.c_str(), m_path.c_str()) != 0)
        return Failed("replace");
    m_file.Close();
    if (flushed) {
        // The rename itself lasts only once the folder is flushed. When that fails the result is
        // false, though the new file is already in place.
        const Descriptor folder(::open(FolderOf(m_path).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
        if (!folder || ::fsync(folder.Number()) != 0)
            return FailSystem(m_error, "flush the folder of", m_path);
    }
    return true;
}

}
