/*
 * Keeps lists of packages and works out which of them have to be fetched, merged or reported. A
 * FileList holds its entries in order, with an index from name to position that must be rebuilt
 * when positions shift. The static diffs compare a local list with another one and also look for
 * the files themselves, since a list may name some that are gone. FileListDifferenceData, in
 * contrast, compares two lists purely by their entries.
 */
#include "client/resources/filelist/FileList.h"

#include "client/platform/android/PluginTool.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "engine/object/Fields.h"

namespace Ombrin {

using engine::Json;

namespace {

// The last of each name counts.
std::unordered_map<std::string_view, const BundleInfo*> GetBundleInfoDic(const FileList& list) {
    // Keys and values point into the list, so the map must not outlive it or be used after it
    // changes. For a repeated name this differs from GetBundleInfo, which finds the first entry.
    std::unordered_map<std::string_view, const BundleInfo*> byName;
    for (const BundleInfo& info : list.List()) {
        if (!info.bundleName.empty())
            byName[info.bundleName] = &info;
    }
    return byName;
}

// Looks in the one place that the entry names. A downloaded copy does not make up for a missing
// one in the application, nor the other way round.
bool IsWhereItSays(const BundleInfo& local) {
    return local.stream ? FileList::FindStreamFile(local.bundleName) : FileList::FindLocalFile(local.bundleName);
}

// Archives are unpacked and byte code is copied before they are used.
bool IsUsedInPlace(const std::string& bundleName) {
    return !bundleName.ends_with(".zip") && !bundleName.starts_with("jit_");
}

}

std::string FileListUtils::ModeName() {
    static constexpr const char* names[] = {"Update_CRC", "Update_MD5", "Update_CRCANDMD5", "Update_CRCORMD5",
                                            "Update_End"};
    // Mode 1 gives index 0. Mode 0 would give -1, which wraps to a huge unsigned number, fails the
    // range check and comes out as "0".
    const auto index = static_cast<std::size_t>(s_updateMode - Update_CRC);
    return index < std::size(names) ? names[index] : std::to_string(s_updateMode);
}

void BundleInfo::Fields(engine::FieldList& fields) {
    fields.Add("bundleName", &BundleInfo::bundleName);
    fields.Add("crc", &BundleInfo::crc);
    fields.Add("size", &BundleInfo::size);
    fields.Add("md5", &BundleInfo::md5);
    fields.Add("stream", &BundleInfo::stream);
}

// The names of the modes tell when to update, while the result tells when not to, so "and" and
// "or" change places. If the crc differs and the md5 is the same, Update_CRCANDMD5 returns true
// and Update_CRCORMD5 returns false.
bool BundleInfo::Equals(int mode, const BundleInfo& left, const BundleInfo& right) {
    const bool sameCrc = left.crc == right.crc, sameMd5 = left.md5 == right.md5;
    switch (mode) {
    case Update_CRC:
        return sameCrc;
    case Update_MD5:
        return sameMd5;
    case Update_CRCANDMD5:
        return sameCrc || sameMd5;
    case Update_CRCORMD5:
        return sameCrc && sameMd5;
    default:
        return true;
    }
}

// emplace leaves an existing key alone, so the index points to the first entry of a repeated name.
FileList::FileList(Entries entries) : m_FileList(std::move(entries)) {
    for (std::size_t i = 0; i < m_FileList.size(); ++i)
        m_places.emplace(m_FileList[i].bundleName, i);
}

// The pointer leads into the vector and is void once an entry is appended or removed. An empty
// name finds nothing, even if an entry has one.
const BundleInfo* FileList::GetBundleInfo(const std::string& bundleName) const {
    const auto place = bundleName.empty() ? m_places.end() : m_places.find(bundleName);
    return place == m_places.end() ? nullptr : &m_FileList[place->second];
}

BundleInfo& FileList::AddBundleInfo(const BundleInfo& info) {
    // The size before the append is the position that a new entry will get. For a known name
    // emplace changes nothing and returns the old position.
    const auto [place, isNew] = m_places.emplace(info.bundleName, m_FileList.size());
    if (isNew)
        m_FileList.push_back({.bundleName = info.bundleName});
    // The fields are copied one by one to leave stream alone; AddDownloaded relies on the returned
    // reference to set it afterwards.
    BundleInfo& entry = m_FileList[place->second];
    entry.crc = info.crc;
    entry.size = info.size;
    entry.md5 = info.md5;
    return entry;
}

void FileList::Remove(const Entries& some) {
    std::set<std::string_view> names;
    // The set holds views of the names, so the entries passed in must not be this list's own.
    for (const BundleInfo& info : some)
        names.insert(info.bundleName);
    // Every entry of a given name goes, repeated ones too. The positions behind them shift, so the
    // list is built anew to get a correct index.
    std::erase_if(m_FileList, [&](const BundleInfo& info) { return names.contains(info.bundleName); });
    *this = FileList(std::move(m_FileList));
}

void FileList::SetStream(const std::string& bundleName, bool stream) {
    const auto place = m_places.find(bundleName);
    if (place != m_places.end())
        m_FileList[place->second].stream = stream;
}

// A package is missing if it is unknown, differs under the current update mode, or is not where
// the local entry says. The file is looked for last, when the entry alone gives no reason to fetch
// it.
FileList::Entries FileList::GetDiff(const FileList& local, const FileList& server) {
    const auto known = GetBundleInfoDic(local);
    Entries missing;
    for (const BundleInfo& info : server.m_FileList) {
        const auto found = known.find(info.bundleName);
        if (found == known.end() || !BundleInfo::Equals(FileListUtils::s_updateMode, info, *found->second) ||
            !IsWhereItSays(*found->second))
            missing.push_back(info);
    }
    return missing;
}

FileList::Entries FileList::GetMiniDiff(const FileList& local, const FileList& server) {
    const auto known = GetBundleInfoDic(local);
    Entries missing;
    for (const BundleInfo& info : server.m_FileList) {
        const auto found = known.find(info.bundleName);
        // Check sums play no part here. A package that the local list does not name still counts
        // as present if its file lies in either place.
        const bool isThere = found != known.end() ? IsWhereItSays(*found->second)
                                                  : FindLocalFile(info.bundleName) || FindStreamFile(info.bundleName);
        if (!isThere)
            missing.push_back(info);
    }
    return missing;
}

FileList::Entries FileList::GetStreamingAssetsDiff(FileList& local, const FileList& packaged, bool& isPartial) {
    Entries merged;
    isPartial = false;
    for (BundleInfo info : packaged.m_FileList) {
        // Archives and byte code get false even when the application has them, because their
        // unpacked or copied form is what serves.
        info.stream = IsUsedInPlace(info.bundleName);
        if (!FindStreamFile(info.bundleName)) {
            info.stream = false;
            isPartial = true;
            // A package that the application lacks but the local list knows is left out of the
            // result, so that merging does not replace the crc, size and md5 of the local copy. An
            // unknown one is merged with stream false.
            if (local.HasBundle(info.bundleName)) {
                local.SetStream(info.bundleName, false);
                continue;
            }
        }
        merged.push_back(std::move(info));
    }
    return merged;
}

// Entries served from the application pass without a look at the disk. The first missing file ends
// the search, and an empty list is complete.
bool FileList::IsComplete(const std::string& localBundlePath) const {
    for (const BundleInfo& info : m_FileList) {
        const auto path = engine::SafePath(localBundlePath, info.bundleName);
        if (info.stream || (path && engine::FileExists(*path)))
            continue;
        engine::LogInfo("not local res-{0}/{1}", localBundlePath, info.bundleName);
        return false;
    }
    return true;
}

std::int64_t FileList::GetListSize(const Entries& list) {
    // The sum has 64 bits because two packages of 3 GB already exceed the 32 bits of a single
    // size.
    std::int64_t size = 0;
    for (const BundleInfo& info : list)
        size += info.size;
    return size;
}

bool FileList::FindLocalFile(const std::string& dataPath) {
    const auto path = engine::SafePath(ResourcePath::persistentBundlePath(), dataPath);
    return path && engine::FileExists(*path);
}

bool FileList::FindStreamFile(const std::string& dataPath) {
    return FindStreamFileEx(engine::Format("{0}/{1}", ResourceConst::PkgBundleFolder, dataPath));
}

bool FileList::FindStreamFileEx(const std::string& dataPath) {
    return PluginTool::instance().AssetFileExist(dataPath);
}

std::string FileList::ToJson() const {
    Json entries{Json::List()};
    for (const BundleInfo& info : m_FileList)
        entries.Add(Json::Members{{"bundleName", info.bundleName},
                                  {"crc", info.crc},
                                  {"size", info.size},
                                  {"md5", info.md5},
                                  {"stream", info.stream}});
    return Json(Json::Members{{"m_FileList", std::move(entries)}}).Dump();
}

// None if the text cannot be parsed. The constructor builds the index anew, as the text holds just
// the entries.
std::optional<FileList> FileList::FromJson(std::string_view text, std::string* error) {
    const auto json = Json::Parse(text, error);
    if (!json)
        return {};
    Entries entries;
    for (const Json& entry : (*json)["m_FileList"].Items())
        entries.push_back({.bundleName = entry["bundleName"].Text(),
                           .crc = static_cast<std::uint32_t>(entry["crc"].Integer()),
                           .size = static_cast<std::uint32_t>(entry["size"].Integer()),
                           .md5 = entry["md5"].Text(),
                           .stream = entry["stream"].Bool()});
    return FileList(std::move(entries));
}

// Entries of the new list are looked up in the old one and then the reverse. Added and changed
// entries are taken from the new list, deleted ones from the old, so each size is that of the
// version concerned.
FileListDifferenceData FileListDifferenceData::Compare(const FileList& newList, const FileList& oldList,
                                                       bool remove_old, int mode) {
    FileListDifferenceData difference;
    for (const BundleInfo& info : newList.List()) {
        const BundleInfo* const old = oldList.GetBundleInfo(info.bundleName);
        if (!old)
            difference.addList.push_back(info);
        else if (!BundleInfo::Equals(mode, *old, info))
            difference.modifiyList.push_back(info);
    }
    for (const BundleInfo& info : oldList.List()) {
        if (!remove_old && !newList.HasBundle(info.bundleName))
            difference.deleteList.push_back(info);
    }
    return difference;
}

// The unit is 1024 * 1024 bytes: 1572864 gives "1.50MB".
std::string FileListDifferenceData::Size2String(std::int64_t size) {
    return engine::Format("{0:0.00}MB", static_cast<float>(size) / 1024 / 1024);
}

// The placeholders are {0} for added and changed together, {1} added, {2} changed and {3} deleted.
// Deleted packages do not count towards {0}.
std::string FileListDifferenceData::SizesAs(std::string_view format) const {
    return engine::Format(format, Size2String(add_size() + modifiy_size()), Size2String(add_size()),
                          Size2String(modifiy_size()), Size2String(delete_size()));
}

std::string FileListDifferenceData::strInfo() const {
    return SizesAs("本地打包较上次需要更新{0} （增加：{1}，改变：{2}，删除：{3}）");
}

std::string FileListDifferenceData::ToString() const {
    return SizesAs("本地打包较上次需要更新{0}\n其中：\n增加：{1}\n改变：{2}\n删除：{3}");
}

}
