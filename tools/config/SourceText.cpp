/*
 * Reads records from files in protobuf's text format and turns whatever goes wrong into a
 * SourceError with file and line. ReadRecord and ReadRecords make an empty message and hand it to
 * Parse, which loads the file, passes its text through Prepare and gives the result to protobuf's
 * parser. Prepare checks the words and puts numbers for names, but keeps each word on its line, so
 * the places that the parser reports hold for the source too. ReadRecords wraps the wanted type in
 * a list type made at run time, then takes the list apart.
 */
#include "tools/config/SourceText.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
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
    // Empty as long as nothing went wrong; Prepare asks this after each word.
    std::string text;
};

// NextCharacter moves by one byte where it can't read a character, so a replacement after a single
// step means broken bytes. An empty text passes, and Prepare counts on that for words that are not
// strings.
bool IsUtf8(std::string_view text) {
    constexpr char32_t Replacement = 0xFFFD;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t start = at;
        // The replacement itself is three bytes long.
        if (engine::NextCharacter(text, at) == Replacement && at == start + 1)
            return false;
    }
    return true;
}

// What stands for a name in the place of a value: fields with the values of an enumeration are plain numbers.
std::string ValueOf(const std::string& name) {
    // Values of an enumeration are named beside their type, not inside it, so the package and the
    // name are enough. The first package that knows the name wins. Other words, such as true, go
    // on to the parser unchanged.
    for (const char* const package : {"Ombrin.Common.Config.", "EditorConf.", "PBProto."}) {
        if (const auto* const value = DescriptorPool::generated_pool()->FindEnumValueByName(package + name))
            return std::to_string(value->number());
    }
    return name;
}

// The source as the parser needs it, with every word on its line. The parser itself takes 010 for 8, and any bytes for
// a text.
std::string Prepare(const std::string& file, const std::string& source) {
    io::ArrayInputStream input(source.data(), static_cast<int>(source.size()));
    FirstError firstError;
    io::Tokenizer words(&input, &firstError);
    // These are the settings of protobuf's own text parser, so that both split the source into the
    // same words.
    words.set_comment_style(io::Tokenizer::SH_COMMENT_STYLE);
    words.set_allow_f_after_float(true);
    words.set_require_space_after_number(false);
    std::string prepared;
    int line = 0;
    bool isValue = false;
    while (words.Next()) {
        const io::Tokenizer::Token& word = words.current();
        const std::string& text = word.text;
        // Stops 010, but lets a single 0 and 0x10 through. A minus is a word of its own, so -010
        // is stopped too.
        if (word.type == io::Tokenizer::TYPE_INTEGER && text.size() > 1 && text[0] == '0' && std::isdigit(text[1]))
            throw SourceError(file, word.line + 1, engine::Format("{0} begins with a 0", text));
        if (!firstError.text.empty())
            throw SourceError(file, firstError.line, firstError.text);
        std::string content;
        if (word.type == io::Tokenizer::TYPE_STRING)
            io::Tokenizer::ParseString(text, &content);
        if (!IsUtf8(content))
            throw SourceError(file, word.line + 1, "this text is not UTF-8");
        prepared.append(static_cast<std::size_t>(word.line - line), '\n').append(" ");
        prepared += isValue && word.type == io::Tokenizer::TYPE_IDENTIFIER ? ValueOf(text) : text;
        line = word.line;
        isValue = text == ":" || text == "[" || text == ",";
    }
    // The tokenizer can also meet an error after the last word, when Next returns false and the
    // loop no longer looks.
    if (!firstError.text.empty())
        throw SourceError(file, firstError.line, firstError.text);
    return prepared;
}

void Parse(const std::string& file, Record& record, TextFormat::ParseInfoTree& lines) {
    std::string error;
    const std::optional<std::string> source = engine::ReadFile(file, &error);
    if (!source)
        throw SourceError(file, 1, error);
    FirstError firstError;
    TextFormat::Parser parser;
    parser.RecordErrorsTo(&firstError);
    parser.WriteLocationsTo(&lines);
    if (!parser.ParseFromString(Prepare(file, *source), &record))
        throw SourceError(file, firstError.line, firstError.text);
}

}

SourceError::SourceError(const std::string& file, int line, std::string_view text)
    : std::runtime_error(engine::Format("{0}:{1}: {2}", file, line, text)) {}

SourceRecord ReadRecord(const std::string& file, const RecordType* type) {
    const auto lines = std::make_shared<TextFormat::ParseInfoTree>();
    SourceRecord source{.record = NewRecord(type), .lines = lines};
    Parse(file, *source.record, *lines);
    return source;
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
    // The leading dot marks a full name, so that the search doesn't start inside the new file.
    element.set_type_name("." + type->full_name());

    // The generated pool lies beneath this one and supplies the type's own file; BuildFile returns
    // null if that file is not there. Pool, factory and list must be declared in this order, since
    // each needs the one before it until it is destroyed.
    DescriptorPool pool(DescriptorPool::generated_pool());
    const FieldDescriptor* field = pool.BuildFile(definition)->message_type(0)->field(0);
    DynamicMessageFactory factory(&pool);
    // The elements then are of the compiled class, like those from NewRecord, and not dynamic
    // ones.
    factory.SetDelegateToGeneratedFactory(true);
    const std::unique_ptr<Record> list(factory.GetPrototype(field->containing_type())->New());

    const auto lines = std::make_shared<TextFormat::ParseInfoTree>();
    Parse(file, *list, *lines);
    std::vector<SourceRecord> records;
    for (int i = 0; i < list->GetReflection()->FieldSize(*list, field); ++i) {
        std::unique_ptr<Record> record = NewRecord(type);
        // Copied because the list goes away at the end of this function.
        record->CopyFrom(list->GetReflection()->GetRepeatedMessage(*list, field, i));
        // The part holds on to the whole.
        records.push_back(
            {std::move(record), lines->GetLocation(field, i).line + 1, {lines, lines->GetTreeForNested(field, i)}});
    }
    return records;
}

}
