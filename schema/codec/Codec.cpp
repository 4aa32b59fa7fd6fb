/*
 * Encodes and decodes records with protobuf, then has WireTable drop defaults or check wire types
 * on the bytes.
 */
#include "schema/codec/Codec.h"

#include "schema/codec/WireTable.h"

namespace Ombrin {

void AppendEncoded(const Record& record, std::string& bytes) {
    // What `bytes` held before stays untouched; only the part from here on is shrunk, in place.
    const std::size_t start = bytes.size();
    record.AppendToString(&bytes);
    char* const begin = bytes.data() + start;
    char* const end = bytes.data() + bytes.size();
    const char* const newEnd = WireTable::Of(record.GetDescriptor()).DropDefaults(begin, end, begin);
    bytes.resize(static_cast<std::size_t>(newEnd - bytes.data()));
}

std::string Encode(const Record& record) {
    std::string bytes;
    AppendEncoded(record, bytes);
    return bytes;
}

bool Decode(std::string_view bytes, Record& record) {
    // The order matters: Fits tests no lengths, so the parser has to accept the bytes first. The
    // parser itself lets a wrong wire type pass as an unknown field.
    const bool isSound = bytes.size() <= INT_MAX &&
                         record.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())) &&
                         WireTable::Of(record.GetDescriptor()).Fits(bytes.data(), bytes.data() + bytes.size());
    if (!isSound)
        record.Clear();
    return isSound;
}

}
