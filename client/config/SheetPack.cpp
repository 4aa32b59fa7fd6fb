/*
 * Reads the tables of a sheet pack when it is constructed: the sheet offsets, each sheet's ids,
 * then the type table. The records stay in the file until the base class fetches them by an
 * entry's offset. One reader goes through all the tables, so each step must leave it where the
 * next one begins. Find then needs only the tables in memory.
 */
#include "client/config/SheetPack.h"

#include "client/config/GameConfigConst.h"
#include "client/config/TableReader.h"
#include "engine/base/Log.h"

namespace Ombrin::Common::Config {

namespace {

// The count is widened before the multiplication, so that a large one does not wrap at 32 bits.
std::int64_t SizeOfIds(std::uint32_t count) {
    return std::int64_t{count} * std::int64_t{sizeof(SheetPack::Entry)};
}

}

SheetPack::SheetPack(const std::string& path) : PackFile(path) {
    TableReader tables(m_file);
    // The name of its group, which says no more than that of the file.
    tables.ReadName<std::uint16_t>();
    // All offsets are read before the first Seek, which takes the reader away from this list.
    std::vector<std::int32_t> offsets(tables.Read<std::uint16_t>());
    for (std::int32_t& offset : offsets)
        offset = tables.Read<std::int32_t>();

    for (const std::int32_t offset : offsets) {
        tables.Seek(offset);
        std::string name = tables.ReadName<std::uint16_t>();
        const auto count = tables.Read<std::uint32_t>();
        // The flag sits in the count itself. A sheet marked with it is still entered by name, so
        // Names lists it, but it has no entries.
        const bool hasIds = (count & GameConfigConst::NoIdTable) == 0;
        // Of two sheets with the same name the first one is kept.
        if (const auto [sheet, isNew] = m_sheets.try_emplace(std::move(name)); isNew) {
            if (hasIds)
                sheet->second = ReadIdTable(tables, count);
        } else {
            engine::LogError("Sheet :{0} is already existed !", sheet->first);
            // The type table stands behind the last sheet's ids, whether or not they are wanted.
            if (hasIds)
                tables.Seek(tables.Position() + SizeOfIds(count));
        }
    }

    // There is no Seek here: the table is read from where the last sheet's ids end.
    for (int left = tables.Read<std::uint16_t>(); left > 0; --left) {
        const auto key = tables.Read<std::uint16_t>();
        AddType(key, tables.ReadName<std::uint8_t>());
    }
}

std::vector<SheetPack::Entry> SheetPack::ReadIdTable(TableReader& tables, std::uint32_t count) const {
    const std::string_view bytes = tables.ReadBytes(SizeOfIds(count));
    std::vector<Entry> entries(count);
    // The bytes are copied as they are, so the layout of Entry must match that of the file. An
    // empty vector may have a null data(), which memcpy does not allow even for 0 bytes.
    if (count > 0)
        std::memcpy(entries.data(), bytes.data(), bytes.size());
    // Checked once on loading, so an entry's offset leaves room for a record's head when RecordAt
    // gets it.
    for (const Entry& entry : entries)
        CheckOffset(entry.offset);
    return entries;
}

SheetPack::Entries SheetPack::Sheet(std::string_view name) const {
    const auto found = m_sheets.find(name);
    // An unknown sheet and a sheet without ids look the same to the caller.
    return found == m_sheets.end() ? Entries() : Entries(found->second);
}

SheetPack::Entries SheetPack::Find(std::string_view sheet, std::int32_t id) const {
    const Entries entries = Sheet(sheet);
    // This binary search relies on entries in ascending order of id. With ids 3, 5, 5, 9 a search
    // for 5 gives the two in the middle, and one for 4 gives an empty range.
    const auto [first, last] = std::ranges::equal_range(entries, id, {}, &Entry::id);
    return {first, last};
}

std::vector<std::string> SheetPack::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, entries] : m_sheets)
        names.push_back(name);
    return names;
}

}
