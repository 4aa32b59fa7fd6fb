#pragma once

namespace engine {

struct ZipEntry {
    std::string name, bytes;
};

// Writes the first entry of an archive to `target`, replacing it only once the whole entry is there and sound. Fails
// when the entry is empty or its length is not the declared one. Its name is not used. Any thread.
bool UnzipFirst(const std::string& archive, const std::string& target, std::string* error = nullptr);

// The bytes of an archive of these entries.
std::optional<std::string> MakeZip(const std::vector<ZipEntry>& entries, std::string* error = nullptr);

}
