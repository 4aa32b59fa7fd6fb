#pragma once

#include "schema/codec/Records.h"

// What a source says in one field, and where. Fields are named by what they stand in:
//
//     CfgCreatureClientInfo.art_id          of a record, wherever such a record lies
//     CfgPreloadConfig.fx_res.key           the same, for the records of this field alone
//     Ombrin.Common.CutsceneFx.fx           of a component or of data
//     icon, Panels.Open, PlaySound          of a script: icon = "tea", Panels.Open "MapPanel", client.PlaySound(403)
//     Script.name                           what scripts can require: "cjson", or the ScriptPlace of a file
struct Mention {
    std::string field, value, file;
    int line = 1;
};

// "a_b/c" for "a/B/c.lua": the client looks for this one also when a script requires "a/b/C".
std::string ScriptPlace(std::string_view name);

// The mentions of the fields that count.
class Mentions {
public:
    explicit Mentions(std::function<bool(const std::string& field)> counts) : m_counts(std::move(counts)) {}

    // The records that a manifest of the configuration lists. Throws a SourceError, as the next one does.
    void ReadConfiguration(const std::string& manifest);
    void ReadRecord(const std::string& file, const Ombrin::RecordType* type);
    // Of a folder with what lies below it. What can't be read is skipped: the packers name it.
    void ReadObjects(const std::string& folder);
    void ReadScripts(const std::string& folder);

    const std::vector<Mention>& All() const { return m_all; }

private:
    using Line = std::function<int()>;

    void Add(const std::string& file, const std::string& field, const std::string& value, const Line& line);
    auto Visitor(const std::string& file) {
        return [this, &file](const std::string& field, const std::string& value, const Line& line) {
            Add(file, field, value, line);
        };
    }

    std::function<bool(const std::string&)> m_counts;
    std::vector<Mention> m_all;
};
