/*
 * Turns an XML manifest into the client's configuration packs, or lists the sources it names.
 * PackConfiguration walks the groups; a function for each kind of group reads the text sources,
 * encodes their records and hands them to WriteXmlPack or WriteSheetPack. Results gather in memory
 * and are written at the end. Manifest holds the parsed document and gives an error its line, so
 * what is wrong in the manifest leaves as a SourceError.
 */
#include "tools/config/ConfigPacker.h"

#include <filesystem>
#include <pugixml.hpp>

#include "client/config/GameConfigConst.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/files/Zip.h"
#include "schema/codec/Codec.h"
#include "tools/config/PackWriter.h"
#include "tools/config/SourceText.h"

namespace Ombrin::Tools {

namespace {

namespace Names = Common::Config::GameConfigConst;

// The nodes it returns are handles into m_document, so the manifest has to outlive them.
class Manifest {
public:
    explicit Manifest(const std::string& file) : m_file(file) {
        std::string error;
        const auto text = engine::ReadFile(file, &error);
        if (!text)
            throw SourceError(file, 1, error);
        // The text is kept beside the document, as LineAt counts its line breaks. It is set before
        // parsing, so that a parse error can be given its line too.
        m_text = *text;
        const pugi::xml_parse_result parsed = m_document.load_string(m_text.c_str());
        if (!parsed)
            throw SourceError(file, LineAt(parsed.offset), parsed.description());
    }

    pugi::xml_node Groups() const {
        const pugi::xml_node groups = m_document.document_element();
        if (groups.name() != std::string_view("ConfigGroups"))
            Fail(groups, "a manifest is a ConfigGroups");
        return groups;
    }

    // The elements inside one, which are all of these kinds.
    std::vector<pugi::xml_node> Elements(const pugi::xml_node& node, std::vector<std::string_view> kinds) const {
        std::vector<pugi::xml_node> elements;
        for (const pugi::xml_node& child : node.children()) {
            // Text between elements is passed over, while an element of another kind is an error,
            // so a misspelt one is not dropped in silence.
            if (child.type() != pugi::node_element)
                continue;
            if (!Contains(kinds, std::string_view(child.name())))
                Fail(child, engine::Format("{0} is nothing that a {1} has", child.name(), node.name()));
            elements.push_back(child);
        }
        return elements;
    }

    // Does not return, so callers can go on to use what they have checked without another branch.
    [[noreturn]] void Fail(const pugi::xml_node& node, std::string_view text) const {
        throw SourceError(m_file, LineAt(node.offset_debug()), text);
    }

    // A missing attribute reads as empty in pugixml, so one test covers both cases, and the result
    // is never empty.
    std::string Attribute(const pugi::xml_node& node, const char* name) const {
        const std::string value = node.attribute(name).value();
        if (value.empty())
            Fail(node, engine::Format("{0} lacks its {1}", node.name(), name));
        return value;
    }

    // Paths count from the manifest's folder, not the working one: gates.txt in
    // config/manifest.xml means config/gates.txt.
    std::string Source(const pugi::xml_node& node) const {
        return (std::filesystem::path(m_file).parent_path() / Attribute(node, "path")).string();
    }

    // The result is never null: an unknown name fails at its node.
    const RecordType* Type(const pugi::xml_node& node, const char* attribute) const {
        const std::string name = Attribute(node, attribute);
        const RecordType* type = FindRecordType(name);
        if (!type)
            Fail(node, engine::Format("there is no record type {0}", name));
        return type;
    }

private:
    int LineAt(std::ptrdiff_t offset) const {
        return 1 +
               static_cast<int>(std::count(m_text.begin(), m_text.begin() + std::max<std::ptrdiff_t>(offset, 0), '\n'));
    }

    std::string m_file, m_text;
    pugi::xml_document m_document;
};

// The client's name of a record type. The scene editor's records hold those of the client, which it finds by its own.
std::string ClientName(const Manifest& manifest, const pugi::xml_node& node, const RecordType* type) {
    // EditorConf.CfgXP, for instance, would be listed as Ombrin.Common.Config.CfgXP. Just the name
    // changes: callers still read and encode with the editor's type, so the client's type has to
    // fit those bytes.
    if (type->file()->package() != "EditorConf")
        return type->full_name();
    const std::string name = "Ombrin.Common.Config." + type->name();
    if (!FindRecordType(name))
        manifest.Fail(node, engine::Format("the client has no {0}", type->name()));
    return name;
}

std::string PackNamedConfigurations(const Manifest& manifest, const pugi::xml_node& group) {
    std::vector<NamedConfig> configs;
    for (const pugi::xml_node& node : manifest.Elements(group, {"XmlConfig"})) {
        const RecordType* type = manifest.Type(node, "xml_type");
        const std::string source = manifest.Source(node);
        // The name has neither folder nor ending, so a/gates.txt and b/gates.txt clash.
        const std::string name = std::filesystem::path(source).stem().string();
        if (FindFirst(configs, [&](const NamedConfig& config) { return config.name == name; }))
            manifest.Fail(node, engine::Format("there is another configuration {0}", name));
        configs.push_back({name, ClientName(manifest, node, type), Encode(*ReadRecord(source, type).record)});
    }
    return WriteXmlPack(manifest.Attribute(group, "group"), configs);
}

// `ids` are those of this type that the sheet has already.
void AddSheetRecords(const Manifest& manifest, const pugi::xml_node& node, std::uint16_t typeKey,
                     std::set<std::int32_t>& ids, Sheet& sheet) {
    const RecordType* type = manifest.Type(node, "sheet_type");
    // Checked before a record is read, as protobuf's GetInt32 may be called on a single int32
    // field alone.
    const auto* idField = type->FindFieldByName("id");
    if (!idField || idField->cpp_type() != idField->CPPTYPE_INT32)
        manifest.Fail(node, engine::Format("{0} has no id to be found by", type->name()));
    const bool mayRepeat = node.attribute("mul_id").as_bool();
    const std::string source = manifest.Source(node);
    for (const SourceRecord& record : ReadRecords(source, type)) {
        const std::int32_t id = record.record->GetReflection()->GetInt32(*record.record, idField);
        if (id == 0)
            throw SourceError(source, record.line, "a record needs an id other than 0");
        // The insert comes first, so that ids are noted even where they may repeat. A later entry
        // for the same type without mul_id then fails on an id that an earlier entry with mul_id
        // has used.
        if (!ids.insert(id).second && !mayRepeat)
            throw SourceError(source, record.line, engine::Format("there is another record {0}", id));
        sheet.records.push_back({id, typeKey, Encode(*record.record)});
    }
}

std::string PackSheets(const Manifest& manifest, const pugi::xml_node& group) {
    SheetPackContent content;
    content.group = manifest.Attribute(group, "group");
    // Shared by the sheets of the group, as the pack has one table of types for them.
    std::map<std::uint16_t, std::string> types;
    for (const pugi::xml_node& sheetNode : manifest.Elements(group, {"Sheet"})) {
        Sheet sheet;
        sheet.name = manifest.Attribute(sheetNode, "sheet_name");
        if (sheet.name != Names::IntSheetNameStr && sheet.name != Names::MsgCodeSheetNameStr)
            manifest.Fail(sheetNode, engine::Format("the client looks into no sheet {0}", sheet.name));
        if (FindFirst(content.sheets, [&](const Sheet& other) { return other.name == sheet.name; }))
            manifest.Fail(sheetNode, engine::Format("there is another sheet {0}", sheet.name));
        // Kept by type and for one sheet: a scene 7 and a creature 7 get along, but a second file
        // of scenes cannot bring another 7 unless its mul_id allows it.
        std::map<std::string, std::set<std::int32_t>> ids;
        for (const pugi::xml_node& node : manifest.Elements(sheetNode, {"SheetConfig"})) {
            const auto key = engine::ParseInteger(manifest.Attribute(node, "sheet_type_id"));
            // Tested before the cast, which would turn 65536 into 0.
            if (!key || *key < 0 || *key > UINT16_MAX)
                manifest.Fail(node, "sheet_type_id is a number from 0 to 65535");
            const auto typeKey = static_cast<std::uint16_t>(*key);
            const std::string typeName = ClientName(manifest, node, manifest.Type(node, "sheet_type"));
            // try_emplace leaves an existing entry alone, so this compares with the type that took
            // the key first. Two files of one type may share a key; a different type under it
            // fails.
            if (types.try_emplace(typeKey, typeName).first->second != typeName)
                manifest.Fail(node, engine::Format("sheet_type_id {0} is taken by {1}", typeKey, types[typeKey]));
            AddSheetRecords(manifest, node, typeKey, ids[typeName], sheet);
        }
        content.sheets.push_back(std::move(sheet));
    }
    content.types.assign(types.begin(), types.end());
    return WriteSheetPack(content);
}

}

// Goes by element names alone: it opens no source and, unlike packing, does not object to unknown
// elements, repeated names or taken keys. Missing paths and unknown types still throw.
std::vector<ConfigSource> ListSources(const std::string& manifestFile) {
    const Manifest manifest(manifestFile);
    std::vector<ConfigSource> sources;
    for (const pugi::xml_node& group : manifest.Groups()) {
        for (const pugi::xml_node& node : group.children("XmlConfig"))
            sources.push_back({manifest.Source(node), manifest.Type(node, "xml_type"), false});
        for (const pugi::xml_node& sheet : group.children("Sheet")) {
            for (const pugi::xml_node& node : sheet.children("SheetConfig"))
                sources.push_back({manifest.Source(node), manifest.Type(node, "sheet_type"), true});
        }
    }
    return sources;
}

void PackConfiguration(const std::string& manifestFile, const std::string& folder) {
    const Manifest manifest(manifestFile);
    std::map<std::string, std::string> files;
    for (const pugi::xml_node& group : manifest.Elements(manifest.Groups(), {"XmlConfigGroup", "SheetConfigGroup"})) {
        const bool isNamed = group.name() == std::string_view("XmlConfigGroup");
        // The attribute may have folders: config_dat/xml_config.dat is compared as xml_config.dat.
        // Inside the pack the group keeps its full attribute.
        const std::filesystem::path name = std::filesystem::path(manifest.Attribute(group, "group")).filename();
        const std::string_view opened = isNamed ? Names::XmlConfigFileName : Names::SheetConfigFileName;
        if (name != opened)
            manifest.Fail(group, engine::Format("the client looks for these in a group {0}", opened));
        // The name is fixed by the kind of group, so this allows one group of each kind.
        if (files.contains(name.string()))
            manifest.Fail(group, engine::Format("there is another group {0}", opened));
        const std::string pack = isNamed ? PackNamedConfigurations(manifest, group) : PackSheets(manifest, group);
        const auto archive = engine::MakeZip({{name.string(), pack}});
        if (!archive)
            manifest.Fail(group, "the pack could not be archived");
        // xml_config.dat is delivered in xml_config_dat.zip, which has it as its one entry, and
        // also lies beside it unpacked.
        files[name.stem().string() + "_dat.zip"] = *archive;
        files[name.string()] = pack;
    }
    // Reached once each group is packed, so an error in the manifest or in a source is thrown
    // before a file is replaced.
    for (const auto& [name, bytes] : files) {
        std::string error;
        if (!engine::ReplaceFile(folder + "/" + name, bytes, &error))
            throw SourceError(folder + "/" + name, 1, error);
    }
}

}
