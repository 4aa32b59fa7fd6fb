#pragma once

#include "engine/files/File.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common::Config {

class TableReader;

// Where a record lies in its pack.
struct StoredRecord {
    std::uint16_t typeKey = 0;
    std::int32_t length = 0;
    std::int64_t position = 0;
};

// What packs of both kinds share: the open file, the type table and the records that the offsets lead to. Whatever
// reads throws std::runtime_error when the file is cut off or broken there.
class PackFile {
public:
    StoredRecord RecordAt(std::int32_t offset) const;
    std::string ReadBytes(const StoredRecord& stored) const;
    // None when no record type of this client has the stored type's name.
    std::unique_ptr<Record> ReadRecord(const StoredRecord& stored) const;

    // Empty and none for a type key that the type table lacks.
    std::string TypeName(std::uint16_t typeKey) const;
    const RecordType* Type(std::uint16_t typeKey) const;

protected:
    explicit PackFile(const std::string& path);

    void AddType(std::uint16_t typeKey, std::string name);
    void CheckOffset(std::int32_t offset) const;

    engine::FileReader m_file;

private:
    struct NamedType {
        std::string name;
        const RecordType* type = nullptr;
    };

    std::unordered_map<std::uint16_t, NamedType> m_types;
};

}
