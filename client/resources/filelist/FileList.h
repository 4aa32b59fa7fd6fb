#pragma once

#include "engine/base/Setting.h"
#include "engine/object/Asset.h"

namespace Ombrin {

// One package of a resource version.
struct BundleInfo {
    // Its path below the package folder, and its name everywhere.
    std::string bundleName;
    std::uint32_t crc = 0;
    std::uint32_t size = 0;
    std::string md5;
    // The copy that came with the application serves, not a downloaded one.
    bool stream = false;

    // Whether neither needs an update from the other. The mode is a BundleUpdateMode.
    static bool Equals(int mode, const BundleInfo& left, const BundleInfo& right);
    static void Fields(engine::FieldList& fields);
};

// Which differences make a package need an update. Any other number: none.
enum BundleUpdateMode {
    Update_CRC = 1,
    Update_MD5 = 2,
    // Both have to differ.
    Update_CRCANDMD5 = 3,
    // Either.
    Update_CRCORMD5 = 4,
    Update_End = 5,
};

struct FileListUtils {
    // The update service's reply sets it before lists are compared.
    static inline engine::Setting<int> s_updateMode{Update_CRCANDMD5};
    // "Update_CRC", or the number of a mode that is none.
    static std::string ModeName();
};

// The packages of one resource version: what the server has, what came with the application, or what the device holds
// and where.
class FileList {
public:
    using Entries = std::vector<BundleInfo>;

    FileList() = default;
    explicit FileList(Entries entries);

    const Entries& List() const { return m_FileList; }
    // The first of that name.
    const BundleInfo* GetBundleInfo(const std::string& bundleName) const;
    bool HasBundle(const std::string& bundleName) const { return GetBundleInfo(bundleName) != nullptr; }
    // Changes the entry of that name, or appends one. Where the copy lies is left as it was.
    BundleInfo& AddBundleInfo(const BundleInfo& info);
    void Remove(const Entries& some);
    void SetStream(const std::string& bundleName, bool stream);
    // After a download.
    void AddDownloaded(const BundleInfo& info) { AddBundleInfo(info).stream = false; }

    // What has to be downloaded for the server's version: what differs, and what is not where the local list says.
    static Entries GetDiff(const FileList& local, const FileList& server);
    // What the server has and the device lacks, in whatever version.
    static Entries GetMiniDiff(const FileList& local, const FileList& server);
    // What the install merges into the local list. Sets `isPartial` when the application lacks some of its own
    // packages; the local list is told to use the downloaded copies of those.
    static Entries GetStreamingAssetsDiff(FileList& local, const FileList& packaged, bool& isPartial);
    // Whether every downloaded package is on the disk.
    bool IsComplete(const std::string& localBundlePath) const;

    static std::int64_t GetListSize(const Entries& list);
    static bool FindLocalFile(const std::string& dataPath);
    static bool FindStreamFile(const std::string& dataPath);
    // From the root of the application's assets.
    static bool FindStreamFileEx(const std::string& dataPath);

    // {"m_FileList":[{"bundleName":...,"crc":...,"size":...,"md5":...,"stream":...}]}
    std::string ToJson() const;
    static std::optional<FileList> FromJson(std::string_view text, std::string* error = nullptr);

private:
    Entries m_FileList;
    // The first of each name.
    std::unordered_map<std::string, std::size_t> m_places;
};

// How one list differs from an older one.
struct FileListDifferenceData {
    FileList::Entries addList, deleteList, modifiyList;

    // With `remove_old` nothing counts as deleted.
    static FileListDifferenceData Compare(const FileList& newList, const FileList& oldList, bool remove_old, int mode);

    std::int64_t add_size() const { return FileList::GetListSize(addList); }
    std::int64_t delete_size() const { return FileList::GetListSize(deleteList); }
    std::int64_t modifiy_size() const { return FileList::GetListSize(modifiyList); }
    // "1.00MB"
    static std::string Size2String(std::int64_t size);
    // The sizes in one line, and in several.
    std::string strInfo() const;
    std::string ToString() const;

private:
    std::string SizesAs(std::string_view format) const;
};

}
