#pragma once

namespace engine {

// One file for a package.
struct PackageContent {
    // Its place in the package, "hit.object"; the ending says what it becomes.
    std::string name;
    std::string bytes;
};

// The archive of a package: an index, then the files as they are.
//
//     "OMBPACK1"                         8 bytes
//     length and CRC-32 of the index     32 bits each
//     index                              the package's name, the number of files in 32 bits, and of each file its name,
//                                        its length in 64 bits and its CRC-32
//     the files                          one after the other, up to the end
//
// Numbers are little-endian. A text has its length before it, in 16 bits.
std::string MakePackage(std::string_view name, const std::vector<PackageContent>& files);

// Reads packages, from any thread. Opening one reads only the index.
class PackageFile {
public:
    // None, with a log line, for what is no sound package.
    static std::shared_ptr<const PackageFile> Open(const std::string& path);
    static std::shared_ptr<const PackageFile> FromBytes(std::string bytes);
    // What the package of this folder would be. The file that is called like the folder comes first, then the others by
    // name.
    static std::shared_ptr<const PackageFile> FromFolder(std::string name, const std::string& folder);

    const std::string& Name() const { return m_name; }
    const std::vector<std::string>& FileNames() const { return m_fileNames; }
    // The first one from `start` on that has this name, with or without its ending, in whatever letter case. Without a
    // name it is the first file.
    std::optional<std::size_t> Find(std::string_view fileName, std::size_t start = 0) const;
    // Whether the name means this file: with or without its ending, and whatever the case.
    static bool IsCalled(std::string_view file, std::string_view name);
    // None, with a log line, when the bytes can't be read or are not what was packed.
    std::optional<std::string> Read(std::size_t index) const;

private:
    struct Place {
        std::uint64_t position;
        std::uint64_t length;
        std::uint32_t checkSum;
    };
    using Reader = std::function<std::optional<std::string>(std::uint64_t position, std::uint64_t length)>;

    static std::shared_ptr<const PackageFile> Open(Reader read, std::uint64_t size, std::string_view origin);
    bool ReadIndex(std::string_view index, std::uint64_t start, std::uint64_t size);

    std::string m_name;
    std::vector<std::string> m_fileNames;
    std::vector<Place> m_places;
    Reader m_read;
    // For a folder: where the files lie.
    std::string m_folder;
};

}
