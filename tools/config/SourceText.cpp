#include "tools/config/SourceText.h"

#include "engine/base/Format.h"
#include "engine/files/File.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>

namespace Ombrin::Tools {

using namespace google::protobuf;

namespace {

// Keeps the first error; the parser counts lines from 0.
class FirstError : public io::ErrorCollector {
public:
    void AddError(int atLine, int, const std::string& message) override {
        if (text.empty()) {
            line = atLine + 1;
            text = message;
        }
    }
    int line = 0;
    std::string text;
};

void Parse(const std::string& file, Record& record, TextFormat::ParseInfoTree& lines) {
    std::string error;
    const std::optional<std::string> source = engine::ReadFile(file, &error);
    if (!source)
        throw SourceError(file, 1, error);
    FirstError firstError;
    TextFormat::Parser parser;
    parser.RecordErrorsTo(&firstError);
    parser.WriteLocationsTo(&lines);
    if (!parser.ParseFromString(*source, &record))
        throw SourceError(file, firstError.line, firstError.text);
}

}

SourceError::SourceError(const std::string& file, int line, std::string_view text)
    : std::runtime_error(engine::Format("{0}:{1}: {2}", file, line, text)) {}

std::unique_ptr<Record> ReadRecord(const std::string& file, const RecordType* type) {
    std::unique_ptr<Record> record = NewRecord(type);
    TextFormat::ParseInfoTree lines;
    Parse(file, *record, lines);
    return record;
}

std::vector<SourceRecord> ReadRecords(const std::string& file, const RecordType* type) {
    // A type that holds nothing but a list of these records, made for this file.
    FileDescriptorProto definition;
    definition.set_name("records");
    definition.add_dependency(type->file()->name());
    DescriptorProto& listType = *definition.add_message_type();
    listType.set_name("Records");
    FieldDescriptorProto& element = *listType.add_field();
    element.set_name("record");
    element.set_number(1);
    element.set_label(FieldDescriptorProto::LABEL_REPEATED);
    element.set_type(FieldDescriptorProto::TYPE_MESSAGE);
    element.set_type_name("." + type->full_name());

    DescriptorPool pool(DescriptorPool::generated_pool());
    const FieldDescriptor* field = pool.BuildFile(definition)->message_type(0)->field(0);
    DynamicMessageFactory factory(&pool);
    factory.SetDelegateToGeneratedFactory(true);
    const std::unique_ptr<Record> list(factory.GetPrototype(field->containing_type())->New());

    TextFormat::ParseInfoTree lines;
    Parse(file, *list, lines);
    std::vector<SourceRecord> records;
    for (int i = 0; i < list->GetReflection()->FieldSize(*list, field); ++i) {
        std::unique_ptr<Record> record = NewRecord(type);
        record->CopyFrom(list->GetReflection()->GetRepeatedMessage(*list, field, i));
        records.push_back({std::move(record), lines.GetLocation(field, i).line + 1});
    }
    return records;
}

}
