/*
 * Reads and writes records as JSON with protobuf's own converter.
 */
#include "schema/codec/JsonText.h"

#include <google/protobuf/util/json_util.h>

namespace Ombrin {

using namespace google::protobuf::util;

bool ReadJson(std::string_view text, Record& record, std::string* error) {
    JsonParseOptions options;
    options.ignore_unknown_fields = true;
    const Status status =
        JsonStringToMessage(google::protobuf::StringPiece(text.data(), text.size()), &record, options);
    if (status.ok())
        return true;
    // The parser may have filled some fields before it met the fault.
    record.Clear();
    if (error)
        *error = status.ToString();
    return false;
}

std::string WriteJson(const Record& record) {
    JsonPrintOptions options;
    // Otherwise numbers, switches and texts at their default would be left out.
    options.always_print_primitive_fields = true;
    // Otherwise names would be turned into lowerCamelCase.
    options.preserve_proto_field_names = true;
    std::string text;
    // Even an empty record gives "{}", so an empty text means failure.
    return MessageToJsonString(record, &text, options).ok() ? text : std::string();
}

}
