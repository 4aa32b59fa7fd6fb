#pragma once

#include "engine/base/Descriptor.h"

namespace engine {

// Who may read a file on a machine that people share.
enum class Readers { All, Owner };

// New content for a file, written beside it and put in its place by Land. Without Land the file stays as it is.
// Whoever replaces the same file meanwhile, in this process or another, waits for its turn.
class Replacement {
public:
    explicit Replacement(std::string path, std::string* error, Readers readers = Readers::All);
    ~Replacement();
    Replacement(const Replacement&) = delete;
    Replacement& operator=(const Replacement&) = delete;

    // Once something has failed, the rest does nothing and fails too.
    bool Write(std::string_view bytes);
    bool Land(bool flushed);

private:
    bool Failed(std::string_view what);

    std::string m_path, m_beside;
    std::string* m_error;
    Descriptor m_file;
};

// Opens a file, and makes its folder when that is missing.
Descriptor OpenForWriting(const std::string& path, int flags, Readers readers = Readers::All);
// The same for one writer at a time, in this process and others. Who comes later waits, or gets none and EWOULDBLOCK.
Descriptor OpenAlone(const std::string& path, bool waits, Readers readers = Readers::All);
// Makes an open file empty. One that is empty already is left alone: some file systems flush a file on closing once it
// was truncated.
bool Empty(int file);
bool WriteAll(int file, std::string_view bytes);
std::string FolderOf(const std::string& path);

}
