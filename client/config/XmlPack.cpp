#include "client/config/XmlPack.h"

#include "client/config/TableReader.h"
#include "engine/base/Log.h"

namespace Ombrin::Common::Config {

XmlPack::XmlPack(const std::string& path) : PackFile(path) {
    TableReader tables(m_file);
    // The name of its group, which says no more than that of the file.
    tables.ReadName<std::uint16_t>();
    for (int left = tables.Read<std::uint16_t>(); left > 0; --left) {
        std::string name = tables.ReadName<std::uint16_t>();
        const auto offset = tables.Read<std::int32_t>();
        CheckOffset(offset);
        if (const auto [known, isNew] = m_offsets.try_emplace(std::move(name), offset); !isNew)
            engine::LogError("Xml: {0} is already existed !", known->first);
    }
    const auto typeCount = tables.Read<std::uint16_t>();
    for (std::uint16_t key = 0; key < typeCount; ++key)
        AddType(key, tables.ReadName<std::uint8_t>());
}

std::optional<StoredRecord> XmlPack::Find(std::string_view name) const {
    const auto found = m_offsets.find(name);
    return found == m_offsets.end() ? std::nullopt : std::optional(RecordAt(found->second));
}

std::vector<std::string> XmlPack::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, offset] : m_offsets)
        names.push_back(name);
    return names;
}

}
