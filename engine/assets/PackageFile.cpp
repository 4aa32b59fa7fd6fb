/*
 * Writes package archives and reads them back in the same way from disk, from memory or from a
 * plain folder. Opening a path or bytes wraps the source in a Reader, which gives the bytes at a
 * position; the private Open checks header and index with it and then keeps it, so that Read can
 * fetch single files later. A folder has neither Reader nor places, and its nonempty m_folder
 * sends Read to the file system. Callers get a const object, whose names and places stay as they
 * were at opening.
 */
#include "engine/assets/PackageFile.h"

#include <sys/resource.h>

#include <atomic>
#include <bit>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"

namespace engine {

namespace {

// Put and Take copy numbers as they lie in memory, so the machine's byte order has to be that of
// the format.
static_assert(std::endian::native == std::endian::little);

constexpr std::string_view Mark = "OMBPACK1";
constexpr std::size_t HeaderSize = Mark.size() + 8;
// Holds the index of nearly every package, so that one read opens it.
constexpr std::uint64_t FirstRead = 4096;

// Writes as many bytes as the type has, so callers cast to the width of the format: a bare size()
// would take 8 bytes where 4 are expected.
template <class Number>
void Put(std::string& to, Number number) {
    to.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

void PutText(std::string& to, std::string_view text) {
    Put(to, static_cast<std::uint16_t>(text.size()));
    to += text.substr(0, UINT16_MAX);
}

// Takes values from the front. What is not there reads as nothing, and from then on everything fails.
class Cutter {
public:
    explicit Cutter(std::string_view bytes) : m_bytes(bytes) {}

    template <class Number>
    Number Take() {
        // Stays zero unless all its bytes are there, since TakeBytes gives the full count or
        // nothing.
        Number number{};
        const std::string_view bytes = TakeBytes(sizeof(number));
        bytes.copy(reinterpret_cast<char*>(&number), bytes.size());
        return number;
    }
    std::string TakeText() { return std::string(TakeBytes(Take<std::uint16_t>())); }
    bool HasFailed() const { return m_hasFailed; }
    bool IsEmpty() const { return m_bytes.empty(); }

private:
    std::string_view TakeBytes(std::size_t count) {
        // A failure sticks: with 3 bytes left, taking 4 fails, and so does taking 2 afterwards.
        // Callers can therefore take many values and ask HasFailed once.
        m_hasFailed |= count > m_bytes.size();
        if (m_hasFailed)
            return {};
        const std::string_view taken = m_bytes.substr(0, count);
        m_bytes.remove_prefix(count);
        return taken;
    }

    std::string_view m_bytes;
    bool m_hasFailed = false;
};

// The file of an open package. There may be thousands, and a process may have only so many files: half of them are left
// to everybody else.
struct KeptFile {
    explicit KeptFile(FileReader opened) : file(std::move(opened)) { ++s_count; }
    ~KeptFile() { --s_count; }
    // A copy would be counted down at its end without ever having been counted up.
    KeptFile(const KeptFile&) = delete;

    // With a limit of 1024, files are kept until 512 are open. If the limit cannot be found out,
    // the answer is no, and the package opens its file for each read.
    static bool MayBeOneMore() {
        rlimit files;
        return ::getrlimit(RLIMIT_NOFILE, &files) == 0 && s_count < files.rlim_cur / 2;
    }

    const FileReader file;

private:
    // Atomic because packages are also opened on worker threads.
    static inline std::atomic<rlim_t> s_count = 0;
};

// "fx/hit.object" becomes "fx/hit". A dot in a folder's name is no ending, so "fx.v2/hit" stays
// whole.
std::string_view WithoutEnding(std::string_view fileName) {
    const auto dot = fileName.rfind('.');
    return dot == std::string_view::npos || fileName.find('/', dot) != std::string_view::npos ? fileName
                                                                                              : fileName.substr(0, dot);
}

// Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole path comes back.
std::string_view LastPart(std::string_view path) {
    return path.substr(path.rfind('/') + 1);
}

}

std::string MakePackage(std::string_view name, const std::vector<PackageContent>& files) {
    std::string index;
    PutText(index, name);
    Put(index, static_cast<std::uint32_t>(files.size()));
    for (const PackageContent& file : files) {
        PutText(index, file.name);
        Put(index, static_cast<std::uint64_t>(file.bytes.size()));
        Put(index, Crc32Of(file.bytes));
    }
    // The header holds the index's length and check sum, so the index has to be complete by now.
    std::string package(Mark);
    Put(package, static_cast<std::uint32_t>(index.size()));
    Put(package, Crc32Of(index));
    package += index;
    // Must keep the order of the index, which holds no positions: ReadIndex finds them by adding
    // up the lengths.
    for (const PackageContent& file : files)
        package += file.bytes;
    return package;
}

std::shared_ptr<const PackageFile> PackageFile::Open(const std::string& path) {
    auto file = FileReader::Open(path);
    if (!file)
        return nullptr;
    const auto size = static_cast<std::uint64_t>(file->Size());
    if (KeptFile::MayBeOneMore()) {
        // Whoever reads goes on with this file when the path gets another one.
        const auto kept = std::make_shared<const KeptFile>(std::move(*file));
        // Shares the file because a std::function has to be copyable and KeptFile is not. The file
        // is given up with the last copy of the reader.
        const auto read = [kept](std::uint64_t position, std::uint64_t length) {
            return kept->file.Read(static_cast<std::int64_t>(position), length);
        };
        return Open(read, size, path);
    }
    // Opened anew for each read; the check sums tell if it was replaced.
    const auto read = [path](std::uint64_t position, std::uint64_t length) -> std::optional<std::string> {
        const auto reader = FileReader::Open(path);
        return reader ? reader->Read(static_cast<std::int64_t>(position), length) : std::nullopt;
    };
    return Open(read, size, path);
}

std::shared_ptr<const PackageFile> PackageFile::FromBytes(std::string bytes) {
    const std::uint64_t size = bytes.size();
    const auto shared = std::make_shared<const std::string>(std::move(bytes));
    // substr throws for a position past the end, but ReadIndex admits only places that lie within
    // the size.
    const auto read = [shared](std::uint64_t position, std::uint64_t length) {
        return std::optional(shared->substr(position, length));
    };
    return Open(read, size, "bytes in memory");
}

std::shared_ptr<const PackageFile> PackageFile::Open(Reader read, std::uint64_t size, std::string_view origin) {
    const auto refuse = [origin](const char* reason) {
        LogError("package {0}: {1}", origin, reason);
        return nullptr;
    };
    auto start = read(0, std::min(size, FirstRead));
    if (!start)
        return refuse("cannot be read");
    if (!start->starts_with(Mark) || start->size() < HeaderSize)
        return refuse("is no package");
    Cutter header(std::string_view(*start).substr(Mark.size()));
    const auto indexSize = header.Take<std::uint32_t>();
    const auto checkSum = header.Take<std::uint32_t>();
    // The check above makes sure that the size is at least HeaderSize, so the subtraction cannot
    // wrap. A package of 100 bytes has room for an index of 84.
    if (indexSize > size - HeaderSize)
        return refuse("is cut off");
    // An index of 5000 bytes needs 5016 with the header, more than the first read brought, so all
    // of it is read again from the front. `header` looks into the old bytes and must not be used
    // after this.
    if (HeaderSize + indexSize > start->size() && !(start = read(0, HeaderSize + indexSize)))
        return refuse("cannot be read");
    const std::string_view index = std::string_view(*start).substr(HeaderSize, indexSize);
    const auto package = std::make_shared<PackageFile>();
    // The check sum comes first, so that ReadIndex parses only what was packed. ReadIndex then
    // compares the lengths with the real size.
    if (Crc32Of(index) != checkSum || !package->ReadIndex(index, HeaderSize + indexSize, size))
        return refuse("is damaged");
    package->m_read = std::move(read);
    return package;
}

bool PackageFile::ReadIndex(std::string_view index, std::uint64_t start, std::uint64_t size) {
    Cutter cutter(index);
    m_name = cutter.TakeText();
    std::uint64_t position = start;
    // A count that is too high does no harm to the loop, which ends at the first value that is not
    // there.
    for (auto count = cutter.Take<std::uint32_t>(); count > 0 && !cutter.HasFailed(); --count) {
        m_fileNames.push_back(cutter.TakeText());
        const auto length = cutter.Take<std::uint64_t>();
        // `position` never passes `size`, so this cannot wrap, while position + length could for a
        // huge length.
        if (length > size - position)
            return false;
        m_places.push_back({position, length, cutter.Take<std::uint32_t>()});
        position += length;
    }
    // Index and files must both come out even: files of 30 and 20 bytes that start at 50 need a
    // size of exactly 100.
    return !cutter.HasFailed() && cutter.IsEmpty() && position == size;
}

std::shared_ptr<const PackageFile> PackageFile::FromFolder(std::string name, const std::string& folder) {
    const auto package = std::make_shared<PackageFile>();
    for (const std::string& path : ListAllFiles(folder))
        package->m_fileNames.push_back(path.substr(folder.size() + 1));
    // The folder's own ending is dropped too, so in "fx/hit.bundle" the file "hit.object" comes
    // first.
    const std::string_view mainName = WithoutEnding(LastPart(folder));
    std::ranges::sort(package->m_fileNames, [&](const auto& a, const auto& b) {
        const bool isMainA = WithoutEnding(a) == mainName, isMainB = WithoutEnding(b) == mainName;
        return isMainA != isMainB ? isMainA : a < b;
    });
    package->m_name = std::move(name);
    package->m_folder = folder;
    return package;
}

bool PackageFile::IsCalled(std::string_view file, std::string_view name) {
    // At equal length the names are compared whole. At different lengths they could match only
    // without the file's ending: "Hit" means "hit.object".
    return EqualsIgnoringCase(file.size() == name.size() ? file : WithoutEnding(file), name);
}

std::optional<std::size_t> PackageFile::Find(std::string_view fileName, std::size_t start) const {
    // Matches only at 0, so a caller who goes on searching from the next index finds an end.
    if (fileName.empty())
        return start == 0 && !m_fileNames.empty() ? std::optional(start) : std::nullopt;
    for (std::size_t i = start; i < m_fileNames.size(); ++i) {
        if (IsCalled(m_fileNames[i], fileName))
            return i;
    }
    return std::nullopt;
}

std::optional<std::string> PackageFile::Read(std::size_t index) const {
    // Files of a folder have no check sum and are read as they are at this moment.
    if (!m_folder.empty())
        return ReadFile(m_folder + "/" + m_fileNames[index]);
    const Place& place = m_places[index];
    auto bytes = m_read(place.position, place.length);
    // A failed read, a short one and changed bytes all end in the same refusal.
    if (bytes && bytes->size() == place.length && Crc32Of(*bytes) == place.checkSum)
        return bytes;
    LogError("package {0}: {1} is damaged", m_name, m_fileNames[index]);
    return std::nullopt;
}

}
