#pragma once

#include <list>
#include <unordered_set>

#include "client/resources/filelist/FileList.h"

namespace Ombrin {

// The packages that are still to be fetched, in their order, and quickly found by name.
class MissingPackages {
public:
    void Assign(FileList::Entries entries);
    FileList::Entries Entries() const { return {m_list.begin(), m_list.end()}; }

    const BundleInfo* Find(const std::string& bundleName) const;
    // None for one that the server has refused, too.
    const BundleInfo* FindWanted(const std::string& bundleName) const {
        return IsRefused(bundleName) ? nullptr : Find(bundleName);
    }
    bool Remove(const std::string& bundleName);
    void MoveToEnd(const std::string& bundleName);
    // The first that the server has not refused.
    const BundleInfo* Next() const;

    // It stays in the list, but nobody tries again in this run.
    void Refuse(const std::string& bundleName) { m_refused.insert(bundleName); }
    bool IsRefused(const std::string& bundleName) const { return m_refused.contains(bundleName); }

    bool IsEmpty() const { return m_list.empty(); }
    std::size_t Count() const { return m_list.size(); }
    std::int64_t Size() const { return m_size; }

private:
    std::list<BundleInfo> m_list;
    std::unordered_map<std::string, std::list<BundleInfo>::iterator> m_places;
    std::unordered_set<std::string> m_refused;
    std::int64_t m_size = 0;
};

}
