/*
 * Writes any record as text by protobuf reflection, so that a new record type needs no code here.
 * RecordText walks the fields in the order of their declaration, FieldText tells lists from single
 * values, and ValueText turns one value into text. For a nested message ValueText calls RecordText
 * again, so the depth of the calls follows the nesting of the record.
 */
#include "client/config/RecordText.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Ombrin::Common {

using google::protobuf::FieldDescriptor;

namespace {

// One value, or the one at this place of a list.
std::string ValueText(const Record& record, const FieldDescriptor& field, int index) {
    const google::protobuf::Reflection& fields = *record.GetReflection();
    const bool isList = field.is_repeated();
    const auto text = [](auto value) { return engine::Format("{0}", value); };
    switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
        return text(isList ? fields.GetRepeatedInt32(record, &field, index) : fields.GetInt32(record, &field));
    case FieldDescriptor::CPPTYPE_INT64:
        return text(isList ? fields.GetRepeatedInt64(record, &field, index) : fields.GetInt64(record, &field));
    case FieldDescriptor::CPPTYPE_UINT32:
        return text(isList ? fields.GetRepeatedUInt32(record, &field, index) : fields.GetUInt32(record, &field));
    case FieldDescriptor::CPPTYPE_FLOAT:
        return text(isList ? fields.GetRepeatedFloat(record, &field, index) : fields.GetFloat(record, &field));
    case FieldDescriptor::CPPTYPE_BOOL:
        return text(isList ? fields.GetRepeatedBool(record, &field, index) : fields.GetBool(record, &field));
    case FieldDescriptor::CPPTYPE_STRING:
        // Strings go in without quotes or escapes. One that holds ", " looks like two fields, so
        // the text is for reading and not for parsing back.
        return isList ? fields.GetRepeatedString(record, &field, index) : fields.GetString(record, &field);
    case FieldDescriptor::CPPTYPE_MESSAGE:
        if (isList)
            return RecordText(fields.GetRepeatedMessage(record, &field, index));
        // For an unset message GetMessage would return the default instance. Without this check
        // its defaults would be printed as if they were set, and a type that contains itself would
        // recurse without end.
        return fields.HasField(record, &field) ? RecordText(fields.GetMessage(record, &field)) : std::string();
    // Enums, doubles and unsigned 64-bit numbers come here: the field's name and colon still
    // appear, with nothing behind them.
    default:
        return {};
    }
}

std::string FieldText(const Record& record, const FieldDescriptor& field) {
    // The index means nothing for a single value; FieldSize below may be asked for repeated fields
    // only.
    if (!field.is_repeated())
        return ValueText(record, field, 0);
    std::vector<std::string> values;
    for (int i = 0; i < record.GetReflection()->FieldSize(record, &field); ++i)
        values.push_back(ValueText(record, field, i));
    // The values 1 and 2 become "[1, 2]", an empty list "[]".
    return "[" + engine::Join(values, ", ") + "]";
}

}

std::string RecordText(const Record& record) {
    const RecordType& type = *record.GetDescriptor();
    std::vector<std::string> fields;
    for (int i = 0; i < type.field_count(); ++i)
        fields.push_back(type.field(i)->name() + ":" + FieldText(record, *type.field(i)));
    return "[" + type.name() + "]{" + engine::Join(fields, ", ") + "}";
}

}
