#pragma once

#include "engine/object/Fields.h"

namespace engine {

// Which packages need which others. The packer writes it.
class PackageManifest : public Asset {
public:
    struct Entry {
        std::string name;
        std::vector<std::string> needs;
        static void Fields(FieldList& fields);
    };
    std::vector<Entry> packages;

    // All that the package needs, directly or not: its own needs first, then theirs, each once. None when the package
    // is not listed.
    std::optional<std::vector<std::string>> AllNeedsOf(std::string_view package) const;

    static void Fields(FieldList& fields) { fields.Add("packages", &PackageManifest::packages); }
    void Loaded() override;

private:
    std::unordered_map<std::string_view, const Entry*> m_byName;
};

}
