#pragma once

#include "client/config/GameConfigConst.h"
#include "client/config/SheetPack.h"

namespace Ombrin::Common {

// The records of the sheet pack, by sheet and id. A record is decoded once and then shared: nobody changes it, and
// pointers to it stay good until the end of the run. What is not there, or is broken, reads as none. Main thread only.
class SheetCfgManager {
public:
    static SheetCfgManager& GetInstance();

    // Opens the pack in this folder, and unpacks it first where that is needed. Without a whole pack every look-up
    // gives none.
    bool OnInit(const std::string& confFolder);
    void Clear();

    template <class T>
    const T* GetSheetConfigByID(std::int32_t id,
                                std::string_view sheetName = Config::GameConfigConst::IntSheetNameStr) {
        return static_cast<const T*>(GetSheetConfigByID(id, sheetName, T::descriptor()));
    }
    const Record* GetSheetConfigByID(std::int32_t id, std::string_view sheetName, const RecordType* type);

    // The message of the record with this type key, for scripts. Throws std::runtime_error when the pack is broken
    // there.
    std::optional<std::string> GetSheetBytesByID(std::string_view sheetName, std::int32_t sheetType, std::int32_t id);
    std::vector<std::int32_t> GetSheetObjIDs(std::string_view sheetName) const;
    std::vector<std::string> GetAllSheets() const;

private:
    using IdAndType = std::pair<std::int32_t, const RecordType*>;
    struct Hash {
        std::size_t operator()(const IdAndType& key) const;
    };
    // None for a type that the id does not carry, and for a record that is broken.
    using Records = std::unordered_map<IdAndType, std::unique_ptr<const Record>, Hash>;

    std::unique_ptr<const Record> Read(Config::SheetPack::Entries entries, const RecordType* type) const;

    std::optional<Config::SheetPack> m_pack;
    std::map<std::string, Records, std::less<>> m_records;
    // Those of packs that are closed by now; somebody may still hold them.
    std::vector<Records> m_earlierRecords;
};

// As GetSheetConfigByID: FindSheet<CfgPetSheet>(7).
template <class T>
const T* FindSheet(std::int32_t id) {
    return SheetCfgManager::GetInstance().GetSheetConfigByID<T>(id);
}

}
