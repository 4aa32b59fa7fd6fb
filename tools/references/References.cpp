#include "tools/references/References.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "tools/references/ReferenceTable.h"

using engine::Format;
using Ombrin::BundleNames;

namespace {

// Those that lead somewhere, and those that are led to.
bool Counts(const std::string& field) {
    static const std::set<std::string_view> fields = [] {
        std::set<std::string_view> all(std::begin(OnlyOnce), std::end(OnlyOnce));
        for (const Reference& each : ReferenceTable)
            all.insert({each.field, each.meaning.field});
        for (const Vocabulary& each : Vocabularies)
            all.insert(each.field);
        return all;
    }();
    return fields.contains(field);
}

// Of one field, with who says each.
using Values = std::map<std::string_view, std::vector<const Mention*>>;

// "art_id" of "CfgCreatureClientInfo.art_id".
std::string_view ShortName(std::string_view field) {
    return field.substr(field.rfind('.') + 1);
}

// Empty when there is one.
std::string FaultOfPackage(const Reference& reference, std::string_view value, const std::set<std::string>& packages) {
    const auto& [field, meaning] = reference;
    const std::string package = BundleNames::GetBundleResPath(Format(meaning.name, value), meaning.package);
    return packages.contains(package)
               ? ""
               : Format("{0} \"{1}\": there is no package \"{2}\"", ShortName(field), value, package);
}

std::string FaultOfRecord(const Reference& reference, std::string_view value, const Values& known) {
    const bool isScript = reference.meaning.field == Meanings::Script.field;
    if (known.contains(value) || (isScript && known.contains(ScriptPlace(value))))
        return {};
    const std::string path = known.empty() ? "any file" : known.begin()->second.front()->file;
    return Format("{0} {1} is not in {2}", ShortName(reference.field), value, path.substr(path.rfind('/') + 1));
}

}

References::References() : sources(Counts) {}

std::vector<std::string> References::Faults() const {
    std::map<std::string_view, Values> fields;
    for (const Mention& mention : sources.All())
        fields[mention.field][mention.value].push_back(&mention);

    std::set<std::tuple<std::string_view, int, std::string>> faults;
    for (const Reference& reference : ReferenceTable) {
        const bool isRecord = reference.meaning.package == Ombrin::EBundleType::EBundle_Invalid;
        if (!isRecord && packages.empty())
            continue;
        for (const auto& [value, mentions] : fields[reference.field]) {
            const std::string fault = isRecord ? FaultOfRecord(reference, value, fields[reference.meaning.field])
                                               : FaultOfPackage(reference, value, packages);
            for (std::size_t i = 0; i < mentions.size() && !fault.empty(); ++i)
                faults.emplace(mentions[i]->file, mentions[i]->line, fault);
        }
    }
    for (const auto& [field, words] : Vocabularies) {
        for (const auto& [value, mentions] : fields[field]) {
            if (Ombrin::Contains(words, value.substr(0, value.find('#'))))
                continue;
            for (const Mention* const mention : mentions)
                faults.emplace(
                    mention->file, mention->line,
                    Format("{0} \"{1}\" is none of {2}", ShortName(field), value, engine::Join(words, ", ")));
        }
    }
    for (const std::string_view field : OnlyOnce) {
        for (const auto& [value, mentions] : fields[field]) {
            for (std::size_t i = 1; i < mentions.size(); ++i)
                faults.emplace(
                    mentions[i]->file, mentions[i]->line,
                    Format("there is another {0} {1} in line {2}", ShortName(field), value, mentions.front()->line));
        }
    }
    std::vector<std::string> lines;
    for (const auto& [file, line, fault] : faults)
        lines.push_back(Format("{0}:{1}: {2}", file, line, fault));
    return lines;
}
