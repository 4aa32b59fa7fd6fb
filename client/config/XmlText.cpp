#include "client/config/XmlText.h"

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "schema/startup/xml.pb.h"

#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>
#include <pugixml.hpp>

namespace Ombrin::Common {

using google::protobuf::FieldDescriptor;
using google::protobuf::Reflection;

namespace {

// The library would write them to standard error.
class NoErrors : public google::protobuf::io::ErrorCollector {
    void AddError(int, int, const std::string&) override {}
};

// Numbers of documents are decimal. The parser takes 010 for 8 and refuses 08.
std::string WithoutLeadingZeros(std::string text) {
    const auto isDigit = [&](std::size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
    const std::size_t first = std::min(text.find_first_not_of(" \t\r\n-"), text.size());
    while (isDigit(first) && text[first] == '0' && isDigit(first + 1))
        text.erase(first, 1);
    return text;
}

void AddText(const std::string& text, const FieldDescriptor& field, Record& record) {
    const Reflection& fields = *record.GetReflection();
    if (field.cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
        if (field.is_repeated())
            fields.AddString(&record, &field, text);
        else
            fields.SetString(&record, &field, text);
        return;
    }
    google::protobuf::TextFormat::Parser parser;
    NoErrors noErrors;
    parser.RecordErrorsTo(&noErrors);
    if (!parser.ParseFieldValueFromString(WithoutLeadingZeros(text), &field, &record))
        throw std::runtime_error(engine::Format("\"{0}\" is no value for {1}", text, field.name()));
}

void ReadElement(const pugi::xml_node& element, Record& record) {
    const Reflection& fields = *record.GetReflection();
    const RecordType& type = *record.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor& field = *type.field(i);
        const auto& options = field.options();
        if (options.HasExtension(xml_attribute)) {
            if (const auto attribute = element.attribute(options.GetExtension(xml_attribute).c_str()))
                AddText(attribute.value(), field, record);
            continue;
        }
        const std::string name = options.HasExtension(xml_element) ? options.GetExtension(xml_element) : field.name();
        for (const pugi::xml_node& child : element.children(name.c_str())) {
            if (!field.message_type())
                AddText(child.text().get(), field, record);
            else if (field.is_repeated())
                ReadElement(child, *fields.AddMessage(&record, &field));
            else
                ReadElement(child, *fields.MutableMessage(&record, &field));
        }
    }
}

void ReadDocument(std::string_view text, Record& record) {
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_buffer(text.data(), text.size());
    if (!parsed)
        throw std::runtime_error(engine::Format("{0} at character {1}", parsed.description(), parsed.offset));
    const RecordType& type = *record.GetDescriptor();
    const std::string rootName =
        type.options().HasExtension(xml_root) ? type.options().GetExtension(xml_root) : type.name();
    const pugi::xml_node root = document.document_element();
    if (root.name() != rootName)
        throw std::runtime_error(engine::Format("the document is a \"{0}\", no \"{1}\"", root.name(), rootName));
    ReadElement(root, record);
}

}

bool ReadXml(std::string_view text, Record& record, std::string& error) {
    record.Clear();
    try {
        ReadDocument(text, record);
        return true;
    } catch (const std::exception& problem) {
        record.Clear();
        error = problem.what();
        return false;
    }
}

bool ReadXmlFromFile(const std::string& filePath, Record& record) {
    if (!engine::FileExists(filePath))
        return false;
    std::string error;
    const auto text = engine::ReadFile(filePath, &error);
    if (text && ReadXml(*text, record, error))
        return true;
    engine::LogError("ReadXmlFromFile Failed {0}, {1}, {2}", filePath, record.GetDescriptor()->name(), error);
    return false;
}

}
