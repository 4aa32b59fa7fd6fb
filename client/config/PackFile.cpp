/*
 * Leads from an offset to a record in two steps. RecordAt reads the head that stands at the
 * offset, and ReadBytes or ReadRecord then fetch the message that this head describes. ReadRecord
 * needs the type table, so a derived class has to call AddType before records can be decoded. Each
 * read makes its own TableReader, so no reading position carries over from one call to the next.
 */
#include "client/config/PackFile.h"

#include "client/config/TableReader.h"
#include "engine/base/Format.h"
#include "schema/codec/Codec.h"

namespace Ombrin::Common::Config {

namespace {

// Added up field by field, 2 + 4 = 6 bytes, because a struct of both would usually be padded to 8.
constexpr std::int64_t HeadSize = sizeof(std::uint16_t) + sizeof(std::int32_t);

engine::FileReader Open(const std::string& path) {
    std::string error;
    std::optional<engine::FileReader> file = engine::FileReader::Open(path, &error);
    if (!file)
        throw std::runtime_error(error);
    return std::move(*file);
}

}

PackFile::PackFile(const std::string& path) : m_file(Open(path)) {}

void PackFile::AddType(std::uint16_t typeKey, std::string name) {
    // Looked up before the next line moves the name away. A null type is stored as well, so that
    // TypeName still knows the name.
    const RecordType* type = FindRecordType(name);
    m_types.insert_or_assign(typeKey, NamedType{std::move(name), type});
}

void PackFile::CheckOffset(std::int32_t offset) const {
    // The whole head must fit behind the offset: in a file of 100 bytes the last offset allowed is
    // 100 - 6 = 94.
    if (offset < 0 || offset > m_file.Size() - HeadSize)
        throw std::runtime_error(engine::Format("a record at {0}, outside the file", offset));
}

StoredRecord PackFile::RecordAt(std::int32_t offset) const {
    TableReader reader(m_file, HeadSize);
    reader.Seek(offset);
    StoredRecord stored;
    stored.typeKey = reader.Read<std::uint16_t>();
    stored.length = reader.Read<std::int32_t>();
    stored.position = reader.Position();
    // Checked here, before anybody reads that many bytes. A message at position 20 of a 100-byte
    // file may have at most 80.
    if (stored.length < 0 || stored.length > m_file.Size() - stored.position)
        throw std::runtime_error(engine::Format("the record at {0} does not end within the file", offset));
    return stored;
}

std::string PackFile::ReadBytes(const StoredRecord& stored) const {
    TableReader reader(m_file, 0);
    reader.Seek(stored.position);
    return std::string(reader.ReadBytes(stored.length));
}

std::unique_ptr<Record> PackFile::ReadRecord(const StoredRecord& stored) const {
    const RecordType* type = Type(stored.typeKey);
    if (!type)
        return nullptr;
    std::unique_ptr<Record> record = NewRecord(type);
    // The position named in this error is that of the message, 6 bytes behind the offset that
    // RecordAt names in its own.
    if (!Decode(ReadBytes(stored), *record))
        throw std::runtime_error(engine::Format("the record at {0} is no {1}", stored.position, type->full_name()));
    return record;
}

std::string PackFile::TypeName(std::uint16_t typeKey) const {
    const auto found = m_types.find(typeKey);
    return found == m_types.end() ? std::string() : found->second.name;
}

const RecordType* PackFile::Type(std::uint16_t typeKey) const {
    const auto found = m_types.find(typeKey);
    return found == m_types.end() ? nullptr : found->second.type;
}

}
