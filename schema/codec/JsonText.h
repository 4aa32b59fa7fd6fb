#pragma once

#include "schema/codec/Records.h"

namespace Ombrin {

// Records as JSON objects, whose members have the names of the fields. Members that the record lacks are passed over.
// False, with the reason, when the text is no such object; the record is empty then.
bool ReadJson(std::string_view text, Record& record, std::string* error = nullptr);
// Compact, with every field.
std::string WriteJson(const Record& record);

}
