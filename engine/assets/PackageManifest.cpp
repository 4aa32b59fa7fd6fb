/*
 * Works out everything a package needs by following the listed needs breadth first. Loaded builds
 * the lookup out of views and pointers into `packages`, so that list must not change afterwards
 * without another Loaded.
 */
#include "engine/assets/PackageManifest.h"

namespace engine {

void PackageManifest::Entry::Fields(FieldList& fields) {
    fields.Add("name", &Entry::name);
    fields.Add("needs", &Entry::needs);
}

void PackageManifest::Loaded() {
    m_byName.clear();
    for (const Entry& entry : packages)
        m_byName.emplace(entry.name, &entry);
}

std::optional<std::vector<std::string>> PackageManifest::AllNeedsOf(std::string_view package) const {
    const auto start = m_byName.find(package);
    if (start == m_byName.end())
        return std::nullopt;
    std::vector<std::string> all;
    // The package itself counts as seen, so in a circle where A and B need each other, A's needs
    // are just B.
    std::set<std::string_view> seen{package};
    const auto add = [&](const Entry& entry) {
        for (const std::string& need : entry.needs) {
            if (seen.insert(need).second)
                all.push_back(need);
        }
    };
    add(*start->second);
    // `all` is also the queue and grows meanwhile, hence the index.
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (const auto next = m_byName.find(all[i]); next != m_byName.end())
            add(*next->second);
    }
    return all;
}

}
