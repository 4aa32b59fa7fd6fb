/*
 * Looks records up in the sheet pack and keeps each decoded one. GetSheetConfigByID asks the kept
 * records first, then finds the entries of the id in the pack, and Read decodes the one of the
 * wanted type. OnInit has to open the pack before anything is found. GetSheetBytesByID goes past
 * the kept records and reads the file on each call.
 */
#include "client/config/SheetCfgManager.h"

#include "client/config/CfgSaveMgr.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"

namespace Ombrin::Common {

using Config::SheetPack;
using Config::StoredRecord;

SheetCfgManager& SheetCfgManager::GetInstance() {
    return engine::Service<SheetCfgManager>::Get();
}

bool SheetCfgManager::OnInit(const std::string& confFolder) {
    // Comes first so that a failed opening leaves no pack at all, and so that records of the old
    // pack are not found under the new one.
    Clear();
    return CfgSaveMgr::OpenPack(confFolder, Config::GameConfigConst::SheetConfigFileName,
                                [&](const std::string& path) { m_pack.emplace(path); });
}

void SheetCfgManager::Clear() {
    m_pack.reset();
    for (auto& [sheet, records] : m_records)
        m_earlierRecords.push_back(std::move(records));
    m_records.clear();
}

const Record* SheetCfgManager::GetSheetConfigByID(std::int32_t id, std::string_view sheetName, const RecordType* type) {
    if (id == 0 || !m_pack)
        return nullptr;
    // The map compares with std::less<>, so the view is searched for directly and a string is made
    // only for a sheet's first use.
    auto records = m_records.find(sheetName);
    if (records == m_records.end())
        records = m_records.try_emplace(std::string(sheetName)).first;
    const IdAndType key(id, type);
    // What is found may be null: a type that the id lacks, or a broken record, is remembered too
    // and not read again.
    if (const auto known = records->second.find(key); known != records->second.end())
        return known->second.get();

    const SheetPack::Entries entries = m_pack->Find(sheetName, id);
    // An id without entries is not remembered, so it is searched for anew each time.
    if (entries.empty())
        return nullptr;
    std::unique_ptr<const Record> record;
    try {
        record = Read(entries, type);
    } catch (const std::exception& error) {
        // The record stays null and is stored like that below, so a broken one is logged once
        // until the next Clear, not on each call.
        engine::LogError("Sheet {0}, id {1}: {2}", sheetName, id, error.what());
    }
    return records->second.emplace(key, std::move(record)).first->second.get();
}

std::unique_ptr<const Record> SheetCfgManager::Read(SheetPack::Entries entries, const RecordType* type) const {
    for (const SheetPack::Entry& entry : entries) {
        const StoredRecord stored = m_pack->RecordAt(entry.offset);
        // One id can have records of several types. Only the heads are read until the type fits,
        // and only that record is decoded.
        if (m_pack->Type(stored.typeKey) == type)
            return m_pack->ReadRecord(stored);
    }
    return nullptr;
}

std::optional<std::string> SheetCfgManager::GetSheetBytesByID(std::string_view sheetName, std::int32_t sheetType,
                                                              std::int32_t id) {
    if (!m_pack)
        return std::nullopt;
    for (const SheetPack::Entry& entry : m_pack->Find(sheetName, id)) {
        const StoredRecord stored = m_pack->RecordAt(entry.offset);
        // Compares the stored key itself, so this also finds records whose type the client does
        // not know. A sheetType outside 0 to 65535 matches nothing.
        if (stored.typeKey == sheetType)
            return m_pack->ReadBytes(stored);
    }
    return std::nullopt;
}

std::vector<std::int32_t> SheetCfgManager::GetSheetObjIDs(std::string_view sheetName) const {
    std::vector<std::int32_t> ids;
    if (m_pack) {
        // An id appears once per entry: one that carries three records is listed three times.
        for (const SheetPack::Entry& entry : m_pack->Sheet(sheetName))
            ids.push_back(entry.id);
    }
    return ids;
}

std::vector<std::string> SheetCfgManager::GetAllSheets() const {
    return m_pack ? m_pack->Names() : std::vector<std::string>();
}

std::size_t SheetCfgManager::Hash::operator()(const IdAndType& key) const {
    return std::hash<const void*>()(key.second) * 31 + static_cast<std::uint32_t>(key.first);
}

}
