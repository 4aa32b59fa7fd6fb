#include "tools/references/References.h"

#include "engine/base/Format.h"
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
        return all;
    }();
    return fields.contains(field);
}

std::string FileName(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

}

References::References() : sources(Counts) {}

std::vector<std::string> References::Faults() const {
    std::map<std::string_view, std::map<std::string_view, std::vector<const Mention*>>> byField;
    for (const Mention& mention : sources.All())
        byField[mention.field][mention.value].push_back(&mention);

    std::set<std::pair<std::pair<std::string_view, int>, std::string>> faults;
    const auto complain = [&](const Mention& where, const std::string& reason) {
        faults.insert({{where.file, where.line}, reason});
    };
    for (const auto& [field, meaning] : ReferenceTable) {
        const auto& known = byField[meaning.field];
        for (const auto& [value, mentions] : byField[field]) {
            const std::string name(field.substr(field.rfind('.') + 1));
            std::string reason;
            if (meaning.package == Ombrin::EBundleType::EBundle_Invalid) {
                if (!known.contains(value))
                    reason = known.empty() ? Format("{0} {1} is nowhere", name, value)
                                           : Format("{0} {1} is not in {2}", name, value,
                                                    FileName(known.begin()->second.front()->file));
            } else if (!packages.empty()) {
                const std::string package = BundleNames::GetBundleResPath(Format(meaning.name, value), meaning.package);
                if (!packages.contains(package))
                    reason = Format("{0} \"{1}\": there is no package \"{2}\"", name, value, package);
            }
            for (const Mention* const mention : mentions) {
                if (!reason.empty())
                    complain(*mention, reason);
            }
        }
    }
    for (const std::string_view field : OnlyOnce) {
        for (const auto& [value, mentions] : byField[field]) {
            for (std::size_t i = 1; i < mentions.size(); ++i)
                complain(*mentions[i], Format("there is another {0} {1} in line {2}",
                                              field.substr(field.rfind('.') + 1), value, mentions.front()->line));
        }
    }
    std::vector<std::string> lines;
    for (const auto& [where, reason] : faults)
        lines.push_back(Format("{0}:{1}: {2}", where.first, where.second, reason));
    return lines;
}
