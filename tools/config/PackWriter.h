#pragma once

namespace Ombrin::Tools {

// The bytes of configuration packs, as the client reads them.

struct SheetRecord {
    std::int32_t id = 0;
    std::uint16_t typeKey = 0;
    std::string message;
};

struct Sheet {
    std::string name;
    std::vector<SheetRecord> records;
    bool hasIds = true; // without them the sheet is listed, but nothing is found in it
};

struct SheetPackContent {
    std::string group;
    std::vector<Sheet> sheets;
    std::vector<std::pair<std::uint16_t, std::string>> types; // key and full name
};
std::string WriteSheetPack(const SheetPackContent& content);

struct NamedConfig {
    std::string name, typeName, message;
};
std::string WriteXmlPack(std::string_view group, const std::vector<NamedConfig>& configs);

}
