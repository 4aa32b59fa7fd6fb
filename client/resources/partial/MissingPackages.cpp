/*
 * Keeps the order in a linked list and finds entries through a map from name to list position.
 * Each change touches both, and the total size with them.
 */
#include "client/resources/partial/MissingPackages.h"

namespace Ombrin {

// Refusals are forgotten here too, as the whole object starts anew.
void MissingPackages::Assign(FileList::Entries entries) {
    *this = {};
    for (BundleInfo& info : entries) {
        // The first entry of a name counts, so the size has no duplicates in it.
        if (m_places.contains(info.bundleName))
            continue;
        m_size += info.size;
        m_list.push_back(std::move(info));
        // The name is read from the list, since info has been moved from.
        m_places.emplace(m_list.back().bundleName, std::prev(m_list.end()));
    }
}

const BundleInfo* MissingPackages::Find(const std::string& bundleName) const {
    const auto place = m_places.find(bundleName);
    return place == m_places.end() ? nullptr : &*place->second;
}

bool MissingPackages::Remove(const std::string& bundleName) {
    const auto place = m_places.find(bundleName);
    if (place == m_places.end())
        return false;
    m_size -= place->second->size;
    m_list.erase(place->second);
    m_places.erase(place);
    return true;
}

void MissingPackages::MoveToEnd(const std::string& bundleName) {
    const auto place = m_places.find(bundleName);
    // Splicing moves the node itself, so the position kept in the map stays valid.
    if (place != m_places.end())
        m_list.splice(m_list.end(), m_list, place->second);
}

const BundleInfo* MissingPackages::Next() const {
    const auto next =
        std::ranges::find_if(m_list, [this](const BundleInfo& info) { return !IsRefused(info.bundleName); });
    return next == m_list.end() ? nullptr : &*next;
}

}
