#pragma once

#include <span>

#include "client/config/PackFile.h"

namespace Ombrin::Common::Config {

// The pack of the sheets. In a sheet an id may carry several records, as a rule one of each type.
class SheetPack : public PackFile {
public:
    struct Entry {
        std::int32_t id;
        std::int32_t offset;
    };
    // By ascending id.
    using Entries = std::span<const Entry>;

    // Throws std::runtime_error when the tables are not whole.
    explicit SheetPack(const std::string& path);

    Entries Sheet(std::string_view name) const;
    Entries Find(std::string_view sheet, std::int32_t id) const;
    std::vector<std::string> Names() const;

private:
    std::vector<Entry> ReadIdTable(TableReader& tables, std::uint32_t count) const;

    std::map<std::string, std::vector<Entry>, std::less<>> m_sheets;
};

}
