#pragma once

#include "schema/codec/Records.h"

#include <google/protobuf/text_format.h>

namespace Ombrin::Tools {

// A mistake in a source file, "folder/file.txt:12: text".
class SourceError : public std::runtime_error {
public:
    SourceError(const std::string& file, int line, std::string_view text);
};

// Sources are records in protobuf's text format, in UTF-8 and with decimal numbers. A name of an enumeration may stand
// for its number. These throw a SourceError.

struct SourceRecord {
    std::unique_ptr<Record> record;
    int line = 1;
    // Where its fields stand; none for an empty one.
    std::shared_ptr<const google::protobuf::TextFormat::ParseInfoTree> lines{};
};
// A file that is one record.
SourceRecord ReadRecord(const std::string& file, const RecordType* type);
// A file of many records, each as "record { ... }".
std::vector<SourceRecord> ReadRecords(const std::string& file, const RecordType* type);

}
