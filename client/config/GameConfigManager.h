#pragma once

namespace Ombrin::Common {

// What scripts see of the configuration: the raw messages, which they decode themselves. What is not there reads as an
// empty text, and so does a record of nothing but defaults. Throws std::runtime_error when the pack is broken there.
class GameConfigManager {
public:
    struct XmlData {
        std::string xmlType, bytes;
    };
    static XmlData GetXMLData(std::string_view xmlName);
    static std::string GetISheetData(std::int32_t sheetType, std::int32_t sheetId);
    static std::string GetISheetDataByGroup(std::string_view group, std::int32_t sheetType, std::int32_t sheetId);
    static std::string GetMessageCodeData(std::int32_t codeType, std::int32_t code);
};

}
