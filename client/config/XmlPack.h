#pragma once

#include "client/config/PackFile.h"

namespace Ombrin::Common::Config {

// The pack of the named configurations: one record for each name.
class XmlPack : public PackFile {
public:
    // Throws std::runtime_error when the tables are not whole.
    explicit XmlPack(const std::string& path);

    std::optional<StoredRecord> Find(std::string_view name) const;
    std::vector<std::string> Names() const;

private:
    std::map<std::string, std::int32_t, std::less<>> m_offsets;
};

}
