/*
 * Passes scripts' requests on to the XML and sheet managers and turns a missing result into an
 * empty text. The sheet lookups all end in GetISheetDataByGroup and differ only in the group they
 * name.
 */
#include "client/config/GameConfigManager.h"

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"

namespace Ombrin::Common {

using namespace Config::GameConfigConst;

GameConfigManager::XmlData GameConfigManager::GetXMLData(std::string_view xmlName) {
    XmlData data;
    // The call also fills in xmlType, so one lookup gives both the type and the bytes.
    data.bytes = XmlCfgManager::GetInstance().GetXMLBytesByName(xmlName, data.xmlType).value_or("");
    return data;
}

std::string GameConfigManager::GetISheetData(std::int32_t sheetType, std::int32_t sheetId) {
    return GetISheetDataByGroup(IntSheetNameStr, sheetType, sheetId);
}

std::string GameConfigManager::GetISheetDataByGroup(std::string_view group, std::int32_t sheetType,
                                                    std::int32_t sheetId) {
    return SheetCfgManager::GetInstance().GetSheetBytesByID(group, sheetType, sheetId).value_or("");
}

std::string GameConfigManager::GetMessageCodeData(std::int32_t codeType, std::int32_t code) {
    return GetISheetDataByGroup(MsgCodeSheetNameStr, codeType, code);
}

}
