/*
 * Turns a described record into XML in two steps: engine::WriteFields collects its fields into a
 * Json value, then Append walks that value and writes nested elements. WriteFile hands the
 * finished text to FileUtils.
 */
#include "client/core/storage/XmlUtils.h"

#include "client/core/storage/FileUtils.h"
#include "engine/base/Format.h"

namespace Ombrin {

namespace {

// Things outside the record are written as what they say of themselves.
class OutsideThings : public engine::ReferenceTable {
    std::string PathOf(const engine::Mortal& target) override { return target.Describe(); }
};

std::string Escaped(std::string text) {
    // "&" has to come first: after "<" had become "&lt;", it would turn that into "&amp;lt;".
    for (const auto& [sign, name] : {std::pair("&", "&amp;"), std::pair("<", "&lt;"), std::pair(">", "&gt;")})
        text = engine::ReplaceAll(std::move(text), sign, name);
    return text;
}

// Calls itself for each field and each list item, two spaces deeper each time; a value that is
// none leaves an empty element.
void Append(std::string& xml, std::string_view name, const engine::Json& value, const std::string& indent) {
    xml += engine::Format("{0}<{1}>", indent, name);
    if (value.IsObject() || value.IsList()) {
        xml += "\n";
        for (const auto& [field, content] : value.Fields())
            Append(xml, field, content, indent + "  ");
        for (const engine::Json& item : value.Items())
            Append(xml, "item", item, indent + "  ");
        xml += indent;
    } else if (!value.IsNone()) {
        // Text goes in directly, without the quotes that a JSON dump puts around it.
        xml += Escaped(value.IsText() ? value.Text() : value.Dump());
    }
    xml += engine::Format("</{0}>\n", name);
}

}

std::string XmlUtils::Write(const std::string& typeName, const engine::FieldList& fields, const void* record) {
    OutsideThings outside;
    engine::Json content;
    engine::WriteFields(fields, record, content, outside);
    std::string xml = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";
    // "Ombrin::Foo" is cut to "Foo"; a name without a colon stays whole, since npos + 1 is 0.
    Append(xml, typeName.substr(typeName.rfind(':') + 1), content, {});
    return xml;
}

bool XmlUtils::WriteFile(const std::string& filePath, const std::string& text) {
    return FileUtils::WriteFileSafely(filePath, text);
}

}
