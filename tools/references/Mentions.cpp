/*
 * Collects what configuration records, JSON objects and Lua scripts say in chosen fields, with
 * file and line. Each reader walks its kind of source, names the fields as it goes, and hands the
 * name, the value and a way to find the line to Mentions::Add. Add is the one filter: it asks
 * m_counts about the field, splits lists at commas, drops values that stand for nothing, and only
 * then works out the line. The results of all readers pile up in one list, in the order of
 * reading.
 */
#include "tools/references/Mentions.h"

#include <regex>

#include "client/lua/libraries/LuaLibraries.h"
#include "client/resources/loading/BundleNames.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "tools/config/ConfigPacker.h"
#include "tools/config/SourceText.h"
#include "tools/packer/JsonLines.h"

using engine::Json;
using google::protobuf::FieldDescriptor;
using google::protobuf::TextFormat;
using namespace Ombrin;

namespace {

using Visit = std::function<void(const std::string& field, const std::string& value, const std::function<int()>& line)>;

// "CfgItemClient": without the package.
std::string NameOf(const RecordType& type) {
    // The 1 is for the dot: with the package "Ombrin", "Ombrin.CfgItemClient" loses 7 letters. A
    // type nested in another keeps the outer name.
    const std::string& package = type.file()->package();
    return type.full_name().substr(package.empty() ? 0 : package.size() + 1);
}

// Empty for what is no name and no number of anything.
std::string ValueOf(const Record& record, const FieldDescriptor* field, int index) {
    const google::protobuf::Reflection& values = *record.GetReflection();
    const bool isList = field->is_repeated();
    // Other kinds, such as floats, enums and 64-bit numbers, come out empty, and Mentions::Add
    // drops them.
    switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
        return std::to_string(isList ? values.GetRepeatedInt32(record, field, index) : values.GetInt32(record, field));
    case FieldDescriptor::CPPTYPE_UINT32:
        return std::to_string(isList ? values.GetRepeatedUInt32(record, field, index)
                                     : values.GetUInt32(record, field));
    case FieldDescriptor::CPPTYPE_STRING:
        return isList ? values.GetRepeatedString(record, field, index) : values.GetString(record, field);
    default:
        return {};
    }
}

// Of a list in brackets only the first value has a place.
int LineOf(const TextFormat::ParseInfoTree* lines, const FieldDescriptor* field, int index) {
    int line = -1;
    // Steps back to a value that has a place: for the third of [4, 5, 6] it asks for 2, 1 and 0. A
    // single field has index -1 and is asked for once. The parser counts lines from 0 and gives -1
    // for none, which comes out as 0.
    for (int i = index; lines && line < 0 && i >= (field->is_repeated() ? 0 : -1); --i)
        line = lines->GetLocation(field, i).line;
    return line + 1;
}

// `place` is the field that holds the record.
void VisitRecord(const Record& record, const TextFormat::ParseInfoTree* lines, const std::string& place,
                 const Visit& visit) {
    std::vector<const FieldDescriptor*> fields;
    // Gives only fields that are set and lists that are not empty, so the others make no mention.
    record.GetReflection()->ListFields(record, &fields);
    for (const FieldDescriptor* const field : fields) {
        const std::string name = NameOf(*record.GetDescriptor()) + "." + field->name();
        const bool isList = field->is_repeated();
        const int count = isList ? record.GetReflection()->FieldSize(record, field) : 1;
        for (int i = 0; i < count; ++i) {
            const int index = isList ? i : -1;
            if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
                const Record& inner = isList ? record.GetReflection()->GetRepeatedMessage(record, field, i)
                                             : record.GetReflection()->GetMessage(record, field);
                VisitRecord(inner, lines ? lines->GetTreeForNested(field, index) : nullptr, name, visit);
                continue;
            }
            const auto line = [&] { return LineOf(lines, field, index); };
            // Each value goes out under two names, by the type of its record and by the field that
            // holds the record, such as CfgPreloadConfig.fx_res.key. For the outermost record
            // `place` is empty, and the second name begins with a dot.
            visit(name, ValueOf(record, field, i), line);
            visit(place + "." + field->name(), ValueOf(record, field, i), line);
        }
    }
}

// Of the fields of a component, also of records and lists in them.
void VisitFields(const Json& value, const std::string& name, const std::function<int(const Json&)>& lineOf,
                 const Visit& visit) {
    // Items keep the name of their list, and fields add their own: {"fx": [{"fx": "a"}]} in an
    // Ombrin.NodeLevelInfo gives "a" under Ombrin.NodeLevelInfo.fx.fx.
    for (const Json& item : value.Items())
        VisitFields(item, name, lineOf, visit);
    for (const auto& [field, inner] : value.Fields())
        VisitFields(inner, name + "." + field, lineOf, visit);
    if (value.IsText() || value.IsNumber())
        visit(name, value.IsText() ? value.Text() : std::to_string(value.Integer()), [&] { return lineOf(value); });
}

void VisitDescription(const Json& value, const std::function<int(const Json&)>& lineOf, const Visit& visit) {
    // The walk goes on below a component that has been read, so one that lies in the fields of
    // another is also found under its own type.
    if (value["type"].IsText())
        VisitFields(value["fields"], value["type"].Text(), lineOf, visit);
    for (const Json& item : value.Items())
        VisitDescription(item, lineOf, visit);
    for (const auto& [name, inner] : value.Fields())
        VisitDescription(inner, lineOf, visit);
}

// Blanks in their place: the lines keep their numbers.
std::string WithoutComments(std::string script) {
    std::size_t end = 0;
    for (std::size_t from = script.find("--"); from != script.npos; from = script.find("--", end)) {
        // --[==[ ends with ]==], in another line or not.
        const std::size_t bracket = script.find_first_not_of('=', from + 3);
        // In --[==[ the second bracket is at from + 5, which leaves 5 - 3 = 2 signs for the
        // closing one. Without a second bracket, as in --[x, the comment ends with its line.
        const bool isLong = script.substr(from + 2, 1) == "[" && bracket != script.npos && script[bracket] == '[';
        // When nothing ends the comment, find gives npos and the outer min cuts it to the end of
        // the script.
        end = std::min(script.find(isLong ? "]" + std::string(bracket - from - 3, '=') + "]" : "\n", from),
                       script.size());
        std::replace_if(
            &script[from], &script[end], [](char letter) { return letter != '\n'; }, ' ');
    }
    return script;
}

// What names and numbers are given to: icon = "tea", Panels.Open "MapPanel", client.PlaySound(403). A text that goes on
// is known only when the script runs.
void VisitScript(const std::string& script, const Visit& visit) {
    // Digits count only with a closing bracket right after them, so Play(403, 2) gives nothing,
    // but a text may be followed by more arguments.
    static const std::regex Given(R"re(([\w.:]+)(?: ?= ?| |\()(?:"([^"]*)"(?! ?\.\.)|(\d+)\)))re",
                                  std::regex::optimize);
    int line = 0;
    for (const std::string_view code : engine::Split(script, '\n')) {
        ++line;
        for (std::cregex_iterator given(code.begin(), code.end(), Given), end; given != end; ++given) {
            // client.Panels.Open is visited whole, as Panels.Open and as Open. One of the groups 2
            // and 3 is empty, so joined they are the value.
            const std::string name = given->str(1);
            // Calls go by the end of their names, too.
            for (std::size_t start = 0; start <= name.size();
                 start = std::min(name.find_first_of(".:", start), name.size()) + 1)
                visit(name.substr(start), given->str(2) + given->str(3), [line] { return line; });
        }
    }
}

// What scripts can require without a file: Lua's own modules, and those that the client opens.
std::vector<std::string> ListModules() {
    // A fresh state is asked, so the names follow the libraries opened here and need no list of
    // their own.
    LuaState lua;
    OpenLuaLibraries(lua);
    OpenLuaSocket(lua);
    return lua.Run<std::vector<std::string>>({R"(
        local names = {}
        for _, modules in ipairs {package.loaded, package.preload} do
            for name in pairs(modules) do
                names[#names + 1] = name
            end
        end
        return names)"},
                                             "=modules");
}

constexpr std::string_view ScriptEnding = ".lua";

std::vector<std::string> FilesOf(const std::string& folder, std::vector<std::string_view> endings) {
    std::vector<std::string> files = engine::ListAllFiles(folder);
    std::erase_if(files, [&](const std::string& file) {
        return std::ranges::none_of(endings, [&](std::string_view ending) { return file.ends_with(ending); });
    });
    return files;
}

}

std::string ScriptPlace(std::string_view name) {
    // Without a slash rfind gives npos, and adding 1 wraps to 0: the whole name is the file.
    std::string_view file = name.substr(name.rfind('/') + 1);
    if (file.ends_with(ScriptEnding))
        file.remove_suffix(ScriptEnding.size());
    return BundleNames::GetScriptPackage(name) + "/" + engine::ToLower(std::string(file));
}

void Mentions::Add(const std::string& file, const std::string& field, const std::string& value,
                   const std::function<int()>& line) {
    // Comes before line() is called, which can be costly: for objects it builds an index of the
    // whole text.
    if (!m_counts(field))
        return;
    // "12, 0,15" makes two mentions, 12 and 15, with the same field and line.
    for (const std::string_view each : engine::Split(value, ',')) {
        const std::string_view one = engine::Trim(each);
        // 0 and -1 stand for nothing.
        if (!one.empty() && one != "0" && !one.starts_with('-'))
            m_all.push_back({field, std::string(one), file, line()});
    }
}

void Mentions::ReadConfiguration(const std::string& manifest) {
    for (const Tools::ConfigSource& source : Tools::ListSources(manifest)) {
        if (!source.isSheet) {
            ReadRecord(source.file, source.type);
            continue;
        }
        // The visitor keeps a reference to the file name, so it must not outlive `source`.
        for (const Tools::SourceRecord& each : Tools::ReadRecords(source.file, source.type))
            VisitRecord(*each.record, each.lines.get(), "", Visitor(source.file));
    }
}

void Mentions::ReadRecord(const std::string& file, const RecordType* type) {
    const Tools::SourceRecord source = Tools::ReadRecord(file, type);
    VisitRecord(*source.record, source.lines.get(), "", Visitor(file));
}

void Mentions::ReadObjects(const std::string& folder) {
    for (const std::string& file : FilesOf(folder, {".object", ".scene", ".data"})) {
        const std::string text = engine::ReadFile(file).value_or("");
        const Json content = Json::Parse(text).value_or(Json());
        std::optional<JsonLines> lines;
        const auto lineOf = [&](const Json& value) {
            if (!lines)
                lines.emplace(text, content);
            return static_cast<int>(lines->Find(value).value_or(1));
        };
        VisitDescription(content, lineOf, Visitor(file));
    }
}

void Mentions::ReadScripts(const std::string& folder) {
    // Several modules in one file.
    static const std::regex Preloaded(R"re(package\.preload\[["']([^"']+)["']\])re");
    // Modules pass through Add like other values, so they are kept only if m_counts accepts
    // Script.name.
    const auto addScript = [&](const std::string& name) { Add(folder, "Script.name", name, [] { return 1; }); };
    std::ranges::for_each(ListModules(), addScript);
    for (const std::string& file : FilesOf(folder, {ScriptEnding})) {
        // In the folder "lua", "lua/a/B.lua" loses 4 letters. This counts on paths that begin with
        // the folder and one separator.
        addScript(ScriptPlace(std::string_view(file).substr(folder.size() + 1)));
        // Comments go first, so neither a call nor a preload that is commented out makes a
        // mention.
        const std::string script = WithoutComments(engine::ReadFile(file).value_or(""));
        VisitScript(script, Visitor(file));
        for (std::sregex_iterator made(script.begin(), script.end(), Preloaded), end; made != end; ++made)
            addScript(made->str(1));
    }
}
