/*
 * Lays out the binary packs: a header with the group's name, entries that lead to records by
 * offset, a table of types, and the records at the end. Offsets count from the start of the pack
 * and stand before what they lead to, so each is first written as 0 and filled in by Land once the
 * position is known.
 */
#include "tools/config/PackWriter.h"

#include <cstring>

#include "client/config/GameConfigConst.h"

namespace Ombrin::Tools {

namespace {

class PackBytes {
public:
    // Copies the number as it lies in memory, so the argument's type sets the width and the
    // machine sets the byte order. Hence the casts where it is called.
    template <class Number>
    void Add(Number number) {
        m_bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    // The name has to fit the length before it: at most 255 bytes for uint8_t and 65535 for
    // uint16_t.
    template <class Length>
    void AddName(std::string_view name) {
        Add(static_cast<Length>(name.size()));
        m_bytes += name;
    }
    // Room for an offset that is not known yet.
    std::size_t AddOffset() {
        Add(std::int32_t{0});
        return m_bytes.size() - sizeof(std::int32_t);
    }
    // The offset leads to what is added next.
    void Land(std::size_t offset) {
        // With the group "ab" and one sheet, the room for the sheet's offset is at 6 and the sheet
        // lands at 10. `offset` is an index because a pointer would not outlast the string's
        // growth.
        const auto position = static_cast<std::int32_t>(m_bytes.size());
        std::memcpy(m_bytes.data() + offset, &position, sizeof position);
    }
    void AddRecord(std::size_t offset, std::uint16_t typeKey, std::string_view message) {
        Land(offset);
        Add(typeKey);
        Add(static_cast<std::int32_t>(message.size()));
        m_bytes += message;
    }
    // Moves the bytes out, so it has to be the last call.
    std::string Take() { return std::move(m_bytes); }

private:
    std::string m_bytes;
};

}

std::string WriteSheetPack(const SheetPackContent& content) {
    PackBytes pack;
    pack.AddName<std::uint16_t>(content.group);
    pack.Add(static_cast<std::uint16_t>(content.sheets.size()));
    std::vector<std::size_t> sheetOffsets;
    for (std::size_t i = 0; i < content.sheets.size(); ++i)
        sheetOffsets.push_back(pack.AddOffset());

    // Records come after the table of types, so their offsets wait here until that is written.
    std::vector<std::pair<std::size_t, const SheetRecord*>> records;
    for (std::size_t i = 0; i < content.sheets.size(); ++i) {
        const Sheet& sheet = content.sheets[i];
        std::vector<const SheetRecord*> byId;
        for (const SheetRecord& record : sheet.records)
            byId.push_back(&record);
        // Stable, so that records which share an id keep the order of their sources.
        std::ranges::stable_sort(byId, {}, &SheetRecord::id);

        pack.Land(sheetOffsets[i]);
        pack.AddName<std::uint16_t>(sheet.name);
        // The flag shares the number with the count, which has to stay clear of its bit.
        pack.Add(static_cast<std::uint32_t>(byId.size()) |
                 (sheet.hasIds ? 0 : Common::Config::GameConfigConst::NoIdTable));
        // Such a sheet ends with its count; neither ids nor messages of its records are written.
        if (!sheet.hasIds)
            continue;
        for (const SheetRecord* record : byId) {
            pack.Add(record->id);
            records.emplace_back(pack.AddOffset(), record);
        }
    }

    pack.Add(static_cast<std::uint16_t>(content.types.size()));
    for (const auto& [key, name] : content.types) {
        pack.Add(key);
        pack.AddName<std::uint8_t>(name);
    }
    for (const auto& [offset, record] : records)
        pack.AddRecord(offset, record->typeKey, record->message);
    return pack.Take();
}

std::string WriteXmlPack(std::string_view group, const std::vector<NamedConfig>& configs) {
    PackBytes pack;
    pack.AddName<std::uint16_t>(group);
    pack.Add(static_cast<std::uint16_t>(configs.size()));
    std::vector<std::size_t> offsets;
    // A type's place in this list is its key: configurations of types A, B and A get 0, 1 and 0.
    std::vector<std::string> types;
    for (const NamedConfig& config : configs) {
        pack.AddName<std::uint16_t>(config.name);
        offsets.push_back(pack.AddOffset());
        if (std::ranges::find(types, config.typeName) == types.end())
            types.push_back(config.typeName);
    }
    pack.Add(static_cast<std::uint16_t>(types.size()));
    for (const std::string& type : types)
        pack.AddName<std::uint8_t>(type);
    for (std::size_t i = 0; i < configs.size(); ++i) {
        const auto key = std::ranges::find(types, configs[i].typeName) - types.begin();
        pack.AddRecord(offsets[i], static_cast<std::uint16_t>(key), configs[i].message);
    }
    return pack.Take();
}

}
